/*
 * Places the icons on the rim of a wheel and turns that wheel to choose among them. Dragging calls
 * turnTo directly; letting go picks the tapped icon or else the nearest one, and turnToItem glides
 * there and reports a changed choice. Inside, places count from 0, while index and the callback
 * count from 1.
 */
#include "building/selector.h"

#include "engine/image.h"
#include "engine/label.h"
#include "ui/colors.h"

#include <numbers>

static constexpr float GAP = 20;      // degrees between two items
static constexpr float RADIUS = 406;  // of the wheel
static constexpr float REACH = 2.2f;  // items further from the pointer can't be seen

Selector::Selector(std::vector<Item> items, std::function<void(int)> onSelect, int start)
    : wheel(add<Node>()), onSelect(std::move(onSelect)), index(start) {
    constexpr Vec2 HUB{-180, 0};
    Node& disc = add(std::make_unique<Image>("common/common_bg00018.png"), -1);
    disc.setAnchor({0, 0.5f});
    disc.setPosition(HUB);
    wheel.setPosition(HUB);
    for (size_t i = 0; i < items.size(); ++i) {
        // Item 0 lies at 0 degrees, item 1 at 20, item 2 at 40; turning the wheel by the same
        // angle brings an item to the pointer.
        float angle = float(i) * GAP * std::numbers::pi_v<float> / 180;
        Node& icon = wheel.add(std::move(items[i].icon));
        icon.setPosition(std::cos(angle) * RADIUS, std::sin(angle) * RADIUS);
        auto& name = icon.add<Text>(items[i].name, 24.f, COLOR_WHITE);
        name.setStyle({.size = 24, .bold = true});
        name.setOutline(2.5f);
        name.setSize({164, 66});  // what the chosen one has left of the window
        name.setFit(Text::Fit::Shrink);
        name.setAlign(Align::Left);
        name.setAnchor({0, 0.5f});
        name.setPosition(icon.size().width + 8, icon.size().height / 2);
    }
    // A start of 3 turns the wheel to 40 degrees. The callback isn't called for it.
    turnTo(float(start - 1) * GAP);

    constexpr float HEIGHT = 400;  // up and down from the middle
    // A press stops a glide under way, so the finger can catch the wheel. Five units of dragging
    // turn it one degree, and a cancelled touch settles without counting as a tap.
    onTouch({.pressed =
                 [this](const Touch& touch) {
                     if (std::abs(toLocal(touch.at).y) >= HEIGHT) return false;
                     wheel.stopActions();
                     return true;
                 },
        .moved = [this](const Touch& touch) { turnTo(wheel.rotation() - touch.delta().y / 5); },
        .released = [this](const Touch& touch) { turnToItem(touched(touch).value_or(nearest())); },
        .cancelled = [this](const Touch&) { turnToItem(nearest()); }});
}

void Selector::turnTo(float degrees) {
    wheel.setRotation(degrees);
    for (size_t i = 0; i < wheel.children().size(); ++i) {
        Node& icon = *wheel.children()[i];
        float away = std::abs(degrees - GAP * float(i)) / GAP;
        // Turned back by the same angle, so icons and names stay upright.
        icon.setRotation(-degrees);
        // Fades with distance: 255 at the pointer, 139 one item away, and 0 from 2.2 items on.
        icon.setOpacity(int(std::max(0.f, (REACH - away) * 255 / REACH)));
    }
}

size_t Selector::nearest() const {
    // Rounds to the closest item and stays within the ends: 49 degrees gives place 2, 50 gives 3.
    return size_t(std::clamp(std::floor(wheel.rotation() / GAP + 0.5f), 0.f, float(wheel.children().size()) - 1));
}

// The one that was tapped, if any was.
std::optional<size_t> Selector::touched(const Touch& touch) const {
    // A finger that has strayed further than this was dragging, so no icon counts as tapped.
    // Invisible icons are passed over too.
    constexpr float SLACK = 20;
    auto& icons = wheel.children();
    for (size_t i = 0; i < icons.size() && touch.farthest <= SLACK; ++i)
        if (icons[i]->opacity() && icons[i]->windowBox().contains(touch.at)) return i;
    return {};
}

void Selector::turnToItem(size_t place) {
    // Start and goal are fixed here, so each step of the glide is worked out from the same two
    // angles.
    wheel.run(overTime(0.2, [this, from = wheel.rotation(), to = float(place) * GAP](
                                Node&, float progress) { turnTo(from + (to - from) * progress); }));
    // The callback runs at once, not after the glide, and not when the wheel settles back on the
    // same choice. index is set first, so selected() already gives the new one inside it.
    if (int chosen = int(place) + 1; chosen != index) {
        index = chosen;
        if (onSelect) onSelect(index);
    }
}
