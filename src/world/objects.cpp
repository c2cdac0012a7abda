// How each kind of object looks. Its picture and its label go by its key.
#include "engine/image.h"
#include "engine/label.h"
#include "engine/layout.h"
#include "engine/notice.h"
#include "engine/sound.h"
#include "engine/timeline.h"
#include "engine/timer.h"
#include "model/notices.h"
#include "model/territory.h"
#include "model/user.h"
#include "tables/city.h"
#include "tables/text.h"
#include "tables/war.h"
#include "ui/cells/alliance.h"
#include "ui/colors.h"
#include "ui/doors/chat.h"
#include "ui/format.h"
#include "ui/outside.h"
#include "world/border.h"
#include "world/monster.h"
#include "world/world.h"

using proxy::userProxy;

// Draws a map object by its type: drawObject turns the tile into a point of the world, lays ground
// under it and hands over to the function for that type. Pictures, labels and grounds go into
// three containers of the world under the object's key, which serves as both drawing order and
// tag. The small helpers for standing pictures, labels and plates are shared by the functions of
// the types. A castle also listens to the kingdom's chat and may be seen arriving.
constexpr float FOOT = 150;  // of buildings on 2 × 2 tiles, below the middle of the first tile
constexpr int TALK_TAG = 3333;

// Hands the node to objectContainer and returns it as the type it came with, so that the caller
// can go on with that type's own methods. The cast holds because the container gives back the node
// that was just added.
template <class T>
static T& put(World& world, const MapObject& object, std::unique_ptr<T> node, Vec2 at) {
    node->setPosition(at);
    return static_cast<T&>(world.objectContainer.add(std::move(node), object.key(), object.key()));
}
// Anchored at the middle of the bottom edge, so the position is where it stands and a taller
// picture grows upwards.
static std::unique_ptr<Image> standing(const std::string& picture) {
    auto image = std::make_unique<Image>(picture);
    image->setAnchor({0.5f, 0});
    return image;
}
// An empty node to hang the words on. It isn't a child of the picture, so hiding the picture, as
// an arrival does, leaves the label in sight.
static Node& addLabel(World& world, const MapObject& object, Vec2 at) {
    Node& label = world.labelContainer.add(std::make_unique<Node>(), object.key(), object.key());
    label.setPosition(at);
    return label;
}
static Text& write(Node& on, const std::string& text, float size, Vec2 at, Color color = COLOR_WHITE) {
    auto& line = on.add<Text>(text, size, color);
    line.setOutline(2);
    line.setAnchor({0.5f, 0.5f});
    line.setPosition(at);
    return line;
}
// Badge and number share one centre; the number is added second and so lies on top.
static void addLevel(Node& on, Vec2 at, int level) {
    auto& badge = on.add<Image>("world/monster_level_bg.png");
    badge.setPosition(at);
    write(on, std::to_string(level), 20, at);
}
// A plate as long as what it says.
static Image& addPlate(
    Node& label, const std::string& words, Color color, int level = 0, const char* picture = "world/castle_bg.png") {
    // With a level, the words move right by half of the badge's room. For words 100 wide that is
    // 16, the plate becomes 100 + 32 + 36 = 168 wide and the badge sits at -56; without a level
    // the words stay in the middle of a plate 136 wide. The plate is added before the words so
    // that it lies under them, and is sized only once they can be measured.
    constexpr float BADGE = 32, MARGIN = 18;
    auto& plate = label.add<Image>(picture);
    const float room = level ? BADGE : 0;
    Text& line = write(label, words, 20, {room / 2, 2}, color);
    const float width = line.size().width;
    plate.setEdges({24, 24, 10, 10});
    plate.setSize({width + room + 2 * MARGIN, plate.size().height});
    if (level) addLevel(label, {-width / 2 - 6, 1}, level);
    return plate;
}
static void playFirst(Node& layout) { layout.timeline().play("0", {.loop = true}); }

