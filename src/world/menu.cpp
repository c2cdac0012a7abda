/*
 * Shows the menu over a tapped tile: a pulsing mark, a panel with the location, and a half circle
 * of buttons. The row of config::tileMenus for the target's key says which buttons are offered at
 * home and abroad and whether the panel shows a stock. The constructor works out canOccupy before
 * it adds buttons, as addButton greys icons by it. showStock writes what the map already knows at
 * once and then asks the server, whose reply replaces the number or starts countDown. hide shrinks
 * the parts and removes the node when that is done.
 */
#include "world/menu.h"

#include "engine/image.h"
#include "engine/layout.h"
#include "engine/timer.h"
#include "link/request.h"
#include "model/building.h"
#include "model/global.h"
#include "model/palace.h"
#include "model/territory.h"
#include "model/user.h"
#include "ui/doors/world.h"
#include "ui/form.h"
#include "ui/format.h"

#include <numbers>

constexpr const char* LAYOUT = "layout/Node_TipWorld.csb";

static const TileMenuRow& kindOf(const TileTarget& target) { return config::tileMenus[target.key]; }

bool isOwnGround() { return !isAbroad(); }

// It stands in the middle of the tiles that the object covers.
static Vec2 middleOf(const World& world, const TileTarget& target) {
    const MapObject& object = target.object;
    const bool isCentered = object.type == MapObject::palace || object.type == MapObject::honorCity;
    // Size 3 moves the middle by 1 tile and size 2 by half a tile; size 0 counts as 1. A palace or
    // honorCity takes the target's tile itself as its middle.
    const float half = isCentered ? 0 : float(std::max(object.size, 1) - 1) / 2;
    return world.tileToWorld(Vec2(target.tile) + Vec2{half, half});
}

static bool isSpace(const World& world, const TileTarget& target) {
    // A tile with an object on it counts as space whatever the land says.
    return target.object.type || world.map.land.isSpace(target.tile.x, target.tile.y);
}
static bool isBlackSpace(const World& world, const TileTarget& target) {
    const bool isArena = target.key == "trebuchet_empty" || target.key == "palace_empty";
    // The kind is compared by address, so this holds for KINGDOM itself and no other kind of map.
    // The two arena keys are exempt even on neutral land.
    return &world.kind == &KINGDOM && !isArena && world.map.land.isNeutral(target.tile.x, target.tile.y);
}

TipWorld::TipWorld(const World& world, const TileTarget& target)
    : target(target),
      canOccupy(isSpace(world, target) && !isBlackSpace(world, target)),
      canBuild(!isBlackSpace(world, target)),
      buttons(add<Node>()),
      panel(add(Layout::loadPart(LAYOUT, "panel"))) {
    setName("TipWorld");
    setPosition(middleOf(world, target));

    auto mark = std::make_unique<Image>("world/tile.png");
    mark->setOpacity(0);
    // The mark grows with the object, so size 3 gives a scale of 2.7.
    mark->setScale(0.9f * float(std::max(target.object.size, 1)));
    mark->run(forever(sequence(fadeTo(0.6, 100), fadeOut(0.6))));
    add(std::move(mark), -1);

    const auto [x, y] = target.tile;
    setTexts(panel, {{"txt_location", placeText(x, y)}});
    auto leave = [](auto open) {
        // The menu is closed before the next window opens. The actions therefore carry copies of
        // the coordinates and don't reach into the menu.
        return [open] {
            if (auto* menus = TileMenus::live()) menus->removeTip();
            open();
        };
    };
    const std::function<void()> share = leave([x = x, y = y] { cls::PopupShareLocation.show(x, y); }),
                                save = leave([x = x, y = y] { cls::PopupSaveLocation.show(x, y, text(108103)); });
    const bool canMark = global.toKingdomSid == proxy::userProxy.kingdom;  // marks are of his own
    // Despite its name btn_save shares the place, unless target.isEarlier is set and the kingdom
    // on show is the player's own; then both buttons save.
    setTaps(panel, {{"btn_save", canMark && target.isEarlier ? save : share}, {"btn_add", save}});
    if (!canMark) panel.find("btn_add").remove();
    if (isNatural()) showStock();
    else panel.find("stock").remove();
    panel.setAnchor({0.5f, 0.5f});
    panel.setPosition(0, -124);
    panel.setScale(0);
    panel.run(eased(ease::backOut, scaleTo(0.2, 1)));

    constexpr float RADIUS = 150, STEP = std::numbers::pi_v<float> / 8;
    // Slot 1 is at 0 degrees and each further one adds 22.5, so 5 is at the top and 9 at 180. The
    // row is chosen by the number of buttons: two stand at 0 and 180, three at 0, 90 and 180.
    static constexpr int SLOTS[][5] = {{5}, {1, 9}, {1, 5, 9}, {1, 4, 6, 9}, {1, 3, 5, 7, 9}};
    const auto& offered = isOwnGround() ? kindOf(target).own : kindOf(target).abroad;
    // Offers beyond the fifth are dropped, as there is no row of slots for them. With none the
    // loop doesn't run, so the table isn't read at -1.
    const size_t count = std::min(offered.size(), std::size(SLOTS));
    for (size_t i = 0; i < count; ++i) {
        const float angle = float(SLOTS[count - 1][i] - 1) * STEP;
        addButton(offered[i], Vec2{std::cos(angle), std::sin(angle)} * RADIUS);
    }
}

