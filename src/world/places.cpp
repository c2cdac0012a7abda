// The palace in the middle of the kingdom with its trebuchets, and the four honor cities round it.
#include "engine/image.h"
#include "engine/label.h"
#include "engine/layout.h"
#include "engine/notice.h"
#include "engine/timeline.h"
#include "model/guide.h"
#include "model/notices.h"
#include "model/palace.h"
#include "model/system.h"
#include "model/user.h"
#include "tables/text.h"
#include "ui/cells/alliance.h"
#include "ui/colors.h"
#include "ui/figures/soldier.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/outside.h"
#include "world/world.h"

// Sets up the palace and the honor cities and keeps their signs current. addPalace and
// addHonorCities place a picture with a status node on it and tie two updates to that node, one
// for the holder and a ticking one for the countdown; both read the shared palace and city data
// anew instead of keeping a copy. A trebuchet is made by trebuchet() and updated by
// refreshTrebuchet(), and a notice of its shot starts the stones and the number over the palace.
// showHolder serves all three kinds of place.
constexpr Tile PALACE{599, 599};
constexpr int PALACE_Z = 99999, CITY_Z = 9999999, FLAG_TAG = 7777, STATUS_TAG = 50;

// The player himself is tested first, since he would otherwise count as one of his own side.
static Relation relationTo(const Occupier& holder, int64_t guildId) {
    if (holder.occupyId == UserProxy::uid) return Relation::Own;
    return isOwnSide(holder.occupyId, guildId) ? Relation::Friend : Relation::Other;
}

// Held at 0 once the end has passed, so the clock doesn't run into negative time while the next
// state is awaited.
static std::string countdown(int64_t end) { return clockText(std::max<int64_t>(0, end - proxy::now())); }

// The flag and the name of who holds a place; nothing of nobody.
static void showHolder(Node& status, const Occupier& holder, int64_t guildId) {
    // Either name is enough: a holder may be known by the alliance alone.
    const bool isHeld = !holder.occupyName.empty() || !holder.guildShortName.empty();
    Node& plate = status.find("occupier");
    plate.setVisible(isHeld);
    // Removed before the early returns below, so that a place which has lost its holder, or whose
    // new holder has no flag, doesn't keep the old one.
    if (Node* before = status.child(FLAG_TAG)) before->remove();
    if (!isHeld) return;
    auto& alliance = plate.find<Text>("txt_alliancename");
    auto& name = plate.find<Text>("txt_occupy");
    alliance.setText(holder.guildShortName);
    name.setText(holder.occupyName);
    for (Text* line : {&alliance, &name}) line->setColor(colorOf(relationTo(holder, guildId)));
    if (!holder.flag) return;
    // Added to the status node and not to the plate, at the spot that the layout marks with its
    // node "flag". The tag lets the next call find it.
    Node& flag = status.add(std::make_unique<Image>(bannerPicture(holder.flag)), 0, FLAG_TAG);
    flag.setScale(0.5f);
    flag.setPosition(status.find("flag").position());
}

namespace {
struct Condition {
    int text;
    Color color;
    int64_t end = 0;  // 0: nobody knows
};
}  // namespace

static void show(Node& status, const Condition& now) {
    auto& line = status.find<Text>("txt_status");
    line.setText(text(now.text));
    line.setColor(now.color);
    // An unknown end clears the text, so no earlier countdown is left standing.
    status.find<Text>("txt_time").setText(now.end ? countdown(now.end) : "");
}

static Condition palaceNow() {
    constexpr int CLOSED = 3030412;
    auto& palace = palaceOnMap().getData();
    const bool hasHolder = palace && !palace->occupyInfo.occupyId.empty();
    // Without data, or while the palace isn't open, the end counts as unknown and no clock is
    // shown.
    const int64_t end = palace && palace->isOpen ? palace->stateEndTime : 0;
    // Missing data is treated like peace, and must be tested first because the lines below count
    // on a palace that is there. In peace the text depends on whether someone holds it.
    if (!palace || palaceOnMap().isPeace()) return {hasHolder ? 110086 : CLOSED, COLOR_LIGHT_GREEN, end};
    // In war the countdown shows only while the palace is occupied.
    return {110085, COLOR_LIGHT_RED, palaceOnMap().isOccupied() ? end : 0};
}

