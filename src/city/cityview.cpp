/*
 * Moves and zooms the window over the city map and keeps the view to return to. Visits, notices
 * and panels name a site or a point, which is turned into an offset, mostly held within the map's
 * edges, and passed to moveTo. A map point p appears at offset + p * zoom, so offsets are normally
 * zero or negative. Opening a panel leaves `home` alone, and GO_BACK moves there once the panel
 * has closed.
 */
#include "city/cityview.h"

#include "city/building.h"
#include "engine/director.h"
#include "engine/image.h"
#include "engine/layout.h"
#include "engine/notice.h"
#include "engine/press.h"
#include "engine/timeline.h"
#include "engine/timer.h"
#include "model/global.h"
#include "model/notices.h"
#include "model/watchtower.h"
#include "model/welfare.h"
#include "tables/city.h"
#include "ui/doors/city.h"
#include "ui/guide/hand.h"

using proxy::buildingProxy;

// Who taps a panel's button once more as it closes doesn't mean what lay behind it.
static void shield(Node& layout) {
    constexpr double HURRY = 0.8;
    constexpr Size BUTTON{280, 80};  // as large as they are
    const auto [x, y] = lastTap();
    // Centred on the last tap: one at (400, 300) covers x 260 to 540 and y 260 to 340. Touches
    // elsewhere pass.
    const Rect tapped{x - BUTTON.width / 2, y - BUTTON.height / 2, BUTTON.width, BUTTON.height};
    Node& shield = layout.add(std::make_unique<Node>(), 9);
    shield.onTouch({.pressed = [tapped](const Touch& touch) { return tapped.contains(touch.at); }});
    after(&shield, HURRY, [&shield] { shield.remove(); });
}

// The city is built while only the MapView base is ready: its constructor may ask for zoom(), but
// `layout` and `home` don't exist yet.
CityView::CityView() : city(content().add<City>(*this)) {
    setSize(director().window());
    setInnerSize(City::EXTENT);
    onZoom = [this] {
        for (auto& each : city.buildBgr.children())
            if (auto* building = dynamic_cast<BuildingNode*>(each.get())) building->keepReadable(zoom());
    };
    setZoomLimits(MIN_SCALE, MAX_SCALE);
    // The player comes in where something waits for him.
    moveTo(offsetFor(proxy::timeRewardProxy.canReceive() ? WHARF : CASTLE, START_SCALE), START_SCALE);
    remember();

    listen(this, notice::GO_BACK, [this](const Value&) {
        // A hidden layout is the sign that a panel has moved the view. Without it the view stays,
        // but the visit and the count of jumps end all the same.
        if (layout && !layout->visible()) {
            setLayoutVisible(true);
            shield(*layout);
            moveToHomePos();
        }
        jumps = 0;
        present = {};
    });
    listen(this, notice::GO_TO_XIEHUO, [this](const Value&) {
        goTo(WHARF);
        goldFinger(WHARF);
    });
    listen(this, notice::GO_TO_OPEN_UPGRADE_FACE, [this](const Value& data) {
        goToLocationAndUpgrade(int(data["site"].num()), int(data["build"].num()), data["way"]);
    });
    listen(this, notice::TO_BE_BUILT,
        [this](const Value& data) { preview(int(data["code"].num()), int(data["location"].num())); });
}

Rect CityView::inView() const {
    // Undoes offset and zoom: offset (-800, -400) at zoom 0.8 in a window of 1000 x 600 gives the
    // map's part at (1000, 500), 1250 x 750 large.
    const float units = 1 / zoom();
    return {-offset().x * units, -offset().y * units, size().width * units, size().height * units};
}

std::pair<size_t, size_t> MapNode::childrenInView() const {
    City* city = City::live();
    Vec2 at = position();
    bool isNear = !city || city->view.inView().touches({at.x + reach.x, at.y + reach.y, reach.width, reach.height});
    return {0, isNear ? children().size() : 0};
}

