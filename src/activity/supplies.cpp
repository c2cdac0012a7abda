// The daily supplies: a reward for each day in a row, seven in a round.
#include "activity/panel.h"
#include "engine/listview.h"
#include "engine/timer.h"
#include "model/goods.h"
#include "model/user.h"
#include "ui/doors/events.h"
#include "ui/effects/effects.h"
#include "ui/effects/winnings.h"
#include "ui/keep.h"
#include "ui/screen.h"

using proxy::userProxy;

namespace {
constexpr int DAYS = 7;

// The row of seven cards with its button, used both by the activity page and by the screen below.
// What follows a claim differs between them, so each hands in its own claimed function.
class Supplies : public FormNode {
public:
    explicit Supplies(std::function<void()> claimed) : FormNode("layout/Supplies.csb"), claimed(std::move(claimed)) {
        setTaps(*this, {{"btn_collect", [this] { claim(); }, "sound52"}});
        for (int day = 1; day <= DAYS; ++day) {
            // Days count from 1 and the rewards from 0. Entries 0 to 6 are read, so the rewards
            // have to be in userProxy before this is built.
            const Value reward = userProxy.continueLoginReward[day - 1];
            setTexts(card(day), {{"txt_day", text(111058, day)}});
            card(day).find("item").add<ItemCell>(goodsItem(int(reward["code"].num()), reward["num"].num()));
        }
        keep(*this, [this] { refresh(); });
    }

private:
    Node& card(int day) const { return find(fmt::format("day_{}", day)); }

    void refresh() {
        const int claimedDays = userProxy.continuousLoginRewardCount;
        setTexts(*this,
            {{"txt_count", text(111051, claimedDays)}, {"btn_collect", userProxy.canRewardLogin ? 111057 : 101226}});
        for (int day = 1; day <= DAYS; ++day) {
            // The card after the claimed days is marked, as long as it can be collected. With 3
            // days claimed that is card 4, while cards 1 to 3 are done and grey; with none claimed
            // it is card 1.
            card(day).find("today").setVisible(userProxy.canRewardLogin && day == claimedDays % DAYS + 1);
            card(day).find("done").setVisible(day <= claimedDays);
            grayOut(card(day).find("item"), day <= claimedDays);
        }
        auto& button = find<Button>("btn_collect");
        button.setEnabled(userProxy.canRewardLogin);
        button.setBright(userProxy.canRewardLogin);
    }

    void claim() {
        submit({.message = "Reward_Continue_Login",
            .success =
                [](const Value& reply) {
                    applyReply(reply);
                    applyGoods(reply, "addGoods");
                },
            .screen = on(this, [this](const Value&) {
                // The count has to include the day just claimed here, so its reward lies one index
                // lower. Adding DAYS - 1 before the remainder wraps within the round and avoids a
                // negative index: day 1 gives 0, day 7 gives 6, and a count of 0 gives 6.
                const int64_t day = userProxy.continuousLoginRewardCount;
                const Value reward = userProxy.continueLoginReward[(day + DAYS - 1) % DAYS];
                showWinnings({goodsItem(int(reward["code"].num()), reward["num"].num())});
                refresh();
                claimed();
            })});
    }

    // Called after a successful claim, when the winnings are shown and the cards are up to date.
    std::function<void()> claimed;
};

class DailyPage : public ActivityPanel {
public:
    explicit DailyPage(Activity& activity) : ActivityPanel(activity) {
        // countAnew is what follows a claim here: the page stays open and its count is taken
        // again.
        layout.find<ListView>("list").addRow<Supplies>(countAnew);
    }
    // At most one reward waits at a time, so the count is 1 or 0.
    static void count(const Activity&, const ShowCount& show) { show(userProxy.canRewardLogin ? 1 : 0); }
};
const PanelFor<DailyPage> code(2);

// The same as a screen of its own.
class SceneDailySupplies : public Screen {
public:
    SceneDailySupplies()
        : Screen(
              "layout/ActivityList.csb", 101305, {.help = text(111059) + "\n" + text(111060) + "\n" + text(111061)}) {
        // After a claim this screen closes by itself. The delay leaves it standing while the
        // winnings from claim() are shown; popping at once would take it away beneath them.
        layout.find<ListView>("list").addRow<Supplies>([this] {
            constexpr double FLIGHT = 2.2;
            after(this, FLIGHT, [] { director().pop(); });
        });
    }
};
const bool opened = cls::SceneDailySupplies.opens<SceneDailySupplies>();
}  // namespace
