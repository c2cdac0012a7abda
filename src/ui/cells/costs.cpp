/*
 * Compares costs with the player's stocks, which are read anew at each call. COSTS drives it all:
 * each entry ties a code, picture and castle level to the member of Costs that holds its amount,
 * so the same loop serves the shortfall, the row of costs and a single Need. resourceNeed only
 * makes the data that NeedRow then draws.
 */
#include "ui/cells/costs.h"

#include "engine/layout.h"
#include "model/user.h"
#include "ui/colors.h"
#include "ui/openers.h"
#include "ui/popups/toast.h"

using proxy::userProxy;

std::map<int, int64_t> missingOf(const Costs& costs) {
    std::map<int, int64_t> missing;
    const Costs held = userProxy.getStocks();
    // With 300 held and a cost of 500 the entry is 200. What is covered gets no entry, so an empty
    // map means that all can be paid.
    for (auto& each : COSTS)
        if (int64_t lack = costs.*each.amount - held.*each.amount; lack > 0) missing[each.code] = lack;
    return missing;
}

CostRow::CostRow() : FormNode("layout/Costs.csb") {}

void CostRow::show(const Costs& costs) {
    Node& row = *children().front();
    row.removeChildren();
    const Costs held = userProxy.getStocks();
    for (auto& each : COSTS) {
        const int64_t cost = costs.*each.amount;
        if (cost <= 0) continue;
        Node& part = row.add(Layout::loadPart("layout/Costs.csb", "cost"));
        part.setName(std::string(each.key));
        part.find<Image>("icon").setPicture(each.picture);
        auto& label = part.find<Text>("txt_cost");
        label.setText(UserProxy::formatResource(cost));
        // Having exactly enough isn't red.
        label.setColor(cost > held.*each.amount ? COLOR_RED : COLOR_INK);
    }
}

Need resourceNeed(int code, const Costs& costs, bool tellsHeld) {
    int tab = 0;
    for (auto& each : COSTS) {
        // Tabs count from 1 in the order of COSTS, so reordering that table changes which tab
        // opens.
        ++tab;
        if (each.code != code) continue;
        const int64_t held = userProxy.getStocks().*each.amount, amount = costs.*each.amount;
        return {.icon = each.picture,
            .text = (tellsHeld ? UserProxy::formatResource(held) + "/" : "") + UserProxy::formatResource(amount),
            .isMet = held >= amount,
            .button = 102153,
            .go = [tab, costs, level = each.castleLevel] {
                // The level is read at the tap, not when the row was made, so a castle upgraded in
                // between counts.
                if (userProxy.getLevel() < level) Toast::show(text(101206));
                else openNetSceneResource(tab, costs);
            }};
    }
    // A code outside COSTS gives an empty Need: unmet, but without a button since it has no `go`.
    return {};
}

NeedRow::NeedRow(const Need& need) : FormNode("layout/Need.csb") { show(need); }

void NeedRow::show(const Need& need) {
    const Color color = need.isMet ? COLOR_INK : COLOR_RED;
    find<Image>("icon").setPicture(need.icon);
    find<Image>("mark").setPicture(need.isMet ? "ui/kit/yes.png" : "ui/kit/no.png");
    setTexts(*this, {{"txt_need", need.text}, {"txt_amount", need.amount}, {"btn_go", need.button}});
    find<Text>("txt_need").setColor(color);
    find<Text>("txt_amount").setColor(color);
    auto& button = find<Button>("btn_go");
    button.setVisible(!need.isMet && need.go);
    button.onTap(need.go);
}
