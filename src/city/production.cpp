/*
 * Shows a bubble over each producing building that has enough to collect, and collects it on a
 * tap. Every refresh of a building makes its bubble if needed and sets its tap; the server's clock
 * refreshes them all again, since the stock grows with time. A tap on bubble or building ends in
 * oneCollect, which takes all buildings of one kind together: it pops their bubbles, asks the
 * server, and puts the reply into the user's stock. The set of kinds being asked for is shared by
 * all of this and keeps a harvest from being offered twice.
 */
#include "city/production.h"

#include "city/parts.h"
#include "city/scene.h"
#include "engine/label.h"
#include "engine/layout.h"
#include "engine/notice.h"
#include "engine/timeline.h"
#include "link/request.h"
#include "model/buff.h"
#include "model/goods.h"
#include "model/notices.h"
#include "model/resource.h"
#include "model/system.h"
#include "model/user.h"
#include "rules/harvest.h"
#include "tables/city.h"
#include "ui/colors.h"
#include "ui/effects/effects.h"
#include "ui/effects/winnings.h"
#include "ui/format.h"

#include <set>

using proxy::buildingProxy;
using proxy::userProxy;

static std::set<int> asked;  // kinds that are being collected: the server hasn't answered yet

Production productionOf(const Building& record) {
    if (record.level <= 0 || record.isTornDown() || !BuildingProxy::isProductBuildingByCode(record.code)) return {};
    Production now{
        harvest::hourly(record.code, record.level, buffOf), harvest::room(record.code, record.level, buffOf)};
    // While its kind is being collected, curCapacity stays 0. So isReady() is false, and a tap on
    // the building can't ask again.
    if (!asked.contains(record.code))
        now.curCapacity = harvest::ready(
            {record.code, record.level, record.lastCollectTime, record.speedUpBeginTime, record.speedUpEndTime},
            proxy::now(), buffOf);
    return now;
}

const Resource* productOf(int building) { return findGain(&Resource::building, building); }

HarvestBubble::HarvestBubble(const BuildingNode& building, const Resource& resource) {
    setName(fmt::format("harvest_{}", resource.key));
    Node& layout = add(Layout::loadNode("layout/Node_CollectButton.csb"));
    layout.setScale(0.75f);  // the levels of the fields behind stay in view
    Node& frame = layout.find("bgr_frame");
    layout.find<Image>("icon").setPicture(resource.picture);
    // The bubble sits on top of the building's panel, or at the building's own position if it has
    // none.
    setPosition(building.position() + Vec2{0, building.panel() ? building.panel()->size().height : 0});
    setVisible(false);
    nodeSwing(frame);
    frame.onTouch({.pressed = [&frame, code = building.code](const Touch& touch) {
        if (!frame.covers(touch.at)) return false;
        oneCollect(code);
        return true;
    }});
}

// Once hidden it gets its opacity back; otherwise the next setVisible(true) would show a bubble
// that is still transparent.
void HarvestBubble::pop() {
    run(sequence(fadeOut(0.1), hide(), call([this] { setOpacity(255); })));
}

// The site serves as the child's tag. The cast holds because addProduction puts HarvestBubbles
// there under that tag; null if the site has none yet.
static HarvestBubble* bubbleOf(const City& city, int site) {
    return static_cast<HarvestBubble*>(city.harvestBgr.child(site));
}

static void refreshBubble(const City& city, const Building& record) {
    auto* bubble = bubbleOf(city, record.location);
    const bool isRising = record.status == building::upgrading && !record.isTornDown();
    // In these cases the bubble keeps the state it has: the tutorial may be steering it, the
    // building may be rising, or a collection may be under way.
    if (!bubble || bubble->isGuided || isRising || asked.contains(record.code)) return;
    bubble->setVisible(productionOf(record).isReady());
}

// The tag tells whether the effect is there already, so repeated refreshes neither stack it nor
// start it anew.
static void refreshBoost(BuildingNode& node) {
    constexpr int BOOST_TAG = 200;
    Node* effect = node.child(BOOST_TAG);
    const bool runs = buildingProxy.isSpeedState(node.site());
    if (effect && !runs) effect->remove();
    if (!effect && runs)
        node.add(Layout::loadNode("city/speedup.csb"), 0, BOOST_TAG).timeline().play("0", {.loop = true});
}

