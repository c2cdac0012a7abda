// A ranked event while a stage runs: how the player stands, what earns points, and what they bring.
#include "engine/bars.h"
#include "engine/layout.h"
#include "engine/listview.h"
#include "event/contests.h"
#include "ui/cells/countdown.h"
#include "ui/cells/items.h"
#include "ui/doors/events.h"
#include "ui/format.h"
#include "ui/popups/toast.h"

namespace {
constexpr auto FILE_NAME = "layout/Layer_EventStageRank.csb";

// The frame can be replaced by a derived popup, as PopupDailyEvent does; the sections inside still
// come from FILE_NAME.
class PopupLimitedEvent : public FormPopup {
public:
    explicit PopupLimitedEvent(bool ofAlliances, std::string_view frame = FILE_NAME)
        : FormPopup(frame), contest(contestOf(ofAlliances)), list(layout.find<ListView>("list")) {
        // The stage's line is emptied until the tables are loaded, since its name comes from them.
        setTexts(layout, {{"txt_title", contest.texts.title}, {"txt_stage", ""}});
        contest.load(on(this, [this] { show(); }));
    }

private:
    void show() {
        const RankedEvent& state = contest.state;
        // Read once and kept, so that the sections share one set of targets and prizes. It takes
        // the table's row at getStage() - 1 and so needs a running stage, which Contest::open()
        // checks before it opens this popup.
        stage = contest.stage();
        setTexts(layout,
            {{"txt_stage", fmt::format("{} {}", text(105835, state.getStage(), Contest::STAGES), text(stage.name))}});
        // The order of these four sections is the order of the rows: targets 0, ways 1, stage
        // prizes 2, final prizes 3. The last argument of addJump() is such a row number and must
        // change with them.
        addTargets();
        addWays();
        addPrizes(contest.texts.stagePrizes, 105837, stage.prizes, true);
        addPrizes(contest.texts.finalPrizes, 105838, contest.whole().prizes, false);
        addJump("btn_score", 105815, state.score, 0);
        addJump("btn_stage_rank", 105839, state.stageRank, 2);
        addJump("btn_total_rank", 105840, state.totalRank, 3);
        mark(layout.find("btn_score"));
    }

    Node& addSection(const char* part, int title, int help) {
        Node& section = list.addRow(Layout::loadPart(FILE_NAME, part));
        setTexts(section, {{"txt_heading", title}});
        setTaps(section, {{"btn_help", [help] { Toast::showModal(text(help)); }}});
        return section;
    }

    void addTargets() {
        Node& section = addSection("targets", contest.texts.targets, 105844);
        // The label is written by the contest itself, from the same end that the countdown has.
        // When the stage ends the popup closes, as its targets and prizes no longer hold.
        countdown(section.find<Text>("txt_time"), {.end = contest.state.getEventEndTime(),
                                                      .write = [this](int64_t) { return contest.timeLeft(); },
                                                      .ended = [this] { close(); }});
        section.find<Bar>("bar").setPercent(progress());
        // The layout is filled for three targets at most. A target without a reward at its index
        // still shows its score.
        for (size_t i = 0; i < std::min<size_t>(3, stage.scores.size()); ++i) {
            Node& target = section.find(fmt::format("target_{}", i + 1));
            setTexts(target, {{"txt_score", number_format(stage.scores[i])}});
            if (i < stage.rewards.size()) showItems(target.find("reward"), {itemOf(stage.rewards[i])}, true);
        }
    }

    // A third of the bar for each target, whatever the way to it.
    float progress() const {
        // Each stretch between two targets gives up to 33. With targets 100, 300 and 600 and a
        // score of 200, the first gives 33, the second half of 33 and the third 0, together 49.5.
        // The clamp keeps stretches not yet begun at 0.
        float percent = 0;
        int64_t from = 0;
        for (int64_t target : stage.scores) {
            // Targets must rise. One that does not would make the divisor below zero or negative,
            // so counting stops there.
            if (target <= from) break;
            percent += 33 * std::clamp(float(contest.state.score - from) / float(target - from), 0.f, 1.f);
            from = target;
        }
        // Three full thirds make 99, which is what a score equal to the last target gives; a
        // higher score fills the bar.
        return contest.state.score > from ? 100 : percent;
    }

    void addWays() {
        Node& section = addSection("ways", 105820, 105831);
        // scoreRule() returns an owned row, which passes to the section.
        for (int code : stage.quest) section.add(scoreRule(code));
    }

    void addPrizes(int title, int help, const std::vector<std::vector<Reward>>& prizes, bool ofStage) {
        Node& section = addSection(ofStage ? "stage_prizes" : "final_prizes", title, help);
        setTexts(section, {{"txt_place", text(105828, 1)}, {"btn_prizes", title}});
        // The first band is the prize of the first place; the button opens the full list. Without
        // bands the place for prizes stays as the layout has it.
        if (!prizes.empty()) showItems(section.find("prizes"), itemsOf(prizes[0]));
        setTaps(
            section, {{"btn_prizes", [this, ofStage] { cls::PopupEventReward.show(contest.isOfAlliances, ofStage); }}});
        // The rankings of stages and of past events hang on the final prizes alone, so a stage's
        // section ends here.
        if (ofStage) return;
        setTexts(section, {{"btn_history", contest.texts.history}});
        setTaps(section, {{"btn_stages", [this] { contest.openStageRanks(); }},
                             {"btn_history", [this] { contest.openTotalRanks(); }}});
    }

    // The three figures lead to where they are told.
    void addJump(const char* name, int title, int64_t value, int section) {
        auto& button = layout.find<Button>(name);
        setTexts(button, {{"txt_name", title}, {"txt_value", number_format(value)}});
        // Captures the button by reference, which the layout holds along with this handler.
        button.onTap([this, &button, section] {
            mark(button);
            list.scrollToRow(section, 0.3);
        });
    }
    void mark(const Node& chosen) {
        for (auto* name : {"btn_score", "btn_stage_rank", "btn_total_rank"}) {
            Node& button = layout.find(name);
            // Tells the chosen button by its address, not its name: it is fully opaque and the
            // other two are dimmed to 150.
            button.setOpacity(&button == &chosen ? 255 : 150);
        }
    }

    // Refers to the shared contest, so the score is read live, while `stage` below is a copy made
    // in show().
    const Contest& contest;
    ContestStage stage;
    ListView& list;
};

// The lords' contest as the older list of events opens it: in tabs.
struct PopupDailyEvent : PopupLimitedEvent {
    PopupDailyEvent() : PopupLimitedEvent(false, "layout/Layer_DailyEvent.csb") {}
};
// The second popup is registered only if the first call returns true, as && stops at a false.
const bool opened = cls::PopupLimitedEvent.opens<PopupLimitedEvent>() && cls::PopupDailyEvent.opens<PopupDailyEvent>();
}  // namespace
