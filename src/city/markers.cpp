// What stands on the buildings beside themselves: bubbles that lead to features, plates that say from which castle on a
// building opens, signs of how it is.
#include "city/bubble.h"
#include "city/cityview.h"
#include "city/parts.h"
#include "city/scene.h"
#include "engine/layout.h"
#include "engine/notice.h"
#include "engine/particles.h"
#include "engine/press.h"
#include "engine/timeline.h"
#include "engine/timer.h"
#include "hud/hud.h"
#include "model/alliance.h"
#include "model/defense.h"
#include "model/hospital.h"
#include "model/notices.h"
#include "model/system.h"
#include "model/user.h"
#include "model/watchtower.h"
#include "model/wish.h"
#include "tables/city.h"
#include "tables/text.h"
#include "ui/doors/alliance.h"
#include "ui/doors/army.h"
#include "ui/doors/city.h"
#include "ui/doors/equip.h"
#include "ui/doors/events.h"
#include "ui/doors/heroes.h"
#include "ui/doors/shop.h"
#include "ui/openers.h"
#include "ui/popups/tip.h"
#include "ui/popups/toast.h"

using namespace building;
using proxy::buildingProxy;
using proxy::userProxy;

// A child that is there as long as it is wanted.
template <class Make>
static void toggle(Node& on, int tag, bool wanted, Make make) {
    // The tag identifies the child, so it must be unique among the children of this node. A child
    // that is still wanted stays as it is, text and all. make() runs only for a missing one; it
    // has to add the child to the node itself and return it for the tag.
    Node* there = on.child(tag);
    if (there && !wanted) there->remove();
    if (!there && wanted) make().setTag(tag);
}

static bool canRecruitFree() {
    auto& recruits = userProxy.heroRecruitInfo;
    // Both must hold: free tries are left, and the wait for the next one is over.
    return recruits.freeTimes > 0 && recruits.freeTime <= proxy::now();
}

// The lottery and the slot machine take turns, an hour each.
static bool isLotteryHour() { return int64_t(runTime()) / 3600 % 2 == 0; }
// The three tavern bubbles share one spot, so their conditions exclude each other: a free
// recruitment comes first, then the hour decides.
static bool hasLottery() { return !canRecruitFree() && isLotteryHour(); }
static bool hasSlotMachine() { return !canRecruitFree() && !isLotteryHour(); }

// The level is a template argument so that each level gives a plain function, which fits the
// pointer in BubbleRow.
template <int castle>
static bool isFrom() {
    return userProxy.getLevel() >= castle;
}
static bool hasTreasury() { return userProxy.guildId != 0 && isFrom<6>(); }
static bool hasGift() { return isFrom<10>() && userProxy.equipSetEveryDayGift == 1; }

static bool canHelp() { return !proxy::unionHelpProxy.getData().empty(); }

struct BubbleRow {
    int code, tag;
    Vec2 at;
    const char* icon;
    bool (*shows)();
    void (*open)();
};
// Tag 91 occurs for three buildings, which works because tags only need to differ within one node;
// the tavern's three rows do.
static const BubbleRow BUBBLES[] = {
    {tavern, 7641, {0, 190}, "goods/item746.png", canRecruitFree, [] { cls::SceneNewPub.push(); }},
    {tavern, 90, {0, 190}, "icon/icon_lottery_notice.png", hasLottery, [] { cls::SceneLuckyRoll.push(); }},
    {tavern, 250, {0, 190}, "icon/jackpot.png", hasSlotMachine, [] { cls::LayerSlotmachine.show(); }},
    {embassy, 1100, {-92, 90}, "icon/helpall_icon1.png", canHelp, helpAll},
    {storehouse, 91, {-92, 90}, "goods/item653.png", hasTreasury, [] { cls::layeruniontreasure.show(); }},
    {blacksmith, 89, {-92, 70}, "EquipmentPackage/baoxiang6.png", hasGift, [] { cls::Layer_Equipment_Part.show(1); }},
    {blackStore, 91, {0, 100}, "icon/icon_item.png", isFrom<9>, [] { cls::Layer_Black_Store.show(); }},
    {statue, 91, {0, 130}, "icon/building_appoint.png", isFrom<0>, [] { cls::SceneHeroesWork.push(); }},
};

struct LockRow {
    int code, castle;
};
// Goes with the conditions above: at level 8 the black store wears the plate for 9, at level 9 the
// plate leaves and the bubble comes.
static const LockRow LOCKS[] = {
    {blackStore, 9}, {materialWorkshop, 10}, {blacksmith, 10}, {435000, 6}, {wishingWell, 6}};

static void refreshBubbles(BuildingNode& node) {
    for (auto& row : BUBBLES)
        if (row.code == node.code)
            toggle(node, row.tag, row.shows(), [&]() -> Node& { return addBubble(node, row.at, row.icon, row.open); });
}

static void refreshLock(BuildingNode& node) {
    constexpr int LOCK_TAG = 8778;
    for (auto& row : LOCKS)
        if (row.code == node.code)
            toggle(node, LOCK_TAG, userProxy.getLevel() < row.castle, [&]() -> Node& {
                Node& plate = node.add(Layout::loadNode("layout/Layer_unlock.csb"));
                plate.find<Text>("txt_unlock").setText(text(102299, row.castle));
                return plate;
            });
}

static void showParticles(BuildingNode& node, bool shows) {
    // Nodes without particles are passed over.
    if (auto* particles = node.seek<Particles>("particle")) particles->setVisible(shows);
}

