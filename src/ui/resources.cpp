/*
 * Fills the bar of resources and keeps it up to date. initResPanel() walks through one table whose
 * rows name the nodes, the notice and the way to read the amount. Each row is shown once directly
 * and then again whenever its notice comes. The listeners belong to the row's own node, which also
 * holds the label they write to.
 */
#include "ui/resources.h"

#include "engine/label.h"
#include "engine/press.h"
#include "model/notices.h"
#include "model/user.h"
#include "ui/openers.h"

using proxy::userProxy;

namespace {
struct Resource {
    const char* panel;
    const char* label;
    std::string_view notice;
    std::string (*amount)();
    int castleLevel = 0;  // from which it is shown
};
}  // namespace

static const Resource RESOURCES[] = {
    {"panel_food", "txt_food", notice::RESOURCE_FOOD_CHANGED, [] { return UserProxy::formatResource(userProxy.getFood()); }},
    {"panel_wood", "txt_wood", notice::RESOURCE_WOOD_CHANGED, [] { return UserProxy::formatResource(userProxy.getWood()); }},
    {"panel_iron", "txt_iron", notice::RESOURCE_IRON_CHANGED, [] { return UserProxy::formatResource(userProxy.getIron()); }, 10},
    {"panel_silver", "txt_silver", notice::RESOURCE_SILVER_CHANGED, [] { return UserProxy::formatResource(userProxy.getSilver()); }, 15},
    {"panel_gold", "txt_gold", notice::USER_GOLD_CHANGED, [] { return std::to_string(userProxy.getGold()); }},
};

void initResPanel(Node& panel, ResourceLinks links) {
    int tab = 0;
    for (const Resource& resource : RESOURCES) {
        Node& part = panel.find(resource.panel);
        auto& label = part.find<Text>(resource.label);
        auto show = [&label, amount = resource.amount](const Value& = {}) { label.setText(amount()); };
        auto unlock = [&part, level = resource.castleLevel](const Value& = {}) {
            part.setVisible(userProxy.getLevel() >= level);
        };
        show();
        unlock();
        // Always: a covered screen is right at once when it comes back.
        listenAlways(&part, resource.notice, show);
        // A level of 0 is met from the start, so such rows need no listener.
        if (resource.castleLevel) listenAlways(&part, notice::UPDATE_CASTLE_LEVEL, unlock);

        // The position in the table is also the tab of the resource screen: food 1, wood 2, iron
        // 3, silver 4. Gold comes fifth and opens the shop instead, so rows can't be reordered or
        // put in between without changing this.
        const bool isGold = ++tab > 4;
        if (isGold && links.gold) press(part, [] { openNetSceneShop(); });
        if (!isGold && links.resources) press(part, [tab] { openNetSceneResource(tab); });
    }
    if (!links.gold) panel.find("icon_add").setVisible(false);
}
