/*
 * Builds an army's list from parts of one layout, an optional hero card and then the soldiers in
 * pairs, and sums an army's counts.
 */
#include "ui/armyrows.h"

#include "engine/layout.h"
#include "engine/place.h"
#include "tables/war.h"
#include "ui/form.h"
#include "ui/format.h"
#include "ui/herocard.h"

constexpr const char* ROWS = "layout/Node_TroopItem.csb";

int64_t countOf(const Value& army) {
    int64_t sum = 0;
    for (auto [arms, count] : army.members()) sum += count.num();
    return sum;
}

void addArmy(Node& to, const Value& army, Leader leader, bool areCounted) {
    if (leader.code) to.add(Layout::loadPart(ROWS, "hero")).add<HeroCard>(leader.code, leader.level).setPlacement({});
    Node* row = nullptr;  // takes two
    for (auto [arms, count] : army.members()) {
        // A new pair starts at the first kind and whenever the last pair holds two, so five kinds
        // make three rows and an empty army makes none.
        if (!row || row->children().size() == 2) row = &to.add(Layout::loadPart(ROWS, "pair"));
        Node& cell = row->add(Layout::loadPart(ROWS, "soldiers"));
        cell.find<Image>("img_army").setPicture(fmt::format("icon/army_{}_icon1.png", arms));
        setTexts(cell, {{"txt_name", config::tempArms[int(toNumber(arms))].name.id},
                        {"txt_count", areCounted ? number_format(count.num()) : "?"}});
    }
}