Node& addGround(World& world, Vec2 at, float width, int key) {
    constexpr float WIDE = 300;
    auto ground = std::make_unique<Image>(width < WIDE ? "world/ground_small.png" : "world/ground_wide.png");
    ground->setPosition(at);
    // Divided by the picture's own width, so either picture comes out exactly as wide as asked. A
    // width of 210 takes the small one, 300 and more the wide one.
    ground->setScale(width / ground->size().width);
    return world.groundContainer.add(std::move(ground), key, key);
}

static Node& drawResource(World& world, const MapObject& object, Vec2 at) {
    auto& field = put(world, object, std::make_unique<Image>(fmt::format("world/resource_{}.png", object.code)), at);
    if (!object.uid.empty()) {
        // Indexed by the number behind Relation, so the order here must follow that enum. A field
        // with an empty uid has no holder and gets no mark.
        constexpr const char* MARKS[] = {"self", "friend", "user"};
        auto& mark = field.add<Image>(fmt::format("world/occupate_{}.png", MARKS[int(relationTo(object.uid))]));
        mark.setAnchor({0.5f, 0});
        mark.setPosition(field.size().width / 2, 64);
    }
    addLevel(field, {field.size().width / 2, -12}, object.lv);
    return field;
}

static void drawMonster(World& world, const MapObject& object, Vec2 at) {
    constexpr float FOOT = -42, PLATE = -62;
    auto monster = std::make_unique<Monster>(object.code);
    // Figures differ in where their feet are, so each is shifted to bring its foot to -42: with
    // foot() at -60 the shift is 18. The plate isn't shifted and keeps the same distance from the
    // tile for all of them. This FOOT hides the one for buildings.
    const float raised = FOOT - monster->foot();
    put(world, object, std::move(monster), at + Vec2{0, raised}).playStand();
    auto* row = config::tempMonster.find(object.code);
    // A code that the table doesn't have still gets its figure, only no plate.
    if (!row) return;
    addPlate(addLabel(world, object, at + Vec2{0, PLATE}), text(row->name), COLOR_WHITE, row->level);
}

static void drawWorldBoss(World& world, const MapObject& object) {
    constexpr int SECOND = 100002;
    // Counted in tiles from the first one: a size of 4 gives 1.75, so the figure stands at x +
    // 1.75, y + 1.75. The sum is made in Vec2 because a Tile couldn't carry the fraction.
    const float middle = float(object.size) / 2 - 0.25f;
    const Vec2 at = world.tileToWorld(Vec2{float(object.x), float(object.y)} + Vec2{middle, middle});
    put(world, object, std::make_unique<Monster>(object), at).playStand();
    constexpr float ABOVE_HEALTH = 332;
    Node& label = addLabel(world, object, at + Vec2{0, ABOVE_HEALTH});
    write(label, text(object.code == SECOND ? 122282 : 122281), 26, {}, COLOR_GOLDEN);
}

// What the lord says to the kingdom stands over his city for a moment.
static void listenToLord(Node& city, Node& label, const std::string& uid) {
    // The listener belongs to the city, but the label hangs in another container and may go first,
    // hence the weak pointer. The uid is copied because the listener outlives this call. What
    // other players say is passed over.
    listenAlways(&city, notice::CHAT_ROOM_KINGDOM, [label = Weak<Node>(label), uid](const Value& data) {
        if (!label || data["chat"]["fromId"].text() != uid) return;
        // New words take the place of those still showing; otherwise two bubbles would lie on each
        // other.
        if (Node* before = label->child(TALK_TAG)) before->remove();
        constexpr float MARGIN = 30;
        auto words = cls::SpokenWords.make(data["chat"]["content"].text());
        // Measured before the words are moved into the bubble, after which the pointer is empty.
        // Words of 200 × 40 make a bubble of 260 × 100.
        const Size size = words->size();
        words->setPosition(MARGIN, MARGIN);

        Node& bubble = label->add(standing("ui/world_chat_frame.png"), 0, TALK_TAG);
        static_cast<Image&>(bubble).setEdges({20, 20, 20, 20});
        bubble.setSize({size.width + 2 * MARGIN, size.height + 2 * MARGIN});
        bubble.setPosition(0, 200);
        bubble.add(std::move(words));
        auto& arrow = bubble.add<Image>("ui/world_chat_arrow.png");
        arrow.setAnchor({0.5f, 1});
        arrow.setPosition(bubble.size().width / 2, 6);
        bubble.run(sequence(delay(3), fadeOut(0.5), removeSelf()));
    });
}

