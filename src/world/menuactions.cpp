// What the buttons of the ring menu over a tile do.
#include "link/request.h"
#include "model/buff.h"
#include "model/building.h"
#include "model/goods.h"
#include "model/march.h"
#include "model/palace.h"
#include "model/territory.h"
#include "model/user.h"
#include "rules/gathering.h"
#include "tables/bonuses.h"
#include "tables/text.h"
#include "ui/doors/alliance.h"
#include "ui/doors/army.h"
#include "ui/doors/city.h"
#include "ui/doors/events.h"
#include "ui/doors/kingdom.h"
#include "ui/doors/lord.h"
#include "ui/doors/world.h"
#include "ui/openers.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"
#include "world/menu.h"

using proxy::marchProxy;
using proxy::userProxy;

// Does nothing when no map is live. The default here is at once, the opposite of removeTip's own,
// so a button that wants the menu to fold up has to pass false.
static void close(bool atOnce = true) {
    if (auto* menus = TileMenus::live()) menus->removeTip(atOnce);
}

// --- Marches

static void march(const TileTarget& target, int type, const Value& more = {}, const MarchSetup& setup = {}) {
    // Destination and size go into the order of every march. What just one kind of march needs
    // comes in through `more`: the uid of an attack, the code of a mine, the amount of a field.
    // `setup` is for the march screen and is not part of the order.
    Value order{{"type", type}, {"toPosX", target.tile.x}, {"toPosY", target.tile.y}, {"size", target.object.size}};
    for (auto [key, value] : more.members()) order = order.with(key, value);
    openNetSceneMarch(order, setup);
}

static void attack(const TileTarget& target, int type) { march(target, type, {{"uid", target.object.uid}}); }

// Who acts against others loses his peace shield, so he is asked first. A world boss is nobody's.
static void inWar(const TileTarget& target, const std::function<void()>& go) {
    // The two shields differ in what they cover. Under NEW_LORD the player is asked about
    // everything but a world boss; under PEACE a statue is exempt as well. So with PEACE alone,
    // acting on a statue runs `go` straight away, while with NEW_LORD the same tap brings up the
    // question.
    constexpr int PEACE = buff::peaceShield, NEW_LORD = buff::truce;
    auto holds = [](int buff) { return proxy::buffProxy.getBuff(buff) > 0; };
    const int type = target.object.type;
    const bool isShielded =
        type != MapObject::worldBoss && (holds(NEW_LORD) || (holds(PEACE) && type != MapObject::statue));
    // The menu goes before the question comes up, and `go` may run much later, when the player has
    // answered. That is why the callers capture copies of the target or its object in `go`, and
    // not the menu.
    close();
    if (isShielded) Alert::ask({.words = text(101438), .button = text(101415), .isGrave = true, .then = go});
    else go();
}

// Nobody can fight a lord under a peace shield; who tries keeps his own.
static void inFight(const TileTarget& target, const std::function<void()>& go) {
    constexpr int SHIELDED = -7115;
    // The target's shield is looked at first, so the player is not asked to give up his own for a
    // fight that can't happen. inWar closes the menu itself, hence no close() on this path.
    if (!target.object.stateProtect) return inWar(target, go);
    close();
    Toast::show(text(SHIELDED));
}

static void occupy(TipWorld& menu) {
    const TileTarget& target = menu.target;
    const MapObject& object = target.object;
    // Where the land can be taken the menu vanishes at once to make way for what opens next. Where
    // it can't, the menu folds up while the toast shows.
    close(menu.canOccupy);
    if (!menu.canOccupy) {
        Toast::show(text(108733));
        // This tile opens its scene just when the land can't be occupied, in addition to the
        // toast.
        if (target.tile == Tile{25, 25}) cls::SceneRat.push();
    } else if (!object.type) {
        // Type 0 means that nothing stands there, so the troops settle on bare land.
        march(target, March::settle);
    } else if (object.type == MapObject::resource &&
               !gathering::usualHourly(object.code, proxy::userProxy.getLevel())) {
        // A field that yields nothing per hour at the player's level is still closed to him. He
        // gets the level from which such fields open instead of a march.
        Toast::show(text(102299, gathering::MINES_OPEN_AT));
    } else if (object.type == MapObject::resource) {
        // The amount left in the field goes along under "resource", next to the code that tells
        // its kind.
        march(target, March::gather, {{"code", object.code}, {"resource", object.amount}});
    } else {
        // Whatever else can be occupied is marched on with the type of the palace.
        march(target, March::palace);
    }
}

