// The slot machine in the tavern: five reels, and a pool that all players fill.
#include "event/reels.h"

#include "engine/action.h"
#include "engine/timer.h"
#include "link/request.h"
#include "model/goods.h"
#include "model/system.h"
#include "model/user.h"
#include "rules/events.h"
#include "ui/doors/events.h"
#include "ui/effects/effects.h"
#include "ui/format.h"
#include "ui/outside.h"
#include "ui/popups/alert.h"
#include "ui/screen.h"

#include <random>

namespace {
constexpr int REELS = 5, TEN = 10;

// These symbols are for show, before and during a spin; those on which the reels come to rest are
// the server's. The jackpot's 0 is not among them, so it appears only when the server sends it.
int anySymbol() {
    static constexpr int SYMBOLS[] = {200200, 200204, 200206, 200208, 200216, 200218, 200301, 200311, 200321, 200331,
        200350, 200381, 200968, 200974, 200980, 200986, 200998, 200992, 201004, 201010, 201016, 201022, 201028, 201034,
        201167, 201173, 201179, 201185, 201191, 201211, 201229, 201234, 200061, 200393};
    static std::mt19937 chance{std::random_device{}()};
    return SYMBOLS[std::uniform_int_distribution<size_t>(0, std::size(SYMBOLS) - 1)(chance)];
}

// The time comes in milliseconds and the clock counts seconds. A time ahead of the clock counts as
// 0 minutes. Units are rounded down: 59 minutes stay minutes, 90 become 1 hour, 1439 are 23 hours
// and 1440 are 1 day.
std::string timeShow(int64_t milliseconds) {
    const int64_t minutes = std::max<int64_t>(0, proxy::now() - milliseconds / 1000) / 60;
    if (minutes >= 1440) return text(122092, minutes / 1440);
    return minutes >= 60 ? text(122091, minutes / 60) : text(122085, minutes);
}

// Two things run side by side: a timer that keeps asking for the pool and its winners, and the
// spins. A single spin is played out by roll, ten are set at once by stop, and both end in the
// popup with the prizes.
class LayerSlotmachine : public ScreenLayer {
public:
    LayerSlotmachine()
        : ScreenLayer("layout/Scene_Slot_machine.csb", 122083, {.help = 122088}),
          once(layout.find<Button>("btn_once")),
          tenTimes(layout.find<Button>("btn_ten")) {
        setTexts(layout, {{"txt_winners", text(122084)}, {"txt_price", number_format(reels::PRICE)},
                             {"txt_price_ten", number_format(TEN * reels::PRICE)}});
        for (int reel = 1; reel <= REELS; ++reel) turn(reel, anySymbol());
        once.onTap([this] { spin(1); });
        tenTimes.onTap([this] { spin(TEN); });
        // Asked for at once as well, so that the pool need not wait for the timer's first turn.
        refreshSlotInfo();
        every(this, 5, [this] { refreshSlotInfo(); });
    }

private:
    // --- The pool and who has won from it

    void refreshSlotInfo() {
        Request::send("CS_ONEARMBANDIT_GET", {}, {.screen = on(this, [this](const Value& reply) {
            showPool(reply["prizePool"].num());
            showWinners(reply["records"]);
        })});
    }

    void showPool(int64_t amount) {
        auto& label = layout.find<Text>("txt_pool");
        // The first amount is simply set, as there is nothing to count up from; later ones roll
        // from the amount last shown. It is stored after that, since the roll needs the old one.
        if (pool) rollLabel(label, *pool, amount);
        else label.setText(number_format(amount));
        pool = amount;
    }

    void showWinners(const Value& winners) {
        for (size_t i = 0; i < 3; ++i) {
            Node& row = layout.find(fmt::format("winner_{}", i + 1));
            const Value winner = winners[i];
            // The layout has three rows; those without a winner are hidden.
            row.setVisible(bool(winner));
            if (!winner) continue;
            setTexts(row, {{"txt_name", lordName(winner["guildName"].text(), winner["name"].text())},
                              {"txt_time", timeShow(winner["time"].num())},
                              {"txt_won", number_format(winner["prizePool"].num())}});
            updateHead(row.find<Image>("img_head"), int(winner["image"].num()), winner["head"].text());
        }
    }

