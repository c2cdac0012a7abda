// What happens in the tutorial.
#include "city/cityview.h"
#include "city/jobs.h"
#include "city/production.h"
#include "engine/listview.h"
#include "engine/store.h"
#include "hud/hud.h"
#include "link/request.h"
#include "link/settings.h"
#include "model/army.h"
#include "model/goods.h"
#include "model/guide.h"
#include "model/hero.h"
#include "model/march.h"
#include "model/study.h"
#include "model/user.h"
#include "model/world.h"
#include "tables/city.h"
#include "tables/lord.h"
#include "tutorial/stage.h"
#include "ui/doors/army.h"
#include "ui/doors/city.h"
#include "ui/doors/equip.h"
#include "ui/doors/heroes.h"
#include "ui/doors/lord.h"
#include "ui/doors/popups.h"
#include "ui/doors/shop.h"
#include "ui/doors/world.h"
#include "ui/effects/winnings.h"
#include "ui/openers.h"
#include "ui/popups/dialog.h"
#include "world/menu.h"

#include <map>

using namespace building;
using namespace Guide;
using proxy::buildingProxy, proxy::guideProxy, proxy::heroProxy;

// The ids under which the ring menu's panel holds its buttons; ringButton() looks them up.
enum RingButton { TO_UPGRADE = 2, TO_TRAIN = 3, TO_CITY_INFO = 6, TO_SPEED_UP = 8, TO_RESEARCH = 15, TO_TAVERN = 35 };

// Null if there is no such building, so it also serves as the test whether one stands.
static Building* first(int code) { return buildingProxy.getBuildingByCode(code); }
// Without the building the answer is noSite, to which the stage doesn't move its view.
static int siteOf(int code) {
    auto* there = first(code);
    return there ? there->location : noSite;
}
// Asked anew at each use, not kept: once something is built, the answer for the same code may be
// another site.
static int freeSite(int code) {
    return BuildingProxy::isOuterBuilding(code) ? buildingProxy.freeOuterSite() : buildingProxy.siteFor(code);
}

// --- Places in the city

static Place inCity(std::function<Node*(const City&)> find) {
    // Looks up the city on each call, as it may have gone since the beats were made. The finders
    // below can therefore count on a city.
    return {.find = [find = std::move(find)] { return City::live() ? find(*City::live()) : nullptr; }};
}

// Opens the panel that builds it there.
static Place ground(int code) {
    // Shared by the finder and the touch, so that the panel opens for the same plot that was
    // pointed at.
    const auto plot = [code](const City& city) { return city.buildBgr.child(config::pitConfig[freeSite(code)].code); };
    Place ground = inCity(plot);
    // The city is used without a test here, since a touch can only follow after the finder has
    // returned a node. The other touches below rely on the same.
    ground.touched = [=] {
        CityView& view = City::live()->view;
        view.remember();
        view.openPanel(*plot(view.city), [=] { return cls::NodeBuild.show(freeSite(code), code); });
    };
    ground.site = [code] { return freeSite(code); };
    return ground;
}

// Opens something without a ring menu.
static Place houseItself(int site) {
    // Prefers the panel and falls back to the building's body, so a building without a panel can
    // be pointed at as well. No act of its own is set, so the touch goes through to the node.
    Place house = inCity([site](const City& city) -> Node* {
        auto* house = city.building(site);
        return !house ? nullptr : house->panel() ? house->panel() : &house->body();
    });
    house.site = [site] { return site; };
    return house;
}

// Opens its ring menu.
static Place house(int code) {
    Place house = inCity([code](const City& city) {
        auto* house = city.building(siteOf(code));
        return house ? house->panel() : nullptr;
    });
    // Adds the ring menu directly instead of passing the touch on. The place that follows in the
    // beat, a ringButton(), is found as soon as the menu is shown.
    house.touched = [code] { City::live()->tipMenu.add(siteOf(code)); };
    house.site = [code] { return siteOf(code); };
    return house;
}

