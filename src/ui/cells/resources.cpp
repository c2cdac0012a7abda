/*
 * Shows the player's stocks in a panel and moves the figures when they change. Amounts still
 * flying to their counter are summed up by kind in one map shared by all panels, and are held back
 * from the figure until their Underway ends. Creating or ending an Underway fires the resource's
 * own notice, to which the panels listen; "landed" in its data tells an arrival from an ordinary
 * change.
 */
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

static std::map<std::string, int64_t, std::less<>> underway;
static int64_t landing(const Resource& of) {
    auto found = underway.find(of.key);
    return found == underway.end() ? 0 : found->second;
}

Underway::Underway(std::string kind, int64_t amount) : kind(std::move(kind)), amount(amount) {
    // The parameter has been moved from by now, so the member must be named with `this`.
    underway[this->kind] += amount;
    tell({});
}

Underway::~Underway() {
    // Subtracted before telling, so that the listeners work out a figure that already includes the
    // amount.
    underway[kind] -= amount;
    tell({{"landed", amount}});
}

void Underway::tell(const Value& change) const {
    // A kind that isn't among the gains, or has no notice, is passed over in silence.
    if (auto* of = findGain(&Resource::key, kind); of && !of->changed.empty()) fire(of->changed, change);
}

void initResPanel(Node& panel, ResourceLinks links) {
    int tab = 0;  // of the resource screen; gold has none
    for (const Resource& resource : RESOURCES) {
        // Counted before the panel is looked for, so that a resource missing from this layout
        // doesn't shift the tabs of those after it.
        ++tab;
        Node* part = panel.seek(fmt::format("panel_{}", resource.key));
        if (!part) continue;
        auto& label = part->find<Text>(fmt::format("txt_{}", resource.key));
        auto show = [&label, &resource, write = resource.code ? UserProxy::formatResource : number_format](
                        const Value& data = {}) {
            // With 1000 in stock and 200 on the way it shows 800. When they land it is called with
            // landed = 200, now works out 1000, and rolls the label from 800 to 1000.
            const int64_t shown = userProxy.stock(resource) - landing(resource);
            label.setText(write(shown));
            const int64_t landed = data["landed"].num();
            if (landed && label.awake()) rollLabel(label, shown - landed, shown, write);
        };
        // Hides the part until the castle has the level that the resource needs; those without
        // such a level needn't listen for it.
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
            // An arrival is shown with its own amount and ends here, as the figure is rolled by
            // the listener from initResPanel().
            if (const int64_t landed = data["landed"].num()) return showChange(*part, landed);
            const int64_t change = data[resource.key].num(), now = userProxy.stock(resource);
            if (!change) return;
            auto& label = part->find<Text>(fmt::format("txt_{}", resource.key));
            // A resource without a code is to roll, so its label is first put back: with 500 now
            // and a change of 50 it shows 450, then rolls to 500.
            if (!resource.code) label.setText(number_format(now - change));
            // Put off by a delay of 0, so that an Underway created right after the notice is
            // already counted when landing() is asked.
            after(part, 0, [part, &label, &resource, change, now] {
                if (landing(resource)) return;  // it is told when it lands
                if (resource.code) showChange(*part, change);
                else rollLabel(label, now - change, now);
            });
        });
    }
}