// Four stones fly into the palace; above it rises how many they have hit.
static void showShot(World& world, int x, int y, int64_t dead) {
    // One more than CITY_Z and far above PALACE_Z, so that stones and number aren't hidden behind
    // the buildings.
    constexpr int ABOVE_ALL = 10'000'000;
    constexpr double SHOOTS = 4, LAST_HIT = 5;
    if (getObjectType(x, y) != MapObject::trebuchet) return;
    // The trebuchet may not be drawn at the moment; the stones fly and the number rises all the
    // same.
    if (Node* trebuchet = world.getObject(x, y)) {
        trebuchet->timeline().play("shoot", {.loop = true});
        // The shooting loops, so it must be ended: after four seconds the figure goes back to its
        // first frame. The action runs on the trebuchet itself, so the captured pointer is good
        // whenever it is used.
        trebuchet->run(sequence(delay(SHOOTS), call([trebuchet] { trebuchet->timeline().play(0, 0); })));
    }
    const Vec2 from = world.tileToWorld(Tile{x, y}) + Vec2{0, 110}, to = world.tileToWorld(PALACE) + Vec2{0, 200};
    // The middle of the way raised by 420, which bends the path of the stones into an arc.
    const Vec2 top = (from + to) * 0.5f + Vec2{0, 420};
    // Each flight takes one second, so the last stone starts at 3.75 and lands at 4.75, shortly
    // before the number appears at 5.
    for (double wait : {0., 1.25, 2.5, 3.75}) {
        Node& stone = world.objectContainer.add(makeStone(world.objectContainer), ABOVE_ALL);
        stone.setScale(1.5f);
        stone.setPosition(from);
        stone.setVisible(false);
        stone.run(sequence(delay(wait), show(), eased(ease::out(2), bezierTo(1, from, top, to)), removeSelf()));
    }
    // The sign is turned to show a loss: 1200 dead appear as a negative number.
    auto number = std::make_unique<Text>(number_format(-dead), 60.f, COLOR_LIGHT_RED);
    number->setOutline(2);
    number->setAnchor({0.5f, 0.5f});
    number->setPosition(to);
    number->setVisible(false);
    number->run(sequence(delay(LAST_HIT), show(), moveBy(0.5, {0, 100}), fadeOut(0.5), removeSelf()));
    world.objectContainer.add(std::move(number), ABOVE_ALL);
}

static void glimmer(Node& cover) {  // the shield of a place at peace
    cover.run(forever(sequence(tintTo(1, {200, 200, 200}), tintTo(1, WHITE))));
}

void addPalace(World& world) {
    auto picture = std::make_unique<Image>("world/palace.png");
    picture->setPosition(world.tileToWorld(PALACE) + Vec2{0, 200});
    Node& palace = world.objectContainer.add(std::move(picture), PALACE_Z);
    // In this step the palace gets only its picture: no status, no updates and no answer to shots.
    if (proxy::guideProxy.getStep() == Guide::NEWBEE_ANIMATION) return;  // it is under siege in the opening
    Node& status = palace.add(Layout::loadNode("layout/Node_palace_peace.csb"));
    status.setPosition(palace.size().width / 2, -10);
    glimmer(status.find("cover"));
    keep(status, [&status] {
        status.find("cover").setVisible(palaceOnMap().isPeace());
        // This palace is the data and hides the node of the same name outside. Without data an
        // empty Occupier is passed, which showHolder treats as nobody.
        auto& palace = palaceOnMap().getData();
        showHolder(status, palace ? palace->occupyInfo : Occupier{}, palace ? palace->guildId : 0);
    });
    // The time left changes without any new data, so this part ticks while the holder above is
    // kept apart from it.
    keepTicking(status, [&status] { show(status, palaceNow()); });
    listen(&palace, notice::TREBUCHET_ANIMAL, [&world](const Value& data) {
        constexpr int UNTOLD = 999;
        const Value shot = data["object"];
        // If the notice carries no dieNum, 999 is shown.
        showShot(world, int(shot["x"].num()), int(shot["y"].num()), shot["dieNum"].num(UNTOLD));
    });
}

