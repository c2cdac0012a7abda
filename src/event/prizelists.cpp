// What the Black Knight, the world bosses and the matrix challenge pay out. The server does so by itself.
#include "event/knight.h"
#include "tables/offers.h"
#include "ui/cells/prizes.h"
#include "ui/doors/events.h"
#include "ui/format.h"
#include "ui/popups/listpopup.h"

namespace {
constexpr int RANK_PRIZES = 105760, REACHED = 4300139;

// Keys are sorted by number first, so 30 comes before 200, which plain text order would turn
// round. The text is the second part of the key: kinds that yield the same number stay apart, and
// itemOf gets the kind as it was sent.
Items byCode(const Value& goods) {
    std::map<std::pair<int64_t, std::string>, int64_t> sorted;  // gold and honour stand first
    for (auto [kind, count] : goods.members()) sorted[{toNumber(kind), std::string(kind)}] = count.num();
    Items items;
    for (auto& [kind, count] : sorted) items.push_back(itemOf(kind.second, count));
    return items;
}

class PopupWorldBossReward : public ListPopup {
public:
    // The reply is copied into the tab callback, since tabs can be changed long after the
    // constructor has returned. Tabs count from 1 and each fills the list from its own part of the
    // reply, so changing them needs no new request.
    explicit PopupWorldBossReward(const Value& reply) : ListPopup(102139) {
        addTabs({122234, 122235, RANK_PRIZES}, 1, [this, reply](int tab) {
            if (tab == 1) addDamages(reply["damageRewardList"], reply["myDamage"].num());
            if (tab == 2) addPrizes(list, {{text(122235), byCode(reply["lastReward"])}});
            if (tab == 3) addRanks(reply["rankRewardList"]);
            tellNone();
        });
    }

private:
    void addDamages(const Value& steps, int64_t own) {
        for (Value step : steps) {
            const int64_t damage = step["damage"].num(9999);
            addPrizes(list, {{.title = fmt::format("{}: {}", text(122237), number_format(damage)),
                                .items = byCode(step["reward"]),
                                .mark = damage < own ? text(REACHED) : ""}});
        }
    }
    void addRanks(const Value& ranks) {
        for (Value rank : ranks) {
            // An entry names either one place or a span. A rank of 0 stands for the span, whose
            // title comes from minRank and maxRank, and the entry is then passed on with place 0.
            const int place = int(rank["rank"].num());
            addPrizes(list, {{.title = place ? placesOf(place)
                                             : placesOf(int(rank["minRank"].num(10)), int(rank["maxRank"].num(15))),
                                .items = byCode(rank["reward"]),
                                .place = place}});
        }
    }
};

// --- The Black Knight

class PopupRuinTrialRankReward : public ListPopup {
public:
    // The flag merely picks the tab that opens first; both lists are in the same reply.
    PopupRuinTrialRankReward(const Value& reply, bool ofAlliances) : ListPopup(RANK_PRIZES) {
        addTabs({109037, 109036}, ofAlliances ? 2 : 1, [this, reply](int tab) {
            // The count begins anew with each tab, and the place follows from the order that byId
            // gives, not from a field of the entry. The entry holds an id, which knightReward
            // looks up among the reply's monsterRewardItems.
            int place = 0;
            for (auto& rank :
                byId(reply[tab == 2 ? "monsterSiegeUnionRankRewardItems" : "monsterSiegeRankRewardItems"])) {
                ++place;
                addPrizes(list, {{placesOf(place), knightReward(reply["monsterRewardItems"], rank["reward"]), place}});
            }
            tellNone();
        });
    }
};

class PopupRuinTrialScoreReward : public ListPopup {
public:
    // The scores are handed in by the caller, while the reply holds the stages and their needs. A
    // stage counts as reached when the lord and his alliance have both done their part.
    PopupRuinTrialScoreReward(const Value& reply, int64_t own, int64_t alliance) : ListPopup(109038) {
        addNote(fmt::format("{}\n{}: {}\n{}: {}", text(109108), text(122038), number_format(own), text(122039),
            number_format(alliance)));
        int stage = 0;
        for (auto& step : byId(reply["monsterSiegeRewardItems"])) {
            const int64_t ownNeed = step["member_kill"].num(), allianceNeed = step["alliance_kill"].num();
            Node& row = list.addRow<FormNode>("layout/Node_RuinTrialRewardItem.csb");
            // With 50 of 40 for the lord but 900 of 1000 for the alliance, the stage has no mark;
            // the lord's line is green and the alliance's red.
            setTexts(row, {{"txt_title", text(105826, ++stage)},
                              {"txt_mark", own >= ownNeed && alliance >= allianceNeed ? text(REACHED) : ""}});
            showScore(row.find("own"), own, ownNeed);
            showScore(row.find("alliance"), alliance, allianceNeed);
        }
        tellNone();
    }

private:
    // A score equal to the need is green, in step with the mark, which also takes equality as
    // enough.
    static void showScore(const Node& line, int64_t score, int64_t need) {
        setTexts(line, {{"txt_score", number_format(score)}, {"txt_need", "/" + number_format(need)}});
        line.find<Text>("txt_score").setColor(score < need ? COLOR_RED : COLOR_GREEN);
    }
};

// --- The matrix challenge

class PopupMilitaryRankRewards : public ListPopup {
public:
    // These prizes come from the game's own tables, so the popup is filled at once without a
    // request.
    PopupMilitaryRankRewards() : ListPopup(RANK_PRIZES) {
        for (auto& row : config::tempTimeArrayRank) {
            const auto [first, last] = std::pair(row.Lv.first, row.Lv.last);
            // A row for places 1 to 1 is passed on with place 1, one for 4 to 10 with place 0, as
            // a span has no single place.
            addPrizes(list, {{placesOf(first, last), itemsOf(row.rewards), first == last ? first : 0}});
        }
    }
};
// The chain runs from left to right and stops at the first false, so a popup is opened to its door
// only if those before it returned true.
const bool opened = cls::PopupWorldBossReward.opens<PopupWorldBossReward>() &&
                    cls::PopupRuinTrialRankReward.opens<PopupRuinTrialRankReward>() &&
                    cls::PopupRuinTrialScoreReward.opens<PopupRuinTrialScoreReward>() &&
                    cls::PopupMilitaryRankRewards.opens<PopupMilitaryRankRewards>();
}  // namespace
