/*
 * Codes, gifts or items are first turned into Prizes, a picture with an optional count. These then
 * take one of three ways: fly() over the running scene, where a flight under way holds off the
 * next unless forced; fly() on a Veil, which blocks touches and reports the landing; or climb(), a
 * strip of rows on a veil of its own. Equipment uses fly() with cards instead of Prizes, and the
 * palace news slide in apart from all this.
 */
#include "ui/effects/flyin.h"

#include "engine/image.h"
#include "engine/label.h"
#include "engine/layout.h"
#include "tables/goods.h"
#include "ui/cells/items.h"
#include "ui/colors.h"
#include "ui/doors/events.h"

static constexpr int FLYING_Z = 10000;

namespace {
struct Prize {
    std::string picture;
    std::string count = {};
};

class Veil : public Popup {  // takes all touches until what it carries has landed
public:
    // Neither a tap nor the back key closes it, so whoever adds it must remove it when the flight
    // ends.
    explicit Veil(int dim) : Popup({.dim = dim, .closesOnTap = false, .tellsCity = false}) { setKeyBack(false); }
};
}  // namespace

static std::string pictureOf(const GoodsRow& goods) {
    std::string name = "goods/" + goods.icon + ".png";
    return pictureExists(name) ? name : "goods/item005.png";
}

// Codes that the goods table doesn't know and counts of 0 or less drop out, so the result can be
// empty though `gifts` isn't.
static std::vector<Prize> prizes(const Value& gifts, bool counted) {
    std::vector<Prize> found;
    for (auto [code, count] : gifts.members())
        if (auto* goods = config::tempGoods.find(int(toNumber(code))); goods && count.num() > 0)
            found.push_back({pictureOf(*goods), counted ? count.text() : ""});
    return found;
}

static std::vector<Prize> prizes(const std::vector<int>& codes) {
    std::vector<Prize> found;
    for (int code : codes)
        if (auto* goods = config::tempGoods.find(code)) found.push_back({pictureOf(*goods)});
    return found;
}

static std::unique_ptr<Node> icon(const Prize& prize, float size) {
    auto image = std::make_unique<Image>(prize.picture);
    image->setSize({size, size});
    if (!prize.count.empty()) {
        auto& count = image->add<Text>("+" + prize.count, 24.f, COLOR_LIGHT_GREEN);
        count.setStyle({.size = 24, .bold = true});
        count.setOutline(2);
        count.setAnchor({0.5f, 1});
        count.setPosition(size / 2, 0);
    }
    return image;
}

// Out of the middle into a row, and after a second down to the lower edge. The returned node lives as long as that.
static Node& fly(
    Node& over, std::vector<std::unique_ptr<Node>> things, float scale, std::function<void()> landed = {}) {
    Size window = director().window();
    auto group = std::make_unique<Node>();
    // The gap shrinks so that the row fits the window: 4 things in a width of 640 stand 120 apart,
    // at -180, -60, 60 and 180 from the middle; 10 stand 60 apart.
    float count = float(things.size()), gap = std::min(120.f, (window.width - 40) / count);
    for (size_t i = 0; i < things.size(); ++i) {
        Node& thing = group->add(std::move(things[i]));
        thing.setAnchor({0.5f, 0.5f});
        thing.setPosition(window.width / 2, window.height / 2);
        thing.setScale(0);
        Vec2 out{(float(i) + 0.5f - count / 2) * gap, 300};
        thing.run(sequence(together(eased(ease::backOut, moveBy(0.5, out)), eased(ease::backOut, scaleTo(0.5, scale))),
            delay(1),
            together(
                eased(ease::backIn, moveTo(0.5, {window.width / 2, 50})), eased(ease::backIn, scaleTo(0.5, 0.2f)))));
    }
    // The things' own sequence takes 0.5 + 1 + 0.5 s, which makes these 2 s: `landed` runs as they
    // arrive, just before the group goes. Change them together.
    group->run(sequence(delay(2), call([landed = std::move(landed)] {
        if (landed) landed();
    }),
        removeSelf()));
    return over.add(std::move(group), FLYING_Z);
}

static std::vector<std::unique_ptr<Node>> icons(const std::vector<Prize>& prizes, float size = 96) {
    std::vector<std::unique_ptr<Node>> made;
    for (auto& prize : prizes) made.push_back(icon(prize, size));
    return made;
}

// One that a covered or closed screen took along is over.
static bool isFlying(const Weak<Node>& flight) { return flight && flight->awake(); }

static void flyGoods(const std::vector<Prize>& prizes, bool force) {
    // Watches the latest group; a forced one takes its place here while the older flies on.
    static Weak<Node> flight;
    Scene* scene = director().running();
    if (!scene || prizes.empty() || (isFlying(flight) && !force)) return;
    flight = fly(*scene, icons(prizes), 1);
}

void collectGoodsAnimal(const Value& gifts, bool force) { flyGoods(prizes(gifts, false), force); }
void collectGoodsAnimalNum(const Value& gifts, bool force) { flyGoods(prizes(gifts, true), force); }
void playGetGoodsAnim(const std::vector<int>& codes) { flyGoods(prizes(codes), true); }

