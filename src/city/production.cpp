#include "city/production.h"

#include <set>

#include "city/harvest.h"
#include "city/parts.h"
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
#include "ui/effects.h"
#include "ui/flyin.h"

using proxy::buildingProxy;
using proxy::userProxy;

static std::set<int> asked;  // kinds that are being collected: the server hasn't answered yet

Production productionOf(const Building& record) {
    if (record.level <= 0 || !BuildingProxy::isProductBuildingByCode(record.code)) return {};
    auto& row = config::tempBuilding[record.code];
    const double share = 1 + proxy::resourceProxy.getIncomeBuff(record.code);
    Production now{row.figure(record.level, 2) * share, row.figure(record.level, 3) * share};
    if (record.lastCollectTime <= 0 || asked.contains(record.code)) return now;
    const auto seconds = double(proxy::systemProxy.getServerTime() - record.lastCollectTime);
    now.curCapacity = std::clamp(seconds / 3600 * now.yieldPerHour, 0.0, now.maxCapacity);
    return now;
}

const char* judgeResType(int code) {
    switch (code) {
        case building::farm: return "food";
        case building::sawmill: return "wood";
        case building::ironMine: return "iron";
        case building::mithrilMine: return "silver";
        default: return nullptr;
    }
}

HarvestBubble::HarvestBubble(const BuildingNode& building, const char* resource) {
    Node& layout = add(Layout::loadNode("layout/Node_CollectButton.csb"));
    Node& frame = layout.find("bgr_frame");
    layout.find<Image>("icon").setPicture(fmt::format("icon/common_icon_{}.png", resource));
    setPosition(building.position() + Vec2{0, building.panel() ? building.panel()->size().height : 0});
    setVisible(false);
    nodeSwing(frame);
    frame.onTouch({.pressed = [code = building.code](const Touch&) {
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
    for (int code : {building::farm, building::sawmill, building::ironMine, building::mithrilMine})
        for (auto* record : buildingProxy.getBuildingByCodeList(code))
            if (auto* node = city.building(record->location)) {
                refreshBubble(city, *record);
                refreshBoost(*node);
            }
}

void showGain(BuildingNode& from, const char* resource, int64_t amount, int icons) {
    auto& gain = from.add<Text>(fmt::format("+{}", amount), 28.f);
    gain.setColor(COLOR_LIGHT_GREEN);
    gain.setAnchor({0.5f, 0.5f});
    gain.run(sequence(moveBy(0.5, {0, 30}), removeSelf()));
    harvestProducts(resource, icons, from.toWindow({0, 100}));
}

static void showHarvest(City& city, const Building& record) {
    auto* bubble = bubbleOf(city, record.location);
    auto* node = city.building(record.location);
    auto [yield, capacity, ready] = productionOf(record);
    if (!bubble || !node || !bubble->visible() || ready <= 0) return;
    const auto amount = int64_t(ready * (buildingProxy.isSpeedState(record.location) ? 2 : 1));
    bubble->pop();
    const int icons = 4 + int(std::ceil(std::min(double(amount), capacity) / (capacity / 4)));
    showGain(*node, judgeResType(record.code), amount, icons);
}

static void store(int code, const Value& reply) {
    if (reply["tools"])
        applyReply(reply, {"tools"});
    else
        proxy::goodsProxy.addGoods(reply["haveGift"]);
    const int64_t sum = reply["collectSum"].num();
    int64_t total = 0;
    switch (code) {
        case building::farm: userProxy.updateFood(total = userProxy.getFood() + sum); break;
        case building::sawmill: userProxy.updateWood(total = userProxy.getWood() + sum); break;
        case building::ironMine: userProxy.updateIron(total = userProxy.getIron() + sum); break;
        case building::mithrilMine: userProxy.updateSilver(total = userProxy.getSilver() + sum); break;
    }
    if (total >= 1) buildingProxy.setLastCollectTime(code, reply["lastCollectTime"]);
}

void oneCollect(int code) {
    if (!judgeResType(code) || asked.contains(code)) return;
    if (City* city = City::live())
        for (auto* record : buildingProxy.getBuildingByCodeList(code)) showHarvest(*city, *record);
    asked.insert(code);
    Request::send("Building_One_Collect", {{"code", code}},
                  {.success = [code](const Value& reply) { store(code, reply); },
                   .screen = [](const Value& reply) { collectGoodsAnimal(reply["haveGift"]); },
                   .finished = [code] { asked.erase(code); }});
}

void addProduction(City& city) {
    city.onRefresh.push_back([&city](BuildingNode& node, const Building& record) {
        const char* resource = judgeResType(record.code);
        auto* bubble = bubbleOf(city, record.location);
        if (bubble && !resource) bubble->remove();
        if (!resource) return;
        if (!bubble) city.harvestBgr.add(std::make_unique<HarvestBubble>(node, resource), 0, record.location);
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
