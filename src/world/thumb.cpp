// A whole map at a glance: who lives where. A tap brings the map there.
#include "engine/layout.h"
#include "engine/mapview.h"
#include "engine/store.h"
#include "link/request.h"
#include "model/alliance.h"
#include "model/global.h"
#include "model/location.h"
#include "model/palace.h"
#include "model/user.h"
#include "ui/doors/world.h"
#include "ui/form.h"
#include "ui/popups/dialog.h"
#include "world/menu.h"

// The thumb can also be opened while no map is live; then it shows the kingdom.
static const MapKind& shownMap() {
    auto* menus = TileMenus::live();
    return menus ? menus->camera.world.kind : KINGDOM;
}

namespace {
class SceneThumb : public SceneBase {
public:
    SceneThumb()
        : kind(shownMap()),
          map(add<MapView>()),
          land(map.content().add<Image>(kind.picture)),
          friendPoints(map.content().add<Node>()),
          resourceZone(map.content().add<Node>()),
          layout(add(Layout::loadScene("layout/Scene_Thumb.csb"))),
          menu(layout.find("panel_menu")),
          legend(layout.find("panel_alliance")) {
        const Size window = director().window(), size = land.size();
        // With the anchor in its corner, a point on the land is the same point in the map's
        // content. pointOf() is used for marks on both, so they would drift apart otherwise.
        land.setAnchor({0, 0});
        map.setSize(window);
        map.setInnerSize(size);
        // The least zoom lets the picture just fill the window's height: 1200 of window over 1600
        // of picture gives 0.75.
        map.setZoomLimits(window.height / size.height, CLOSE);
        // A finger that moves the map is the view's own.
        land.onTouch({.pressed = [](const Touch&) { return true; },
            .released = [this](const Touch& touch) { choose(land.toLocal(touch.at)); },
            .swallows = false});

        if (isOwnGround()) addHome();
        // The cities, zones and people have their places on the kingdom's map only. Other maps get
        // no more than the home mark, and that on own ground.
        if (isKingdom()) {
            addHonorCities();
            addZones();
            if (isOwnGround()) addPeople();
        }
        // Folded flat, to agree with isOpen being false at the start.
        menu.setScale(1, 0);
        legend.setOpacity(0);
        setTaps(layout, {{"btn_back", [this] { onKeyBack(); }, "sound53"}, {"btn_more", [this] { toggleMenu(); }},
                            {"btn_resource", [this] { showZones(!resourceZone.visible()); }},
                            {"btn_alliance", [this] { showFriends(!friendPoints.visible()); }}});
        resourceZone.setVisible(false);
        if (isKingdom()) showFriends(true);
        else layout.find("btn_more").remove();

        auto* menus = TileMenus::live();
        // With no live map there is no view to start from, so the player's own tile is taken.
        const Vec2 here = pointOf(menus ? Vec2(menus->camera.location()) : proxy::worldProxy.getMyTile());
        // Starts close without any movement, then draws back to zoom 1, so that the player sees
        // which part of the land he came from.
        look(here, CLOSE, 0);
        look(here, 1, 0.4);
        if (isKingdom()) explainOnce();
    }

private:
    static constexpr float CLOSE = 2;

    // Compares addresses, so kind must stay a reference to the one KINGDOM; a copy would never
    // match.
    bool isKingdom() const { return &kind == &KINGDOM; }

    // The land is a diamond as wide as the picture, in the middle of its height.
    Vec2 pointOf(Vec2 tile) const {
        const Size size = land.size();
        const float scale = size.width / (2 * tiles);
        return {size.width / 2 + (tile.x - tile.y) * scale, size.height / 2 + (tiles - tile.x - tile.y) * scale / 2};
    }
    // The inverse of pointOf(). In the same example, the right corner has across = 1200 and down =
    // 1200, which gives {1200, 0}. Points beside the diamond give tiles outside the land, which
    // the caller must sort out.
    Vec2 tileAt(Vec2 point) const {
        const Size size = land.size();
        const float scale = size.width / (2 * tiles);
        const float across = (point.x - size.width / 2) / scale, down = tiles - (point.y - size.height / 2) * 2 / scale;
        return {(down + across) / 2, (down - across) / 2};
    }