// The effect plays for two seconds while the city is invisible, then fades out during the same
// second in which the city fades in, so the whole takes three. The city must have its position and
// z before this call, since the effect takes both from it.
void showArrival(World& world, Node& city) {
    Node& effect = world.objectContainer.add(Layout::loadNode("city/qiancheng/qiancheng.csb"), city.z() + 1);
    effect.setPosition(city.position() + Vec2{0, 100});
    playFirst(effect);
    effect.run(sequence(delay(2), fadeOut(1), removeSelf()));
    city.setOpacity(0);
    city.run(sequence(delay(2), call([] { Audio::playEffect("sound44"); }), fadeIn(1)));
}

static void addFlag(Node& label, const MapObject& castle) {
    const std::string flag = flagPicture(castle.userflag);
    // A flag without a picture is left out rather than added as an empty image.
    if (flag.empty()) return;
    auto& shown = label.add<Image>(flag);
    shown.setScale(0.35f);
    shown.setPosition(100, 40);
}

static void burn(Node& building) {
    Node& fire = building.add(Layout::loadNode("city/castle_burn/castle_burn.csb"));
    fire.setPosition(building.size().width / 2, building.size().height * 0.3f);
    playFirst(fire);
}

// Draws cities and also the objects with the code RAIDERS, which get another picture and no flags.
// Plate, fire, shield and speech follow the same steps for both.
static void drawCastle(World& world, const MapObject& object, Vec2 at, bool arrives) {
    const Relation relation = relationTo(object.uid);
    const bool isOwn = relation == Relation::Own, isCity = object.code != MapObject::RAIDERS;
    at = at - Vec2{0, FOOT};
    Image& city = put(world, object, standing(isCity ? castlePicture(object.lv) : "world/resrobots.png"), at);
    // The ordinary picture is in place by now, and it stays if skinCode has no row in the table.
    if (auto* skin = config::castleSkins.find(object.skinCode)) updateImgFromCDN(city, castleSkinPicture(skin->world));

    constexpr float BELOW = 22;
    Node& label = addLabel(world, object, at - Vec2{0, BELOW});
    // With 0 or 1 the plate stays as addPlate made it; from 2 on its picture comes from the table,
    // for the player's own castle too.
    const bool isDecorated = object.nameplate > 1;
    auto& plate = addPlate(label, lordName(object.guildShortName, isOwn ? text(108678) : object.name),
        colorOf(relation), object.lv, isOwn ? "world/castle_bg_self.png" : "world/castle_bg.png");
    if (isDecorated) plate.setPicture(fmt::format("world/{}.png", config::tempNameplate[object.nameplate].pic));

    if (isCity) {
        addFlag(label, object);
        if (object.flag) {
            auto& flag = label.add<Image>(bannerPicture(object.flag));
            flag.setScale(0.4f);
            flag.setPosition(-130, 40);
        }
    }
    if (object.stateFire == 1) burn(city);
    if (object.stateProtect) {
        // The value picks the picture: 2 shows world/shield2.png. 0 means no shield.
        auto& shield = city.add<Image>(fmt::format("world/shield{}.png", object.stateProtect));
        shield.setPosition(city.size().width / 2, city.size().height * 0.45f);
        shield.run(forever(sequence(tintTo(1, {200, 200, 200}), tintTo(1, WHITE))));
    }
    listenToLord(city, label, object.uid);
    if (arrives) showArrival(world, city);
}

