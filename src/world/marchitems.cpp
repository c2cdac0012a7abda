// Items for marches: they call them back, bring them there or home sooner, or make room for more troops. What isn't
// held can be bought.
#include "engine/tableview.h"
#include "engine/timer.h"
#include "model/march.h"
#include "ui/cells/buygoods.h"
#include "ui/cells/countdown.h"
#include "ui/doors/army.h"
#include "ui/doors/world.h"
#include "ui/keep.h"
#include "ui/screen.h"

using proxy::goodsProxy, proxy::marchProxy;

namespace {
// Makes the function that turns a chosen item into an order for one march. The march is looked up
// when the item is spent, since it may have ended by then; the order is then empty. The message is
// held as a view, so pass a literal or other text that outlives the function.
ItemOffers::Spend marchOrder(std::string_view message, int64_t id) {
    return [message, id](int item, bool buys) -> Order {
        auto* march = marchProxy.getMarch(id);
        if (!march) return {};
        return {.message = std::string(message),
            .content = {{"isPurchaseAndUse", int(buys)}, {"code", item}, {"actionId", id}, {"toPosX", march->toPosX},
                {"toPosY", march->toPosY}}};
    };
}

class SceneRecall : public Screen {
public:
    explicit SceneRecall(int64_t id)
        : Screen("layout/ItemTable.csb", 104039), items(layout, marchOrder("World_Recall", id), [this] { leave(); }) {
        keep(*this, [this, id] {
            auto* march = marchProxy.getMarch(id);
            // A march that is gone counts as an ordinary one here; the timer below then leaves the
            // screen.
            const bool isRally = march && march->type == March::rally;
            items.show(isRally ? goodsProxy.getRallyTroopRecall() : goodsProxy.getTroopRecall());
        });
        // Once it has arrived there is nothing to call back.
        every(this, 1, [this, id] {
            auto* march = marchProxy.getMarch(id);
            if (!march || march->state != "go") leave();
        });
    }

private:
    void leave() {
        // Both a spent item and the timer can ask to leave. The flag lets the first through, as a
        // second step back could close the screen underneath.
        if (!std::exchange(left, true)) onKeyBack();
    }

    ItemOffers items;
    bool left = false;
};
const bool recalls = cls::SceneRecall.opens<SceneRecall>();

class SceneSpeedUp : public FormPopup {
public:
    explicit SceneSpeedUp(int64_t id)
        : FormPopup("layout/Scene_SpeedUp.csb"), items(layout, marchOrder("World_SpeedUp", id), [this] { close(); }) {
        auto* found = marchProxy.getMarch(id);
        // Remembers the state the march had on opening, or an empty text if there was none.
        keep(*this, [this, id, state = found ? found->state : ""] {
            auto* march = marchProxy.getMarch(id);  // others hurry a rally, too
            // Restarts the countdown with the new times after a speed-up. If the march has
            // meanwhile gone from "go" to another state, its times belong to another stretch and
            // the countdown is left alone.
            if (march && march->state == state)
                countdown(layout.find<Text>("txt_time"), {.end = march->endTime,
                                                             .begin = march->startTime,
                                                             .bar = &layout.find<Bar>("progress"),
                                                             .ended = [this] { close(); }});
            items.show(goodsProxy.getMarchSpeedUp());
        });
    }

private:
    ItemOffers items;
};
const bool speedsUp = cls::SceneSpeedUp.opens<SceneSpeedUp>();

class SceneMarchSize : public Screen {
public:
    // Needs no march, so a plain static function makes its orders.
    SceneMarchSize() : Screen("layout/Scene_MarchSize.csb", 101413), items(layout, order, [this] { onKeyBack(); }) {
        keep(*this, [this] { items.show(goodsProxy.getMarchSize()); });
    }

private:
    static Order order(int item, bool buys) {
        // Buying and using is one request that names just the item; using a held one also gives
        // the number, a single piece.
        if (buys) return {.message = "Purchase_And_Use_Goods", .content = {{"code", item}}};
        return {.message = "Use_Goods", .content = {{"id", 0}, {"num", 1}, {"code", item}}};
    }

    ItemOffers items;
};
// Held in a constant because a call at this level can run only as the initial value of a variable.
const bool enlarges = cls::SceneMarchSize.opens<SceneMarchSize>();
}  // namespace