static Place ringButton(int id) {
    // Null while no ring menu is open, which makes the stage fall back to the house before it.
    return inCity([id](const City& city) {
        auto* ring = city.tipMenu.shown();
        return ring ? ring->child(RingMenu::PANEL)->child(id) : nullptr;
    });
}

// Over a building whose job is done, or short enough to end for nothing.
static Place doneButton(int code) {
    // Both steps may fail: there may be no bar over the site, or a bar without this button. Then
    // the place just isn't there yet.
    Place done = inCity([code](const City& city) {
        Node* bar = city.tipBgr.child(siteOf(code));
        return bar ? bar->seek("btn_free") : nullptr;
    });
    done.site = [code] { return siteOf(code); };
    return done;
}

static HarvestBubble* bubbleOf(const City& city, int code) {
    // The cast holds only as long as harvestBgr has nothing but bubbles under its sites. A missing
    // child stays null.
    return static_cast<HarvestBubble*>(city.harvestBgr.child(siteOf(code)));
}

// The first harvest is a show: there is hardly anything to collect yet.
static Place harvest(int code) {
    // This finder also changes what it finds: it shows the bubble and marks it as guided. The
    // stage calls it many times, so whatever is done here must bear repetition.
    Place harvest = inCity([code](const City& city) -> Node* {
        auto* bubble = bubbleOf(city, code);
        if (!bubble) return nullptr;
        bubble->isGuided = true;
        bubble->setVisible(true);
        return &bubble->find("bgr_frame");
    });
    harvest.touched = [code] {
        auto* bubble = bubbleOf(*City::live(), code);
        // The mark is taken back before the bubble pops, or it would still count as guided
        // afterwards.
        bubble->isGuided = false;
        bubble->pop();
        harvestProducts(productOf(code)->key, 6, bubble->toWindow({0, 0}));
    };
    harvest.site = [code] { return siteOf(code); };
    return harvest;
}

// --- Places on other screens, and in their popups

using Screens = std::vector<const Door*>;

// Takes the first door that is either the running scene or a popup directly on it, and looks only
// there. If the name is missing in that one, the result is null, though a later door might have
// it.
static Node* seek(const Screens& screens, std::string_view name) {
    const Scene* scene = director().running();
    for (const Door* door : screens) {
        if (scene->name() == door->name) return scene->seek(name);
        for (auto& popup : scene->children())
            if (popup->name() == door->name) return popup->seek(name);
    }
    return nullptr;
}
static Place part(const Screens& screens, const std::string& name) {
    // Captures copies of the list and the name, so callers may pass temporaries, such as a list in
    // braces.
    return {.find = [=] { return seek(screens, name); }};
}
// Asks only for the running scene. Unlike seek(), it doesn't notice a popup of that name.
static bool isOn(const Screens& screens) {
    return std::ranges::any_of(screens, [](const Door* door) { return director().running()->name() == door->name; });
}

// Where a list has several doors, being on one of them is enough.
static const Screens HOME{&cls::SceneMain}, WORLD{&cls::SceneWorld}, TASKS{&cls::LayerNewGuideTask};
static const Screens TAVERN{&cls::ScenePub, &cls::ScenePub_pp}, HEROES{&cls::SceneHeroes, &cls::SceneHeroes_pp};
static const Screens MARCH_PAGE{&cls::SceneTroopMarch, &cls::SceneMarch};

// --- Beats

static Beat say(int words, double delay = 0) { return {.words = words, .delay = delay}; }