static void drawTerritory(World& world, const MapObject& object, Vec2 at) {
    Node& building =
        put(world, object, standing(fmt::format("territory/{}.png", object.code)), at - Vec2{0, FOOT + 10});
    if (object.state == 1 || object.state == 4 || object.state == 6) {
        Node& work = building.add(Layout::loadNode("city/upgrade.csb"));
        work.setPosition(building.size().width / 2, 0);
        playFirst(work);
    }
    // The type is tested as well as the state, so a mine in state 3 doesn't burn.
    if (constexpr int TORN_DOWN = 3; object.type == MapObject::fortress && object.state == TORN_DOWN) burn(building);
    Node& label = addLabel(world, object, at - Vec2{0, FOOT + 32});
    // Put together in parts, and a 0 from territory leaves its part out. For alliance ABC and
    // serialNum 2, a fortress reads "(ABC)", its name, " 2" and then its state in brackets.
    std::string words = fmt::format("({})", object.guildShortName);
    if (int name = territory::name(object.code)) words += text(name);
    if (object.type == MapObject::fortress) words += fmt::format(" {}", object.serialNum);
    if (int state = territory::stateText(object.code, object.state)) words += fmt::format("({})", text(state));
    // The first test keeps a player whose guildId is 0 from matching an object whose guildId is 0
    // too. What the alliance owns takes the colour of a friend, not the player's own.
    const bool isOwn = userProxy.guildId && object.guildId == userProxy.guildId;
    addPlate(label, words, colorOf(isOwn ? Relation::Friend : Relation::Other));
    if (object.type == MapObject::fortress) addBorder(world, object);
}

// For the types that need no more than a picture and a name from their row. The label here is a
// child of the picture, so it is placed in the picture's coordinates and labelContainer gets
// nothing.
static void drawByRow(World& world, const MapObject& object, Vec2 ground) {
    const ObjectKind& kind = objectKind(object.type);
    Node& monument = put(world, object, std::make_unique<Image>(kind.picture), ground + Vec2{0, 78});
    Node& label = monument.add<Node>();
    label.setPosition(monument.size().width / 2, -16);
    addPlate(label, text(kind.name), COLOR_WHITE);
}

void drawObject(World& world, const MapObject& object, bool arrives) {
    if (!objectKind(object.type).type) return;  // a later version may know it
    const Vec2 at = world.tileToWorld(Tile{object.x, object.y});
    constexpr float SMALL = 210, WIDE = 500, BOSS = 400, HALF_TILE = 64;
    // The boss counts as wide whatever its size, so its ground drops by 64 as well. The widths are
    // 400 for the boss, 500 for other wide objects and 210 for the rest.
    const bool isBoss = object.type == MapObject::worldBoss, isWide = object.size > 1 || isBoss;
    const Vec2 ground = at - Vec2{0, isWide ? HALF_TILE : 14};
    // Laid before the switch, so a known type gets its ground here even if its case below draws
    // nothing.
    addGround(world, ground, isBoss ? BOSS : isWide ? WIDE : SMALL, object.key());
    const char* picture = objectKind(object.type).picture;
    switch (object.type) {
        case MapObject::resource: drawResource(world, object, at); break;
        case MapObject::monster: drawMonster(world, object, at); break;
        // The castle alone makes use of arrives; for the other types it changes nothing.
        case MapObject::castle: drawCastle(world, object, at, arrives); break;
        case MapObject::camp: put(world, object, std::make_unique<Image>(picture), at); break;
        case MapObject::ruins: put(world, object, standing(picture), at - Vec2{0, FOOT + 10}).setScale(0.8f); break;
        case MapObject::fortress:
        case MapObject::mine:
        case MapObject::allianceBuilding: drawTerritory(world, object, at); break;
        case MapObject::trebuchet: put(world, object, trebuchet(world, object), at); break;
        case MapObject::worldBoss: drawWorldBoss(world, object); break;
        case MapObject::palace:
        case MapObject::honorCity: break;  // they are always there: places.cpp
        default: drawByRow(world, object, ground);
    }
}
