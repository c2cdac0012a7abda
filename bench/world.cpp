#include "model/world.h"

#include "bench/bench.h"
#include "model/march.h"

// A reply with 2,000 map objects and one with 500 marches, parsed and stored, to parsing them alone.
static double storing() {
    std::vector<Value> objects{2000}, marches;
    for (int i = 0; i < 2000; ++i) {
        int x = i % 50 * 2, y = i / 50 * 2;
        bool castle = i % 4 == 0;
        std::vector<Value> values{i + 1,
                                  x,
                                  y,
                                  castle ? 2 : 1,
                                  10001,
                                  castle ? std::to_string(100000 + i) : "",
                                  castle ? 3 : 1,
                                  0,
                                  5,
                                  50000,
                                  "{}",
                                  "{}",
                                  0,
                                  0,
                                  0};
        if (castle) values.insert(values.end(), {"Lord of the North", 1, 0, "ABC", 12, "fr", 1});
        objects.insert(objects.end(), values.begin(), values.end());
    }
    for (int i = 0; i < 500; ++i) {
        Value march{{"id", i + 1},
                    {"uid", std::to_string(100000 + i)},
                    {"userName", "Lord of the North"},
                    {"fromPosX", i % 100},
                    {"toPosX", i / 100},
                    {"type", 2},
                    {"goTime", 1'700'000'000'000},
                    {"arriveTime", 1'700'000'060'000},
                    {"army", R"({"423001":1200,"424002":800,"425003":400})"},
                    {"state", "go"},
                    {"size", 1},
                    {"massArmy", "{}"},
                    {"hero", R"({"code":70001})"}};
        for (auto key : March::fieldNames()) marches.push_back(march[key] ? march[key] : Value(0));
    }
    std::string itemList = Value::list(objects).json(), actionList = Value::list(marches).json();

    Owner scene;
    auto ignore = [](auto&&...) {};
    auto store = [&] {
        proxy::worldProxy.setWorld(scene, {.updateObjects = ignore});
        proxy::marchProxy.setWorld(scene,
                                   {.addTip = ignore, .removeTip = ignore, .addTrack = ignore, .removeTrack = ignore});
        proxy::worldProxy.setData(Value::parse(itemList));
        proxy::marchProxy.setData(Value::parse(actionList));
    };
    auto parse = [&] {
        Value::parse(itemList);
        Value::parse(actionList);
    };
    return ratio(store, parse);
}

static Measure measure("a full map of objects and marches stored, to parsed", 3, storing);