    void look(Vec2 point, float zoom, double seconds) {
        const Size window = map.size(), size = land.size();
        zoom = std::max(zoom, window.height / size.height);  // it always fills the window
        const Vec2 wanted = map.offsetFor(point, zoom);
        // Keeps the picture's edges from entering the window. With 800 of window and 2000 of
        // picture at zoom 1 the offset stays between -1200 and 0. The picture must be at least as
        // wide as the window at this zoom, or the bounds would be reversed.
        map.moveTo({std::clamp(wanted.x, window.width - size.width * zoom, 0.f),
                       std::clamp(wanted.y, window.height - size.height * zoom, 0.f)},
            zoom, seconds);
    }

    void choose(Vec2 point) {
        const Vec2 exact = tileAt(point);
        const bool isLand = exact.x >= 0 && exact.y >= 0 && exact.x <= tiles && exact.y <= tiles;
        // The flag is set only for a tap on land, as || stops before it otherwise. A tap beside
        // the land thus blocks nothing, while after a valid one further taps are ignored until the
        // scene has gone.
        if (!isLand || std::exchange(isLeaving, true)) return;
        look(point, CLOSE, 0.4);
        // The wait outlasts the movement of 0.4 seconds. The tile is worked out now and kept by
        // value, so the handler needs nothing of this scene after popping it.
        after(this, 0.6, [tile = nearest(exact)] {
            director().pop();
            if (auto* menus = TileMenus::live()) menus->camera.setLocation(tile);
        });
    }

    // `on` must have the same origin as the land, since the point is used in its space. By default
    // the picture's lower middle marks the tile, like the tip of a pin. A tap chooses the mark's
    // own point, not where the finger was.
    Node& mark(Node& on, const std::string& picture, Vec2 tile, Vec2 anchor = {0.5f, 0}) {
        auto& marker = on.add<Image>(picture);
        const Vec2 point = pointOf(tile);
        marker.setAnchor(anchor);
        marker.setPosition(point);
        press(marker, [this, point] { choose(point); });
        return marker;
    }

    void addHonorCities() {
        for (auto& city : config::honorCities)
            mark(land, fmt::format("world/HonorCity_{}.png", city.index), {float(city.x), float(city.y)}, {0.5f, 0.5f})
                .setScale(0.25f);
    }

    void addPeople() {
        constexpr int LEADER = 1, NEWCOMER = 5;
        // Counts down so that the leader is added last and lies above the others.
        for (int role = NEWCOMER; role >= LEADER; --role)
            for (auto* member : proxy::unionMemberProxy.getData(role))
                if (member->uid != UserProxy::uid)
                    mark(friendPoints, role == LEADER ? "world/point_leader.png" : "world/point_friend.png",
                        {float(member->x), float(member->y)});
        // Indexed by the bookmark's type, so the order must follow those values; the first entry
        // only fills the gap.
        static constexpr const char* PICTURES[] = {"", "world/like.png", "world/friend.png", "world/enemy.png"};
        for (auto type : {Bookmark::favorite, Bookmark::friendly, Bookmark::enemy})
            for (auto& place : proxy::locationProxy.get(type))
                mark(friendPoints, PICTURES[type], {float(place.x), float(place.y)});
        // The bosses join friendPoints when the reply comes, so they are shown and hidden along
        // with the friends.
        Request::send("CS_GET_SMALLWORLD_POSITION", {},
            {.screen = on(this, [this](const Value& reply) { addBosses(reply["bossPosition"]); })});
    }

    void addHome() {
        Node& home = mark(map.content(), "world/point_self.png", proxy::worldProxy.getMyTile());
        // A node of its own in the middle of the mark, so that scaling it moves all four arrows in
        // and out together and leaves the mark as it is.
        Node& arrows = home.add<Node>();
        arrows.setPosition(home.size().width / 2, home.size().height / 2);
        for (float degrees : {0.f, 90.f, 180.f, 270.f}) {
            constexpr float AWAY = 46, DEGREES = 57.29578f;
            auto& arrow = arrows.add<Image>("world/arrow_self.png");
            arrow.setRotation(degrees);
            // The sine is negated to match the clockwise rotation: at 90 degrees the arrow points
            // down and sits at {0, -46}, below the middle.
            arrow.setPosition(AWAY * std::cos(degrees / DEGREES), -AWAY * std::sin(degrees / DEGREES));
        }
        arrows.run(forever(sequence(scaleTo(0.4, 0.8f), scaleTo(0.4, 1))));
    }

