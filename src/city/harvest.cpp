#include "city/harvest.h"

#include "engine/director.h"
#include "engine/image.h"
#include "ui/bases.h"

void harvestProducts(std::string_view kind, int count, Vec2 from) {
    Scene* scene = director().running();
    Node* icon = scene ? scene->seek(fmt::format("icon_{}", kind)) : nullptr;
    if (!icon) return;
    auto random = [](int below) { return float(std::rand() % below); };
    const Rect box = icon->windowBox();
    const Vec2 to{box.x + box.width / 2, box.y + box.height / 2};
    for (int i = 1; i <= count; ++i) {
        auto& flying = scene->add<Image>(fmt::format("icon/common_icon_{}.png", kind));
        flying.setZ(POPUP_Z - 1);
        flying.setPosition(from);
        flying.setOpacity(0);
        flying.run(forever(turnCard(0.2, 180)));
        const Vec2 bend = from + Vec2{random(161) - 80, random(161)};
        auto arrived = [icon = Weak<Node>(icon)] {
            if (icon) icon->run(sequence(scaleTo(0.1, 1.2f), scaleTo(0.1, 1)));
        };
        flying.run(sequence(delay((0.12 + 0.02 * i) * i), fadeIn(0.1), bezierTo(0.8, from, bend, to), call(arrived),
                            removeSelf()));
    }
}
