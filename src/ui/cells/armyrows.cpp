/*
 * Lists an army below a node, the leader's card first if there is a code, then the soldiers in
 * pairs, with counts shown as precisely as they are known.
 */
#include "ui/cells/armyrows.h"

#include "engine/layout.h"
#include "engine/place.h"
#include "model/army.h"
#include "tables/war.h"
#include "ui/cells/herocard.h"
#include "ui/form.h"
#include "ui/format.h"

constexpr const char* ROWS = "layout/Node_TroopItem.csb";

int64_t countOf(const Value& army) {
    int64_t sum = 0;
    for (auto [arms, count] : army.members()) sum += count.num();
    return sum;
}

void addArmy(Node& to, const Value& army, Leader leader, Known counts) {
    if (leader.code) {
        auto& card = to.add(Layout::loadPart(ROWS, "hero")).add<HeroCard>(leader.code, leader.level);
        card.setPlacement({});
        // Level 0 may mean not known, so it is hidden instead of shown as a number.
        card.find("level").setVisible(leader.level > 0);
    }
    Node* row = nullptr;  // takes two
    for (auto [arms, count] : army.members()) {
        // A full pair makes way for a new one: three kinds fill one and start a second.
        if (!row || row->children().size() == 2) row = &to.add(Layout::loadPart(ROWS, "pair"));
        Node& cell = row->add(Layout::loadPart(ROWS, "soldiers"));
        cell.find<Image>("img_army").setPicture(TrainProxy::getArmsImage(int(toNumber(arms))).icon + "_icon1.png");
        // A count of 500 reads "?" for No, "~500" for About and "500" for Exactly.
        setTexts(cell,
            {{"txt_name", config::tempArms[int(toNumber(arms))].name.id},
                {"txt_count",
                    counts == Known::No ? "?" : (counts == Known::About ? "~" : "") + number_format(count.num())}});
    }
}
