// Heaven's treasure: a ring of prizes, drawn for keys.
#include "activity/panel.h"
#include "engine/action.h"
#include "link/request.h"
#include "model/goods.h"
#include "model/user.h"
#include "rules/events.h"
#include "ui/doors/popups.h"
#include "ui/effects/winnings.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"

using proxy::goodsProxy, proxy::userProxy;

namespace {
// Two lists in userProxy drive the ring: heavenRewards, all the prizes, and heavenRewardsWon,
// those drawn. The first fills the cells once; refresh() derives the marks, the cost and the
// button from both, after the first reply and after a draw.
class Treasure : public ActivityPanel {
public:
    explicit Treasure(Activity& activity) : ActivityPanel(activity, "layout/Treasure.csb", 123130) {
        setTaps(layout, {{"btn_draw", [this] { draw(); }}, {"btn_buy", [this] { buyKeys(); }}});
        coverUntilBegin();
        keep(*this, [this] { showKeys(); });
        submit({.message = "HEAVEN_TREASURE_INFO",
            .success =
                [](const Value& reply) {
                    userProxy.setHeavenRewards(reply["heavenTreasure"]["rewards"]);
                    userProxy.setHeavenRewardsWon(reply["heavenTreasure"]["heavenTreasureStatus"]);
                },
            .screen = on(this, [this](const Value&) {
                // The cells stay empty until this reply, since the prizes are known only after
                // success has stored them.
                for (auto& prize : userProxy.heavenRewards) cell(prize.index).find("item").add<ItemCell>(itemOf(prize));
                refresh();
            })});
    }

private:
    // The layout has to have cells numbered 1 to 12, as run() goes through them all.
    static constexpr int CELLS = 12;

    Node& cell(int index) const { return layout.find(fmt::format("cell_{}", index)); }

    void showKeys() { setTexts(layout, {{"txt_keys", number_format(goodsProxy.getGoodsNum(treasure::KEY))}}); }

    void refresh() {
        for (auto& prize : userProxy.heavenRewardsWon) cell(prize.index).find("won").setVisible(true);
        // The cost depends on how many prizes are won already. Without any prizes known it is 0,
        // and 0 keys also switches the button off.
        const int keys = userProxy.heavenRewards.empty() ? 0 : treasure::keysFor(userProxy.heavenRewardsWon.size());
        setTexts(layout, {{"txt_cost", number_format(keys)}});
        setDrawable(keys > 0);
        showKeys();
    }

    void setDrawable(bool canDraw) {
        auto& button = layout.find<Button>("btn_draw");
        button.setEnabled(canDraw);
        button.setBright(canDraw);
    }

    void buyKeys() {
        // Whole keys only: 250 gold at a price of 100 allows 2. If not even one can be paid, the
        // alert comes instead of the choice of a number.
        const int64_t most = userProxy.stock(resource::gold) / config::tempGoods[treasure::KEY].price;
        if (most <= 0) return Alert::showNoGold();
        cls::GoodsBuyItem.show(treasure::KEY, int(most), [](int64_t) {});
    }

    void draw() {
        // Switched off before the request leaves, so that a second tap can't send another draw.
        // refresh() decides about the button again, either when the request has finished or when
        // the light has stopped.
        setDrawable(false);
        isDrawing = false;
        Alert::showLoading();
        Request::send("CS_HEAVEN_TREASURE", {},
            {.success =
                    [](const Value& reply) {
                        // Goods, keys and the won list change at once, but the ring isn't redrawn
                        // here: that would give the prize away before the light gets there.
                        collectRewards(readRewards(reply["rewards"].view()));
                        goodsProxy.removeGoodsList(reply["keys"]);
                        userProxy.setHeavenRewardsWon(reply["heavenTreasureStatus"]);
                    },
                .screen = on(this,
                    [this](const Value& reply) {
                        for (auto& prize : readRewards(reply["rewards"].view())) run(prize);
                    }),
                .finished = on(this, [this] {
                    // If no light was started, as after a failed draw, nothing else would bring
                    // the button back. This relies on screen having run before finished, since
                    // run() sets the flag there.
                    if (!isDrawing) refresh();
                })});
    }

    // The light goes round twice, then a step past the prize, which blinks.
    void run(const Reward& prize) {
        isDrawing = true;
        std::vector<Action> way;
        way.push_back(show());
        // Steps count from 0 and cells from 1, so the last step lands one cell too far. For prize
        // 3 there are 28 steps, 0 to 27, taking 2.8 seconds; step 27 is cell 4, and the light is
        // then set back to 3. For prize 12 the last step wraps to cell 1.
        for (int step = 0; step <= 2 * CELLS + prize.index; ++step) {
            way.push_back(placeAt(cell(step % CELLS + 1).position()));
            way.push_back(delay(0.1));
        }
        way.push_back(placeAt(cell(prize.index).position()));
        way.push_back(blink(1, 10));
        way.push_back(hide());
        // The prize is captured by value, because this runs long after run() has returned.
        way.push_back(call([this, prize] {
            refresh();
            showWinnings({itemOf(prize)});
        }));
        layout.find("light").run(sequence(std::move(way)));
    }

    // Cleared at the start of the next draw, not when the light stops.
    bool isDrawing = false;  // the light is on its way
};
const PanelFor<Treasure> code(90030);
}  // namespace
