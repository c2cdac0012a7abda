// The player looks for a place on the map: for his city, or for what his alliance builds.
#include "engine/image.h"
#include "engine/layout.h"
#include "engine/store.h"
#include "engine/timer.h"
#include "link/request.h"
#include "link/settings.h"
#include "model/global.h"
#include "model/goods.h"
#include "model/territory.h"
#include "model/user.h"
#include "ui/doors/world.h"
#include "ui/dye.h"
#include "ui/form.h"
#include "ui/outside.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"
#include "ui/reboot.h"
#include "world/menu.h"

using proxy::territoryProxy;
using proxy::userProxy;
using proxy::worldProxy;

namespace {
// The 2 × 2 tiles that it would take: green what is free, red what isn't, all yellow within reach of a fortress.
class TipMigrate : public Node {
public:
    explicit TipMigrate(const World& world) : world(world) {
        setName("TipMigrate");
        for (size_t i = 0; i < tiles.size(); ++i) {
            tiles[i] = &add<Image>("world/tile.png");
            tiles[i]->setOpacity(100);
            // Stored as the distance from tile 0, 0, so the four images keep their pattern
            // wherever show() puts the node.
            tiles[i]->setPosition(world.tileToWorld(PLACES[i]) - world.tileToWorld(Tile{0, 0}));
        }
    }

    void show(Tile tile) {
        setPosition(world.tileToWorld(tile));
        // Yellow is tested first and covers the whole block, hiding which tiles are free. It is
        // only a colour: fits() doesn't look at it, so a city may still settle on a yellow place.
        const bool isClose = isOwnGround() && !territoryProxy.buildFortressAvailable(tile.x, tile.y);
        for (size_t i = 0; i < tiles.size(); ++i)
            tiles[i]->setTint(isClose                    ? Color{255, 255, 0}
                              : isFree(tile + PLACES[i]) ? Color{0, 255, 0}
                                                         : Color{255, 0, 0});
    }
    // The tile given is the first of the block: 10, 20 also needs 10, 21 and 11, 20 and 11, 21.
    // One taken tile is enough to refuse.
    bool fits(Tile tile) const {
        return std::ranges::all_of(PLACES, [&](Tile each) { return isFree(tile + each); });
    }

private:
    // Asks two sources, as a tile may be open land with an object on it, or have no object and
    // still be no place to build on.
    bool isFree(Tile tile) const {
        return !worldProxy.getObject(tile.x, tile.y) && world.map.land.isSpace(tile.x, tile.y);
    }

    static constexpr std::array<Tile, 4> PLACES{{{0, 0}, {0, 1}, {1, 0}, {1, 1}}};
    const World& world;
    // Plain pointers to children that the node itself owns; they are filled once in the
    // constructor and used by show().
    std::array<Image*, 4> tiles{};
};

// The initialisers of Placement need a reference to the camera, so a missing map ends in an
// exception instead of a null.
TileMenus& openMap() {
    if (auto* menus = TileMenus::live()) return *menus;
    throw std::logic_error("No world map is open to look for a place on");
}

// A ghost of it stays in the middle of the window; the finger moves it over the land.
class Placement : public Popup {
public:
    // The footprint hangs in the map's menuContainer, not under this popup, so it would stay on
    // the land if it weren't removed here.
    void onExit() override { footprint.remove(); }

protected:
    // The members are bound in the order of their declaration: the footprint is made from the
    // camera, so camera must stay declared before it.
    Placement(Tile start, const std::string& picture, int button)
        : Popup({.dim = 0, .closesOnTap = false, .tellsCity = false}),
          camera(openMap().camera),
          footprint(camera.world.menuContainer.add<TipMigrate>(camera.world)),
          layout(add(Layout::loadLayer("layout/Layer_Migrate.csb"))) {
        openMap().removeTip(true);
        camera.slideTo(start, 0.3);
        auto& ghost = layout.find<Image>("img_ghost");
        ghost.setPicture(picture);
        // The ghost belongs to the window and doesn't follow the map's zoom, so it is scaled once
        // to match. Dragging passes the same zoom on to moveTo, which keeps the two in step.
        ghost.setScale(camera.zoom());
        setTexts(layout, {{"btn_cancel", 108532}, {"txt_ok", button}});
        setTaps(layout, {{"btn_cancel", [this] { close(); }}, {"btn_ok", [this] { confirm(); }}});
        onTouch({.pressed =
                     [this](const Touch& touch) {
                         // A touch that begins outside the band gives up the search, just as the
                         // cancel button does.
                         if (!layout.find("band").covers(touch.at)) close();
                         return true;
                     },
            .moved =
                [this](const Touch& touch) {
                    // Once the finger has moved the map, the search for a free place must not pull
                    // the camera away again.
                    hasRoom = true;
                    // The movement is taken off the offset, so the land goes along with the finger
                    // under the fixed ghost.
                    camera.moveTo(camera.offset() - touch.delta(), camera.zoom());
                }});
        footprint.show(start);
        // The search starts from the timer and not from the constructor because fits() is virtual:
        // during this constructor the call wouldn't reach the derived class. The same tick keeps
        // the footprint under the ghost while the camera slides or is dragged.
        every(this, 0.05, [this, start] {
            if (!hasRoom && worldProxy.getObject(start.x, start.y)) findRoom(start);
            footprint.show(camera.location());
        });
    }

