// What happens in the tutorial.
#include "city/jobs.h"
#include "city/production.h"
#include "city/scene.h"
#include "hud/hud.h"
#include "link/settings.h"
#include "model/goods.h"
#include "model/guide.h"
#include "model/user.h"
#include "tables/city.h"
#include "tables/lord.h"
#include "tutorial/stage.h"
#include "ui/doors/city.h"
#include "ui/doors/heroes.h"
#include "ui/doors/lord.h"
#include "ui/effects/winnings.h"
#include "ui/guide/gift.h"
#include "ui/popups/dialog.h"

#include <map>

using namespace building;
using namespace Guide;
using proxy::buildingProxy;

enum RingButton { TO_UPGRADE = 2, TO_TRAIN = 3, TO_CITY_INFO = 6, TO_SPEED_UP = 8, TO_RESEARCH = 15, TO_TAVERN = 35 };

static Building* first(int code) { return buildingProxy.getBuildingByCode(code); }
static int siteOf(int code) {
    auto* there = first(code);
    return there ? there->location : noSite;
}
static int freeSite(int code) {
    return BuildingProxy::isOuterBuilding(code) ? buildingProxy.freeOuterSite() : buildingProxy.siteFor(code);
}

// --- Places

// Opens the panel that builds it there.
static Place ground(int code) {
    auto site = [code] { return freeSite(code); };
    return {.find = [=](const CityView& view) { return view.city.buildBgr.child(config::pitConfig[site()].code); },
        .touched =
            [=](CityView& view) {
                view.remember();
                view.openPanel(*view.city.buildBgr.child(config::pitConfig[site()].code),
                    [=] { return cls::NodeBuild.show(site(), code); });
            },
        .site = site};
}

Place houseItself(int site) {
    return {.find = [=](const CityView& view) -> Node* {
                auto* house = view.city.building(site);
                return !house ? nullptr : house->panel() ? house->panel() : &house->body();
            },
        .site = [=] { return site; }};
}

// Opens its ring menu.
static Place house(int code) {
    return {.find = [=](const CityView& view) -> Node* {
                auto* house = view.city.building(siteOf(code));
                return house ? house->panel() : nullptr;
            },
        .touched = [=](CityView& view) { view.city.tipMenu.add(siteOf(code)); },
        .site = [=] { return siteOf(code); }};
}

static Place ringButton(int id) {
    return {.find = [=](const CityView& view) {
        auto* ring = view.city.tipMenu.shown();
        return ring ? ring->child(RingMenu::PANEL)->child(id) : nullptr;
    }};
}

// Over a building whose job is done, or short enough to end for nothing.
static Place doneButton(int code) {
    return {.find = [=](const CityView& view) -> Node* {
                Node* bar = view.city.tipBgr.child(siteOf(code));
                Node* button = bar ? bar->seek("btn_free") : nullptr;
                return button && button->visible() ? button : nullptr;
            },
        .site = [=] { return siteOf(code); }};
}

static HarvestBubble* bubbleOf(const CityView& view, int code) {
    return static_cast<HarvestBubble*>(view.city.harvestBgr.child(siteOf(code)));
}

// The first harvest is a show: there is hardly anything to collect yet.
static Place harvest(int code) {
    return {.find = [=](const CityView& view) -> Node* {
                auto* bubble = bubbleOf(view, code);
                if (!bubble) return nullptr;
                bubble->isGuided = true;
                bubble->setVisible(true);
                return &bubble->find("bgr_frame");
            },
        .touched =
            [=](CityView& view) {
                auto* bubble = bubbleOf(view, code);
                bubble->isGuided = false;
                bubble->pop();
                harvestProducts(productOf(code)->key, 6, bubble->toWindow({0, 0}));
            },
        .site = [=] { return siteOf(code); }};
}

// Of the home screen, or of the panel that lies over it.
static Place button(const char* name) {
    return {.find = [=](const CityView& view) { return view.parent()->seek(name); }};
}

// Once there, the world goes on with the step. Who comes back from it before its end isn't sent there again.
static Place worldButton() {
    Place world = button("btn_world");
    world.touched = [](CityView&) {
        proxy::guideProxy.finishSubStep();
        leaveCity();
    };
    return world;
}

// --- Beats

static Beat say(int text, double delay = 0) {
    return [=](Stage& stage) { stage.say(text, delay); };
}
static Beat wait(double seconds) {
    return [=](Stage& stage) { stage.wait(seconds); };
}
static Beat lead(std::vector<Place> places, std::function<bool()> isDone = {}) {
    return [=](Stage& stage) { stage.lead(places, isDone); };
}

static Beat build(int code) {
    return lead({ground(code), button("btn_build")}, [=] { return first(code); });
}
static bool isRising(int code) { return first(code) && first(code)->status == upgrading; }
static Beat raise(int code) {
    return lead({house(code), ringButton(TO_UPGRADE), button("btn_upgrade")}, [=] { return isRising(code); });
}
static Beat complete(int code) {
    return lead({doneButton(code)}, [=] { return !isRising(code); });
}
static Beat completeByItself(int code) {
    return [=](Stage& stage) {
        jobs::finish(siteOf(code));
        stage.lead({}, [=] { return !isRising(code); });
    };
}

