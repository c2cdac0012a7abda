#include "city/tipmenu.h"

#include "city/cityview.h"
#include "engine/image.h"
#include "tables/city.h"
#include "tables/text.h"

constexpr int NAME_TAG = 10000, NAMES_TAG = 20000, SMITHY_SITE = 18;

void TipMenus::add(int site, const Do& opened) {
    remove();
    auto* building = city.building(site);
    if (!building) return;
    addName(*building, city.buildBgr, building->z() + 10, NAME_TAG);
    auto made = cls::TipMenu.make(site);
    if (!made) return;
    float below = site <= BuildingProxy::locationMaxInner ? 35 : 10;
    if (city.tipBgr.child(site)) below += 30;  // room for its countdown
    made->setPosition(building->position() - Vec2{0, below});
    ring = static_cast<RingMenu&>(city.menuBgr.add(std::move(made)));
    at = site;
    if (opened) opened();
}

void TipMenus::remove(const Do& closed) {
    if (ring) ring->disappear();
    ring = {};
    if (Node* name = city.buildBgr.child(NAME_TAG)) name->remove();
    if (closed) closed();
}

void TipMenus::toggle(int site) {
    bool isOpen = shown(), isSame = isOpen && at == site;
    if (!isSame) buildingSound(city.building(site)->code);
    if (isSame || (isOpen && site == SMITHY_SITE))
        remove();
    else
        add(site);
    city.view.remember();
}

void TipMenus::addName(const BuildingNode& building, Node& to, int z, int tag) {
    auto plate = std::make_unique<Image>("ui/name_icon1.png");
    plate->setEdges({60, 60, 10, 10});
    plate->setSize({244, 50});
    plate->setAnchor({0.5f, 0});
    Node* area = building.panel();
    float height = (area ? *area : building.body()).size().height;
    plate->setPosition(building.position() + Vec2{0, height / 2});

    auto& name = plate->add<Text>(text(config::tempBuilding[building.code].name), 20.f);
    name.setAnchor({0.5f, 0.5f});
    name.setPosition(122, 23);
    plate->setScale(0, 1);
    plate->run(sequence(delay(0.2), eased(ease::backOut, scaleTo(0.2, 1))));
    to.add(std::move(plate), z, tag);
}

void TipMenus::showNames(bool show) {
    if (Node* names = city.child(NAMES_TAG)) names->remove();
    if (!show) return;
    Node& names = city.add(std::make_unique<Node>(), 999, NAMES_TAG);
    for (auto& [site, record] : proxy::buildingProxy.getBuildings())
        if (auto* building = city.building(site); building && !BuildingProxy::isOuterBuilding(record.code))
            addName(*building, names, 0, site);
}
