// A quest of the day, and the chests that the day's points open.
#include "engine/image.h"
#include "link/request.h"
#include "lord/mission.h"
#include "model/missions.h"
#include "model/user.h"
#include "ui/cells/items.h"
#include "ui/doors/events.h"
#include "ui/doors/lord.h"
#include "ui/doors/popups.h"
#include "ui/doors/shop.h"
#include "ui/effects/winnings.h"
#include "ui/openers.h"
#include "ui/popups/alert.h"

using proxy::dailyRewardProxy;

static std::vector<Reward> gainsOf(const Value& reward) {
    std::vector<Reward> gains;
    for (auto [key, num] : reward.members()) {
        // A key with a number is the code of an item: "200026" gives an item, while a key that
        // yields 0, such as "gold", is an amount under its own name.
        const int code = int(toNumber(key));
        gains.push_back({code ? Reward::Item : Reward::Amount, code, std::string(key), num.num()});
    }
    return gains;
}

namespace {
class DetailReward : public FormPopup {
public:
    explicit DetailReward(int code)
        : FormPopup("layout/Node_DailyReward_Detail.csb"), quest(config::tempDailyQuest[code]) {
        // Steps beyond the goal bring no more points: 7 steps of a quest with 5 at 10 points count
        // as 5, which shows 50 of 50. The clamp also lets the test for equality below find the
        // quest complete.
        const int steps = std::clamp(dailyRewardProxy.getSteps(quest), 0, quest.phase);
        const bool isComplete = steps == quest.phase;
        layout.find<Image>("img_icon").setPicture(iconOf(quest));
        setTexts(layout, {{"txt_title", int(quest.name)}, {"txt_desc", int(quest.desc)},
                             {"txt_target", text(quest.target, quest.para1, quest.para2)},
                             {"txt_steps", text(133108, steps, quest.phase)},
                             {"txt_points", text(133109, steps * quest.point, quest.phase * quest.point)},
                             {"btn_go", isComplete ? 115835 : 2000214}});
        setTaps(layout, {{"btn_go", [this] { go(); }}});
        auto& button = layout.find<Button>("btn_go");
        // A complete quest leaves nowhere to go, so the button stays only to say so.
        button.setEnabled(!isComplete);
        button.setBright(!isComplete);
    }

private:
    void go() {
        constexpr int BAG = 1, WORLD = 2, FIELDS = 3, SIGN_IN = 4;
        close();
        // If the forge does not open, the blacksmith goes on like other buildings and ends in the
        // default case.
        if (quest.go == building::blacksmith && openForge()) return;
        // The stack is emptied down to its root first, so that the target is not piled on the
        // screens that led here.
        director().popToRoot();
        switch (quest.go) {
            case BAG: return cls::SceneGoods.push();
            case WORLD:
            case FIELDS: return openWorld();
            case SIGN_IN: return cls::SceneWelfareCenter.push(2);
            // Other values are taken as buildings, so no building may use the numbers 1 to 4.
            default: return openCity({.site = proxy::buildingProxy.siteFor(quest.go)});
        }
    }

    const DailyQuestRow& quest;
};

class RewardBox : public FormPopup {
public:
    RewardBox(int box, std::function<void()> claimed)
        : FormPopup("layout/Node_RewardBox.csb"), box(box), claimed(std::move(claimed)) {
        // The rewards are listed by castle level from 1 on, so a level of 0 is raised to 1.
        const int castle = std::max(proxy::userProxy.getLevel(), 1);
        Items items;
        for (auto& [kind, count] : config::tempDailyQuestReward[castle].box(box)) items.push_back(itemOf(kind, count));
        showItems(layout.find("list"), items, true);
        setTexts(layout, {{"txt_title", text(133004) + std::to_string(box)}});
        setTaps(layout, {{"btn_claim", [this] { claim(); }, "sound52"}});
        auto& button = layout.find<Button>("btn_claim");
        // The button works only if this chest was among those to be opened when the popup was
        // built. The count is 0 if it was not, which turns into false.
        button.setEnabled(std::ranges::count(dailyRewardProxy.getFinishDailyReward(), box));
        button.setBright(button.enabled());
    }

private:
    void claim() {
        Alert::showLoading();
        // The reply is used twice: the success part books the gains and needs nothing of the
        // popup, while the screen part closes it and shows them.
        Request::send("Get_DailyReward", {{"index", box}},
            {.success =
                    [](const Value& reply) {
                        collectRewards(gainsOf(reply["reward"]));
                        // The push of a new level, which has counted the experience, may have been faster.
                        applyWithLevel(reply);
                    },
                .screen = on(this, [this](const Value& reply) {
                    // The callback is optional, and it runs while the popup is still open.
                    if (claimed) claimed();
                    close();
                    showWinnings(itemsOf(reply["reward"]));
                })});
    }

    const int box;
    const std::function<void()> claimed;
};

// It borrows the layout of RewardBox but claims nothing: the rewards are handed in, and the button
// only closes the popup and goes on with what the caller wants next.
class RewardPop : public FormPopup {
public:
    RewardPop(const std::string& title, const Value& rewards, const std::function<void()>& then)
        : FormPopup("layout/Node_RewardBox.csb") {
        showItems(layout.find("list"), itemsOf(rewards), true);
        setTexts(layout, {{"txt_title", title}, {"btn_claim", 4000207}});
        // The function is copied into the tap, as the reference to it need not outlive the
        // constructor.
        setTaps(layout, {{"btn_claim", [this, then] {
                              close();
                              if (then) then();
                          }}});
    }
};
}  // namespace

static const bool opened =
    cls::DetailReward.opens<DetailReward>() && cls::RewardBox.opens<RewardBox>() && cls::RewardPop.opens<RewardPop>();