static bool isTraining(int code) { return first(code) && first(code)->status == working; }
static Beat train(int code) {
    return lead({house(code), ringButton(TO_TRAIN), button("btn_train")}, [=] { return isTraining(code); });
}
static Beat speedUp(int code) {
    return lead({house(code), ringButton(TO_SPEED_UP), button("btn_speedUp")},
        [=] { return !isTraining(code) || jobs::canFinish(*first(code)); });
}
static Beat muster(int code) {
    return lead({doneButton(code)}, [=] { return !isTraining(code); });
}

// A building that stands already isn't built again; a later sub-step may still show what it is good for.
static auto stands(int code, int level = 1, int lastSubStep = 9) {
    return [=](int subStep) { return subStep <= lastSubStep && buildingProxy.getLevel(code) >= level; };
}

// Some builds have new lords learn about heroes, too.
static bool isWanted(int heroStep) {
    return config::settings.remote_guide_hero && proxy::guideProxy.isPending(heroStep);
}

// The tavern of the first heroes goes on with these steps. One that the city lacks leads nowhere.
static Act recruit(int step) {
    Place toTavern = ringButton(TO_TAVERN);
    toTavern.touched = [](CityView& view) {
        view.city.tipMenu.remove();
        cls::ScenePub.push();
    };
    return {{say(3090411), lead({house(tavern), toTavern})}, [=](int) { return !first(tavern) || !isWanted(step); }};
}

const Act* actOf(int number) {
    static const std::map<int, Act> acts = {{NEWBEE_ANIMATION, {{lead({})}}},  // its scenes come before the city
        {BUILD_FARM, {{say(3000011), say(3010211), build(farm), say(3011211), complete(farm), say(3073011),
                          lead({harvest(farm)})},
                         stands(farm, 1, 5)}},
        {BUILD_SAWMILL,
            {{say(3070911), build(sawmill), wait(0.5), complete(sawmill), say(3071511), lead({harvest(sawmill)})},
                stands(sawmill, 1, 4)}},
        {BIULD_BARRACKS, {{say(3074511, 1), build(barracks), completeByItself(barracks)}, stands(barracks)}},
        {TRAIN_INFANTRY, {{train(barracks)}}}, {CHAPTER_ONE, {{[](Stage& stage) {
                                                    cls::LayerNewGuideChapter.show(1);
                                                    stage.lead({});
                                                }}}},
        {CASTLE_LEVEL_UP,
            {{lead({button("img_task")}), raise(castle), wait(1), complete(castle), lead({button("img_task")})},
                stands(castle, 2, 4)}},
        {BUILD_STABLE, {{say(3071811, 1), build(stable), completeByItself(stable)}, stands(stable)}},
        {TRAIN_CAVALRY, {{say(3073311, 1), train(stable)}}}, {SPEED_CAVALRY, {{say(3073811), speedUp(stable)}}},
        {GAIN_CAVALRY, {{muster(stable)}}}, {HIRE_HERO_1, recruit(HIRE_HERO_1)}, {REFRESH_HERO, recruit(REFRESH_HERO)},
        {HIRE_HERO_2, recruit(HIRE_HERO_2)},
        // What this opens goes on with the step, and ends it.
        {SET_DEFENDER, {{say(3090911, 1), lead({house(castle), ringButton(TO_CITY_INFO)}, [] { return false; })},
                           [](int) { return !isWanted(SET_DEFENDER); }}},
        {MARCH, {{say(3000005)}}}, {ENTER_WORLD, {{say(3030111, 1), lead({worldButton()})}}},
        {TOUCH_CAPITAL_TIP, {{lead({button("img_task")})}}},

        // Beside the road, when the player comes to it.
        {CLAIM_REWARD,
            {{lead({button("img_task")}), lead({button("img_task")}), say(3056011), lead({button("img_task")})}}},
        {FINISH_GUIDE, {{lead({})}}}, {RESEARCH, {{say(3040111, 1), lead({house(college), ringButton(TO_RESEARCH)})}}},
        {USE_GOODS,
            {{say(3100111), lead({button("btn_bag")})}, [](int) { return proxy::goodsProxy.getGoodsNum(GIFT) == 0; }}}};
    auto found = acts.find(number);
    return found == acts.end() ? nullptr : &found->second;
}

// Soldiers that come to fight the first monsters say so.
static const PushCommand soldiers(Push::bag, [](const Value& body) {
    const int mission = proxy::userProxy.getRecommendedMission().code;
    if (!body["army"] || (mission != 2203101 && mission != 2510404)) return;
    const bool isSecondLevel = config::taskConfig[mission].completeValue1 == 2;
    Dialog::show(isSecondLevel ? 3030407 : 3030408, [] { proxy::guideProxy.finishSubStep(); });
});
