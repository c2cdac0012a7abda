// What kicks at the cup bring, and its ranking.
#include "engine/layout.h"
#include "event/football.h"
#include "ui/cells/prizes.h"
#include "ui/cells/rankrow.h"
#include "ui/doors/events.h"
#include "ui/format.h"
#include "ui/outside.h"
#include "ui/popups/listpopup.h"

namespace {
constexpr int GOAL = 122997, MISS = 122998;
// Any result other than 1 is a miss, the same test that steers the ball.
int wordOf(const Value& result) { return result.num() == 1 ? GOAL : MISS; }

class PopupAlert_showFootballReward : public ListPopup {
public:
    // Results are either one number or a list. A single one names the outcome in the title and has
    // one entry of prizes; a list has a general title and one entry for each kick.
    PopupAlert_showFootballReward(const Value& results, const Value& goods)
        : ListPopup(results.isList() ? 122999 : wordOf(results)) {
        if (!results.isList()) addPrizes(list, {{text(102139), itemsOf(goods[0])}});
        for (size_t i = 0; i < results.size(); ++i) {
            const int word = wordOf(results[i]);
            // Goods and results belong together by position: goods[2] is what the third kick
            // brought.
            addPrizes(list,
                {{.title = text(word), .items = itemsOf(goods[i]), .color = word == GOAL ? COLOR_GREEN : COLOR_RED}});
        }
        addButton(101274, [this] { close(); });
        fit();
    }
};
const bool opened = cls::PopupAlert_showFootballReward.opens<PopupAlert_showFootballReward>();

class PopupFootballRankReward : public ListPopup {
public:
    PopupFootballRankReward() : ListPopup(109038) {
        addButton(101274, [this] { close(); });
        submit({.message = "CS_FOOTBALL_RANK_REWARD", .screen = on(this, [this](const Value& reply) {
                    // The place is not in the reply but follows from the order, counted from 1, so
                    // the list must come sorted from the best down. The ranking below counts in
                    // the same way.
                    int place = 0;
                    for (Value goods : reply["footballRank"]) {
                        ++place;
                        addPrizes(list, {{placesOf(place), itemsOf(goods), place}});
                    }
                    tellNone();
                })});
    }
};

class PopupFootballRank : public ListPopup {
public:
    // The ranking is handed in ready, whereas its prizes are asked for when their popup opens. The
    // heading row is added before the lords, as rows stand in the order in which they are added.
    explicit PopupFootballRank(const Value& ranking) : ListPopup(108100) {
        addNote(text(108106));
        list.addRow(Layout::loadNode("layout/Layer_FootballCup_Heads.csb"));
        int place = 0;
        for (Value lord : ranking) addLord(++place, lord);
        addButton(102139, [] { showPopup<PopupFootballRankReward>(); });
    }

private:
    void addLord(int place, const Value& lord) {
        Node& row = list.addRow<FormNode>("layout/Node_FootballCup_Rank_Item.csb");
        showPlace(row, place);
        // A guildId of 0 means that the lord has no alliance, and his name then gets no short name
        // beside it.
        const std::string alliance = lord["guildId"].num() ? lord["guildShortName"].text() : "";
        setTexts(
            row, {{"txt_name", lordName(alliance, lord["name"].text())}, {"txt_alliance", lord["guildName"].text()},
                     {"txt_score", number_format(lord["score"].num())}});
        updateHead(row.find<Image>("img_head"), int(lord["image"].num()), lord["head"].text());
        row.find<Image>("img_flag").setPicture(flagPicture(lord["userflag"].text()));
    }
};
}  // namespace

// The popup's class is private to this file, so the pitch opens the ranking through this function.
void showFootballRank(const Value& ranking) { showPopup<PopupFootballRank>(ranking); }