    // Called by confirm() with a tile that has just passed fits(), after the popup has been told
    // to close.
    virtual void send(Tile tile) = 0;
    // The rule for both the search and the button; a derived class that narrows it changes the two
    // together.
    virtual bool fits(Tile tile) const { return footprint.fits(tile); }

    WorldCamera& camera;
    TipMigrate& footprint;
    Node& layout;

private:
    // Who begins at a castle looks for the nearest place to it.
    void findRoom(Tile castle) {
        constexpr int NEAR = 3, FAR = 40;  // castles are taller than their tiles, fortresses keep apart
        // Set before the search, so it runs once even if nothing is found; then the camera stays
        // where it is.
        hasRoom = true;
        // Goes outwards ring by ring. For a castle at 100, 100 the first tile tried is 97, 97, and
        // tiles inside the ring are skipped because the smaller reaches have had their turn.
        // Distance is the larger of the two differences, so a corner counts as near as a side. The
        // ring test comes before fits(), which asks about four tiles.
        for (int reach = NEAR; reach <= FAR; ++reach)
            for (int y = -reach; y <= reach; ++y)
                for (int x = -reach; x <= reach; ++x)
                    if (const Tile tile = castle + Tile{x, y};
                        std::max(std::abs(x), std::abs(y)) == reach && fits(tile))
                        return camera.slideTo(tile, 0.3);
    }

    void confirm() {
        const Tile tile = camera.location();
        // Asked again at the tap, since the place may be taken or the camera may stand elsewhere
        // by now. On a refusal the popup stays open for another try.
        if (!fits(tile)) return Toast::show(text(108732));
        close();
        send(tile);
    }

    bool hasRoom = false;  // or he looks for himself
};

class PopupMigrate : public Placement {
public:
    PopupMigrate(int x, int y, int given)
        : Placement({x, y}, castlePicture(userProxy.getLevel()), 108719), isHome(isOwnGround()) {
        // A given item goes before the usual one, and 0 means that none was given. If the player
        // holds none of the wanted item, item stays 0 and the move is paid for instead.
        const int usual = isHome ? goods::migration : goods::kingdomMigration;
        const int wanted = given ? given : usual;
        const int64_t held = proxy::goodsProxy.getGoodsNum(wanted);
        if (held > 0) item = wanted;
        // An item other than the usual one marks the move to the leader, and send() picks its
        // message by this, whether or not the item is held.
        isToLeader = given && given != usual;
        // The same text serves two meanings: the number held, beside the item's picture, or the
        // price, on a gold button.
        setTexts(layout, {{"txt_price", number_format(item ? held : config::tempGoods[wanted].price)}});
        if (item) layout.find<Image>("img_price").setPicture("icon/icon_world_migrate.png");
        else dye(layout.find<Button>("btn_ok"), "gold");
    }

private:
    void send(Tile tile) override {
        if (!isHome) return askToLeave(tile);
        Value content{{"toPosX", tile.x}, {"toPosY", tile.y}, {"code", item}};
        // Says 1 when there is no item to use and it must be bought with the move. The message for
        // the move to the leader goes without this field.
        if (!isToLeader) content = content.with("isPurchaseAndUse", int(!item));
        submit({.message = isToLeader ? "World_Union_Migrate" : "World_Migrate",
            .content = userProxy.withField(content),
            .success = [](const Value& reply) {
                // The castle is entered at the place named in the reply, not at the tile that was
                // asked for.
                worldProxy.addCastle({{"uid", UserProxy::uid}, {"x", reply["x"]}, {"y", reply["y"]}});
            }});
    }