bool TipWorld::isNatural() const { return kindOf(target).panel == "natural"; }

void TipWorld::hide() {
    closing = true;
    for (Node* part : {&panel, &buttons}) part->run(eased(ease::backIn, scaleTo(0.2, 0)));
    // The delay is as long as the shrinking above; if one changes, the other must too, or the menu
    // vanishes early or lingers.
    run(sequence(delay(0.2), removeSelf()));
}

void TipWorld::addButton(const TileButton& row, Vec2 at) {
    auto button = Layout::loadPart(LAYOUT, "button");
    setTexts(*button, {{"txt_type", row.label.id}});
    auto& icon = button->find<Image>("img_icon");
    icon.setName(row.name);
    icon.setPicture(fmt::format("icon/world_{}.png", row.name));
    const bool takesLand = row.name == "occupy" || row.name == "setup";
    const bool hasMarket = proxy::buildingProxy.getBuildingByCode(building::market);
    // Grey changes the picture here; the press below is set all the same and passes the name on to
    // pressTileButton.
    icon.setGray((takesLand && !canOccupy) || (row.name == "resource_help" && !hasMarket));
    // How often the player has explored comes from the server, so the icon starts out normal and
    // may turn grey once the reply is there.
    if (row.name == "explore" && target.object.code == territory::SNOWMAN)
        Request::send("GET_SNOWMAN_EXPLORE_COUNT", {}, {.screen = on(&icon, [&icon](const Value& reply) {
            icon.setGray(reply["exploreCount"].num() >= territory::EXPLORATIONS);
        })});
    for (Node* part : {static_cast<Node*>(&icon), &button->find("txt_type")})
        press(*part, {.sound = row.name == "occupy" ? "" : "sound40"},
            [this, name = row.name] { pressTileButton(*this, name); });
    // They fly out of the tile.
    button->setScale(0);
    // The button starts at the middle of the tile with size 0, and after 0.05 seconds grows to
    // full size a little sooner than it reaches its place.
    button->run(sequence(delay(0.05), together(eased(ease::backOut, moveTo(0.2, at)), scaleTo(0.15, 1))));
    buttons.add(std::move(button));
}

// --- What a field still holds, or how much a building can bear

static std::string stockIcon(int code) {
    // Codes that aren't a resource's field get the health icon, which suits buildings whose number
    // is their health.
    auto* resource = findGain(&Resource::field, code);
    return resource ? resource->picture : "icon/small_hp_icon1.png";
}

void TipWorld::showStock() {
    const MapObject& object = target.object;
    const int code = object.code;
    // tree follows statue and so is 20003.
    enum { gold = 10005, statue = 20002, tree };
    auto& icon = panel.find<Image>("img_icon");
    auto& amount = panel.find<Text>("txt_resource");
    icon.setPicture(stockIcon(code));
    if (code == statue) amount.setText(shareText(object.amount, global.statueData));
    else if (code == tree) amount.setText("10");
    else if (code <= gold) amount.setText(number_format(object.amount));

    // Without a uid nothing is asked, and the amount from the map stays as it is.
    if (object.uid.empty()) return;
    auto showHealth = [&amount](const Value& health) {
        // A reply without health leaves the number that is already shown.
        if (health) amount.setText(number_format(health.num()));
    };
    auto ask = [this](std::string_view message, const Value& content, auto show) {
        Request::send(message, onMap(content), {.screen = on(this, show)});
    };
    if (code == territory::FORTRESS) {
        ask("Get_Fortress_Info", {{"castleId", object.uid}},
            [showHealth](const Value& reply) { showHealth(reply["info"]["hp"]); });
    } else if (code == territory::SNOWMAN) {
        ask("WORLD_GET_SNOWMAN_INFO", {{"id", object.uid}},
            [showHealth](const Value& reply) { showHealth(reply["hp"]); });
    } else if (territory::isField(code)) {
        ask("World_Get_Mine_Info", {{"id", object.uid}}, [this, showHealth, &icon, code](const Value& reply) {
            // A mine that reports health shows it like a building. Without it the mine is shown as
            // a field being gathered, with the picture and the countdown below.
            if (reply["hp"]) return showHealth(reply["hp"]);
            // Mine codes count from FARM as resource fields do from food's, so FARM + 1 takes the
            // picture of the field after food.
            icon.setPicture(stockIcon(code - territory::FARM + resource::food.field));
            countDown(reply["currentAmount"].num(), reply["speed"].real());
        });
    } else {
        ask("World_Get_Resource_Collection_Info", {{"mapId", object.id}}, [this](const Value& reply) {
            if (reply["currentAmount"]) countDown(reply["currentAmount"].num(), reply["speed"].real());
        });
    }
}

// As long as someone gathers there.
void TipWorld::countDown(int64_t amount, double speed) {
    auto& label = panel.find<Text>("txt_resource");
    auto show = [&label, amount, speed, since = runTime()] {
        // Reckoned from the moment the reply came and not summed up by frame, so slow frames don't
        // add errors. With 1000 and a speed of 2.5, three seconds take off 7 and show 993; the
        // number stops at 0.
        label.setText(number_format(std::max<int64_t>(0, amount - int64_t((runTime() - since) * speed))));
    };
    show();
    // With speed 0 the amount stands still, so showing it once is enough.
    if (speed != 0) eachFrame(&label, [show](double) { show(); });
}
