/*
 * Turns the release of a finger on the map into one action: a building's own tap, the popup for
 * woods, the popup for a free site, or just closing the open menu. tap() first gathers the site,
 * the building and the woods in question, then settles which of them counts, and hands over to
 * tapBuilding, openWoods or openOver. isOpenSite holds the gates by castle level and also serves
 * the menus.
 */
#include "city/cityview.h"
#include "city/jobs.h"
#include "city/parts.h"
#include "engine/sound.h"
#include "model/buff.h"
#include "model/system.h"
#include "model/unlock.h"
#include "model/user.h"
#include "model/worker.h"
#include "tables/city.h"
#include "tables/text.h"
#include "ui/doors/city.h"
#include "ui/popups/toast.h"

#include <optional>

using namespace building;
using proxy::buildingProxy;

// The sites are diamonds that lie close together.
static bool coversDiamond(const Node& base, Vec2 window) {
    // In a base of 200 by 100 the point (150, 50) gives 0.25 + 0 and hits, while (180, 90) gives
    // 0.4 + 0.4 and misses, although it lies within the rectangle.
    Vec2 at = base.toLocal(window);
    auto [width, height] = base.size();
    return std::abs(at.x / width - 0.5f) + std::abs(at.y / height - 0.5f) <= 0.5f;
}

static const SiteRow* siteAt(const City& city, Vec2 window) {
    for (auto& row : config::pitConfig)
        if (Node* base = city.buildBgr.child(row.code); base && base->visible() && coversDiamond(*base, window))
            return &row;
    return nullptr;
}

static BuildingNode* buildingAt(const City& city, Vec2 window) {
    BuildingNode* found = nullptr;
    for (auto& [site, record] : buildingProxy.getBuildings()) {
        auto* node = city.building(site);
        bool isHit = node && node->visible() && node->panel() && node->panel()->covers(window);
        // Panels may overlap, so the highest z wins; at equal z the one found first stays.
        if (isHit && (!found || node->z() > found->z())) found = node;
    }
    return found;
}

// The woods that keep the site closed; without a site those under the finger.
static const SiteGroupRow* woodsAt(const City& city, const SiteRow* site, Vec2 window) {
    for (auto& row : config::tempUnlockPosition) {
        Node* woods = city.buildBgr.child(row.code);
        if (!woods) continue;
        // With a site the finger plays no part: the row that lists its location counts, as long as
        // its woods are still on the map.
        if (site ? std::ranges::count(row.location, site->location) > 0 : coversDiamond(*woods, window)) return &row;
    }
    return nullptr;
}

bool isOpenSite(int site) {
    static constexpr struct {
        int site, castle, text;
    } gates[] = {{8, 6, 109268}, {17, 2, 109268}, {18, 10, 109268}, {57, 6, 102496}};
    // A site without a gate is open. Site 18 asks for level 10, so at level 9 the player gets the
    // message and the answer is false.
    for (auto& gate : gates)
        if (gate.site == site && proxy::userProxy.getLevel() < gate.castle) {
            Toast::show(text(gate.text, gate.castle));
            return false;
        }
    return true;
}

static void tapBuilding(City& city, BuildingNode& node) {
    const int site = node.site();
    auto* record = buildingProxy.getBuilding(site);
    // The gate comes last because it shows a message, which must not appear for an empty site or
    // the ship.
    if (!record || record->code == ship || !isOpenSite(site)) return;
    // A handler that returns true has used up the tap, so neither a job nor the menu follows.
    if (node.onTap && node.onTap()) return;
    if (jobs::canFinish(*record)) {
        city.tipMenu.remove();
        return jobs::finish(site);
    }
    city.tipMenu.toggle(site);
    if (Node* tip = node.child(TIP_TAG); tip && BuildingProxy::isArmsBuilding(node.code)) tip->remove();
}

static void openOver(City& city, int tag, const std::function<Popup*()>& open) {
    city.tipMenu.remove();
    city.view.remember();
    // The child is dereferenced, so a node with this tag must be on buildBgr; tap() passes codes
    // it has just found there.
    city.view.openPanel(*city.buildBgr.child(tag), open);
}

void openWoods(City& city, int code) {
    openOver(city, code, [code] { return cls::NodeUnlockPosition.show(code); });
}

static void tap(City& city, Vec2 window) {
    auto* site = siteAt(city, window);
    auto* building = buildingAt(city, window);
    // A building whose y is below that of the site's spot stands in front of it, so the site gives
    // way.
    bool isBehind = site && building && building->position().y < City::spot(site->location).y;
    if (isBehind) site = nullptr;
    // A site with a record is taken and can't be offered for building. If the finger missed the
    // panel of its building, the tap still goes there.
    if (site && buildingProxy.getBuilding(site->location)) {
        if (auto* there = city.building(site->location); !building && there && there->panel()) building = there;
        site = nullptr;
    }
    auto* woods = building && !site ? nullptr : woodsAt(city, site, window);
    if (building || site || woods) city.view.hideFinger();
    if (building && !site) return tapBuilding(city, *building);

    if (woods) {
        if (proxy::userProxy.getLevel() < woods->lv) return Toast::show(text(102118, woods->lv));
        return openWoods(city, woods->code);
    }
    if (site)
        return openOver(
            city, site->code, [&] { return cls::NodeBuild.show(site->location, city.view.visited().build); });
    Audio::playEffect("sound54");
    city.tipMenu.remove();
}

void addTaps(City& city) {
    // A finger that moves or zooms the map is the view's.
    city.onTouch({.pressed = [](const Touch&) { return true; },
        .released = [&city](const Touch& touch) { tap(city, touch.at); },
        .swallows = false});
    city.view.onDragStart = [&city] { city.tipMenu.showNames(true); };
    city.view.onDragEnd = [&city] { city.tipMenu.showNames(false); };
}
