/*
 * Keeps at most one ring of buttons open at a building, with a name plate, and points a hand at
 * the button a mission needs. toggle() and guideTipMenu() open through add(), which first removes
 * the ring and plate that are there. The weak ring tells whether a menu is open, and the site
 * stored beside it counts only while it is set. showNames() works apart from this, on a node of
 * its own.
 */
#include "city/tipmenu.h"

#include "city/cityview.h"
#include "engine/image.h"
#include "engine/timer.h"
#include "hud/hud.h"
#include "model/goods.h"
#include "model/guide.h"
#include "model/user.h"
#include "tables/city.h"
#include "tables/text.h"
#include "ui/guide/hand.h"

constexpr int NAME_TAG = 10000, NAMES_TAG = 20000, SMITHY_SITE = 18;

void TipMenus::add(int site) {
    remove();
    auto* building = city.building(site);
    if (!building) return;
    // Comes before the ring is made, so a building for which there is none still shows its name.
    addName(*building, city.tipBgr, NAME_TAG);
    auto made = cls::TipMenu.make(site);
    if (!made) return;
    float below = site <= BuildingProxy::locationMaxInner ? 35 : 10;
    // An inner site's ring thus sits 35 below the building, or 120 with a countdown; an outer
    // one's 10 or 95.
    if (city.tipBgr.child(site)) below += 85;  // room for its countdown
    made->setPosition(building->position() - Vec2{0, below});
    ring = static_cast<RingMenu&>(city.menuBgr.add(std::move(made)));
    openMenu = ring.get();
    at = site;
    city.view.showRing(ring->position());
}

void TipMenus::remove() {
    if (ring) ring->disappear();
    // Let go at once, though the ring may still be folding up, so shown() and site() already
    // report a closed menu.
    ring = {};
    if (Node* name = city.tipBgr.child(NAME_TAG)) name->remove();
}

void TipMenus::toggle(int site) {
    bool isOpen = shown(), isSame = isOpen && at == site;
    // The building is dereferenced for its sound, so a site other than the open one must have its
    // node in the city.
    if (!isSame) buildingSound(city.building(site)->code);
    // A tap on the smithy while any ring is open only closes that ring; it takes another tap to
    // open its own.
    if (isSame || (isOpen && site == SMITHY_SITE)) remove();
    else add(site);
    city.view.remember();
}

void TipMenus::guideTipMenu(int site, Deed deed) {
    after(&city, 0.1, [this, site, deed] {
        // site() is 0 with no ring open, so a closed menu is opened here too, while the right one
        // stays as it is.
        if (this->site() != site && isOpenSite(site)) add(site);
        addButtonFinger(site, deed);
    });
}

static int buttonFor(const Building& building, Deed deed) {
    enum { upgrade = 2, train = 3, forge = 4, forGold = 8, withItems = 9, research = 15 };
    // A building at work needs speeding up first, whatever the deed: with items if there are some
    // for it, else for gold.
    if (building.status != building::idle)
        return proxy::goodsProxy.hasSpeedUps(building.location) ? withItems : forGold;
    switch (deed) {
        case Deed::Train: return train;
        case Deed::Research: return research;
        case Deed::Forge: return forge;
        default: return upgrade;
    }
}

void TipMenus::addButtonFinger(int site, Deed deed) {
    if (proxy::guideProxy.isLed()) return;  // another pointer shows it to him
    auto* building = proxy::buildingProxy.getBuilding(site);
    Node* panel = ring ? ring->child(RingMenu::PANEL) : nullptr;
    Node* button = panel && building ? panel->child(buttonFor(*building, deed)) : nullptr;
    // Ends here if ring, panel, building or button is missing, or if the button already has its
    // hand.
    if (!button || button->seek("hand")) return;
    Node& hand = button->add(Guide::hand(), 1);
    hand.setPosition(button->size().width / 2, -12);  // below the button's name
    const bool isLeft = button->position().x < panel->size().width / 2;
    hand.setRotation(isLeft ? 90 : 0);  // from outside, so that it covers no other
    button->setZ(1);                    // over the one beside it
}

void TipMenus::addName(const BuildingNode& building, Node& to, int tag) {
    auto plate = std::make_unique<Image>("ui/name_icon1.png");
    plate->setEdges({16, 16, 16, 16});
    plate->setSize({244, 50});
    plate->setAnchor({0.5f, 0});
    Node* area = building.panel();
    float height = (area ? *area : building.body()).size().height;
    Node* job = city.tipBgr.child(building.site());
    const bool hasButton = job && (job->find("btn_help").visible() || job->find("btn_free").visible());
    // With a panel 200 high the plate sits 100 above the building's position, or 166 when the help
    // or free button needs the room.
    plate->setPosition(building.position() + Vec2{0, height / 2 + (hasButton ? 66.f : 0.f)});

    auto& name = plate->add<Text>(text(config::tempBuilding[building.code].name), 20.f);
    name.setAnchor({0.5f, 0.5f});
    name.setPosition(122, 23);
    plate->setScale(0, 1);
    plate->run(sequence(delay(0.2), eased(ease::backOut, scaleTo(0.2, 1))));
    to.add(std::move(plate), 0, tag);
}

void TipMenus::showNames(bool show) {
    // Goes even when names are to be shown, so two calls in a row don't double the plates.
    if (Node* names = city.child(NAMES_TAG)) names->remove();
    if (!show) return;
    Node& names = city.add(std::make_unique<Node>(), 999, NAMES_TAG);
    for (auto& [site, record] : proxy::buildingProxy.getBuildings())
        if (auto* building = city.building(site); building && building->visible() && record.code != building::ship &&
                                                  !BuildingProxy::isOuterBuilding(record.code))
            addName(*building, names, site);
}