void CityView::shifted() { city.sky->setPosition(std::abs(offset().x) / 5, 0); }

void CityView::setLayoutVisible(bool visible) {
    if (layout) layout->setVisible(visible);
}

void CityView::moveToHomePos() {
    preview(0, 0);
    moveTo(home.offset, home.zoom, 0.3);
}

void CityView::scaleAndMoveMap(const Node& to, std::optional<Vec2> beside) {
    const auto* building = dynamic_cast<const BuildingNode*>(&to);
    const bool isCastle = building && building->code == building::castle;  // seen whole, from further away
    const float zoom = isCastle ? MIN_SCALE : 1, down = isCastle ? 385 : 400;
    // Puts the node's position on the point beside the panel: (180, 500) in this view and a
    // building at (2000, 1500) give offset (-1820, -1000) at zoom 1.
    Vec2 target = toLocal(beside.value_or(Vec2{isCastle ? 210.f : 180, director().window().height - down})) -
                  to.position() * zoom;
    // Keeps the map's right edge from coming into the window. The other edges aren't held, so that
    // a site near them can still stand beside its panel.
    target.x = std::max(target.x, size().width - City::EXTENT.width * zoom);
    moveTo(target, zoom, 0.3);
}

void CityView::openPanel(const Node& at, const std::function<Popup*()>& open, std::optional<Vec2> beside) {
    if (!open()) return;
    setLayoutVisible(false);
    scaleAndMoveMap(at, beside);
}

void CityView::openBelow(const Node& at, const std::function<Popup*()>& open, float down) {
    const Size window = director().window();
    openPanel(at, open, Vec2{window.width / 2, window.height - down});
}

void CityView::showRing(Vec2 top) {
    constexpr float HALF = 270, HEIGHT = 178, BUILDING = 300;               // on the map
    constexpr float SIDE_CONTROLS = 95, FOOT_CONTROLS = 250, HEADER = 176;  // in the window
    constexpr float ALLIANCE = 172;  // its button stands beside the ring during an alarm
    const auto [width, height] = size();
    const float scale = std::max(zoom(), DEFAULT_SCALE);  // its buttons are read and tapped
    const float half = HALF * scale, edge = width - (proxy::watchtowerProxy.hasAction() ? ALLIANCE : SIDE_CONTROLS);
    // The middle of the ring may lie between left and right. At scale 0.8 half is 216: a window
    // 800 wide gives 311 to 489, or 311 to 412 during an alarm. One 500 wide has no room for both
    // margins, and both limits become 250, its middle.
    const float right = edge > 2 * half ? edge - half : width / 2, left = std::min(half + SIDE_CONTROLS, right);
    const float low = FOOT_CONTROLS + HEIGHT * scale;
    // In a low window the upper limit would fall below the lower one, which std::clamp doesn't
    // allow.
    const float high = std::max(low, height - HEADER - BUILDING * scale);
    const Vec2 at = offset() + top * zoom();
    Vec2 target = Vec2{std::clamp(at.x, left, right), std::clamp(at.y, low, high)} - top * scale;
    // The map's edges come last and win over the ring's margins.
    target.x = std::clamp(target.x, width - City::EXTENT.width * scale, 0.f);
    target.y = std::clamp(target.y, height - City::EXTENT.height * scale, 0.f);
    if (target != offset() || scale != zoom()) moveTo(target, scale, 0.2);
}

Vec2 CityView::posToCenter(Vec2 point) const {
    constexpr float HEIGHT = City::EXTENT.height - 50;  // the sky's upper rim stays out of view
    Vec2 target = offsetFor(point, DEFAULT_SCALE);
    return {std::clamp(target.x, size().width - City::EXTENT.width * DEFAULT_SCALE, 0.f),
        std::clamp(target.y, size().height - HEIGHT * DEFAULT_SCALE, 0.f)};
}

