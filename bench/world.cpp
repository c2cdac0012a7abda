#include "model/world.h"

#include "bench/bench.h"
#include "model/march.h"

// A reply with 2,000 map objects and one with 500 marches, parsed and stored, to parsing them alone.
static double storing() {
    std::string itemList = "[2000", actionList;
    for (int i = 0; i < 2000; ++i) {
        int x = i % 50 * 2, y = i / 50 * 2;
        if (i % 4) itemList += fmt::format(R"(,{},{},{},1,10001,"",1,0,5,50000,"{{}}","{{}}",0,0,0)", i + 1, x, y);
        else
            itemList +=
                fmt::format(R"(,{},{},{},2,10001,"{}",3,0,5,0,"{{}}","{{}}",0,0,0,"Lord Ada",1,0,"ABC",12,"fr",1)",
                            i + 1, x, y, 100000 + i);
    }
    for (int i = 0; i < 500; ++i)
        actionList += fmt::format(
            R"({}{},"{}","Lord Ada",3,"",7,"ABC",1,{},9,2,"Lord Bo",12,4,"DEF",{},{},2,0,1700000000000,1700000060000,0,)"
            R"(1700000120000,0,"{{\"423001\":1200,\"424002\":800}}","go",1,0,"{{}}",0,"{{}}",0,0,"{{\"code\":70001}}",)"
            R"(0,0,0,0,"99",0,-1)",
            i ? "," : "[", i + 1, 100000 + i, i, i % 100, i / 100);
    itemList += "]", actionList += "]";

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
