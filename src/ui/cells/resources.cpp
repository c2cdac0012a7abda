#include "ui/cells/resources.h"

#include "engine/label.h"
#include "engine/notice.h"
#include "engine/press.h"
#include "engine/timer.h"
#include "model/notices.h"
#include "model/user.h"
#include "ui/colors.h"
#include "ui/effects/effects.h"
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

static std::map<std::string, int64_t> underway;

static void tellOf(const std::string& kind, const Value& change) {
    auto found = std::ranges::find(RESOURCES, kind, &Resource::name);
    if (found != std::end(RESOURCES)) fire(found->notice, change);
}

Underway::Underway(std::string kind, int64_t amount) : kind(std::move(kind)), amount(amount) {
    underway[this->kind] += amount;
    tellOf(this->kind, {});
}

Underway::~Underway() {
    underway[kind] -= amount;
    tellOf(kind, {{"landed", amount}});
}

void initResPanel(Node& panel, ResourceLinks links) {
    int tab = 0;
    for (const Resource& resource : RESOURCES) {
        const bool isGold = ++tab == int(std::size(RESOURCES));
        Node& part = panel.find("panel_" + resource.name);
        auto& label = part.find<Text>("txt_" + resource.name);
        auto show = [&label, &resource, write = isGold ? number_format : UserProxy::formatResource](
                        const Value& data = {}) {
            const int64_t shown = (userProxy.*resource.amount)() - underway[resource.name];
            label.setText(write(shown));
            if (const int64_t landed = data["landed"].num()) rollLabel(label, shown - landed, shown, write);
        };
        auto unlock = [&part, level = resource.castleLevel](
                          const Value& = {}) { part.setVisible(userProxy.getLevel() >= level); };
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

// What has just come rises from the resource, what has gone sinks.
static void showChange(Node& panel, int64_t change) {
    if (!change) return;
    const bool isGain = change > 0;
    auto& label = panel.add<Text>(
        (isGain ? "+" : "") + number_format(change), 20.f, isGain ? COLOR_LIGHT_GREEN : COLOR_LIGHT_RED);
    label.setOutline(2);
    label.setAnchor({0, 0.5f});
    label.setPosition(30, isGain ? -42 : -12);
    label.run(together(isGain ? moveBy(1, {0, 30}) : moveBy(1.5, {0, -30}), sequence(fadeOut(1.5), removeSelf())));
}

void showResourceChanges(Node& panel) {
    for (const Resource& resource : RESOURCES) {
        Node& part = panel.find("panel_" + resource.name);
        listen(&part, resource.notice, [&part, &resource](const Value& data) {
            if (const int64_t landed = data["landed"].num()) return showChange(part, landed);
            const int64_t change = data[resource.name].num(), now = (userProxy.*resource.amount)();
            if (resource.name == "gold") part.find<Text>("txt_gold").setText(number_format(now - change));
            after(&part, 0, [&part, &resource, change, now] {
                if (underway[resource.name]) return;  // it is told when it lands
                if (resource.name != "gold") return showChange(part, change);
                rollLabel(part.find<Text>("txt_gold"), now - change, now);
            });
        });
    }
}