void CityView::goTo(Vec2 point) {
    hideFinger();
    preview(0, 0);
    home = {posToCenter(point), DEFAULT_SCALE};  // what he opens there leaves him there
    moveTo(home.offset, home.zoom, 0.5);
}

// Of what a tap on the site hits.
Vec2 CityView::middleOf(int site) const {
    // A building without a panel is measured by its body, an empty site by the node that carries
    // the site's code. The way through window coordinates gives a point for fingerBgr whatever
    // scale the node has.
    auto* building = city.building(site);
    const Node* there = building ? building->panel() : city.buildBgr.child(config::pitConfig[site].code);
    if (building && !there) there = &building->body();
    if (!there) return City::spot(site);
    const auto [width, height] = there->size();
    return city.fingerBgr.toLocal(there->toWindow({width / 2, height / 2}));
}

static const bool isConnected = (visitCity = [](const CityVisit& visit) {
    if (City* city = City::live()) city->view.visit(visit);
});

void CityView::visit(const CityVisit& visit) {
    if (!config::pitConfig.find(visit.site)) return;
    present = visit;
    // Has to come before the finger is placed, since goTo clears fingerBgr.
    goTo(City::spot(visit.site));
    if (visit.deed != Deed{}) return city.tipMenu.guideTipMenu(visit.site, visit.deed);
    if (visit.isPointed) goldFinger(middleOf(visit.site));
    city.tipMenu.remove();
}

void CityView::goToLocation(int site) {
    constexpr float REACH = 3884;
    Vec2 target = offsetFor(City::spot(site), zoom());
    target.x = std::clamp(target.x, size().width - REACH * zoom(), 0.f);
    target.y = std::clamp(target.y, size().height - (REACH + 350) * zoom(), 0.f);
    // Comes after the clamping and may pass its limit: -2500 becomes -2660. `home` below takes the
    // shifted value too.
    if (target.x < -2450) target.x -= 160;
    moveTo(target, zoom(), 0.5);
    home = {target, zoom()};
}

// The panel of a building asks for another one first: it opens there, and closing it leaves the player beside it.
void CityView::goToLocationAndUpgrade(int site, int build, const Value& way) {
    auto* row = config::pitConfig.find(site);
    if (!row) return;
    Vec2 place = City::spot(site);
    // The first jump since a panel closed centres the site. From the second on the centre lies 400
    // to the left and 600 lower: (2000, 1500) becomes (1600, 900). `home` is only stored here; the
    // map itself moves in openPanel.
    home = {posToCenter(++jumps > 1 ? place - Vec2{400, 400 + City::MARGIN} : place), DEFAULT_SCALE};
    setZoom(DEFAULT_SCALE);
    Node* building = city.building(site);
    openPanel(building ? *building : *city.buildBgr.child(row->code), [&] {
        return buildingProxy.getBuilding(site) ? cls::NodeUpgrade.show(site, way) : cls::NodeBuild.show(site, build);
    });
}

void CityView::hideFinger() { city.fingerBgr.removeChildren(); }

void CityView::goldFinger(Vec2 point) {
    constexpr float REACH = 70;
    hideFinger();
    Node& hand = city.fingerBgr.add(Guide::hand());
    hand.setPosition(point);
    // The touch isn't swallowed, so the tap that takes the finger away can also reach the building
    // under it.
    hand.onTouch({.pressed = [&hand](const Touch& touch) { return hand.toLocal(touch.at).length() < REACH; },
        .released = [this](const Touch&) { hideFinger(); },
        .swallows = false});
}

void CityView::preview(int code, int site) {
    if (Node* before = city.buildBgr.child(PREVIEW)) before->remove();
    if (!code) return;
    auto node = std::make_unique<BuildingNode>(code);
    node->setPosition(City::spot(site));
    node->setPose(BuildingNode::Pose::Idle);
    // It takes the site's depth but not its tag, so building(site) doesn't mistake it for a real
    // one.
    city.buildBgr.add(std::move(node), config::pitConfig[site].zorder, PREVIEW);
}