static void refreshAll(const City& city) {
    for (auto& resource : COSTS)
        for (auto* record : buildingProxy.getBuildingByCodeList(resource.building))
            if (auto* node = city.building(record->location)) {
                refreshBubble(city, *record);
                refreshBoost(*node);
            }
}

// Counts just the buildings whose bubble is in view, and hides those bubbles at once, before the
// server has answered. It has to run while the code isn't yet in `asked`, as productionOf would
// give 0 otherwise.
static std::vector<Harvest> popBubbles(const City& city, int code) {
    std::vector<Harvest> harvests;
    for (auto* record : buildingProxy.getBuildingByCodeList(code)) {
        const int site = record->location;
        auto* bubble = bubbleOf(city, site);
        const auto production = productionOf(*record);
        if (!bubble || !bubble->visible() || production.curCapacity <= 0) continue;
        bubble->pop();
        const auto amount = int64_t(production.curCapacity);
        // A fuller store sends more icons, from 4 up to 8: 300 of 1200 is a share of 0.25, which
        // makes 4 + 1 = 5, and a full one makes 4 + 4 = 8.
        const double share = std::min(double(amount) / production.maxCapacity, 1.0);
        harvests.push_back({site, amount, 4 + int(std::ceil(share * 4))});
    }
    return harvests;
}

void showHarvest(const City& city, const Harvest& harvest) {
    auto* node = city.building(harvest.site);
    // The reply comes later than the tap, and the building may be gone by then.
    if (!node) return;
    auto& gain = node->add<Text>("+" + number_format(harvest.amount), 28.f, COLOR_LIGHT_GREEN);
    gain.setAnchor({0.5f, 0.5f});
    gain.setOutline(2);
    gain.run(sequence(moveBy(0.5, {0, 30}), removeSelf()));
    harvestProducts(productOf(node->code)->key, harvest.icons, node->toWindow({0, 100}));
}

static void store(const Resource& resource, const Value& reply) {
    // The reply tells the gain, but the user's data take a total: with 500 in stock and a
    // collectSum of 120, applyReply gets 620 under the resource's key.
    const int64_t total = userProxy.stock(resource) + reply["collectSum"].num();
    applyReply(reply.with(resource.key, total));
    applyGoods(reply, "haveGift");
    if (total >= 1) buildingProxy.setLastCollectTime(resource.building, reply["lastCollectTime"]);
}

void oneCollect(int code) {
    auto* product = productOf(code);
    if (!product || asked.contains(code)) return;
    City* city = City::live();
    const auto harvests = city ? popBubbles(*city, code) : std::vector<Harvest>();
    // Only after popBubbles, which would find nothing to harvest once the code is in here.
    asked.insert(code);
    // The stock is updated whether or not a city is shown; the rising numbers and winnings are
    // tied to the city. The harvests travel along as copies, with the amounts reckoned at the tap.
    // Until `finished` takes the code out again, further calls for this kind return at once.
    Request::send("Building_One_Collect", {{"code", code}},
        {.success = [product](const Value& reply) { store(*product, reply); },
            .screen = on(city,
                [city, harvests](const Value& reply) {
                    for (auto& harvest : harvests) showHarvest(*city, harvest);
                    showWinnings(itemsOf(reply["haveGift"]));
                }),
            .finished = [code] { asked.erase(code); }});
}

void addProduction(City& city) {
    city.onRefresh.push_back([&city](BuildingNode& node, const Building& record) {
        auto* resource = productOf(record.code);
        if (!resource) return;
        // A refresh comes more than once for a building, but its bubble is made only the first
        // time.
        if (!bubbleOf(city, record.location))
            city.harvestBgr.add(std::make_unique<HarvestBubble>(node, *resource), 0, record.location);
        // Keeps the site and not the record, which is looked up anew at the tap: by then the
        // building may be gone, busy or already emptied. False says that there was nothing to
        // collect.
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