// The order gives the numbers 0, 1 and 2 that a city's state is compared with, so it can't be
// changed freely.
enum CityState { peace, fight, income };

static Condition cityNow(const HonorCity& city) {
    if (city.state == fight) return {105010, COLOR_LIGHT_RED, city.stateEndTime};
    if (city.state == income) return {123054, {126, 190, 255}, city.stateEndTime};
    // Peace is also the answer for any state that isn't one of the two above.
    return {110086, COLOR_LIGHT_GREEN, city.stateEndTime};
}

void addHonorCities(World& world) {
    for (auto& row : config::honorCities) {
        auto picture = std::make_unique<Image>(fmt::format("world/HonorCity_{}.png", row.index));
        // The picture is centred 105 above the tile, and the ground 110 below that, so it ends up
        // 5 under the tile's point.
        const Vec2 middle = world.tileToWorld(Tile{row.x, row.y}) + Vec2{0, 105};
        addGround(world, middle - Vec2{0, 110}, 900);
        picture->setPosition(middle);
        Node& place = world.objectContainer.add(std::move(picture), CITY_Z);
        Node& status = place.add(Layout::loadNode("layout/Node_HonorCityStatusShow.csb"));
        status.setPosition(place.size().width / 2, -30);
        status.find<Text>("txt_name").setText(text(row.name));
        // The row is captured by reference, which works because it is an element of the table and
        // not a copy made for the loop.
        keep(status, [&status, &row] {
            auto* city = citiesOnMap().getCity(row.x, row.y);
            // In peace an empty holder is passed even if the data still names one, so the sign
            // shows nobody. The same happens before the city's data is there.
            const Occupier holder = city && city->state != peace ? city->occupyInfo : Occupier{};
            showHolder(status, holder, city ? city->guildId : 0);
            status.find<Image>("img_flag").setPicture(flagPicture(holder.userflag));
        });
        keepTicking(status, [&status, &row] {
            // Until the city is known the status line is left as it is.
            if (auto* city = citiesOnMap().getCity(row.x, row.y)) show(status, cityNow(*city));
        });
    }
}

// Needs the child with STATUS_TAG and doesn't test for it; trebuchet() adds it before its first
// call here.
static void showTrebuchet(const Node& trebuchet, const MapObject& object) {
    enum { peace, empty };
    Node& status = *trebuchet.child(STATUS_TAG);
    // Cover and plate exclude each other, and in any state but these two both are hidden. The
    // holder is read from the object unless the state is empty.
    status.find("cover").setVisible(object.state == peace);
    status.find("plate").setVisible(object.state == empty);
    auto& words = status.find<Text>("txt_status");
    words.setText(object.state == empty ? text(110033) : "");
    words.setColor(COLOR_LIGHT_RED);
    showHolder(status, object.state == empty ? Occupier{} : read<Occupier>(object.occupyInfo), object.guildId);
}

// Each of the four stands at its side of the palace and looks there.
std::unique_ptr<Node> trebuchet(const World& world, const MapObject& object) {
    // Compared by position in the world, not by tile numbers. Only the figure is mirrored, so the
    // status node added beside it keeps its words readable.
    const bool standsRight = world.tileToWorld(Tile{object.x, object.y}).x > world.tileToWorld(PALACE).x;
    auto node = Layout::loadNode("world/trebuchet.csb");
    if (standsRight) node->find("figure").setScale(-1, 1);
    glimmer(node->add(Layout::loadNode("layout/Node_trebuchet.csb"), 0, STATUS_TAG).find("cover"));
    showTrebuchet(*node, object);
    return node;
}

void refreshTrebuchet(const World& world, const MapObject& object) {
    // A trebuchet that isn't drawn needs no update: trebuchet() reads the object's state when it
    // is made.
    if (Node* node = world.getObject(object.x, object.y)) showTrebuchet(*node, object);
}
