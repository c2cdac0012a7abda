// The contests of lords and of alliances: five stages, each with its own way to earn points.
#include "activity/panel.h"
#include "engine/listview.h"
#include "model/allianceevent.h"
#include "ui/cells/countdown.h"
#include "ui/cells/tabs.h"
#include "ui/doors/events.h"
#include "ui/format.h"

using proxy::allianceEventProxy, proxy::eventProxy;

// The bands of rank rewards stand in one text, split by '|'; what comes before the first bar is
// the reward of the best band.
static Value firstBand(const Value& row) {
    std::string_view bands = row["rankreward1"].view();
    return Cell::cut(bands, '|');
}

// Whole-number division cuts to tenths of a percent, so the share can't read 100 before the target
// is reached: 9999 of 10000 gives 999, then 99.9. A score at or past the target skips the
// division, which also covers a target of 0.
static std::string shareOf(int64_t score, int64_t target) {
    return percentText(score >= target ? 100 : double(score * 1000 / target) / 10);
}

namespace {
// The flag picks the proxy, the tables, the message prefix and the texts at compile time; the rest
// is the same for both contests.
template <bool ofAlliances>
class Contest : public ActivityPanel {
public:
    explicit Contest(Activity& activity) : ActivityPanel(activity, "layout/Contest.csb") {
        layout.find("running").setVisible(false);
        layout.find("ahead").setVisible(false);
        // Runs once the tables of stages and prizes are there, since both parts of the layout read
        // them. With no stage running, the announcement appears at once; load() then decides with
        // fresh scores which part stays.
        auto show = on(this, [this] {
            if (!event().getStage()) showAhead();
            load();
        });
        if constexpr (ofAlliances) eventProxy.initGuildLimitComp(show);
        else eventProxy.initLimitComp(show);
    }

private:
    enum Section { Score, StageRank, TotalRank };

    // The state of the contest lies in a proxy of its own for each kind, while the tables of both
    // lie in eventProxy.
    static auto& event() {
        if constexpr (ofAlliances) return allianceEventProxy;
        else return eventProxy;
    }
    // Stages count from 1 and rows from 0, so stage 3 reads row 2. Call it only while a stage
    // runs: stage 0 would ask for row -1.
    static Value stageRow() {
        return (ofAlliances ? eventProxy.tempAlliLimitedComp : eventProxy.tempLimitedComp)[event().getStage() - 1];
    }
    static Value prizes() {
        return (ofAlliances ? eventProxy.tempAlliLimitedCompReward : eventProxy.tempLimitedCompReward)[0];
    }
    // "Event_Get_Score" for lords becomes "Alliance_Event_Get_Score" for alliances.
    static std::string message(std::string_view name) {
        return fmt::format("{}{}", ofAlliances ? "Alliance_" : "", name);
    }

    // While no stage runs, the proxy's end time is the moment the contest begins, so both the head
    // and the countdown run towards it. It may be called twice, as it only sets things anew.
    void showAhead() {
        layout.find("ahead").setVisible(true);
        setTexts(layout, {{"txt_about", ofAlliances ? 4301002 : 105809}});
        showTimes(0, event().getEventEndTime());
        countdown(layout.find<Text>("txt_begins"),
            {.end = event().getEventEndTime(), .write = [](int64_t left) { return text(105855, clockText(left)); }});
        showItems(layout.find("list_prizes"), itemsOf(firstBand(prizes())));
    }

    void load() {
        submit({.message = message("Event_Get_Score"),
            .success = [](const Value& reply) { event().setScores(reply); },
            .screen = on(this, [this](const Value& reply) {
                // A reply from the very turn of a stage may still hold the old one, so it is asked
                // for again a moment later instead of being shown. The server's time comes in
                // milliseconds.
                if (hasJustPassed(reply["eventScoreNextStageBeginTime"].num() / 1000))
                    after(this, 1, [this] { load(); });
                else event().getStage() ? show() : showAhead();
            })});
    }