// Ends as soon as the building exists, even while it is still rising; the beat after it sees to
// the rest.
static Beat build(int code, int words, double delay = 0) {
    return {
        .words = words, .delay = delay, .places = {ground(code), part({&cls::NodeBuild}, "btn_build")}, .isDone = [=] {
            return first(code);
        }};
}
// False also where there is no such building, so that a beat waiting for the end of the work can't
// wait for something that isn't there.
static bool isRising(int code) { return first(code) && first(code)->status == upgrading; }
static Beat complete(int code, int words = 0) {
    return {.words = words, .places = {doneButton(code)}, .isDone = [=] { return !isRising(code); }};
}
// Has neither words nor places, so the player is shown nothing while the job ends. If it is still
// rising after the stage's patience, begins is run once more, and with it the request to finish.
static Beat completeByItself(int code) {
    return {.isDone = [=] { return !isRising(code); }, .begins = [=] { jobs::finish(siteOf(code)); }};
}
// Has no isDone, so the touch on the bubble ends it, whatever the harvest brings.
static Beat collect(int code, int words) { return {.words = words, .places = {harvest(code)}}; }

static bool isTraining(int code) { return first(code) && first(code)->status == working; }
// Troops in training count as well as those at hand. The last two digits of their code are cut off
// to get the building's: 42300001 / 100 is 423000.
static bool hasTrained(int code) {
    return isTraining(code) || std::ranges::any_of(proxy::armsProxy.getAvailableArms(),
                                   [code](auto& troops) { return troops.armsCode / 100 == code; });
}
static Beat train(int code, int words = 0, double delay = 0) {
    return {.words = words,
        .delay = delay,
        .places = {house(code), ringButton(TO_TRAIN), part({&cls::NodeTrain}, "btn_train")},
        .isDone = [=] { return hasTrained(code); }};
}

// Leads out of the screens that he was led into.
static Beat leave(const Screens& screens, int words = 0) {
    // The screens must be listed from the innermost outwards. After the back button of the first,
    // the stage leads only to places later in the row, so with the order reversed the outer
    // screen's button would count as already passed.
    std::vector<Place> ways;
    for (const Door* screen : screens) ways.push_back(part({screen}, "bar/btn_back"));
    const auto isOut = [=] { return !isOn(screens); };
    return {.words = words, .screens = screens, .places = std::move(ways), .isDone = isOut};
}

// A building that stands already isn't built again; a later beat may still show what it is good for.
static auto stands(int code, int level = 1, int lastBeat = 9) {
    // The stage ends the whole step where this holds. With stands(farm, 1, 3) a farm that is there
    // when beat 1, 2 or 3 begins ends it, while beat 4, the harvest, is still played. The default
    // of 9 covers each act that uses it.
    return [=](int beat) { return beat <= lastBeat && buildingProxy.getLevel(code) >= level; };
}

// --- The castle's first level, and the first chapter's page

static constexpr std::string_view CASTLE_TASK = "3000001";

// Null while the page is closed or has no such line. The button may be found and yet be hidden,
// which raiseCastle() takes as a sign that the reward has been claimed.
static Node* claimOfCastle() {
    Node* line = seek(TASKS, CASTLE_TASK);
    return line ? &line->find("task_lj") : nullptr;
}
// Five beats: go to the task, start the upgrade, finish it, claim the reward, close the page. The
// first has no isDone and ends with the touch on the claim button's place. The castle's level 2
// makes only beats 1 to 3 needless, so the reward can still be claimed.
static Act raiseCastle() {
    const Place tasks = part(HOME, "img_task"), task{.find = claimOfCastle};
    return {{{.places = {tasks, task}},
                {.places = {house(castle), ringButton(TO_UPGRADE), part({&cls::NodeUpgrade}, "btn_upgrade")},
                    .isDone = [] { return isRising(castle); }},
                complete(castle),
                {.places = {tasks, task}, .isDone = [] { return claimOfCastle() && !claimOfCastle()->visible(); }},
                {.places = {part(TASKS, "btn_close")}, .isDone = [] { return !seek(TASKS, "btn_close"); }}},
        stands(castle, 2, 3)};
}

// --- Heroes, about whom some builds have new lords learn, too

static bool isWanted(int step) { return config::settings.remote_guide_hero && guideProxy.isPending(step); }

