// What the ranked events list: deeds that earn points, the best of each stage and of past events, and the prizes.
#include "event/contests.h"
#include "tables/offers.h"
#include "ui/cells/claimrow.h"
#include "ui/cells/countdown.h"
#include "ui/cells/prizes.h"
#include "ui/cells/rankrow.h"
#include "ui/doors/events.h"
#include "ui/format.h"
#include "ui/popups/listpopup.h"

// --- Deeds

std::unique_ptr<Node> scoreRule(int code) {
    // A code that the table lacks still gives a row, with its texts unset, so callers need no test
    // for null.
    auto row = std::make_unique<FormNode>("layout/Node_EventEarnPointsItem.csb");
    if (auto* rule = config::tempScore.find(code))
        setTexts(*row, {{"txt_name", rule->name.id}, {"txt_points", number_format(rule->points)}});
    return row;
}

namespace {
class LayerListView : public ListPopup {
public:
    // Cell::cut() takes the part before the next comma off the front of `rules`, and the loop ends
    // when nothing is left. "3,7" makes two rows, for the codes 3 and 7; an empty text makes none.
    explicit LayerListView(std::string_view rules) : ListPopup(105820) {
        while (!rules.empty()) list.addRow(scoreRule(int(toNumber(Cell::cut(rules, ',')))));
        tellNone();
        fit();
    }
};
const bool showsRules = cls::LayerListView.opens<LayerListView>();

// --- Rankings

class RankingPopup : public ListPopup {
protected:
    using ListPopup::ListPopup;

    void addRanking(const std::string& title, const Value& best) {
        constexpr int PLACES = 10;
        addHeading(title);
        // Ten rows are added however many entries `best` has. Places count from 1 and entries from
        // 0, hence the -1.
        for (int place = 1; place <= PLACES; ++place) {
            const Value entry = best[place - 1];
            const std::string name = lordName(entry["guildShortName"].text(), entry["name"].text());
            list.addRow<RankRow>(Rank{.place = place, .name = name}, WIDTH);
        }
    }
};

// Reads the ranking from the shared contest state and asks for nothing itself.
// Contest::openStageRanks() stores the reply there before it shows this popup.
class PopupEventStageRank : public RankingPopup {
public:
    explicit PopupEventStageRank(bool ofAlliances) : RankingPopup(105825) {
        const Contest& contest = contestOf(ofAlliances);
        // Lists the stages before the running one. In stage 3 these are stageRank1 and stageRank2;
        // in stage 1, or with no stage, there are none.
        for (int stage = 1; stage < contest.state.getStage(); ++stage)
            addRanking(text(105826, stage), contest.state.stageLordRank[fmt::format("stageRank{}", stage)]);
        tellNone();
    }
};

// Takes historyLordRank from the contest state, where Contest::openTotalRanks() puts it before
// this popup opens. Each past event gets a heading with its time and ten places.
class PopupEventLordRank : public RankingPopup {
public:
    explicit PopupEventLordRank(bool ofAlliances) : RankingPopup(contestOf(ofAlliances).texts.champions) {
        for (Value past : contestOf(ofAlliances).state.historyLordRank)
            addRanking(fmt::format("{} · {}", text(105827), past["time"].text()), past["info"]);
        tellNone();
    }
};

const bool ranks =
    cls::PopupEventStageRank.opens<PopupEventStageRank>() && cls::PopupEventLordRank.opens<PopupEventLordRank>();

// --- Prizes

class PopupEventReward : public ListPopup {
public:
    PopupEventReward(bool ofAlliances, bool ofStage)
        : ListPopup(ofStage ? contestOf(ofAlliances).texts.stagePrizes : contestOf(ofAlliances).texts.finalPrizes) {
        const Contest& contest = contestOf(ofAlliances);
        // The stage or the whole is read after loading, when the tables are here. The contest may
        // be captured by reference, as it lasts as long as the program.
        contest.load(
            on(this, [this, &contest, ofStage] { show((ofStage ? contest.stage() : contest.whole()).prizes); }));
    }

private:
    void show(const std::vector<std::vector<Reward>>& bands) {
        for (int i = 0; i < int(bands.size()); ++i) {
            // The first ten bands stand for one place each, the later ones for ten. Index 9 is
            // place 10, index 10 gives 11 to 20, and index 18 gives 91 to 100. This holds only if
            // the band for 11 to 20 sits at index 10, which readStage() sees to.
            const int first = i < 10 ? i + 1 : (i - 9) * 10 + 1;
            addPrizes(list, {{placesOf(first, i < 10 ? first : first + 9), itemsOf(bands[size_t(i)])}});
        }
        tellNone();
    }
};
const bool tellsPrizes = cls::PopupEventReward.opens<PopupEventReward>();

// A reward, and the button that its state gives it.
class PopupCommonReward : public ListPopup {
public:
    explicit PopupCommonReward(const Claim& claim) : ListPopup(claim.title) {
        addGoods(list, claim.rewards);
        const bool isTaken = claim.state == Claim::Taken, isReady = claim.state == Claim::Ready;
        // Copies the function out of the claim, which is passed by reference and need not last
        // until the tap. The popup closes before the reward is taken.
        auto take = [this, take = claim.claim] {
            close();
            take();
        };
        // Three cases: a taken reward has a disabled button, a ready one is claimed, and any other
        // leads to where it can be earned.
        addButton(isTaken   ? text(101226)
                  : isReady ? text(133005)
                            : claim.goTitle,
            isReady ? take : claim.go)
            .setEnabled(!isTaken);
        fit();
    }
};
const bool tellsReward = cls::PopupCommonReward.opens<PopupCommonReward>();

// --- Between two events

class PopupEventPrepare : public FormPopup {
public:
    // Reads the prizes at once, so the contest's tables must be loaded before; Contest::open()
    // does this. The end time of the state is here the time left until the event begins.
    explicit PopupEventPrepare(bool ofAlliances) : FormPopup("layout/Layer_EventPrepare.csb") {
        const Contest& contest = contestOf(ofAlliances);
        setTexts(layout, {{"txt_title", contest.texts.title}, {"txt_about", contest.texts.description}});
        countdown(layout.find<Text>("txt_time"), {.end = contest.state.getEventEndTime(), .write = [](int64_t left) {
                                                      return text(105855, clockText(left));
                                                  }});
        showItems(layout.find("prizes"), prizes(contest), true);
    }

private:
    static Items prizes(const Contest& contest) {
        const auto bands = contest.whole().prizes;
        // Without bands three general items stand in for the first place's prize.
        Items items =
            bands.empty() ? Items{itemOf("gold"), itemOf("allihonor"), itemOf("alliscore")} : itemsOf(bands[0]);
        // Cuts or pads to three before "more" is added, so there are four items in the end. Five
        // prizes become the first three and "more"; in the other order "more" would be cut off.
        items.resize(3);
        items.push_back(itemOf("more"));
        items.back().name = text(102162);
        return items;
    }
};
const bool tellsStart = cls::PopupEventPrepare.opens<PopupEventPrepare>();
}  // namespace
