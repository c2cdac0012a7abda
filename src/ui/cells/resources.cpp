#include "ui/cells/resources.h"

#include "engine/label.h"
#include "engine/press.h"
#include "model/notices.h"
#include "model/user.h"
#include "ui/format.h"
#include "ui/openers.h"

using proxy::userProxy;

namespace {
struct Resource {
    std::string name;
    std::string_view notice;
    int64_t (UserProxy::*amount)() const;
    int castleLevel = 0;  // from which it is shown
};
}  // namespace

// In the order of the tabs of the resource screen; gold has none.
static const Resource RESOURCES[] = {
    {"food", notice::RESOURCE_FOOD_CHANGED, &UserProxy::getFood},
    {"wood", notice::RESOURCE_WOOD_CHANGED, &UserProxy::getWood},
    {"iron", notice::RESOURCE_IRON_CHANGED, &UserProxy::getIron, 10},
    {"silver", notice::RESOURCE_SILVER_CHANGED, &UserProxy::getSilver, 15},
    {"gold", notice::USER_GOLD_CHANGED, &UserProxy::getGold},
};

void initResPanel(Node& panel, ResourceLinks links) {
    int tab = 0;
    for (const Resource& resource : RESOURCES) {
        const bool isGold = ++tab == int(std::size(RESOURCES));
        Node& part = panel.find("panel_" + resource.name);
        auto& label = part.find<Text>("txt_" + resource.name);
        auto show = [&label, isGold, amount = resource.amount](const Value& = {}) {
            int64_t owned = (userProxy.*amount)();
            label.setText(isGold ? number_format(owned) : UserProxy::formatResource(owned));
        };
        auto unlock = [&part, level = resource.castleLevel](const Value& = {}) {
            part.setVisible(userProxy.getLevel() >= level);
        };
        show();
        unlock();
        // Always: a covered screen is right at once when it comes back.
        listenAlways(&part, resource.notice, show);
        if (resource.castleLevel) listenAlways(&part, notice::UPDATE_CASTLE_LEVEL, unlock);

        if (isGold && links.gold) press(part, [] { openNetSceneShop(); });
        if (!isGold && links.resources) press(part, [tab] { openNetSceneResource(tab); });
    }
    if (!links.gold) panel.find("icon_add").setVisible(false);
}