// He hires one, looks for others, and hires the best of them.
static struct {
    // How things stood when the beat in the tavern began. hasHired() and hasSeenOthers() compare
    // the present with it, so count() has to run before either is asked.
    size_t heroes = 0;
    int visits = 0;
    std::vector<HeroOffer> offers;
} before;
constexpr int MESSENGERS = 2;  // a way to see others
// Runs as the beat's begins, and so also when the player is led once more; from then on the
// comparison starts from the newer state.
static void count() {
    before = {heroProxy.getHeros().size(), heroProxy.getFreeTimes(MESSENGERS), heroProxy.getOffers()};
}
static bool hasHired() { return heroProxy.getHeros().size() > before.heroes; }
// Either sign will do: a free visit used up, or a row of offers with other codes. The offers are
// kept as a copy, since a reference would be compared with itself.
static bool hasSeenOthers() {
    return heroProxy.getFreeTimes(MESSENGERS) != before.visits ||
           !std::ranges::equal(heroProxy.getOffers(), before.offers, {}, &HeroOffer::code, &HeroOffer::code);
}
static Place offer(bool isBest) {
    return {.find = [isBest]() -> Node* {
        auto& offers = heroProxy.getOffers();
        const auto isNew = [](const HeroOffer& offered) { return !heroProxy.getHeroByName(offered.code); };
        const HeroOffer* best = isBest ? heroProxy.getBestOffer() : nullptr;
        // The best offer counts only if he doesn't have that hero yet; otherwise the first new one
        // is taken. The subtraction needs the best offer to be an element of this very vector.
        const auto at =
            best && isNew(*best) ? best - offers.data() : std::ranges::find_if(offers, isNew) - offers.begin();
        // The nodes count from 1: the offer at index 2 is offer_3. If none is new, the index
        // equals the size, so with three offers the name asked for is offer_4.
        return seek(TAVERN, fmt::format("offer_{}/btn_hire", at + 1));
    }};
}
static Act recruit(int step, int words, const Place& place, std::function<bool()> isDone) {
    // The button's own action is replaced, so the ring menu has to be removed here before the
    // tavern opens.
    Place toTavern = ringButton(TO_TAVERN);
    toTavern.touched = [] {
        City::live()->tipMenu.remove();
        (config::settings.PP ? cls::ScenePub_pp : cls::ScenePub).push();
    };
    // Part of both beats: a player who leaves the tavern during the second is led back in. If he
    // is there already, the first beat ends before its words are spoken.
    const std::vector<Place> way{house(tavern), toTavern};
    Act act{{{.words = 3090411, .places = way, .isDone = [] { return isOn(TAVERN); }},
                {.words = words,
                    .delay = 1,
                    .screens = TAVERN,
                    .places = {way[0], way[1], place},
                    .isDone = std::move(isDone),
                    .begins = count}},
        [=](int) { return !first(tavern) || !isWanted(step); }};
    // Only the last of the three tavern steps leads out, so the others leave him where the next
    // one goes on.
    if (step == HIRE_HERO_2) act.beats.push_back(leave(TAVERN));
    return act;
}

static Act chooseDefender() {
    const Screens info{&cls::SceneCityInfo};
    // Needed twice: it ends the first beat, and it makes the step needless if a defender was set
    // before it began. The second beat isn't subject to that, or he would never be led out.
    const auto hasDefender = [] {
        return std::ranges::any_of(
            heroProxy.getDefendableHeros(), [](auto* hero) { return hero->status == Hero::defender; });
    };
    // The first row stands for any hero, since isDone asks only that there be some defender.
    const Place hero{.find = [info]() -> Node* {
        auto* heroes = static_cast<ListView*>(seek(info, "list_heroes"));
        return heroes ? heroes->row(0) : nullptr;
    }};
    return {{{.words = 3090911,
                 .delay = 1,
                 .places = {house(castle), ringButton(TO_CITY_INFO), hero},
                 .isDone = hasDefender},
                leave(info, 3091011)},
        [=](int beat) {
            return !isWanted(SET_DEFENDER) || heroProxy.getDefendableHeros().empty() || (beat == 1 && hasDefender());
        }};
}

