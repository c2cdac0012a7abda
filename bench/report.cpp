#include "bench/bench.h"
#include "engine/app.h"
#include "engine/director.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/listview.h"
#include "engine/painter.h"
#include "report/battle.h"
#include "ui/bases.h"

// Twenty lords with ten kinds of soldiers each.
static Mail greatBattle() {
    Value members = Value::map({});
    for (int lord = 0; lord < 20; ++lord) {
        Value army = Value::map({});
        for (int kind = 1; kind <= 10; ++kind)
            army = army.with(std::to_string(42300000 + kind),
                {{"survival", 1000 + lord}, {"lost", kind}, {"kill", 700}, {"wounded", 12}});
        members = members.with(std::to_string(lord), {{"name", "Rowan"}, {"army", army}});
    }
    return readMail({{"id", 1}, {"type", "mailWar"}, {"isAttack", 1}, {"massDetails", members}});
}

static double openingAReport() {
    Canvas canvas(64, 96);
    canvas.setDesign({640, 960}, true);
    director().setWindow(canvas.design());
    director().push(std::make_unique<SceneBase>());
    advanceFrame(0);
    const Mail battle = greatBattle();
    auto report = [&] {
        showBattleDetail(battle);
        static_cast<SceneBase*>(director().running())->clearAllPanel();
        advanceFrame(0);
    };
    auto byHand = [&] {
        auto& list = director().running()->add<ListView>();
        for (int i = 0; i < 200; ++i) {
            auto& row = list.addRow<Image>("ui/kit/row_light.png");
            row.add<Image>("icon/army_42300001_icon1.png");
            for (int column = 0; column < 4; ++column) row.add<Text>(std::to_string(1000 + i));
        }
        list.remove();
        advanceFrame(0);
    };
    const double times = ratio(report, byHand);
    director().clear();
    return times;
}

static Measure report("a battle report of 200 rows, to the same rows made by hand", 5, openingAReport);
