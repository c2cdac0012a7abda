/*
 * Shows what a reply has brought and lets it fly to the counter or bag that keeps it. showWinnings
 * drops empty items, sends an earlier popup home and puts a new Winnings on the running scene. Its
 * constructor bursts the prizes from one point into rows; flyHome, started by a timer, by another
 * popup or by the next winnings, finds a goal for each prize and removes the popup after the last
 * has arrived. submitFor wraps the handlers of an Order, so that success applies the goods and
 * screen shows them. harvestProducts flies loose pictures to a counter, without a popup.
 */
#include "ui/effects/winnings.h"

#include "engine/action.h"
#include "engine/image.h"
#include "engine/layout.h"
#include "engine/particles.h"
#include "engine/press.h"
#include "engine/sound.h"
#include "engine/timer.h"
#include "model/goods.h"
#include "tables/resources.h"
#include "ui/colors.h"
#include "ui/screen.h"

namespace {
constexpr const char* LAYOUT = "layout/Winnings.csb";
constexpr int FLYING_Z = 10000;
constexpr size_t IN_ROW = 5;
constexpr float STEP_X = 116, STEP_Y = 140;

Vec2 middleOf(const Node& node) { return node.toWindow({node.size().width / 2, node.size().height / 2}); }

// Where the screen shows it, if it does: the counter of a resource, the bag for all that one carries.
Node* homeOf(const Scene& scene, const std::string& kind) {
    const std::string name = kind.empty() ? "btn_bag" : kind == "exp" ? "progress_exp" : "icon_" + kind;
    auto& layers = scene.children();
    // From the top layer down. The test for a ScreenLayer comes after the search, so the nodes of
    // that layer itself are still found, but none below it.
    for (size_t i = layers.size(); i > 0; --i) {
        Node* home = layers[i - 1]->seek(name);
        if (home && home->shownInTree()) return home;
        if (dynamic_cast<ScreenLayer*>(layers[i - 1].get())) return nullptr;  // hides what lies behind
    }
    return nullptr;
}

// What only raises the lord or his alliance, as experience does, lies in no bag, nor do looks of the castle.
bool isInBag(const std::string& kind) {
    const Resource* gain = findGain(&Resource::key, kind);
    return kind.empty() || (gain && gain->amount);
}

// What is rare shines in its own colour, 1 to 7.
Color lightOf(int quality) {
    constexpr Color LIGHTS[] = {{0xD8, 0xCC, 0xB4}, {0xA6, 0xE8, 0x72}, {0x6C, 0xBC, 0xFF}, {0xC8, 0x8C, 0xFF},
        {0xFF, 0xAE, 0x4C}, {0xFF, 0x74, 0x60}, {0xFF, 0xDC, 0x70}};
    // Qualities outside the table take its ends: 0 gives the first colour, 9 the last.
    return LIGHTS[std::clamp(quality, 1, 7) - 1];
}

void bump(Node& home, Node& over) {
    // Prizes land 0.06 s apart, but a bump takes 0.22 s, so the one before is stopped and its
    // scale put back. This also stops whatever else the node was running, and takes 1 for its
    // scale at rest.
    home.stopActions();
    home.setScale(1);
    home.run(sequence(scaleTo(0.08, 1.3f), scaleTo(0.14, 1)));
    over.add<Particles>("particle/arrival.plist").setPosition(over.toLocal(middleOf(home)));
}

size_t popupsIn(const Scene& scene) {
    return size_t(std::ranges::count_if(scene.children(), [](auto& child) {
        auto* popup = dynamic_cast<Popup*>(child.get());
        return popup && !popup->isVeil();
    }));
}

class Winnings : public Popup {
public:
    Winnings(const Scene& scene, const Items& items, Flight flight)
        : Popup({.dim = 0, .closesOnTap = false, .tellsCity = false}),
          scene(scene),
          landed(std::move(flight.landed)),
          layout(add(Layout::loadLayer(LAYOUT))),
          popups(popupsIn(scene)) {
        setKeyBack(false);
        // Touches are taken only if someone waits for the landing; otherwise the player can go on
        // below.
        setListenActive(landed != nullptr);
        const Vec2 from = flight.from.value_or(lastTap());
        // Rounded up twice, so that rows fill evenly: 6 items make 3 and 3, not 5 and 1; 7 make 4
        // and 3. There must be at least one item, as 0 rows would divide by zero; showWinnings
        // sees to that.
        const size_t rows = (items.size() + IN_ROW - 1) / IN_ROW, inRow = (items.size() + rows - 1) / rows;
        openBand(float(rows - 1) * STEP_Y);
        layout.add<Particles>("particle/winnings.plist").setPosition(from);
        for (size_t i = 0; i < items.size(); ++i) {
            // A shorter last row is centred by its own number: of 7 items the fifth has row 1 and
            // inThis 3, so it lies at -116, -70 from the middle of the band.
            const size_t row = i / inRow, inThis = std::min(inRow, items.size() - row * inRow);
            const Vec2 place{
                (float(i % inRow) - float(inThis - 1) / 2) * STEP_X, (float(rows - 1) / 2 - float(row)) * STEP_Y};
            burst(items[i], from, middleOf(layout.find("band")) + place, 0.04 * double(i));
        }
        // More prizes take longer to read, up to 8: three stay for 1.1 s, eight or more for 1.6 s,
        // once the burst has had its 0.45 s.
        const double read = 0.8 + 0.1 * double(std::min<size_t>(items.size(), 8));
        after(this, 0.45 + read, [this] { flyHome(); });
        every(this, 0.1, [this] {
            if (popupsIn(this->scene) > popups) flyHome();
        });
    }