    // His alliance stays where it is, and the places that he has marked.
    void askToLeave(Tile tile) {
        constexpr int STAYS = 6547000, LEADS = 6547001, LEADER = 1;
        // The leader is stopped before the question, so no request goes out for him.
        if (userProxy.guildRole == LEADER) return Toast::show(text(LEADS));
        Alert::ask({.words = text(STAYS),
            .button = text(108719),
            .isGrave = true,
            .then = on(&camera, [&camera = camera, tile] { leaveKingdom(camera, tile); })});
    }

    // The city is seen to arrive, then the client starts anew in that kingdom.
    static void leaveKingdom(WorldCamera& camera, Tile tile) {
        Alert::showLoading();
        Request::send("CS_SERVERS_MIGRATION",
            {{"url", global.kingdomUrl}, {"sid", global.toKingdomSid}, {"toPosX", tile.x}, {"toPosY", tile.y}},
            {.success =
                    [](const Value&) {  // the login asks anew where the player's kingdom is
                        store::set(fmt::format("i_{}_{}", UserProxy::uid, config::settings.ServerId), "");
                    },
                .screen = on(&camera, [&camera, tile](const Value&) {
                    World& world = camera.world;
                    // The view is set on the new place first, so that the arrival happens in
                    // sight.
                    camera.setLocation(tile);
                    Node& city = world.objectContainer.add<Image>(castlePicture(userProxy.getLevel()));
                    city.setPosition(world.tileToWorld(tile));
                    showArrival(world, city);
                    // showArrival takes three seconds, two of waiting and one of fading in, so the
                    // restart at 3.1 doesn't cut it short.
                    after(&city, 3.1, [] { reboot(); });
                })});
    }

    const bool isHome;
    bool isToLeader = false;  // beside the leader of the alliance
    int item = 0;             // none: it is bought
};

class PopupBuildMine : public Placement {
public:
    PopupBuildMine(int code, int x, int y)
        : Placement({x, y}, fmt::format("territory/{}.png", code), 102126), code(code) {
        // The layout is shared with the moving of a city; here no price is shown.
        layout.find("price").remove();
    }

private:
    // Adds the distance between fortresses to the common rule, for a fortress only. Since
    // findRoom() and confirm() both come through here, neither offers a place that the other would
    // refuse by rule.
    bool fits(Tile tile) const override {
        return Placement::fits(tile) &&
               (code != territory::FORTRESS || territoryProxy.buildFortressAvailable(tile.x, tile.y));
    }
    void send(Tile tile) override {
        const Value place{{"x", tile.x}, {"y", tile.y}};
        // The three messages differ in name, content and where the reply's info is stored. The
        // last is a plain function pointer, so the lambdas passed for it can't capture anything.
        auto build = [](std::string_view message, const Value& content, void (*store)(const Value&)) {
            submit({.message = std::string(message), .content = content, .success = [store](const Value& reply) {
                        store(reply["info"]);
                    }});
        };
        // The fortress has a message of its own without a code; the other two must send theirs.
        // Codes other than fortress and snowman are built as mines.
        if (code == territory::FORTRESS)
            build("Build_Alliance_Fortress", place, [](auto& built) { territoryProxy.addFortress(built); });
        else if (code == territory::SNOWMAN)
            build(
                "BUILD_UNION_SNOWMAN", place.with("code", code), [](auto& built) { territoryProxy.setSnowMan(built); });
        else build("Build_Alliance_Mine", place.with("code", code), [](auto& built) { territoryProxy.setMine(built); });
    }

    const int code;
};
const bool opened = cls::PopupMigrate.opens<PopupMigrate>() && cls::PopupBuildMine.opens<PopupBuildMine>();
}  // namespace