// Brings back the player's troops from this tile. The coordinates are copied out of the target
// first, so they stay valid once the menu is closed.
static void goHome(TipWorld& menu) {
    const auto [x, y] = menu.target.tile;
    auto* own = marchProxy.getMyAction(x, y);
    close();
    // Troops that are still on their way there are called back through a scene of their own, which
    // takes the id of the march. In any other state, or with no march found, the request goes out
    // directly.
    if (own && own->state == "go") return cls::SceneRecall.push(own->id);
    Request::send("World_Go_Home", {{"actionId", marchProxy.getActionId(x, y)}, {"toPosX", x}, {"toPosY", y}});
}

static void reinforce(TipWorld& menu) {
    // A copy, not a reference, because close() comes before the target is used.
    const TileTarget target = menu.target;
    close();
    // The key chosen in menukinds.cpp decides here, not the object's type: it already says that
    // the player's side holds the place. Three keys lead to a march; any other opens the help for
    // the object's owner.
    if (target.key == "spa_fight_myself") march(target, March::honorCity);
    else if (target.key == "palace_self" || target.key == "trebuchet_self") march(target, March::palace);
    else cls::SoldierAid.show(target.object);
}

// --- What alliances build

using Answered = std::function<void(const TileTarget& target, const Value& reply)>;

// Asks the server first and opens something with the reply. Unlike most buttons it leaves the menu
// up until the answer comes. The target is copied into the handler, because close() runs there
// before `open` uses it.
static void ask(TipWorld& menu, std::string_view message, const Value& content, const Answered& open) {
    Alert::showLoading();
    Request::send(message, onMap(content), {.screen = on(&menu, [target = menu.target, open](const Value& reply) {
        close();
        open(target, reply);
    })});
}

// Picks the request that fits the building. A fortress is named by "castleId", the other two by
// "mineId", though all three ids come from the object's uid. Alliance buildings other than a
// fortress or the snowman are asked about as mines.
static void askBuilding(TipWorld& menu, const Answered& open) {
    const MapObject& object = menu.target.object;
    if (object.type == MapObject::fortress) ask(menu, "Get_Fortress_Info", {{"castleId", object.uid}}, open);
    else if (object.code == territory::SNOWMAN) ask(menu, "GET_GUILD_BUILD_ARMY", {{"mineId", object.uid}}, open);
    else ask(menu, "Get_Mine_Army", {{"mineId", object.uid}}, open);
}

// Adds up the soldiers of all armies in a list. Every entry packs its troops under "army", as kind
// and count. Two armies, one with 100 and 50, the other with 25, give 175.
static int64_t soldiersIn(const Value& armies) {
    int64_t sum = 0;
    for (Value each : armies)
        for (auto [arms, count] : unpacked(each["army"]).members()) sum += count.num();
    return sum;
}

// How many soldiers still fit in, from either shape of reply: one with "mine", which has a single
// list of armies, or one with "info", where the state tells which list counts. May come out as 0
// or less, which work() takes care of.
static int64_t roomIn(const Value& reply) {
    if (Value mine = reply["mine"]) return mine["armyLimit"].num() - soldiersIn(mine["armyList"]);
    const Value info = reply["info"];
    // Lists by state; 2 and 5 share the guards. A state that is not here has nobody inside, so the
    // whole limit is free. With a limit of 1000, state 1 and 300 soldiers in "buildArmy", 700 may
    // still come.
    static const std::map<int64_t, const char*> LISTS = {
        {1, "buildArmy"}, {2, "guardArmy"}, {4, "repairArmy"}, {5, "guardArmy"}, {6, "destroyArmy"}};
    auto list = LISTS.find(info["state"].num());
    return info["armyLimit"].num() - (list == LISTS.end() ? 0 : soldiersIn(info[list->second]));
}

static void explore(TipWorld& menu) {
    // Other buildings open their popup without asking the server. For the snowman the number of
    // explorations made so far has to be known first.
    if (const MapObject object = menu.target.object; object.code != territory::SNOWMAN) {
        close();
        cls::PopupExplore.show(object);
        return;
    }
    ask(menu, "GET_SNOWMAN_EXPLORE_COUNT", {}, [](const TileTarget& target, const Value& reply) {
        constexpr int MOST = territory::EXPLORATIONS;
        // The count in the reply is of explorations used up. Once it reaches MOST none are left,
        // so the toast has a fixed 0 in front of the total.
        if (reply["exploreCount"].num() >= MOST) Toast::show(fmt::format("{}: 0/{}", text(109114), MOST));
        else march(target, March::exploreSnowman, {{"code", territory::SNOWMAN}}, {.toWorld = true});
    });
}