    // --- The reels

    void setReady(bool isReady) {
        once.setEnabled(isReady);
        tenTimes.setEnabled(isReady);
    }

    void spin(int count) {
        if (proxy::userProxy.stock(resource::gold) < count * reels::PRICE) return Alert::showNoGold();
        // Both buttons are locked before the request, so no second spin can begin while one is
        // under way.
        setReady(false);
        Request::send("CS_SLOT_MACHINE", {{"type", count == 1 ? 0 : TEN}},
            {.success =
                    [count](const Value& reply) {
                        // Besides what is won, every spin brings each of the fixed gifts once, so
                        // ten spins add ten of each.
                        for (int gift : reels::GIFTS) proxy::goodsProxy.addGoods({{std::to_string(gift), count}});
                        for (Value won : reply["rewards"]) proxy::goodsProxy.addGoods(won);
                        applyReply(reply);
                    },
                .screen = on(this,
                    [this, count](const Value& reply) {
                        // A single spin returns early and leaves the popup to roll. That sets
                        // isRolling, by which the finishing step below keeps the buttons locked;
                        // after ten spins or a failure it unlocks them. Of ten, the reels show the
                        // last, at index 9.
                        if (count == 1) return roll(reply);
                        stop(reply["banditDatas"][TEN - 1]);
                        showPopup<Layerslotreward>(reply, TEN);
                    }),
                .finished = on(this, [this] { setReady(!isRolling); })});
        refreshSlotInfo();
    }

    // They stop one after the other, from the left.
    void roll(const Value& reply) {
        static constexpr double STEP = 0.3;
        // The step at which a reel stops: 10, 12, 14, 16 and 18 for the five. At 0.3 seconds a
        // step, the first rests after 3 seconds and the last after 5.4.
        static constexpr auto end = [](int reel) { return 8 + 2 * reel; };
        isRolling = true;
        every(
            this, STEP,
            [this, reply, step = 0]() mutable {
                ++step;
                const Value symbols = reply["banditDatas"][0];
                // A reel shows random symbols before its end, the server's at it, and is left
                // alone afterwards. The test for equality works because step grows by one and so
                // meets each end.
                for (int reel = 1; reel <= REELS; ++reel)
                    if (step <= end(reel)) turn(reel, step == end(reel) ? symbolAt(symbols, reel) : anySymbol());
                if (step < end(REELS)) return;
                // The buttons are freed here, as the request finished long before, and the flag is
                // cleared along with them. The timer is limited to the same last step, so this
                // runs once for a spin.
                isRolling = false;
                setReady(true);
                showPopup<Layerslotreward>(reply, 1);
                refreshSlotInfo();
            },
            end(REELS));
    }

    void stop(const Value& symbols) {
        for (int reel = 1; reel <= REELS; ++reel) turn(reel, symbolAt(symbols, reel));
    }

    void turn(int reel, int symbol) {
        auto& picture = layout.find<Image>(fmt::format("reel_{}/img_symbol", reel));
        picture.setPicture(symbolPicture(symbol));
        // An earlier slide is stopped first, or two would set the position of the same picture.
        picture.stopActions();
        picture.run(overTime(0.15, [](Node& node, float part) {
            // The picture slides down from the upper edge to the middle: in a window 100 high, y
            // goes from 100 at part 0 to 50 at part 1. It takes 0.15 seconds, half a step of roll,
            // so it is done before the next symbol.
            const float height = node.parent()->size().height;
            node.setPosition(node.position().x, height / 2 + (1 - part) * height / 2);
        }));
    }

    Button &once, &tenTimes;
    // Empty until the first reply, which tells an unknown pool from one of 0.
    std::optional<int64_t> pool;
    bool isRolling = false;
};
const bool opened = cls::LayerSlotmachine.opens<LayerSlotmachine>();
}  // namespace