    // Adds rows and tabs without clearing any, so it may run only once for a panel; load() calls
    // itself again only where it hasn't shown anything.
    void show() {
        layout.find("ahead").setVisible(false);
        layout.find("running").setVisible(true);
        // The dates are those of the whole contest, while the countdown runs to the end of the
        // present stage.
        showTimes(
            activity.beginTime, activity.closeTime ? activity.closeTime : activity.endTime, event().getEventEndTime());
        const Value stage = stageRow();
        for (int each = 1; each <= 5; ++each) {
            auto& mark = layout.find<Image>(fmt::format("stage_{}", each));
            const bool isNow = each == event().getStage();
            mark.setPicture(isNow ? "ui/kit/row_selected.png" : "ui/kit/row_light.png");
            setTexts(mark, {{"txt_stage", text(109489) + std::to_string(each)}});
        }
        setTexts(layout, {{"txt_theme", int(stage["name"].num())}});
        addTargets(stage);
        addRanks(stage, 105821, true);
        addRanks(prizes(), 105822, false);
        // The order of the names gives the tabs the numbers of Section. onChoose is set before the
        // first choice, so that choice fills "txt_own" too.
        for (auto* name : {"btn_score", "btn_stage", "btn_total"}) tabs.add(layout.find<Button>(name));
        tabs.onChoose = [this](int section) { turnTo(Section(section)); };
        tabs.choose(Score);
        setTaps(layout, {{"btn_points", [stage] { cls::LayerListView.show(stage["quest"].text()); }},
                            {"btn_stages", [this] { openRanks("Event_Get_Stage_Rank", cls::PopupEventStageRank); }},
                            {"btn_past", [this] { openRanks("Event_Get_Total_Rank", cls::PopupEventLordRank); }}});
    }

    // The points that earn a reward, as the server sends it.
    void addTargets(const Value& stage) {
        // Scores are split by ',' and rewards by ';', and the two go in step: the second score
        // takes the second reward. The scores alone decide how many rows there are.
        std::string_view scores = stage["scores"].view(), rewards = stage["rewards"].view();
        while (!scores.empty()) {
            const int64_t target = toNumber(Cell::cut(scores, ','));
            list.addRow<ClaimRow>(Claim{.title = text(109490) + number_format(target),
                .progress = text(109423) + ": " + shareOf(event().score, target),
                .rewards = itemsOf(Value(Cell::cut(rewards, ';')))});
        }
    }

    void addRanks(const Value& row, int title, bool ofStage) {
        list.addRow<ClaimRow>(Claim{.title = text(title),
            .progress = text(105828, 1),
            .rewards = itemsOf(firstBand(row)),
            .go = [ofStage] { cls::PopupEventReward.show(ofAlliances, ofStage); },
            .goTitle = text(102162)});
    }

    // A place of 0 or less means not ranked yet and shows a text instead of a number.
    void turnTo(Section section) {
        const int place = section == StageRank ? event().stageRank : event().totalRank;
        const std::string rank =
            text(ofAlliances ? 105756 : 105816) + ": " + (place > 0 ? number_format(place) : text(105757));
        const std::string score = (ofAlliances ? text(122039) + ": " : text(133200)) + number_format(event().score);
        setTexts(layout, {{"txt_own", section == Score ? score : rank}});
        // Holds only for three targets: they take rows 0 to 2, the stage's ranks row 3 and the
        // total ranks row 4, in the order in which show() adds them.
        constexpr int FIRST[] = {0, 3, 4};  // rows of the sections
        list.scrollToRow(FIRST[section], 0.3);
    }

    // The door is kept by reference until the reply comes, so pass only the lasting cls objects. A
    // reply with "rankInfo" holds the total ranks; without it, the whole reply is the list of the
    // stage.
    template <class Door>
    void openRanks(const char* name, const Door& door) {
        submit({.message = message(name),
            .success =
                [](const Value& reply) {
                    if (reply["rankInfo"]) event().historyLordRank = reply["rankInfo"];
                    else event().stageLordRank = reply;
                },
            .screen = on(this, [&door](const Value&) { door.show(ofAlliances); })});
    }

    ListView& list = layout.find<ListView>("list");
    Tabs tabs;
};
const PanelFor<Contest<false>> lords(50000);
const PanelFor<Contest<true>> alliances(60000);
}  // namespace