    void entered() override {
        // The first call is its own appearance. If someone waits, it stays even when covered,
        // since landed is called at the end of the flight and would be lost.
        if (std::exchange(wasShown, true) && !landed) remove();  // another screen has covered it
    }
    void flyHome();

private:
    struct Prize {
        Node& node;
        std::string kind;
        // Made in burst and let go when the prize arrives, or with the popup if that goes first.
        std::unique_ptr<Underway> amount;
    };

    void openBand(float more) {
        Node& band = layout.find("band");
        band.setSize({band.size().width, band.size().height + more});
        band.setScale(1, 0);
        band.run(eased(ease::backOut, scaleTo(0.22, 1, 1)));
    }

    void burst(const Item& item, Vec2 from, Vec2 to, double wait) {
        Node& prize = layout.add(Layout::loadPart(LAYOUT, "prize"));
        prize.find<Image>("img_icon").setPicture(item.picture);
        prize.find<Image>("light").setTint(lightOf(item.color));
        // Numbers from 1 to 99,999 are written out; for others the item's own text is taken. A
        // plus goes before what begins with a digit, unless it ends in the byte tested below.
        constexpr int64_t LONG = 100'000;
        const std::string count = item.num > 0 && item.num < LONG ? number_format(item.num) : item.count;
        const bool isCounted = !count.empty() && std::isdigit(count.front()) && count.back() != '\x85';
        prize.find<Text>("txt_num").setText(isCounted ? "+" + count : count);
        prize.setPosition(from);
        prize.setScale(0);
        const Vec2 bend{(from.x + to.x) / 2, std::max(from.y, to.y) + 90};
        prize.run(sequence(delay(wait),
            together(eased(ease::out(2.2f), bezierTo(0.42, from, bend, to)), eased(ease::backOut, scaleTo(0.42, 1)))));
        prizes.push_back({prize, item.kind, std::make_unique<Underway>(item.kind, item.num)});
    }

    // For what is kept, but not shown on this screen.
    Node& satchel() {
        // Loaded for the first prize that needs it, then shared by the others.
        if (!opened) {
            opened = &layout.add(Layout::loadPart(LAYOUT, "satchel"));
            opened->setPosition(size().width / 2, -50);
            opened->run(eased(ease::backOut, moveTo(0.25, {size().width / 2, 64})));
        }
        return *opened;
    }