static void refreshWell(BuildingNode& node) {
    const bool isFree = proxy::wishProxy.getFreeWishes() > 0;
    showParticles(node, isFree);
    // Free wishes start the particles at any level, but the tip waits for level 6, where the lock
    // plate disappears.
    toggle(node, TIP_TAG, isFree && userProxy.getLevel() >= 6, [&]() -> Node& {
        auto& tip = node.add<Tooltip>(text(115062), 100, Tooltip::Below);
        tip.setPosition(0, 150);
        return tip;
    });
}

static void refreshSigns(BuildingNode& node, const Building& record) {
    // While the hospital or the watchtower is upgrading, its particles or its pose are left as
    // they are.
    switch (node.code) {
        case wall:
            for (auto* sign : {"img_broken", "img_brokenTip"})
                node.find(sign).setVisible(proxy::defenseProxy.isBroken());
            break;
        case hospital:
            if (record.status != upgrading) showParticles(node, proxy::healProxy.getTotalWoundedNum() > 0);
            break;
        case watchtower:
            using Pose = BuildingNode::Pose;
            if (record.status != upgrading)
                node.setPose(proxy::watchtowerProxy.hasAction() ? Pose::Working : Pose::Idle);
            break;
        case wishingWell: refreshWell(node); break;
    }
}

static void refreshMarkers(BuildingNode& node, const Building& record) {
    refreshBubbles(node);
    refreshLock(node);
    refreshSigns(node, record);
}

static void updateJiantou(BuildingNode& node, const Building& record) {
    // A building whose table row has no time never shows the arrow, even if canUpgrade() agrees.
    const bool hasLevels = config::tempBuilding[record.code].time > 0;
    if (Node* arrow = node.seek("img_levelup")) arrow->setVisible(hasLevels && buildingProxy.canUpgrade(record));
}

template <class Do>
static void eachBuilding(const City& city, Do refresh) {
    // Records without a node on the map are passed over.
    for (auto& [site, record] : buildingProxy.getBuildings())
        if (auto* node = city.building(site)) refresh(*node, record);
}

static void refreshFire(City& city) {
    constexpr int FIRE_TAG = 1;
    toggle(city.deadBgr, FIRE_TAG, proxy::defenseProxy.isOnFire(), [&]() -> Node& {
        Node& fire = city.deadBgr.add(Layout::loadNode("soldier/fall.csb"));
        fire.setPosition(1300, 1000);
        if (fire.timeline().has("0")) fire.timeline().play("0", {.loop = true});
        return fire;
    });
}

// Those that are one picture have no ring menu.
static void makeDoor(City& city, BuildingNode& node) {
    // Stays empty for other buildings, and then no handler is attached.
    std::function<void()> open;
    if (node.code == statue) open = [] { cls::SceneHeroesWork.push(); };
    if (node.code == blackStore) open = openBlackStore;
    if (node.code == materialWorkshop)
        open = [&city, site = node.site()] {
            constexpr int CASTLE = 10;
            // Checked at the tap, because the handler is attached once and the castle can grow
            // later.
            if (userProxy.getLevel() < CASTLE) return Toast::show(text(109268, CASTLE));
            city.view.goToLocation(site);
            cls::Layer_Workshop.show();
        };
    if (open) press(node.body(), {.slack = 20}, open);
}

static void makeWallDoor(City& city, BuildingNode& wall) {
    Node& sign = wall.find("img_brokenTip");
    // Breathes between opacity 150 and 255 in a cycle of two seconds.
    sign.run(forever(sequence(fadeTo(1, 150), fadeTo(1, 255))));
    press(sign, [&city, &wall] {
        city.view.remember();
        city.view.openBelow(
            wall, [] { return cls::SceneCityDefense.show(); }, 400);
    });
}

static void addFlag(City& city) {
    Node& flag = city.buildBgr.add(Layout::loadNode("city/building_flag.csb"), -1142);
    flag.setPosition(345, 1600);
    flag.timeline().play("0", {.loop = true});
    press(flag.find("panel"), {.slack = 20, .sound = "sound22"}, [] { cls::SceneTroopDetailsNew.push(); });
}

// Hooks the markers into the city: onRefresh brings one building up to date, while the two notices
// go through all buildings that have a node.
void addMarkers(City& city) {
    addFlag(city);
    city.onRefresh.push_back([&city](BuildingNode& node, const Building& record) {
        // A refresh can come again for the same node, so handlers are attached only while there
        // are none; otherwise they would pile up. The code is tested first, so that only the
        // wall's node is searched for the sign.
        if (node.code == wall && node.find("img_brokenTip").touchHandlers().empty()) makeWallDoor(city, node);
        if (!node.panel() && node.body().touchHandlers().empty()) makeDoor(city, node);
        refreshMarkers(node, record);
        updateJiantou(node, record);
    });
    // The arrows follow the stored state, so they are redone here; the other markers also depend
    // on time and wait for the next notice.
    listen(&city, notice::STATE_CHANGED, [&city](const Value&) { eachBuilding(city, updateJiantou); });
    // Most of them end or begin at some moment that no notice tells.
    listen(&city, notice::SERVER_TIME_CHANGED, [&city](const Value&) {
        eachBuilding(city, refreshMarkers);
        // The fire has no building node, so onRefresh doesn't reach it; this notice alone starts
        // and ends it.
        refreshFire(city);
    });
}
