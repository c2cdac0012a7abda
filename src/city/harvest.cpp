/*
 * Sends count icons of a resource from a point of the window to its icon in the header, one after
 * the other along random curves, and lets the header icon pulse at each arrival.
 */
#include "city/scene.h"
#include "engine/director.h"
#include "engine/image.h"

void harvestProducts(std::string_view kind, int count, Vec2 from) {
    constexpr int FLYING_Z = 10;
    Scene* city = director().running();
    Node* header = city ? city->seek("node_header") : nullptr;
    Node* icon = header ? header->seek(fmt::format("icon_{}", kind)) : nullptr;
    if (!icon) return;  // another screen lies over the city
    Node& over = *header->parent();
    // The icons are children of the header's parent, so both ends are converted to its
    // coordinates.
    const Vec2 start = over.toLocal(from);
    const Vec2 target = over.toLocal(icon->toWindow({icon->size().width / 2, icon->size().height / 2}));

    for (int i = 1; i <= count; ++i) {
        Node& flying = over.add(std::make_unique<Image>(fmt::format("icon/common_icon_{}.png", kind)), FLYING_Z);
        flying.setPosition(start);
        flying.setOpacity(0);
        const Vec2 bend = start + Vec2{float(std::rand() % 161 - 80), float(std::rand() % 161)};
        flying.run(forever(turnCard(0.2, 360)));
        // The gaps widen with i: the first icon leaves after 0.14 s, the tenth after 3.2 s.
        flying.run(sequence(delay((0.12 + 0.02 * i) * i), fadeIn(0.1), bezierTo(0.8, start, bend, target),
                            call([icon = Weak<Node>(icon)] {
                                if (icon) icon->run(sequence(scaleTo(0.1, 1.2f), scaleTo(0.1, 1)));
                            }),
                            removeSelf()));
    }
}