    void addBosses(const Value& places) {  // x, y and type of each
        // The list is flat, three numbers to a place. Asking for i + 2 leaves out an incomplete
        // rest: of seven numbers two places are read.
        for (size_t i = 0; i + 2 < places.size(); i += 3)
            if (places[i + 2].num() == MapObject::worldBoss)
                mark(friendPoints, "world/icon_worldboss.png", {float(places[i].num()), float(places[i + 1].num())});
    }

    // From the coast to the palace the land gets richer.
    void addZones() {
        constexpr int ZONES = 6, FIRST_NAME = 103750;
        for (int i = 0; i < ZONES; ++i) {
            auto& tip = resourceZone.add<Image>("world/resource_zone_tip.png");
            tip.setAnchor({0, 0.5f});
            // Each sign stands 20 further left and 80 lower than the one before: from {1330, 1050}
            // for the first to {1230, 650} for the sixth.
            tip.setPosition(1330 - 20.f * float(i), 1050 - 80.f * float(i));
            auto& name = tip.add<Text>(text(FIRST_NAME + i), 20.f);
            constexpr float LEFT = 60, RIGHT = 16;
            // What the margins leave of the sign: 300 wide would give 300 - 60 - 16 = 224. Longer
            // names shrink to fit.
            name.setSize({tip.size().width - LEFT - RIGHT, 0});
            name.setFit(Text::Fit::Shrink);
            name.setAnchor({0, 0.5f});
            name.setPosition(LEFT, tip.size().height / 2);
        }
    }

    void showZones(bool shown) {
        resourceZone.setVisible(shown);
        layout.find("btn_resource/img_invalid").setVisible(!shown);
        if (!shown) return;
        // Its height is the middle between the first sign at 1050 and the last at 650.
        constexpr Vec2 ZONES{1415, 850};
        look(ZONES, 1, 0.2);
        double wait = 0;
        for (auto& tip : resourceZone.children()) {
            // Ends a fade still running from an earlier showing, which would otherwise mix with
            // the new one.
            tip->stopActions();
            tip->setOpacity(0);
            // The wait grows with each sign, so they appear one after another: the first starts
            // after 0.25 seconds, the sixth after 1.5.
            tip->run(sequence(delay(wait += 0.25), fadeIn(0.25)));
        }
    }

    void showFriends(bool shown) {
        friendPoints.setVisible(shown);
        layout.find("btn_alliance/img_invalid").setVisible(!shown);
        // Without this, the fade-out still pending from the last showing could hide the legend too
        // early.
        legend.stopActions();
        // The legend goes after five seconds by itself, while the points stay until the button is
        // tapped again.
        legend.run(shown ? sequence(fadeIn(0.4), delay(5), fadeOut(0.4)) : fadeOut(0.4));
    }

    void toggleMenu() {
        isOpen = !isOpen;
        // A quick second tap turns the menu back from wherever it is, without the first movement
        // pulling against it.
        menu.stopActions();
        menu.run(eased(isOpen ? ease::backOut : ease::backIn, scaleTo(0.2, 1, isOpen ? 1 : 0)));
        layout.find("btn_more").run(rotateTo(0.2, isOpen ? 45 : 0));
    }

    void explainOnce() {
        constexpr const char* VISITED = "has_clicked_thumb";
        if (store::flag(VISITED)) return;
        after(this, 0.5, [this] {
            showZones(true);
            // The flag is stored only in this dialog's callback, so a player who leaves before
            // that gets the explanation again next time.
            Dialog::show(4300219, on(this, [] {
                Dialog::show(4300220);
                store::set(VISITED, true);
            }));
        });
    }

    const MapKind& kind;
    // The highest tile index, which spans the diamond from corner to corner: a map 1201 wide gives
    // 1200. It reads kind and so must be declared after it.
    const float tiles = float(TileMap::get(kind.land).width - 1);
    MapView& map;
    Image& land;
    Node &friendPoints, &resourceZone, &layout, &menu, &legend;
    bool isLeaving = false, isOpen = false;
};
const bool opened = cls::SceneThumb.opens<SceneThumb>();
}  // namespace
