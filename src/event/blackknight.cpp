// The Black Knight's event: what the player and his alliance have scored, and what stages and ranks bring.
#include "engine/layout.h"
#include "engine/place.h"
#include "event/knight.h"
#include "link/request.h"
#include "model/system.h"
#include "ui/cells/countdown.h"
#include "ui/cells/items.h"
#include "ui/cells/rankrow.h"
#include "ui/cells/tabs.h"
#include "ui/doors/events.h"
#include "ui/format.h"
#include "ui/popups/alert.h"
#include "ui/popups/listpopup.h"
#include "ui/popups/toast.h"
#include "ui/recall.h"

constexpr const char* FILE_NAME = "layout/Layer_RuinTrialRewards.csb";
constexpr int ALLIANCE_RANK = 109036, LORD_RANK = 109037;

// Gold comes as one kind of purse: the largest that the amount fills without a rest.
Items knightReward(const Value& rewards, const Value& id) {
    // The order matters: the loop stops at the first worth that divides the amount, so the larger
    // must come first. 600 leaves a rest with 1000 but none with 200, which gives three of 200365;
    // 250 gives five of 200363. An amount that 5 does not divide adds no purse.
    static constexpr std::pair<int, int> PURSES[] = {
        {1000, 200366}, {200, 200365}, {100, 200364}, {50, 200363}, {20, 200362}, {10, 200361}, {5, 200360}};
    const Value reward = rewards[id.text()];
    Items items;
    // An amount of zero adds no entry, here and for the two kinds of points below.
    if (const int64_t gold = reward["gold"].num())
        for (auto [worth, code] : PURSES)
            if (gold % worth == 0) {
                items.push_back(goodsItem(code, gold / worth));
                break;
            }
    for (auto* kind : {"honor", "alliance_point"})
        if (const int64_t amount = reward[kind].num()) items.push_back(itemOf(kind, amount));
    // "item" and "num" are parallel lists: the code at one index belongs to the amount at the same
    // index.
    for (int i = 0; i < int(reward["item"].size()); ++i)
        items.push_back(goodsItem(int(reward["item"][i].num()), reward["num"][i].num()));
    return items;
}

// Sorts copies by the number in "id" and leaves the entries as they are. As numbers 9 comes before
// 10, which an order by text would turn round. Entries with equal ids may come out in either
// order.
std::vector<Value> byId(const Value& entries) {
    std::vector<Value> sorted;
    for (Value each : entries) sorted.push_back(each);
    std::ranges::sort(sorted, {}, [](auto& each) { return each["id"].num(); });
    return sorted;
}

static void addRank(ListView& list, int title, int place, const Items& reward) {
    Node& row = list.addRow(Layout::loadPart(FILE_NAME, "rank"));
    setTexts(row, {{"txt_rank", text(title) + number_format(place)}});
    showItems(row.find("list"), reward, true);
}

namespace {
class BlackRewardListLayer : public ListPopup {
public:
    explicit BlackRewardListLayer(int title) : ListPopup(title) {}

    // Places are counted from 1 along the sorted tiers; the id gives just the order and is not
    // shown. Each tier names its reward by a key into `rewards`.
    void showRewards(const Value& rewards, const Value& tiers, int title) {
        int place = 0;
        for (auto& tier : byId(tiers)) addRank(list, title, ++place, knightReward(rewards, tier["reward"]));
        tellNone();
        fit();
    }

    // Days and ranks stay in the order of the reply. The time is divided by 1000 before it is
    // formatted, while the rest of the row is taken as sent.
    void showHistory(const Value& past) {
        for (Value each : past) {
            addHeading(SystemProxy::formatDate2(each["time"].num() / 1000));
            for (Value rank : each["rankList"]) {
                list.addRow<RankRow>(
                    Rank{int(rank["rank"].num()), rank["name"].text(), number_format(rank["score"].num())}, WIDTH);
            }
        }
        tellNone();
        fit();
    }
};

// Needs two replies, the scores and the offer, which may come in either order. Each one is stored
// and then calls show(), which draws nothing until both are here.
class BlackKnightLayer : public FormPopup {
public:
    explicit BlackKnightLayer(int64_t end) : FormPopup(FILE_NAME), page(layout.find("pages").add<ListView>()) {
        // With an end that has passed no countdown starts, and the label keeps what the layout
        // gives it.
        if (end > proxy::now())
            countdown(layout.find<Text>("txt_time"),
                {.end = end, .write = [](int64_t left) { return text(109030, clockText(left)); }});
        // The order of the names fixes the numbers of the tabs, and these must agree with Page: 0
        // for stages, 1 for alliances, 2 for lords.
        for (auto* name : {"btn_stages", "btn_alliances", "btn_lords"}) tabs.add(layout.find<Button>(name));
        // A change of tab empties the page before it is filled; a new reply for the same tab goes
        // to show() without that.
        tabs.onChoose = [this](int) {
            page.clear();
            show();
        };
        page.setGap(8);
        page.setPlacement({{.size = Length{0, 1}}, {.size = Length{0, 1}}});
        recall(this, "CS_GET_BLACK_KNIGHT_SCORE", [this](const Value& reply) { scores = reply, show(); });
        recall(this, "CS_GET_BLACK_KNIGHT_REWARDS", [this](const Value& reply) { offer = reply, show(); });
    }

private:
    // The lords' tab has the number 2 and no name here: show() takes whatever is neither Stages
    // nor Alliances for it.
    enum Page { Stages, Alliances };  // then the lords