// As many soldiers as there is still room for.
static void work(TipWorld& menu, int type) {
    askBuilding(menu, [type](const TileTarget& target, const Value& reply) {
        // A limit of 500 with 520 inside gives -20, which becomes 1, so the march screen still
        // opens with room for one soldier.
        const int64_t room = std::max<int64_t>(1, roomIn(reply));  // of a full one the server says so
        march(target, type, {{"code", target.object.code}}, {.toWorld = true, .room = room});
    });
}

static void build(TipWorld& menu) {
    // Mines and the snowman share one march type; a fortress has its own.
    work(menu, menu.target.object.type == MapObject::fortress ? March::buildFortress : March::buildMine);
}

static void openFunction(TipWorld& menu) {
    // Apart from the snowman, the function screen needs the armies from the reply, so the menu
    // waits for it. The snowman's popup needs just the object and opens at once.
    if (menu.target.object.code != territory::SNOWMAN)
        return askBuilding(
            menu, [](auto& target, auto& reply) { cls::SceneTerritoryFunction.show(target.object, reply); });
    const MapObject object = menu.target.object;
    close();
    cls::SnowmanEarning.show(object);
}

// --- What tells something

static void instruct(TipWorld& menu) {
    const MapObject& object = menu.target.object;
    const std::string& key = menu.target.key;
    // Fields and ruins are explained from what the client has. The buildings below wait for a
    // reply, and askBuilding closes the menu when it comes.
    if (object.type == MapObject::resource || object.type == MapObject::ruins) {
        close();
        menu.target.isEarlier ? cls::PopupResourceInfo.show(object) : cls::PopupWorldHelp.show(1);
    } else if (object.type == MapObject::fortress) {
        // isOther is worked out now and kept as a bool, because `key` refers into the menu, which
        // is closed before this handler opens the scene.
        askBuilding(menu, [isOther = key.starts_with("user_")](auto& target, auto& reply) {
            cls::SceneTerritoryInfo.show(target.object, reply, isOther);
        });
    } else if (key == "user_mine") {
        // This key is compared whole, while the two below go by their beginning, since buildingKey
        // adds endings to them, as in "my_mine_complete_collecting".
        askBuilding(menu, [](auto&, auto& reply) { cls::PopupTerritoryBuildInfo.show(reply); });
    } else if (key.starts_with("my_mine") || key.starts_with("my_snowBuild")) {
        askBuilding(menu, [](auto& target, auto& reply) { cls::SceneMineInfo.show(target.object, reply); });
    }
}

static void showTroops(TipWorld& menu) {
    const MapObject object = menu.target.object;
    close();
    // At a natural object the troops are the player's own. Elsewhere the object carries army and
    // hero as text, which is parsed here; of the hero just the code is passed on.
    if (menu.isNatural()) cls::PopupMyTroopInfo.show(object);
    else cls::PopupTroopInfo.show(object.name, Value::parse(object.army), int(Value::parse(object.hero)["code"].num()));
}

static void showLord(TipWorld& menu) {
    // In the menu of an earlier version the player's own tile opens his own screen, with no need
    // to ask for a lord.
    if (menu.target.isEarlier && menu.target.object.uid == UserProxy::uid) return close(), cls::SceneMyInfo.push();
    // Here the menu is closed from the callback and not beforehand.
    openNetLord(menu.target.object.uid, on(&menu, [] { close(); }));
}

static void wish(TipWorld& menu) {
    ask(menu, "GET_CHRITREE_WISHING_REMAIN_NUM", {{"mineId", menu.target.object.uid}},
        [](auto& target, auto& reply) { cls::PopupWishing.show(target.object, reply); });
}

static void showGovernors(TipWorld& menu) {
    const auto [x, y] = menu.target.tile;
    close();
    // The city is looked up by the tile of the target. With no city known there, the menu just
    // closes.
    if (auto* city = citiesOnMap().getCity(x, y)) cls::LayerHnorCityBefore.show(city->satraps);
}

static void showBossRanks(TipWorld& menu) {
    constexpr int ACTIVITY = 90028, SECOND_BOSS = 100002;
    // Read before the menu closes; it picks the number that the activity screen opens with.
    const bool isSecond = menu.target.object.code == SECOND_BOSS;
    close();
    cls::SceneActivityCenter.push(ACTIVITY, isSecond ? 3 : 2);
}

// --- Land

static void teleport(TipWorld& menu) {
    const auto [x, y] = menu.target.tile;
    close(false);
    // On his own ground the player needs nothing to move. Anywhere else he must have at least one
    // migration item, or he gets the toast.
    if (isOwnGround() || proxy::goodsProxy.getGoodsNum(goods::kingdomMigration)) cls::PopupMigrate.show(x, y);
    else Toast::show(text(3030411));
}