// In the earlier list of heroes.
static Act raiseHero() {
    // The empty act is not the same as none: it keeps the touch from the control, so these parts
    // are merely shown and the beat goes on.
    const auto shown = [](const char* name) {
        Place place = part(HEROES, name);
        place.touched = [] {};
        return place;
    };
    // The upgrade makes beats 1 to 3 needless, but not the fourth, which leads out. The final true
    // marks the act as at will: the stage neither presses him nor ends it for want of progress.
    return {{{.words = 3091311, .screens = HEROES, .places = {shown("strip")}}, {.places = {shown("books")}},
                {.places = {part(HEROES, "btn_upgrade")}, .isDone = [] { return heroProxy.isFirstLvUp; }},
                leave(HEROES, 3091411)},
        [](int beat) { return beat < 4 && heroProxy.isFirstLvUp; }, true};
}

// The lord's first gift, which lies in his bag.
static constexpr int GIFT = 200590;
// In the order of the way, from the bag on the city's screen to the button in the popup. The bag
// is opened by an act of its own, so that it shows the page on which the gift lies.
static std::vector<Place> openGift() {
    static constexpr int BAG = 0, OTHERS = 3;  // its page
    Place bag = part(HOME, "btn_bag");
    bag.touched = [] { cls::SceneGoods.push(BAG, OTHERS); };
    const Screens goods{&cls::SceneGoods};
    return {
        bag, part(goods, fmt::format("goods_{}", GIFT)), part(goods, "btn_use"), part({&cls::GoodsUseItem}, "btn_use")};
}

// --- The world

static bool hasSetOut() { return proxy::marchProxy.getCount() > 0 || proxy::userProxy.killMonsterMaxLv > 0; }

// Set by the reply to findPrey() and read by preyItself(), which finds nothing until the camera
// has come to it.
static Tile prey;  // a monster that a new lord can beat

static void findPrey() {
    // Cleared before the request, so that an earlier monster isn't pointed at while the reply is
    // on its way.
    prey = {};
    Request::send("Guide_Get_Farm", {}, {.screen = [](const Value& reply) {
        prey = {int(reply["x"].num()), int(reply["y"].num())};
        // The reply may come after the world has been left, so the menus are looked up again and
        // may be null.
        if (auto* menus = TileMenus::live()) menus->camera.slideTo(prey, 1);
    }});
}
static Place preyItself() {
    return {.find = []() -> Node* {
                auto* menus = TileMenus::live();
                auto* there = proxy::worldProxy.getObject(prey.x, prey.y);
                // The camera must stand exactly on the tile and a monster must still be there.
                // Only then does the stage's middle node, which has no link to the map, lie over
                // the prey.
                const bool isSeen =
                    menus && menus->camera.location() == prey && there && there->type == MapObject::monster;
                return isSeen ? seek(WORLD, "guide_middle") : nullptr;
            },
        .touched = [] { TileMenus::live()->camera.onTileTouched(prey); }};
}

