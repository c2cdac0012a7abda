#include "model/world.h"

#include "bench/bench.h"
#include "link/request.h"
#include "model/global.h"
#include "model/march.h"
#include "model/system.h"
#include "model/user.h"
#include "tables/war.h"
#include "ui/doors/world.h"

using proxy::userProxy;

struct Way {
    int fromX, fromY, toX, toY;
};
static std::string marches(int count, const std::function<Way(int)>& way) {
    std::string list;
    for (int i = 0; i < count; ++i) {
        const auto [fromX, fromY, toX, toY] = way(i);
        list += fmt::format(
            R"({}{},"{}","Lord Ada",3,"",7,"ABC",1,{},{},2,"Lord Bo",12,4,"DEF",{},{},2,0,1700000000000,1700003600000,)"
            R"(0,1700007200000,0,"{{\"42300001\":1200,\"42400002\":800}}","go",1,0,"{{}}",0,"{{}}",0,0,)"
            R"("{{\"code\":70001}}",0,0,0,0,"99",0,-1)",
            i ? "," : "[", i + 1, 100000 + i, fromX, fromY, toX, toY);
    }
    return list + "]";
}

// A reply with 2,000 map objects and one with 500 marches, parsed and stored, to parsing them alone.
static double storing() {
    std::string itemList = "[2000";
    const std::string actionList = marches(500, [](int i) { return Way{i, 9, i % 100, i / 100}; });
    for (int i = 0; i < 2000; ++i) {
        int x = i % 50 * 2, y = i / 50 * 2;
        if (i % 4) itemList += fmt::format(R"(,{},{},{},1,10001,"",1,0,5,50000,"{{}}","{{}}",0,0,0)", i + 1, x, y);
        else
            itemList +=
                fmt::format(R"(,{},{},{},2,10001,"{}",3,0,5,0,"{{}}","{{}}",0,0,0,"Lord Ada",1,0,"ABC",12,"fr",1)",
                    i + 1, x, y, 100000 + i);
    }
    itemList += "]";

    Owner scene;
    auto ignore = [](auto&&...) {};
    auto store = [&] {
        proxy::worldProxy.setWorld(scene, {.updateObjects = ignore});
        proxy::marchProxy.setWorld(
            scene, {.addTip = ignore, .removeTip = ignore, .addTrack = ignore, .removeTrack = ignore});
        proxy::worldProxy.setData(Value::parse(itemList));
        proxy::marchProxy.setData(Value::parse(actionList));
    };
    auto parse = [&] {
        Value::parse(itemList);
        Value::parse(actionList);
    };
    return ratio(store, parse);
}

// 500 objects and 200 marches round the player's city.
static void openMap(bool isField) {
    constexpr int MIDDLE = 150, ROW = 22, APART = 2, REACH = 8;
    proxy::systemProxy.setServerTime(1'700'000'000);
    UserProxy::uid = "1";
    userProxy.x = userProxy.y = MIDDLE;
    userProxy.worldCacheInsert = 500;
    userProxy.kingdom = global.toKingdomSid = 1;
    if (isField) {
        userProxy.setBattleField({{"status", 1}, {"fieldSid", 2}, {"x", MIDDLE}, {"y", MIDDLE}});
        global.toKingdomSid = 2;
        cls::SceneBattleField.push();
    } else {
        cls::SceneWorld.push();
    }

    const int other = isField ? MapObject::camp : MapObject::monster, code = config::tempMonster.begin()->code;
    std::string items = "[500";
    for (int i = 0; i < 500; ++i) {
        const int x = MIDDLE + (i % ROW - ROW / 2) * APART, y = MIDDLE + (i / ROW - ROW / 2) * APART;
        const bool isCastle = i % 2;
        items += fmt::format(R"(,{},{},{},{},{},"{}",{},0,5,0,"{{}}","{{}}",0,0,0)", i + 1, x, y, isCastle ? 2 : 1,
            isCastle ? 0 : code, i + 100, isCastle ? int{MapObject::castle} : other);
        if (isCastle) items += R"(,"Lord Ada",1,0,"ABC",0,"",0)";
    }
    proxy::worldProxy.setData(Value::parse(items + "]"));
    proxy::marchProxy.setData(Value::parse(marches(200, [](int i) {
        return Way{MIDDLE - REACH, MIDDLE - REACH + i % 17, MIDDLE + REACH, MIDDLE + REACH - i / 12};
    })));
}

static double frame(bool isField) {
    auto transport = std::exchange(Request::transport, [](auto&&...) {});
    const double result = frameToPictures([isField] { openMap(isField); });
    Request::transport = transport;
    return result;
}

static Measure measure("a full map of objects and marches stored, to parsed", 4, storing);
static Measure world(
    "a frame of the world, 500 objects and 200 marches / its pictures alone", 1.5, [] { return frame(false); });
static Measure field("the same on the battle field", 1.5, [] { return frame(true); });
