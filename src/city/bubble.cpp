/*
 * Builds a swinging button anchored at the middle of its lower edge, so that it stands on the
 * given point, with the icon inside.
 */
#include "city/bubble.h"

#include "ui/effects/effects.h"

Button& addBubble(Node& to, Vec2 at, std::string_view icon, std::function<void()> tapped) {
    auto& bubble = to.add<Button>("icon/icon_bubble.png");
    bubble.setSize({96, 104});
    bubble.setAnchor({0.5f, 0});
    bubble.setPosition(at);
    bubble.onTap(std::move(tapped));
    auto& picture = bubble.add<Image>(icon);
    picture.setSize({60, 60});
    picture.setPosition(48, 62);
    nodeSwing(bubble);
    return bubble;
}