// His first march. Who comes back from the world isn't sent there again.
static Act march() {
    const std::vector<Place> way{preyItself(), part(WORLD, "TipWorld/attack"), part({&cls::PopupNpc}, "btn_ok")};
    // Repeats the way to the march page before the place on it, so a player who goes back from
    // that page is led there again.
    const auto then = [way](const Place& place) {
        auto places = way;
        places.push_back(place);
        return places;
    };
    // Looks for one name on one screen, then for another on the other, as the two march pages
    // differ. The empty act only shows the place.
    const Place hero{.find =
                         [] {
                             Node* hero = seek({&cls::SceneTroopMarch}, "hero");
                             return hero ? hero : seek({&cls::SceneMarch}, "heroes");
                         },
        .touched = [] {}};
    // In the city the first beat is needless for one who has set out before, and later beats are
    // needless altogether, so coming home ends the step. The third beat asks for the prey and is
    // also content with the march page, where the fourth goes on.
    return {
        {{.words = 3030111, .delay = 1, .places = {part(HOME, "btn_world")}, .isDone = isInWorld}, say(3030311, 0.5),
            {.words = 3030401,
                .places = way,
                .isDone = [] { return hasSetOut() || isOn(MARCH_PAGE); },
                .begins = findPrey},
            {.words = 3090811, .screens = MARCH_PAGE, .places = then(hero)},
            {.places = then(part(MARCH_PAGE, "btn_march")), .isDone = hasSetOut},
            {.words = 3030811, .places = {part(WORLD, "btn_main")}}},
        [](int beat) { return isInCity() && (beat > 1 || hasSetOut()); }};
}

// Where he explores ruins for the first time.
static Act explore() {
    return {{{.places = {part(WORLD, "TipWorld/explore"), part({&cls::PopupExplore}, "btn_ok")},
                .isDone =
                    [] {
                        // Any of his marches that explores will do, whichever ruins it goes to.
                        return std::ranges::any_of(proxy::marchProxy.getMyActions(),
                            [](auto* march) { return march->type == March::explore; });
                    }}},
        {}, true};
}

// --- The story

const Act* actOf(int step) {
    constexpr int FORESTRY = 700100;
    // Any study under way is enough, not just this one; otherwise its level must be above 0.
    const auto studied = [] {
        auto& study = proxy::studyProxy;
        return study.getSkillOnUpgrade().code || study.getSkillLevel(FORESTRY) > 0;
    };
    const auto hasNoGift = [] { return proxy::goodsProxy.getGoodsNum(GIFT) == 0; };
    // Built once, at the first call, and not changed later, so the addresses handed out stay valid
    // and the stage can tell acts apart by them. The order of the entries means nothing, as they
    // are looked up by step. An act with one empty beat ends as soon as it is played.
    static const std::map<int, Act> acts = {{NEWBEE_ANIMATION, {{{}}}},  // its scenes come before the city
        {BUILD_FARM, {{say(3000011), build(farm, 3010211), complete(farm, 3011211), collect(farm, 3073011)},
                         stands(farm, 1, 3)}},
        {BUILD_SAWMILL,
            {{build(sawmill, 3070911), complete(sawmill), collect(sawmill, 3071511)}, stands(sawmill, 1, 2)}},
        {BIULD_BARRACKS, {{build(barracks, 3074511, 1), completeByItself(barracks)}, stands(barracks)}},
        {TRAIN_INFANTRY, {{train(barracks)}}}, {CHAPTER_ONE, {{{.begins = [] { cls::LayerNewGuideChapter.show(1); }}}}},
        {CASTLE_LEVEL_UP, raiseCastle()},
        {BUILD_STABLE, {{build(stable, 3071811, 1), completeByItself(stable)}, stands(stable)}},
        {TRAIN_CAVALRY, {{train(stable, 3073311, 1)}}},
        {SPEED_CAVALRY,
            {{{.words = 3073811,
                .places = {house(stable), ringButton(TO_SPEED_UP), part({&cls::PopupSpeedUp}, "btn_speedUp")},
                .isDone = [] { return !isTraining(stable) || jobs::canFinish(*first(stable)); }}}}},
        {GAIN_CAVALRY, {{{.places = {doneButton(stable)}, .isDone = [] { return !isTraining(stable); }}}}},
        {HIRE_HERO_1, recruit(HIRE_HERO_1, 3090511, offer(false), hasHired)},
        {REFRESH_HERO, recruit(REFRESH_HERO, 3090611, part(TAVERN, "refresh_2/btn_refresh"), hasSeenOthers)},
        {HIRE_HERO_2, recruit(HIRE_HERO_2, 3090711, offer(true), hasHired)}, {SET_DEFENDER, chooseDefender()},
        {MARCH, {{say(3000005)}}}, {ENTER_WORLD, march()},
        {TOUCH_CAPITAL_TIP, {{{.places = {part(HOME, "img_task")}}}}},

        // Beside the road, when the player comes to it.
        {CLAIM_REWARD, {{{.places = {part(HOME, "img_task")}}, {.places = {part(HOME, "img_task")}}, say(3056011),
                           {.places = {part(HOME, "img_task")}}}}},
        {FINISH_GUIDE, {{{}}}},
        {RESEARCH, {{{.words = 3040111,
                         .delay = 1,
                         .places = {house(college), ringButton(TO_RESEARCH), part({&cls::SceneCollege}, "img_bgr1"),
                             part({&cls::SceneCollegeResource}, "700100/di"), part({&cls::LayerSkillInfo}, "build")},
                         .isDone = studied},
                        leave({&cls::SceneCollegeResource, &cls::SceneCollege})},
                       [=](int beat) { return beat == 1 && studied(); }}},
        {USE_GOODS,
            {{{.words = 3100111, .places = openGift(), .isDone = hasNoGift}}, [=](int) { return hasNoGift(); }}},
        {UPGRADEHERO, raiseHero()}, {EXPLORE, explore()}};
    // In the world only two steps have an act, so all others rest until he is back. Exploring must
    // also be pending, wherever he is.
    const bool isOfWorld = step == ENTER_WORLD || step == EXPLORE;
    if ((isInWorld() && !isOfWorld) || (step == EXPLORE && !guideProxy.isPending(EXPLORE))) return nullptr;
    // An unknown step gives null; find() adds no empty act for it, as the index operator would.
    auto found = acts.find(step);
    return found == acts.end() ? nullptr : &found->second;
}