static void settle(TipWorld& menu) {
    const auto [x, y] = menu.target.tile;
    close();
    menu.canBuild ? cls::SceneTerritory.push(x, y) : Toast::show(text(4300052));
}

static void sendResources(TipWorld& menu) {
    // Copied because it is used after close(). Resources can be sent just by a player who has
    // built a market.
    const std::string uid = menu.target.object.uid;
    close();
    if (proxy::buildingProxy.getBuildingByCode(building::market)) openNetSceneResHelp(uid);
    else Toast::show(text(115075));
}

// Popups that take the object as it is.
static auto opens(const PopupDoor<MapObject>& door) {
    // The door is captured by reference, and the table that keeps these functions is static, so a
    // door passed in has to last as long as the program.
    return [&door](TipWorld& menu) {
        close();
        door.show(menu.target.object);
    };
}
static auto opensInWar(const PopupDoor<MapObject>& door) {
    // The object is copied into the inner function, since that one may run after the player has
    // answered a question and the menu is gone.
    return [&door](TipWorld& menu) { inWar(menu.target, [&door, object = menu.target.object] { door.show(object); }); };
}
static auto attacks(int type) {
    // Type and target are held by value for the same reason as in opensInWar: the attack may start
    // after the question.
    return [type](TipWorld& menu) { inFight(menu.target, [type, target = menu.target] { attack(target, type); }); };
}
// Takes a plain function pointer, so the lambdas given to it can't capture anything; they suit
// buttons that don't depend on the tile.
static auto leadsTo(void (*open)()) {
    return [open](TipWorld&) {
        close();
        open();
    };
}

void pressTileButton(TipWorld& menu, std::string_view button) {
    // A menu that folds up is still there for a while. Without this check a second tap could start
    // another action from it.
    if (menu.isClosing()) return;
    // Built at the first press and kept. The keys are views of string literals, which last, so a
    // key made at run time must not go in here.
    static const std::map<std::string_view, std::function<void(TipWorld&)>> ACTIONS = {
        {"army_info", showTroops},
        {"attack", attacks(March::attack)},
        {"beforeD", showGovernors},
        {"boss_rank", showBossRanks},
        {"build", build},
        {"check", leadsTo([] { Alert::showAddHelp(text(123055)); })},
        {"city_buff", leadsTo([] { cls::SceneCityBuff.push(); })},
        {"collect",
            [](auto& menu) {
                close();
                march(menu.target, March::collect, {{"code", menu.target.object.code}});
            }},
        {"declare",
            [](auto& menu) {
                // Goes through inFight, so declaring meets the same shield rules as attacking.
                inFight(menu.target, [object = menu.target.object] { cls::PopupDeclare.show(object); });
            }},
        {"detail", opens(cls::LayerPalanceSolidDetail)},
        {"enter_city", leadsTo([] { openCity(); })},
        {"explore", explore},
        {"function", openFunction},
        {"garrison", [](auto& menu) { work(menu, March::garrison); }},
        {"go_home", goHome},
        {"instruct", instruct},
        {"npcInfo",
            [](auto& menu) {
                close();
                if (auto* city = citiesOnMap().getCity(menu.target.tile.x, menu.target.tile.y))
                    cls::LayerHonorCitynpcInfo.show(menu.target.object, city->armys);
            }},
        {"occupy", occupy},
        {"official", leadsTo([] { cls::ScenePalaceRank.push(); })},
        {"palaceAttack", attacks(March::palace)},
        {"reinforce", reinforce},
        {"repair", [](auto& menu) { work(menu, March::repair); }},
        {"resource_help", sendResources},
        {"reward",
            [](auto& menu) {
                close();
                cls::LayerHonorCityReward.show(menu.target.tile.x, menu.target.tile.y);
            }},
        {"ruins", leadsTo([] { cls::SceneActivityCenter.push(); })},
        {"scout", opensInWar(cls::PopupScout)},
        {"setup", settle},
        {"spaAttack",
            [](auto& menu) {
                // Marches directly, without the shield check and the question that "attack" and
                // "palaceAttack" go through.
                close();
                attack(menu.target, March::honorCity);
            }},
        {"spaDetail", opens(cls::LayerHonorCitySolidDetail)},
        {"state", opens(cls::LayerPalanceDetail)},
        {"teleport", teleport},
        {"treState", opens(cls::LayerPalanceDetail)},
        {"user_info", showLord},
        {"wish", wish},
    };
    // A name that is not in the table does nothing and leaves the menu open.
    if (auto action = ACTIONS.find(button); action != ACTIONS.end()) action->second(menu);
}