    const Scene& scene;
    const std::function<void()> landed;
    Node& layout;
    const size_t popups;
    // Filled by the constructor alone: flyHome hands out addresses inside its entries, which would
    // dangle if it grew afterwards.
    std::vector<Prize> prizes;
    Node* opened = nullptr;
    bool wasShown = false, isLeaving = false;
};

void Winnings::flyHome() {
    // Both timers and showWinnings may call this. The first call wins, so the prizes fly once and
    // landed is called once.
    if (std::exchange(isLeaving, true)) return;
    layout.find("band").run(sequence(delay(0.1), fadeOut(0.25)));
    double wait = 0;
    for (auto& [prize, kind, amount] : prizes) {
        Node* home = homeOf(scene, kind);
        if (!home && isInBag(kind)) home = &satchel();
        // Where it is now, so a prize whose burst is cut short sets off from the middle of its
        // way.
        const Vec2 from = prize.position();
        // Without a home it rises by 160 and fades. The satchel may still be sliding up, so its
        // place at rest is the goal, not its present one.
        const Vec2 to = !home ? from + Vec2{0, 160} : home == opened ? Vec2{size().width / 2, 64} : middleOf(*home);
        // The curve first swings away from its goal by a quarter of the distance: from x 400 to
        // 800 it is pulled towards 300.
        const Vec2 bend{from.x + (from.x - to.x) / 4, (from.y + to.y) / 2};
        prize.find("txt_num").run(fadeOut(0.15));
        prize.stopActions();
        if (!home) prize.run(sequence(delay(wait), fadeOut(0.45)));
        prize.run(sequence(delay(wait),
            together(eased(ease::in(2), bezierTo(0.45, from, bend, to)), eased(ease::in(2), scaleTo(0.45, 0.35f))),
            call([this, home = Weak<Node>(home), &amount = amount] {
                amount.reset();
                if (home) bump(*home, layout);
            }),
            hide()));
        wait += 0.06;
    }
    // By now wait is 0.06 s for each prize: with three it is 0.18, the last lands at 0.57 and the
    // popup goes at 0.83.
    run(sequence(delay(wait + 0.65), call([this] {
        remove();
        if (landed) landed();
    })));
    if (opened) opened->run(sequence(delay(wait + 0.5), moveBy(0.2, {0, -130})));
}

// Held weakly: it is empty again once the popup is gone, so nobody has to clear it.
Weak<Winnings> shown;
}  // namespace

void showWinnings(Items items, Flight flight) {
    std::erase_if(items, [](const Item& item) { return item.count.empty(); });  // a reply may name what is 0
    Scene* scene = director().running();
    if (!scene || items.empty()) {
        // Nothing will fly, so whoever waits is told at once.
        if (flight.landed) flight.landed();
        return;
    }
    if (shown) shown->flyHome();  // makes room for the next
    Audio::playEffect("sound36");
    auto winnings = std::make_unique<Winnings>(*scene, items, std::move(flight));
    shown = winnings.get();
    scene->add(std::move(winnings), FLYING_Z);
}

void submitFor(std::string_view gains, Order order) {
    // The key is copied, since the view may be gone when the reply comes. The caller's handler
    // moves into the new one and finds the goods already applied.
    order.success = [key = std::string(gains), success = std::move(order.success)](const Value& reply) {
        applyGoods(reply, key);
        if (success) success(reply);
    };
    order.screen = [key = std::string(gains), screen = std::move(order.screen)](const Value& reply) {
        // The caller's screen goes first, so popups that it opens here are already counted when
        // the winnings start.
        if (screen) screen(reply);
        showWinnings(itemsOf(reply[key]));
    };
    submit(std::move(order));
}

bool areWinningsShown() { return shown && shown->awake(); }

void harvestProducts(std::string_view kind, int count, Vec2 from) {
    Scene* scene = director().running();
    Node* icon = scene ? homeOf(*scene, std::string(kind)) : nullptr;
    if (!icon) return;
    Scene& over = *scene;
    const Vec2 target = middleOf(*icon);
    for (int i = 1; i <= count; ++i) {
        Node& flying = over.add(std::make_unique<Image>(findGain(&Resource::key, kind)->picture), FLYING_Z);
        flying.setPosition(from);
        flying.setOpacity(0);
        const Vec2 bend = from + Vec2{float(std::rand() % 161 - 80), float(std::rand() % 161)};
        flying.run(forever(turnCard(0.2, 360)));
        // The gaps grow: the first three set off after 0.14, 0.32 and 0.54 s. Until then they
        // can't be seen, as their opacity is 0.
        flying.run(sequence(delay((0.12 + 0.02 * i) * i), fadeIn(0.1), bezierTo(0.8, from, bend, target),
            call([icon = Weak<Node>(icon)] {
                if (icon) icon->run(sequence(scaleTo(0.1, 1.2f), scaleTo(0.1, 1)));
            }),
            removeSelf()));
    }
}