// The castle's ninth level opens a shop, its tenth the smithy. Each is shown once.
const Act* noveltyOf() {
    constexpr int SHOP_SITE = 55, SMITHY_SITE = 18;
    // The flags are kept per player, as the id is part of their names. It is held by reference and
    // the name is put together at each call, so a change of player is noticed.
    static const std::string& uid = UserProxy::uid;
    static const auto smithySeen = [] { return uid + "isDoneSmithy"; };
    static const Act shop{{{.words = 3000006, .delay = 1, .places = {houseItself(SHOP_SITE)}}}};
    static const Act smithy = [] {
        Place smithy = houseItself(SMITHY_SITE);
        smithy.touched = [] {
            // Noted before the screen opens: from here on noveltyOf() no longer returns this act.
            store::set(smithySeen(), true);
            cls::Layer_Equipment_Select.show();
        };
        return Act{{{.words = 3110112, .delay = 1, .places = {smithy}}}};
    }();
    const int castle = proxy::userProxy.getLevel();
    if (!isInCity()) return nullptr;
    // The level must match exactly: a castle that has reached 10 is no longer shown the shop. A
    // screen that isn't available is passed over.
    if (castle == 9 && cls::Layer_Black_Store && !store::flag(uid + "isDoneBlackStore"))
        return &shop;  // its layer remembers that it has been seen
    return castle == 10 && cls::Layer_Equipment_Select && !store::flag(smithySeen()) ? &smithy : nullptr;
}

// Soldiers that come to fight the first monsters say so.
static const PushCommand soldiers(Push::bag, [](const Value& body) {
    const int mission = proxy::userProxy.getRecommendedMission().code;
    // Without an army in the message, or with another mission recommended, nothing is said.
    if (!body["army"] || (mission != 2203101 && mission != 2510404)) return;
    // The mission's first value chooses the words: 2 gives 3030407, any other 3030408.
    const bool isSecondLevel = config::taskConfig[mission].completeValue1 == 2;
    Dialog::show(isSecondLevel ? 3030407 : 3030408);
});
