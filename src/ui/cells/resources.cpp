#include "ui/cells/resources.h"

#include "engine/label.h"
#include "engine/notice.h"
#include "engine/press.h"
#include "model/notices.h"
#include "model/user.h"
#include "ui/colors.h"
#include "ui/effects/effects.h"
#include "ui/format.h"
#include "ui/openers.h"

using proxy::userProxy;

void initResPanel(Node& panel, ResourceLinks links) {
    int tab = 0;  // of the resource screen; gold has none
    for (const Resource& resource : RESOURCES) {
        ++tab;
        Node* part = panel.seek(fmt::format("panel_{}", resource.key));
        if (!part) continue;
        auto& label = part->find<Text>(fmt::format("txt_{}", resource.key));
        auto show = [&label, &resource](const Value& = {}) {
            const int64_t owned = userProxy.stock(resource);
            label.setText(resource.code ? UserProxy::formatResource(owned) : number_format(owned));
        };
        auto unlock = [part, level = resource.castleLevel](
                          const Value& = {}) { part->setVisible(userProxy.getLevel() >= level); };
        show();
        unlock();
        // Always: a covered screen is right at once when it comes back.
        listenAlways(part, resource.changed, show);
        if (resource.castleLevel) listenAlways(part, notice::UPDATE_CASTLE_LEVEL, unlock);

        if (&resource == &resource::gold && links.gold) press(*part, [] { openNetSceneShop(); });
        if (resource.code && links.resources) press(*part, [tab] { openNetSceneResource(tab); });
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
        Node* part = panel.seek(fmt::format("panel_{}", resource.key));
        if (!part) continue;
        listen(part, resource.changed, [part, &resource](const Value& data) {
            const int64_t change = data[resource.key].num(), now = userProxy.stock(resource);
            if (resource.code) return showChange(*part, change);
            auto& label = part->find<Text>(fmt::format("txt_{}", resource.key));
            label.setText(number_format(now - change));
            rollLabel(label, now - change, now);
        });
    }
}
