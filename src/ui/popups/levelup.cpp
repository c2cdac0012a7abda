// The lord has risen by a level: what that gives him, and its reward to collect.
#include "engine/timer.h"
#include "link/plugin.h"
#include "link/request.h"
#include "model/goods.h"
#include "model/guide.h"
#include "model/user.h"
#include "tables/lord.h"
#include "ui/cells/items.h"
#include "ui/doors/lord.h"
#include "ui/effects/celebration.h"
#include "ui/effects/winnings.h"
#include "ui/say.h"

using proxy::userProxy;

namespace {
// Shows one level, which it takes off the front of userProxy.levelReward while being built. From
// then on the popup answers for that level: collect() either gets its reward or puts it back into
// the queue.
class PopupLevelUp : public FormPopup {
public:
    PopupLevelUp() : FormPopup("layout/Layer_LevelUp.csb", {.closesOnTap = false}) {
        auto& waiting = userProxy.levelReward;
        if (!waiting.empty()) {
            level = waiting.front();
            waiting.erase(waiting.begin());  // so that it isn't shown twice
        }
        constexpr int TOP_LEVEL = 50;
        // An empty queue leaves level at 0, which shows row 1; anything above 50 shows row 50.
        const LordExpRow& now = config::tempLordExp[std::clamp(level, 1, TOP_LEVEL)];
        // Level 1 has no row before it, so an empty one stands in and its values count in full.
        // Otherwise only the gain is shown: a power of 500 after 380 gives 120.
        const LordExpRow before = now.lv > 1 ? config::tempLordExp[now.lv - 1] : LordExpRow{};
        reward = itemsOf(now.reward);
        setTexts(
            layout, {{"txt_rewards", 102139}, {"txt_level", text(109080, now.lv)},
                        {"txt_power", text(108602, signedText(now.power - before.power))},
                        {"txt_points", text(105032, now.skillpoints - before.skillpoints)}, {"txt_share", 109411}});
        if (reward.empty()) layout.find("rewards").remove();
        else showItemRows(layout.find("items"), reward, 3);

        Node& panel = layout.find("panel");
        panel.stopTouch();
        press(layout, {.darkens = false}, [this] { collect(); });  // wherever he taps
        setTaps(panel, {{"btn_share", shareGame}});
    }
    // Merely closing would lose the level, which has already left the queue, so the back key
    // collects as a tap does.
    void onBack() override { collect(); }

private:
    void collect() {
        // A second tap must not ask for the same reward again. The flag is never reset, because
        // the popup closes once the request has finished.
        if (isSending) return;
        isSending = true;
        // `success` captures nothing of the popup, so the goods are booked even if it has gone.
        // `screen` needs the popup and marks the reward as collected; `finished` relies on that
        // mark to tell whether the level goes back to the front of the queue.
        Request::send("Lord_Level_Up", {},
            {.success =
                    [](const Value& reply) {
                        applyReply(reply);
                        applyGoods(reply, "addGoods");
                    },
                .screen = on(this,
                    [this](const Value&) {
                        isCollected = true;
                        // The tutorial is led on from level 3 alone; at other levels nothing
                        // follows the winnings.
                        showWinnings(reward, {.landed = level == FIRST_REWARDED ? leadToBag : nullptr});
                    }),
                .finished =
                    [popup = Weak<PopupLevelUp>(this), level = level] {
                        // Refused or not sent, it waits for the next time.
                        if (popup && !popup->isCollected)
                            userProxy.levelReward.insert(userProxy.levelReward.begin(), level);
                        if (popup) popup->close();
                    }});
    }

    // The tutorial goes on with what he has just got.
    static void leadToBag() {
        // The cast gives null if the running scene is of another kind or there is none, and then
        // no panels are cleared.
        if (auto* scene = dynamic_cast<SceneBase*>(director().running())) scene->clearAllPanel();
        proxy::guideProxy.finishStep(Guide::USE_GOODS - 1);
    }

    static constexpr int FIRST_REWARDED = 3;
    int level = 0;
    Items reward;
    bool isSending = false, isCollected = false;
};

class PopupComment : public FormPopup {
public:
    PopupComment() : FormPopup("layout/Layer_Comment.csb") {
        setTexts(layout, {{"txt_title", 4301029}, {"txt_thanks", 4301033}, {"txt_desc", 4301034}, {"txt_ok", 4301035}});
        setTaps(layout, {{"btn_comment", [this] {
                              close();
                              plugin::gotoAppGoogleStore();
                          }}});
    }
};

// A like closes this popup, opens PopupComment and sends User_comment at once, whether or not the
// player then goes on to the store.
class PopupLike : public FormPopup {
public:
    PopupLike() : FormPopup("layout/Layer_Like.csb") {
        setTexts(layout, {{"txt_title", 4301029}, {"txt_desc", 4301030}, {"txt_goOn", 4301031}, {"txt_like", 4301032}});
        setTaps(layout, {
                            {"btn_goOn", [this] { close(); }},
                            {"btn_like",
                                [this] {
                                    close();
                                    showPopup<PopupComment>();
                                    Request::send("User_comment", {}, {.success = thank});
                                }},
                        });
    }

private:
    // Static, because the popup that sent the request is closed before the reply can arrive.
    static void thank(const Value& reply) {
        applyReply(reply);
        userProxy.comment_reward = 1;  // he has had it
    }
};

// PopupComment isn't registered, since PopupLike shows it directly by its type.
const bool opened = cls::PopupLevelUp.opens<PopupLevelUp>() && cls::PopupLike.opens<PopupLike>();

// The state has it first, whichever of the two hears the push before the other.
const PushCommand levelUp(Push::lordLevel, [](const Value&) { after(nullptr, 0, celebrateLevels); });
}  // namespace

// Queues one popup for each waiting level, but the level itself is taken only when a popup is
// built. With 7 and 8 waiting, the first shows 7 and the second 8. If this runs twice before they
// are shown, the surplus entries find the queue empty and yield nullptr, which is why each looks
// again.
void celebrateLevels() {
    for (size_t i = 0; i < userProxy.levelReward.size(); ++i)
        celebrate([] { return userProxy.levelReward.empty() ? nullptr : cls::PopupLevelUp.show(); });
}
