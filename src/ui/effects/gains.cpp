/*
 * Pictures fly from a point of the window to the counters in the city's header. counterOf() finds
 * the target by name, and without one nothing is shown for that kind. showGains() lays the gains
 * out in a row with their amounts, then sends them off, and for kinds other than exp and gold adds
 * a stream of pictures by harvestProducts().
 */
#include "ui/effects/gains.h"

#include "engine/director.h"
#include "engine/image.h"
#include "engine/label.h"
#include "tables/resources.h"
#include "ui/colors.h"

static constexpr int FLYING_Z = 10000;  // above popups

// In the window; nothing while another screen lies over the city.
static Node* counterOf(std::string_view kind) {
    Scene* city = director().running();
    Node* header = city ? city->seek("node_header") : nullptr;
    return header ? header->seek(kind == "exp" ? "progress_exp" : fmt::format("icon_{}", kind)) : nullptr;
}
static Vec2 middleOf(const Node& node) { return node.toWindow({node.size().width / 2, node.size().height / 2}); }

void harvestProducts(std::string_view kind, int count, Vec2 from) {
    Node* icon = counterOf(kind);
    if (!icon) return;
    Scene& over = *director().running();
    const Vec2 target = middleOf(*icon);
    for (int i = 1; i <= count; ++i) {
        Node& flying = over.add(std::make_unique<Image>(findGain(&Resource::key, kind)->picture), FLYING_Z);
        flying.setPosition(from);
        flying.setOpacity(0);
        // A control point up to 80 to either side and up to 160 above the start makes the paths
        // differ.
        const Vec2 bend = from + Vec2{float(std::rand() % 161 - 80), float(std::rand() % 161)};
        flying.run(forever(turnCard(0.2, 360)));
        // The delays widen: 0.14 s for the first, 0.32 for the second, 1.44 for the sixth.
        flying.run(sequence(delay((0.12 + 0.02 * i) * i), fadeIn(0.1), bezierTo(0.8, from, bend, target),
            call([icon = Weak<Node>(icon)] {
                // The header may be gone by the time a picture arrives.
                if (icon) icon->run(sequence(scaleTo(0.1, 1.2f), scaleTo(0.1, 1)));
            }),
            removeSelf()));
    }
}

static std::string shortAmount(int64_t amount) {
    // 999 gives +999 and 1500 gives +1.5K; with six significant digits 1234567 gives +1234.57K.
    return amount < 1000 ? fmt::format("+{}", amount) : fmt::format("+{:g}K", double(amount) / 1000);
}

void showGains(const std::vector<Gain>& gains, Vec2 at) {
    constexpr float STEP = 112, SIDE = 96;
    Scene* city = director().running();
    const auto count = std::ranges::count_if(gains, [](auto& gain) { return gain.amount > 0; });
    // The row is centred on `at`: three gains start 112 to its left.
    Vec2 place = at - Vec2{STEP * float(count - 1) / 2, 0};
    for (auto& [kind, amount] : gains) {
        Node* counter = counterOf(kind);
        // A counter also means that a scene runs, so `city` needs no test of its own below.
        if (amount <= 0 || !counter) continue;
        Node& item = city->add(std::make_unique<Image>(findGain(&Resource::key, kind)->picture), FLYING_Z);
        item.setSize({SIDE, SIDE});
        item.setPosition(place);
        item.setScale(0);
        auto& label = item.add<Text>(shortAmount(amount), 28.f, COLOR_WHITE);
        label.setOutline(2);
        label.setAnchor({0.5f, 1});
        label.setPosition(SIDE / 2, 0);
        item.run(sequence(eased(ease::backOut, scaleTo(0.5, 1)), delay(0.7),
            together(moveTo(0.5, middleOf(*counter)), scaleTo(0.5, 0.2f)), removeSelf()));
        if (kind != "exp" && kind != "gold") harvestProducts(kind, 6, place);
        place.x += STEP;
    }
}
