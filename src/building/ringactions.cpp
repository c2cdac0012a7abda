/*
 * Turns the id of a ring menu button into its effect on one building. pressRingButton picks a
 * table and calls the entry's handler, which opens a screen, sends a request or shows a hint.
 * Panels tied to a building go through atBuilding and open just when the city is live and has that
 * building's node. Replies to collecting and boosting first update the stored goods and then look
 * up the city again, as it may have gone in the meantime.
 */
#include "building/ringactions.h"

#include "city/cityview.h"
#include "city/production.h"
#include "engine/sound.h"
#include "link/request.h"
#include "link/settings.h"
#include "model/army.h"
#include "model/goods.h"
#include "model/guide.h"
#include "model/hero.h"
#include "model/user.h"
#include "tables/text.h"
#include "ui/doors/alliance.h"
#include "ui/doors/army.h"
#include "ui/doors/city.h"
#include "ui/doors/equip.h"
#include "ui/doors/events.h"
#include "ui/doors/heroes.h"
#include "ui/doors/lord.h"
#include "ui/doors/popups.h"
#include "ui/doors/shop.h"
#include "ui/doors/world.h"
#include "ui/effects/winnings.h"
#include "ui/form.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"

#include <algorithm>

using namespace building;
using proxy::buildingProxy;
using proxy::userProxy;

