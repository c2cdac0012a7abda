#include "city/production.h"

#include "city/parts.h"
#include "city/scene.h"
#include "engine/label.h"
#include "engine/layout.h"
#include "engine/notice.h"
#include "engine/timeline.h"
#include "link/request.h"
#include "model/goods.h"
#include "model/notices.h"
#include "model/resource.h"
#include "model/system.h"
#include "model/user.h"
#include "tables/city.h"
#include "ui/colors.h"
#include "ui/effects/effects.h"
#include "ui/effects/flyin.h"
#include "ui/effects/gains.h"
#include "ui/format.h"

#include <set>

using proxy::buildingProxy;
using proxy::userProxy;

static std::set<int> asked;  // kinds that are being collected: the server hasn't answered yet

Production productionOf(const Building& record) {
    if (record.level <= 0 || !BuildingProxy::isProductBuildingByCode(record.code)) return {};
    auto& row = config::tempBuilding[record.code];
    const double share = std::max(0.0, 1 + proxy::resourceProxy.getIncomeBuff(record.code));
    Production now{row.figure(record.level, 2) * share, row.figure(record.level, 3) * share};
    if (record.lastCollectTime <= 0 || asked.contains(record.code)) return now;
    const auto seconds = double(proxy::now() - record.lastCollectTime);
    now.curCapacity = std::clamp(seconds / 3600 * now.yieldPerHour, 0.0, now.maxCapacity);
    return now;
}

static const struct Kind {
    int code;
    const char* resource;
    int64_t (UserProxy::*get)() const;
    int64_t (UserProxy::*update)(const Value&);
} KINDS[] = {
    {building::farm, "food", &UserProxy::getFood, &UserProxy::updateFood},
    {building::sawmill, "wood", &UserProxy::getWood, &UserProxy::updateWood},
    {building::ironMine, "iron", &UserProxy::getIron, &UserProxy::updateIron},
    {building::mithrilMine, "silver", &UserProxy::getSilver, &UserProxy::updateSilver},
};

static const Kind* kindOf(int code) {
    auto* found = std::find_if(std::begin(KINDS), std::end(KINDS), [&](auto& kind) { return kind.code == code; });
    return found == std::end(KINDS) ? nullptr : found;
}

const char* judgeResType(int code) {
    auto* kind = kindOf(code);
    return kind ? kind->resource : nullptr;
}

HarvestBubble::HarvestBubble(const BuildingNode& building, const char* resource) {
    setName(std::string("harvest_") + resource);
    Node& layout = add(Layout::loadNode("layout/Node_CollectButton.csb"));
    Node& frame = layout.find("bgr_frame");
    layout.find<Image>("icon").setPicture(fmt::format("icon/common_icon_{}.png", resource));
    setPosition(building.position() + Vec2{0, building.panel() ? building.panel()->size().height : 0});
    setVisible(false);
    nodeSwing(frame);
    frame.onTouch({.pressed = [&frame, code = building.code](const Touch& touch) {
        if (!frame.covers(touch.at)) return false;
        oneCollect(code);
        return true;
    }});
}

void HarvestBubble::pop() {
    run(sequence(fadeOut(0.1), hide(), call([this] { setOpacity(255); })));
}

static HarvestBubble* bubbleOf(const City& city, int site) {
    return static_cast<HarvestBubble*>(city.harvestBgr.child(site));
}

static void refreshBubble(const City& city, const Building& record) {
    auto* bubble = bubbleOf(city, record.location);
    if (!bubble || bubble->isGuided || record.status == building::upgrading || asked.contains(record.code)) return;
    bubble->setVisible(productionOf(record).isReady());
}

static void refreshBoost(BuildingNode& node) {
    constexpr int BOOST_TAG = 200;
    Node* effect = node.child(BOOST_TAG);
    const bool runs = buildingProxy.isSpeedState(node.site());
    if (effect && !runs) effect->remove();
    if (!effect && runs)
        node.add(Layout::loadNode("city/speedup.csb"), 0, BOOST_TAG).timeline().play("0", {.loop = true});
}

static void refreshAll(const City& city) {
    for (auto& kind : KINDS)
        for (auto* record : buildingProxy.getBuildingByCodeList(kind.code))
            if (auto* node = city.building(record->location)) {
                refreshBubble(city, *record);
                refreshBoost(*node);
            }
}

static std::vector<Harvest> popBubbles(const City& city, int code) {
    std::vector<Harvest> harvests;
    for (auto* record : buildingProxy.getBuildingByCodeList(code)) {
        const int site = record->location;
        auto* bubble = bubbleOf(city, site);
        const auto production = productionOf(*record);
        if (!bubble || !bubble->visible() || production.curCapacity <= 0) continue;
        bubble->pop();
        const auto amount = int64_t(production.curCapacity * (buildingProxy.isSpeedState(site) ? 2 : 1));
        const double share = std::min(double(amount) / production.maxCapacity, 1.0);
        harvests.push_back({site, amount, 4 + int(std::ceil(share * 4))});
    }
    return harvests;
}

void showHarvest(const City& city, const Harvest& harvest) {
    auto* node = city.building(harvest.site);
    if (!node) return;
    auto& gain = node->add<Text>("+" + number_format(harvest.amount), 28.f, COLOR_LIGHT_GREEN);
    gain.setAnchor({0.5f, 0.5f});
    gain.setOutline(2);
    gain.run(sequence(moveBy(0.5, {0, 30}), removeSelf()));
    harvestProducts(judgeResType(node->code), harvest.icons, node->toWindow({0, 100}));
}

static void store(const Kind& kind, const Value& reply) {
    const int64_t total = (userProxy.*kind.get)() + reply["collectSum"].num();
    applyReply(reply);
    applyGoods(reply, "haveGift");
    (userProxy.*kind.update)(total);
    if (total >= 1) buildingProxy.setLastCollectTime(kind.code, reply["lastCollectTime"]);
}

void oneCollect(int code) {
    auto* kind = kindOf(code);
    if (!kind || asked.contains(code)) return;
    City* city = City::live();
    const auto harvests = city ? popBubbles(*city, code) : std::vector<Harvest>();
    asked.insert(code);
    Request::send("Building_One_Collect", {{"code", code}},
        {.success = [kind](const Value& reply) { store(*kind, reply); },
            .screen = on(city,
                [city, harvests](const Value& reply) {
                    for (auto& harvest : harvests) showHarvest(*city, harvest);
                    collectGoodsAnimal(reply["haveGift"]);
                }),
            .finished = [code] { asked.erase(code); }});
}

void addProduction(City& city) {
    city.onRefresh.push_back([&city](BuildingNode& node, const Building& record) {
        const char* resource = judgeResType(record.code);
        if (!resource) return;
        if (!bubbleOf(city, record.location))
            city.harvestBgr.add(std::make_unique<HarvestBubble>(node, resource), 0, record.location);
        node.onTap = [site = record.location] {
            auto* record = buildingProxy.getBuilding(site);
            if (!record || record->status != building::idle || !productionOf(*record).isReady()) return false;
            oneCollect(record->code);
            return true;
        };
        refreshBubble(city, record);
        refreshBoost(node);
    });
    listen(&city, notice::SERVER_TIME_CHANGED, [&city](const Value&) { refreshAll(city); });
}
