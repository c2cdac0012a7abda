// The lord's achievements. Each has grades, and each grade brings gold.
#include "engine/bars.h"
#include "engine/listview.h"
#include "link/request.h"
#include "model/missions.h"
#include "ui/doors/lord.h"
#include "ui/effects/winnings.h"
#include "ui/format.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::honorProxy;

namespace {
constexpr const char* LAYOUT = "layout/Scene_Honor.csb";

// One row of the list. refresh() reads the state from honorProxy each time, so after a claim it is
// enough to call it again.
class AchievementItem : public FormNode {
public:
    explicit AchievementItem(const AchievementRow& row) : FormNode(LAYOUT, "achievement"), row(row) {
        setName(fmt::format("achievement_{}", row.code));
        setTexts(*this, {{"txt_title", int(row.type)}});
        setTaps(*this, {{"btn_claim", [this] { claim(); }, "sound31"}});
        refresh();
    }

private:
    void refresh() {
        const Achievement* held = honorProxy.getAchievement(row.code);
        if (!held) return;
        const bool isComplete = held->step == Achievement::COMPLETE, isReady = held->step == Achievement::READY;
        // `level` counts the grades claimed, so it is also the index of the next one. With three
        // grades, level 1 shows index 1, and level 3 is held at 2. The table must give at least
        // one reward, or the subtraction would wrap around.
        const size_t grade = std::min(size_t(held->level), row.reward.size() - 1);
        const auto& goal = row.description[grade];
        setTexts(*this,
            {{"txt_goal", text(goal.text, number_format(goal.value))}, {"txt_reward", text(115169, row.reward[grade])},
                {"txt_progress", shareText(held->num, goal.value)}});
        // 30 of 40 gives 75; a goal of 0 is taken as 1, to avoid dividing by zero.
        find<Bar>("bar_progress").setPercent(100 * float(held->num) / float(std::max(goal.value, 1)));
        // While under way, the progress and the reward show; when ready, the reward, the done mark
        // and the button; when complete, the done mark alone.
        find("progress").setVisible(!isReady && !isComplete);
        find("reward").setVisible(!isComplete);
        find("done").setVisible(isComplete || isReady);
        find("btn_claim").setVisible(isReady);
        showStars(held->level, isReady);
    }

    // Up to five stand side by side. The one to claim next blinks.
    void showStars(int level, bool isReady) {
        constexpr int STARS = 5;
        const bool areMany = level >= STARS;
        find("stars").setVisible(!areMany);
        find("many").setVisible(areMany);
        // Level 5 of eight grades reads "X 6", the grade in hand; at level 8 it stays "X 8".
        setTexts(*this,
            {{"txt_stars", fmt::format("X {}", std::min(level + 1, int(row.reward.size())))}});  // the grade shown
        for (int star = 1; star <= STARS; ++star) {
            // Level 2 and ready: stars 1 and 2 are lit, 3 is lit and blinks, 4 and 5 are off.
            const bool isNext = isReady && star == level + 1;
            showStar(find<Image>(fmt::format("img_star_{}", star)), star <= level || isNext, isNext);
        }
        showStar(find<Image>("img_star"), true, isReady);
    }
    static void showStar(Image& star, bool isOn, bool blinks) {
        star.setPicture(isOn ? "ui/kit/star_on.png" : "ui/kit/star_off.png");
        // A row is refreshed more than once, and an earlier blink might otherwise go on or leave
        // the star half faded.
        star.stopActions();
        star.setOpacity(255);
        if (blinks) star.run(forever(sequence(fadeOut(0.5), fadeIn(0.5))));
    }

    void claim() {
        auto& button = find<Button>("btn_claim");
        // Off until `finished`, so a second tap can't claim the same grade while the first is on
        // its way.
        button.setEnabled(false);
        // Read before sending: applyReply runs ahead of `screen` and may change the level, but the
        // winnings shown must be those of the grade claimed. The button shows only for a held
        // achievement, so the pointer is not null.
        const int level = honorProxy.getAchievement(row.code)->level;
        Request::send("Achievement_Complete", {{"achievementCode", row.code}, {"level", level}},
            {.success = applyReply,
                .screen = on(this,
                    [this, level](const Value&) {
                        showWinnings({itemOf("gold", row.reward[size_t(level)])});
                        turn();
                    }),
                .finished = on(this, [&button] { button.setEnabled(true); })});
    }

    // The texts change while the card is scaled to no width, so the player doesn't see them jump.
    void turn() {
        find("card").run(sequence(eased(ease::backIn, scaleTo(0.2, 1, 0)), call([this] { refresh(); }),
            eased(ease::backOut, scaleTo(0.2, 1, 1))));
    }

    // A reference into the table, which must outlive the row.
    const AchievementRow& row;
};

class SceneHonor : public Screen {
public:
    SceneHonor() : Screen(LAYOUT, 137071, {.closesAll = true}) {
        setTaps(layout, {{"btn_medals", [] { Toast::show(text(4000109)); }}});
        honorProxy.load(on(this, [this] { fill(); }));
    }

private:
    void fill() {
        auto& list = layout.find<ListView>("list");
        // Two passes put what can be claimed on top and keep the table's order within each group.
        // Achievements that honorProxy doesn't hold are left out. A row stays in its place after a
        // claim.
        for (bool ready : {true, false})
            for (auto* row : HonorProxy::getAchievement())
                if (auto* held = honorProxy.getAchievement(row->code);
                    held && (held->step == Achievement::READY) == ready)
                    list.addRow<AchievementItem>(*row);
    }
};
}  // namespace

static const bool opened = cls::SceneHonor.opens<SceneHonor>();
