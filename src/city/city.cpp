/*
 * Builds the city map as a stack of layers and keeps the building nodes on it in step with the
 * records of buildingProxy. The constructor fills the layers; afterwards notices lead to
 * refreshBuilding, which makes, replaces or removes the node of one site and then runs the
 * onRefresh hooks. The site number ties the layers together: a building in buildBgr, its bubble in
 * harvestBgr and its countdown bar in tipBgr carry the same tag.
 */
#include "city/city.h"

#include "city/cityview.h"
#include "city/jobs.h"
#include "city/parts.h"
#include "city/risen.h"
#include "engine/image.h"
#include "engine/layout.h"
#include "engine/notice.h"
#include "model/hospital.h"
#include "model/notices.h"
#include "model/system.h"
#include "model/user.h"
#include "tables/city.h"
#include "ui/outside.h"

using proxy::buildingProxy;

static City* newest = nullptr;

City* City::live() { return newest; }

Vec2 City::spot(int site) {
    auto [x, y] = config::pitConfig[site].coordinate;
    return {float(x), float(y) + MARGIN};
}

City::City(CityView& view)
    : view(view),
      cityBgr(addLayer(1)),
      soldierBgr(addLayer(2)),
      buildBgr(addLayer(4)),
      harvestBgr(addLayer(5)),
      deadBgr(addLayer(6)),
      tipBgr(addLayer(8)),
      menuBgr(addLayer(9)),
      fingerBgr(addLayer(10)) {
    newest = this;
    setSize(EXTENT);
    proxy::userProxy.setMilitaryData();
    addLand(*this);
    addSites(*this);
    addProduction(*this);
    addMarkers(*this);
    // Hooks that are in onRefresh by now see every building in this first pass; one pushed later
    // waits for the next refresh.
    refreshBuildings();
    addSquare(*this);
    addRecruits(*this);
    addGoblins(*this);
    addSocks(*this);
    addTimeReward(*this);
    addFootball(*this);
    addTaps(*this);
    addGreetings(*this);
    addTrainingTip(*this);

    listenAlways(this, notice::REFRESH_PANDECT_XYCLOCK, [](const Value&) { proxy::userProxy.setMilitaryData(); });
    listen(this, notice::REFRESH_CITY_BUILD, [this](const Value& data) { refreshMainCity(data["csbFile"].text()); });
    listen(this, notice::SPEED_UP, [this](const Value& data) { afterSpeedUp(data); });
    listen(this, notice::SPEED_UP_GOODS, [this](const Value&) { refreshAll(building::college); });
    // Also while the college's own screens cover it.
    listenAlways(this, notice::COLLEGE_STUDY_SKILL, [this](const Value&) { refreshAll(building::college); });
}

City::~City() {
    // A newer city may have been made before this one goes; its pointer has to stay.
    if (newest == this) newest = nullptr;
}

Node& City::addLayer(int z) {
    Node& layer = add(std::make_unique<Node>(), z);
    layer.setSize(EXTENT);
    return layer;
}

BuildingNode* City::building(int site) const { return static_cast<BuildingNode*>(buildBgr.child(site)); }

bool City::isPointing() const {
    const RingMenu* ring = tipMenu.shown();
    return !fingerBgr.children().empty() || (ring && ring->seek("hand"));
}

void City::refreshBuildings() {
    // Sites whose record is gone are collected first, because refreshBuilding removes children
    // from the very list this loop walks. The preview has no record either and is left out, or
    // every refresh would take it away.
    std::vector<int> gone;
    for (auto& child : buildBgr.children())
        if (dynamic_cast<BuildingNode*>(child.get()) && child->tag() != CityView::PREVIEW &&
            !buildingProxy.getBuilding(child->tag()))
            gone.push_back(child->tag());
    for (int site : gone) refreshBuilding(site);
    for (auto& [site, record] : buildingProxy.getBuildings()) refreshBuilding(site);
}

void City::refreshBuilding(int site) {
    auto* record = buildingProxy.getBuilding(site);
    auto* node = building(site);
    // A node keeps its code for life, so another building on the site needs a new node. The old
    // one's bubble goes with it.
    if (node && (!record || record->code != node->code)) {
        node->remove();
        node = nullptr;
        if (Node* bubble = harvestBgr.child(site)) bubble->remove();
    }
    // The bar goes at every refresh and comes back below while a job runs, so there are never two
    // and none outlasts its job.
    if (Node* bar = tipBgr.child(site)) bar->remove();
    if (!record) return;
    if (!node) {
        node = &static_cast<BuildingNode&>(
            buildBgr.add(std::make_unique<BuildingNode>(record->code), config::pitConfig[site].zorder, site));
        node->setName("site_" + std::to_string(site));
        node->setPosition(record->code == building::ship ? Vec2{4150, 1080} : spot(site));
        node->setVisible(record->code != 430000);
        // A new node has missed the earlier calls from onZoom.
        node->keepReadable(view.zoom());
    }
    node->show(*record);
    if (jobs::kindOf(*record) != jobs::Kind::None) addJobBar(*this, *record);
    for (auto& refresh : onRefresh) refresh(*node, *record);
}

void City::refreshAll(int code) {
    for (auto* record : buildingProxy.getBuildingByCodeList(code)) refreshBuilding(record->location);
}

// The reply has already changed the record, but for what only the end of a job tells.
void City::afterSpeedUp(const Value& data) {
    auto* record = buildingProxy.getBuildingById(data["buildingId"].num());
    if (!record) return;
    const int64_t now = proxy::now();
    const std::string message = data["message"].text();
    // The end time has to be set before the refresh below, which draws from the record.
    if (message == "Building_Training_Complete") record->trainningEndTime = now;
    if (message == "Building_Fortress_Make_Complete") record->productEndTime = now;
    if (message == "Building_Firstaid_Treat_Complete") {
        // Healing concerns the hospitals together, so all of them are refreshed, and the gains
        // below are passed over.
        HealProxy::setHospitals(building::idle);
        return refreshAll(building::hospital);
    }
    if (auto info = data["info"])
        showBrought(*this, record->location,
            broughtBy(info["exp"], info["preExp"].num(), info["force"], info["preForce"].num()));
    refreshBuilding(record->location);
}

void City::refreshMainCity(const std::string& file) {
    constexpr int CASTLE_SITE = 1, SKIN_TAG = 4567;
    auto* castle = building(CASTLE_SITE);
    if (!castle) return;
    if (Node* before = castle->child(SKIN_TAG)) before->remove();
    // An empty file brings the castle's own picture back; otherwise the skin takes its place.
    castle->body().find("pic400000").setVisible(file.empty());
    if (!file.empty()) castle->add(loadCastleSkin(file), -1, SKIN_TAG);  // behind the level
}