    void show() {
        if (!scores || !offer) return;
        // The first time both replies are here no tab is chosen yet. Choosing one leads through
        // onChoose back to show(), which then finds a tab and fills the page, so this call must
        // end here.
        if (tabs.chosen() < 0) return tabs.choose(Stages);
        page.refill([this] { tabs.chosen() == Stages ? addStages() : addRanks(tabs.chosen() == Alliances); });
    }

    void addScores(int first, const Value& firstValue, int second, const Value& secondValue) {
        Node& row = page.addRow(Layout::loadPart(FILE_NAME, "scores"));
        setTexts(row, {{"txt_first", fmt::format("{}: {}", text(first), number_format(firstValue.num()))},
                          {"txt_second", fmt::format("{}: {}", text(second), number_format(secondValue.num()))}});
        setTaps(row, {{"btn_help", [] { Alert::showAddHelp(text(109042)); }}});
    }

    // A stage counts as reached when both the player's score and the alliance's are at least its
    // marks. With marks of 500 and 10000 and scores of 500 and 9000, the player's mark gets its
    // tick, the alliance's does not, and the heading takes text 109039.
    void addStages() {
        addScores(105815, scores["score"], 115815, scores["unionScore"]);
        int number = 0;
        for (auto& stage : byId(offer["monsterSiegeRewardItems"])) {
            const int64_t own = stage["member_kill"].num(), alliance = stage["alliance_kill"].num();
            const bool hasOwn = scores["score"].num() >= own, hasAlliance = scores["unionScore"].num() >= alliance;
            Node& row = page.addRow(Layout::loadPart(FILE_NAME, "stage"));
            setTexts(row, {{"txt_stage", fmt::format("{}{}: {}", text(109038), ++number,
                                             text(hasOwn && hasAlliance ? 4300139 : 109039))},
                              {"txt_own", fmt::format("{}: {}", text(109040), number_format(own))},
                              {"txt_alliance", fmt::format("{}: {}", text(109041), number_format(alliance))}});
            if (hasOwn) row.find<Image>("img_own").setPicture("ui/kit/yes.png");
            if (hasAlliance) row.find<Image>("img_alliance").setPicture("ui/kit/yes.png");
            showItems(row.find("list"), knightReward(offer["monsterRewardItems"], stage["reward"]), true);
        }
    }

    // Serves both rankings: the flag picks the scores on top, the tiers and the title of the rows.
    void addRanks(bool areAlliances) {
        areAlliances ? addScores(105003, scores["unionScore"], 109045, scores["unionRank"])
                     : addScores(105815, scores["score"], 105816, scores["rank"]);
        const Value tiers = offer[areAlliances ? "monsterSiegeUnionRankRewardItems" : "monsterSiegeRankRewardItems"];
        const int title = areAlliances ? ALLIANCE_RANK : LORD_RANK;
        // The page shows the reward of the first place alone; the full list is behind btn_rewards.
        // The test for size guards the [0], as an empty list has no first tier.
        if (tiers.size() > 0)
            addRank(page, title, 1, knightReward(offer["monsterRewardItems"], byId(tiers)[0]["reward"]));
        Node& buttons = page.addRow(Layout::loadPart(FILE_NAME, "buttons"));
        // The tiers and the title are captured as copies, because the tap comes after this method
        // has returned. The rewards are read from `offer` at the time of the tap.
        setTaps(buttons,
            {{"btn_rewards",
                 [this, tiers, title] {
                     showPopup<BlackRewardListLayer>(105055).showRewards(offer["monsterRewardItems"], tiers, title);
                 }},
                {"btn_pastAlliances", [] { showPast("CS_GET_BLACK_KNIGHT_UNION_SCORE_RANKLIST_HISTORY", 109043); }},
                {"btn_pastLords", [] { showPast("CS_GET_BLACK_KNIGHT_SCORE_RANKLIST_HISTORY", 109044); }}});
    }

    // Static, so the answer uses nothing of the layer that asked; the reply is bound to the scene
    // that runs at the time of asking. A reply without a list of rankings ends in a toast and
    // opens no popup.
    static void showPast(const char* message, int title) {
        Alert::showLoading();
        Request::send(message, {}, {.screen = on(director().running(), [title](const Value& reply) {
            const Value past = reply["rankLists"];
            if (!past.isList()) return Toast::show(text(4300034));
            showPopup<BlackRewardListLayer>(title).showHistory(past);
        })});
    }

    // A reference to the list that the constructor adds under "pages"; the layer itself does not
    // hold the node.
    ListView& page;
    Tabs tabs;
    // Both are empty until their replies come, and show() takes an empty one as not yet here.
    Value scores, offer;
};
const bool opened = cls::BlackKnightLayer.opens<BlackKnightLayer>();
}  // namespace