static std::unique_ptr<Node> equipCard(const EquipGift& gift) {
    auto card = Layout::loadNode("layout/FlyingItem.csb");
    const EquipRow& row = config::DB_tempEquips[gift.code];
    // A setcode of 0 picks the piece and its folder, another value the material with its own. The
    // layout holds both pictures, so one is hidden.
    bool isPlain = row.setcode == 0;
    card->find("img_piece").setVisible(isPlain);
    card->find("img_material").setVisible(!isPlain);
    if (isPlain) card->find<Image>("img_piece").setPicture("equipments/" + row.pic);
    else card->find<Image>("img_material").setPicture("equipcombin/" + row.pic);
    card->find<Text>("txt_num").setText("lv." + std::to_string(row.level));
    // Quality counts from 0, the files from 1: quality 2 takes common_itembg3.png.
    card->find<Image>("img_goods_bg").setPicture(fmt::format("common/common_itembg{}.png", gift.quality + 1));
    return card;
}

void collectEquipsAnimalNum(const std::vector<EquipGift>& equips, bool force) {
    static std::vector<Weak<Node>> flights;
    // Flights that are over are dropped first, so the size is the number still in the air: one
    // bars a plain call, two bar even a forced one.
    std::erase_if(flights, [](auto& flight) { return !isFlying(flight); });
    Scene* scene = director().running();
    if (!scene || equips.empty() || flights.size() >= (force ? 2 : 1)) return;
    std::vector<std::unique_ptr<Node>> cards;
    for (auto& equip : equips) cards.push_back(equipCard(equip));
    flights.push_back(fly(*scene, std::move(cards), 1));
}

static void flyOverVeil(const std::vector<Prize>& prizes, float scale, std::function<void()> landed, Node* over) {
    if (!over) over = director().running();
    // `landed` also runs when there is nothing to show, at once, so a caller may hang what follows
    // on it in either case.
    if (!over || prizes.empty()) {
        if (landed) landed();
        return;
    }
    auto& veil = over->add(std::make_unique<Veil>(100), FLYING_Z);
    // Divided by the scale, the pictures come out at 112 whatever it is: 80 times 1.4. The count's
    // text isn't divided, so it grows with the scale.
    fly(veil, icons(prizes, 112 / scale), scale, [&veil, landed = std::move(landed)] {
        veil.remove();
        if (landed) landed();
    });
}

void collectGoods(const std::vector<int>& codes, std::function<void()> landed, Node* over) {
    flyOverVeil(prizes(codes), 1, std::move(landed), over);
}

void collectAllGoods(const Value& rewards) {
    std::vector<Prize> found;
    for (auto [key, count] : rewards.members()) {
        // Resource keys are tried before item codes, and a key found in neither table is left out.
        // The counts aren't looked at.
        if (auto* resource = findGain(&Resource::key, key)) found.push_back({resource->picture});
        else if (auto* goods = config::tempGoods.find(int(toNumber(key)))) found.push_back({pictureOf(*goods)});
    }
    flyOverVeil(found, 1.4f, {}, nullptr);
}

void collectItems(const Items& items) {
    std::vector<Prize> found;
    for (auto& item : items) found.push_back({item.picture, item.count});
    flyOverVeil(found, 1.4f, {}, nullptr);
}

// Rows of three, which come up to the middle and drop out of sight.
static void climb(const std::vector<Prize>& prizes, Node* over) {
    if (!over) over = director().running();
    if (!over || prizes.empty()) return;
    constexpr float SIZE = 100, GAP = 20;
    Size window = director().window();
    Node& veil = over->add(std::make_unique<Veil>(0), FLYING_Z);
    Node& strip = veil.add<Node>();
    strip.setSize({window.width, 280});
    strip.setAnchor({0.5f, 0.5f});
    int columns = std::min(int(prizes.size()), 3);
    // Centres the columns in use: 2 of 100 with a gap of 20 in a width of 640 start at 210. After
    // three prizes a new row begins 140 lower at the same left edge.
    float left = (window.width - float(columns) * (SIZE + GAP) + GAP) / 2;
    for (int i = 0; i < int(prizes.size()); ++i) {
        Node& thing = strip.add(icon(prizes[size_t(i)], SIZE));
        thing.setAnchor({});
        thing.setPosition(left + float(i % 3) * (SIZE + GAP), 170 - 140 * float(i / 3));
    }
    Vec2 middle{window.width / 2, window.height / 2};
    strip.setPosition(middle - Vec2{0, 200});
    strip.setScale(0.1f);
    // Two sequences run side by side, one moving, one scaling. The strip shrinks as the drop
    // begins, at 1.8 s; at 2 s the veil goes and takes the strip along, 0.1 s before the last move
    // would end.
    strip.run(sequence(moveTo(0.4, middle + Vec2{0, 110}), moveTo(0.1, middle + Vec2{0, 100}), delay(1),
        moveTo(0.3, middle + Vec2{0, 200}), moveTo(0.3, {middle.x, -300})));
    strip.run(sequence(
        scaleTo(0.4, 1.1f), scaleTo(0.1, 1), delay(1.3), scaleTo(0.2, 0.1f), call([&veil] { veil.remove(); })));
}

void collectGoods2(const Value& gifts, Node* over) { climb(prizes(gifts, false), over); }
void collectGoods3(const std::vector<int>& codes, Node* over) { climb(prizes(codes), over); }

void palacePushAnimal(const Value& push) {
    Scene* scene = director().running();
    if (!scene) return;
    if (int64_t code = push["code"].num(); code == 110009 || code == 110010) cls::Layer_Settlement.show();
    constexpr float HEIGHT = 113;
    float top = director().window().height;
    auto& banner = scene->add(Layout::loadNode("layout/Node_palace_push.csb"), POPUP_Z);
    banner.find<Text>("txt_news").setText(push["content"].text());
    banner.setPosition(0, top);
    // Down by its height, 3 s of rest and back up: 4 s in all.
    banner.run(sequence(moveTo(0.5, {0, top - HEIGHT}), delay(3), moveTo(0.5, {0, top}), removeSelf()));
}