namespace {
// --- What the buttons of farms and mines do

void collect(const Building& of) {
    const Resource* product = productOf(of.code);
    if (!product) return;
    constexpr const char* SOUNDS[] = {"sound27", "sound28", "sound29", "sound30"};
    // The distance from food is the index, so the products must lie side by side in memory in the
    // order of the sounds: food plays sound27, the one after it sound28. It sounds even if nothing
    // is ready.
    Audio::playEffect(SOUNDS[product - &resource::food]);
    const Production ready = productionOf(of);
    // Less than one whole unit isn't worth a request.
    if (ready.curCapacity < 1) return;
    // Location and capacity are copied, because the reply comes after this call has returned.
    Request::send("Building_Collect", {{"id", of.id}},
        {.success = [product, site = of.location, most = ready.maxCapacity](const Value& reply) {
            // Comes before applyReply, so the gain is taken before the rest of the reply is
            // applied.
            const int64_t gain = userProxy.setStock(*product, reply[product->key]);
            applyReply(reply);
            applyGoods(reply, "haveGift");
            showWinnings(itemsOf(reply["haveGift"]));
            if (gain < 1) return;
            // One icon for each sixth of the capacity, rounded up: a gain of 250 out of 600 is 2.5
            // sixths and shows 3.
            const int icons = int(std::ceil(double(gain) / (most / 6)));
            if (City* city = City::live()) showHarvest(*city, {site, gain, icons});
        }});
}

void boost(const Building& of) {
    const Resource* product = productOf(of.code);
    // Nothing is sent for a building without a product, or while a boost is already running there.
    if (!product || buildingProxy.isSpeedState(of.location)) return;
    const auto [item, held, gold] = boostOf(of);
    // With an item in hand the order says to use it; otherwise the server is told that none is
    // used.
    Order order{.message = "Use_Goods_Produce_Speedup",
        .content = {{"isUsingGoods", int(held > 0)}, {"id", of.id}, {"code", item}},
        .success = [](const Value& reply) { applyGoods(reply); },
        .screen =
            [site = of.location](const Value&) {
                if (City* city = City::live()) city->refreshBuilding(site);
            }};
    // A question is put just when gold would be spent. With 3 items held the order goes out at
    // once; with none at level 5 it asks for 10 gold.
    if (held == 0) {
        order.question = text(102294, text(product->name));
        order.button = text(104906);
        order.price = gold;
    }
    submit(order);
}

// --- What opens something

void atBuilding(const Building& of, const std::function<void(CityView& view, Node& building)>& open) {
    // Without a live city or a node at that location, open isn't called and the tap has no effect.
    City* city = City::live();
    if (Node* node = city ? city->building(of.location) : nullptr) open(city->view, *node);
}

// The door is a template parameter because these panels are shown with the building's location,
// while those of openBelow take no arguments.
template <class Door>
void openPanel(const Building& of, const Door& panel) {
    atBuilding(
        of, [&](CityView& view, Node& building) { view.openPanel(building, [&] { return panel.show(of.location); }); });
}

void openBelow(const Building& of, const PopupDoor<>& panel, float down) {
    atBuilding(of, [&](CityView& view, Node& building) {
        view.openBelow(
            building, [&] { return panel.show(); }, down);
    });
}

void showOrdered(const Value& reply) {
    // The location is read from the reply, so no building has to be kept until it arrives.
    if (City* city = City::live()) city->refreshBuilding(int(reply["building"]["location"].num()));
}

void train(const Building& of, const char* message) {
    City* city = City::live();
    // The level asked for counts only if the view's visit was to this same site; otherwise 0 is
    // passed on.
    const int asked = city && city->view.visited().site == of.location ? city->view.visited().level : 0;
    // The city's layout is hidden after the panel reports that it was shown, so a refusal leaves
    // it in view.
    if (cls::NodeTrain.show(of.location, message, showOrdered, asked) && city) city->view.setLayoutVisible(false);
}

// Handed to the hospital screens as a callback. It refreshes every hospital, not just the one
// tapped.
void showHospitals() {
    City* city = City::live();
    if (!city) return;
    for (auto* each : buildingProxy.getBuildingByCodeList(hospital)) city->refreshBuilding(each->location);
}

// A guildId of 0 means no alliance: the lord then gets the given text instead of the screen.
void ofAlliance(int otherwise, const std::function<void()>& open) {
    userProxy.guildId ? open() : Toast::show(text(otherwise));
}

void openCityInfo() {
    Alert::showLoading();
    // The information is stored in success, and the scene that shows it is pushed in screen.
    Request::send("GET_ARMY_AND_CONSUME_INFORMATION", {},
        {.success = [](const Value& reply) { proxy::armsProxy.setInformation(reply); },
            .screen = [](const Value&) { cls::SceneCityInfo.push(); }});
}

void openResearch() {
    constexpr int FIRST_RESEARCH = 2402502, ECONOMY = 70;
    // While this mission is the recommended one, the general overview is skipped and the given
    // branch opens directly.
    if (userProxy.getRecommendedMission().code == FIRST_RESEARCH) cls::SceneCollegeResource.push(ECONOMY);
    else cls::SceneCollege.push();
}

void openTreasure() {
    constexpr int CASTLE_LEVEL = 6;
    // The level is checked before the alliance, so a lord at level 5 without an alliance is told
    // about level 6 first.
    if (userProxy.getLevel() < CASTLE_LEVEL) Toast::show(text(102299, CASTLE_LEVEL));
    else ofAlliance(108105, [] { cls::layeruniontreasure.show(); });
}

// Some builds guide a lord when he raises a hero for the first time, in the earlier list.
void openHeroes() {
    auto& guide = proxy::guideProxy;
    // All of these must hold: the setting is on, no guide is leading, this step is pending, no
    // hero has been raised yet, and there is a hero to raise.
    const bool isGuided = config::settings.remote_guide_hero && !guide.isLed() && guide.isPending(Guide::UPGRADEHERO) &&
                          !proxy::heroProxy.isFirstLvUp && !proxy::heroProxy.getHeros().empty();
    if (!isGuided) return cls::SceneNewHeroes.push();
    // The step is set before the scene is pushed, so it is already in place when the scene opens.
    guide.setStep(Guide::UPGRADEHERO);
    (config::settings.PP ? cls::SceneHeroes_pp : cls::SceneHeroes).push();
}

// By the ids of config::buttonListConfig; those that aren't here only close the menu.
const std::map<int, std::function<void(const Building&)>> ACTIONS = {
    {1, [](auto& of) { openPanel(of, cls::NodeDetails); }},
    {2, [](auto& of) { openPanel(of, cls::NodeUpgrade); }},
    {3, [](auto& of) { train(of, "Building_Training"); }},
    {4, [](auto&) { cls::Layer_Equipment_Select.show(); }},
    {5, [](auto&) { cls::Layer_Equipment_Box.show(); }},
    {6, [](auto&) { openCityInfo(); }},
    {7, [](auto&) { cls::SceneCityBuff.push(); }},
    {8, [](auto& of) { cls::PopupSpeedUp.show(of.id); }},
    {9, [](auto& of) { cls::PopupSpeedUpGoods.show(of.id); }},
    {10, [](auto& of) { train(of, "Building_Fortress_Make"); }},
    {13, [](auto&) { ofAlliance(115128, [] { cls::SceneUnionWar.push(true); }); }},
    {14, [](auto&) { ofAlliance(115067, [] { cls::SceneUnionMemberNew.push(); }); }},
    {15, [](auto&) { openResearch(); }},
    {16, [](auto&) { ofAlliance(115096, [] { cls::SceneUnionHelp.push(); }); }},
    {17, [](auto&) { ofAlliance(115309, [] { cls::SceneReinforce.push(); }); }},
    {18, [](auto&) { cls::SceneMilitaryInfo.push(); }},
    {19, [](auto& of) { openBelow(of, cls::SceneCityDefense, 400); }},
    {21, boost},
    {22, collect},
    {23, [](auto&) { cls::SceneHospital.push(showHospitals); }},
    {25, boost},
    {26, collect},
    {27, [](auto& of) { openBelow(of, cls::SceneWish, 330); }},
    {29, boost},
    {30, collect},
    {33, boost},
    {34, collect},
    {35, [](auto&) { cls::SceneNewPub.push(); }},
    {36, [](auto&) { openHeroes(); }},
    {37, [](auto&) { cls::SceneWelfareCenter.push(1); }},
    {38, [](auto&) { cls::SceneWelfareCenter.push(2); }},
    {39, [](auto& of) { cls::NodeSkin.show(of.location); }},
    {40, [](auto&) { cls::LayerPackageDetail.show(); }},
    {41, [](auto&) { cls::SceneLuckyRoll.push(); }},
    {42, [](auto&) { cls::LayerSlotmachine.show(); }},
    {43, [](auto&) { cls::SceneMilitaryRank.push(); }},
    {44, [](auto&) { cls::SceneTimeArray.push(); }},
    {45, [](auto&) { openTreasure(); }},
    {46, [](auto&) { cls::SceneHeroesWork.push(); }},
};

// What leads elsewhere in the other edition.
const std::map<int, std::function<void(const Building&)>> OTHER_ACTIONS = {
    {14, [](auto&) { ofAlliance(115067, [] { cls::SceneUnionMember.push(); }); }},
    {23, [](auto&) { cls::SceneHeal.show(showHospitals); }},
    {35, [](auto&) { cls::ScenePub_pp.push(); }},
    {36,
        [](auto&) {
            // Without heroes this edition shows a text, whereas the common table goes on to open
            // the list.
            if (proxy::heroProxy.getHeros().empty()) Toast::show(text(-2711));
            else openHeroes();
        }},
    {37, [](auto&) { cls::SceneTask.push(2); }},
    {38, [](auto&) { cls::SceneWelfareCenter.push(1); }},
    {39, [](auto&) { cls::SceneWelfareCenter.push(2); }},
};
}  // namespace

// The gold price is 2 for each level, so level 12 costs 24. It is filled in even when items are
// held; boost decides which of the two applies.
Boost boostOf(const Building& record) {
    const Resource* product = productOf(record.code);
    if (!product) return {};
    return {product->booster, proxy::goodsProxy.getGoodsNum(product->booster), 2 * record.level};
}

// These ids have to match the entries that lead to collect in ACTIONS.
bool isCollectButton(int id) { return id == 22 || id == 26 || id == 30 || id == 34; }

// Likewise for the entries that lead to boost.
bool isBoostButton(int id) { return id == 21 || id == 25 || id == 29 || id == 33; }

void pressRingButton(int id, const Building& of) {
    // The other table lists just the differences. With the setting on, id 38 comes from it, while
    // id 1 still falls through to ACTIONS. An id in neither does nothing.
    const bool isOther = config::settings.PP && OTHER_ACTIONS.contains(id);
    auto& actions = isOther ? OTHER_ACTIONS : ACTIONS;
    if (auto found = actions.find(id); found != actions.end()) found->second(of);
}
