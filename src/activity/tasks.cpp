/*
 * Turns the plain numbers of a task into the place where it is done, a line of progress and the
 * goods of its reward. goToTask() sorts the type through two switches and leaves by way of the
 * world, the city, the alliance or another screen, with toWorld() and toAlliance() choosing
 * between two ways each. collectReward() books a claimed reward into the proxies from both the
 * reward and the reply. Nothing is stored here; all state lies in the proxies and the director.
 */
#include "activity/tasks.h"

#include "link/settings.h"
#include "model/alliance.h"
#include "model/equip.h"
#include "model/user.h"
#include "rules/events.h"
#include "ui/doors/alliance.h"
#include "ui/doors/heroes.h"
#include "ui/doors/world.h"
#include "ui/format.h"
#include "ui/openers.h"

using proxy::userProxy;

// Without a type to look for, a player already in the world just drops the screens above it. With
// a type, as for a monster of some level, the world is opened with the visit even from there.
static void toWorld(const WorldVisit& visit = {}) {
    if (isInWorld() && !visit.type) director().popToRoot();
    else openWorld(visit);
}

// A player without an alliance is sent to join one, whatever door was asked for.
template <class Door>
static void toAlliance(const Door& door) {
    userProxy.guildId ? door.replace() : cls::SceneJoinUnion.replace();
}

void goToTask(int type, int value) {
    enum Site { Castle = 1, Barracks = 6, Fountain = 8, Traps = 12, Pasture = 55 };
    // Types with a named goal leave from this switch. The others drop out of its default into the
    // second one, which goes by bare numbers.
    switch (Goal(type)) {
        case Goal::GatherFood:
        case Goal::GatherWood:
        // The three goals must be numbered in a row, in the order of the world's types from 10001
        // on: the type right after GatherFood gives 10002.
        case Goal::GatherIron: return toWorld({.type = 10001 + type - int(Goal::GatherFood)});
        case Goal::Monster: return toWorld({.type = 2, .level = value});
        case Goal::Monsters: return toWorld();
        case Goal::Help:
            // With an alliance but nobody to help, there is no list worth opening, so the current
            // screen is just closed.
            if (userProxy.guildId && proxy::unionHelpProxy.getData().empty()) return director().pop();
            return toAlliance(cls::SceneUnionHelp);
        case Goal::Donate: return toAlliance(cls::SceneUnionTech);
        case Goal::Members: return toAlliance(config::settings.PP ? cls::SceneUnionMember : cls::SceneUnionMemberNew);
        case Goal::Wish: return openCity({.site = Fountain});
        case Goal::Traps: return openCity({.site = Traps});
        case Goal::Castle: return openCity({.site = Castle});
        case Goal::Recruit: return cls::SceneNewPub.replace();
        case Goal::Appoint: return cls::SceneHeroesWork.replace();
        case Goal::Heroes: return cls::SceneNewHeroes.replace();
        default: break;
    }
    switch (type) {
        case 55:
        case 56:
        case 61:
        case 62:
        case 68: return toWorld();
        case 57:
        case 60:
        case 69:
        case 72:
        case int(Goal::Power): return director().pop();
        case 63: return openCity({.site = Pasture});
        case 66:
        case 67: return openCity({.site = Barracks});
        case 76: return openCity({.site = Fountain});
        case 82: return cls::SceneNewPub.replace();
        // For types not listed above, the value is taken as a building and the city opens at its
        // site.
        default: return openCity({.site = proxy::buildingProxy.siteFor(value)});
    }
}

// Surplus isn't shown: 15 done of 10 reads 10/10.
std::string progressOf(int64_t done, int64_t target) {
    return fmt::format("{}: {}/{}", text(109423), number_format(std::min(done, target)), number_format(target));
}

// The reward's goods are added here only if the reply has no "tools". Keys that tempGoods doesn't
// know are left out of that step.
void collectReward(const Value& reward, const Value& reply) {
    if (!reply["tools"]) {
        std::vector<Value::Member> goods;
        for (auto [key, count] : reward.members())
            if (config::tempGoods.find(int(toNumber(key)))) goods.emplace_back(key, count);
        proxy::goodsProxy.addGoods(Value::map(goods));
    }
    applyReply(reply);
    // The piece goes in from the callback of load(), so that it is put into the list as loaded. It
    // is captured by value because the callback may run after the reply is gone.
    if (Value piece = reply["equip"]) proxy::equipProxy.load([piece] { proxy::equipProxy.insertEquip(piece); });
}
