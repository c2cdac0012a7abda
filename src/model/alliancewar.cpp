/*
 * Sorts marches into wars, which holds attacks and rallies with their members, and into
 * blackKnights. A whole list comes through setData and setActions, which rebuild both; after that
 * updateMarch takes one pushed march at a time and inserts, replaces or removes it by its type and
 * state. Members on their way to a rally are marches of their own, tied to it by massActionId, so
 * the rally has to be in wars before addMember can find it.
 */
#include "model/alliancewar.h"

#include "model/alliance.h"
#include "model/notices.h"
#include "model/stateobject.h"
#include "model/user.h"

template UnionWarProxy& stateObject<UnionWarProxy>();

using proxy::userProxy;

static RallyMember memberOf(const March& march) {
    return {march.uid, march.userName, march.head, march.image, Value::parse(march.army)};
}

static AllianceMarch withMembers(const March& march) {
    AllianceMarch war{march, {}};
    if (march.type != March::rally && march.type != March::joinRally) return war;
    Value members = Value::parse(march.massArmy);
    // The uid is the key of each record, so it is copied into the member by hand.
    for (auto [uid, record] : members.members()) {
        auto member = read<RallyMember>(record);
        member.uid = uid;
        member.army = unpacked(member.army);
        war.massArmy2.push_back(std::move(member));
    }
    // Moves the one who owns the march to the end and keeps the others in order: if 7 leads, 5, 7,
    // 9 becomes 5, 9, 7.
    std::stable_partition(
        war.massArmy2.begin(), war.massArmy2.end(), [&](auto& member) { return member.uid != march.uid; });
    return war;
}

static bool isOnHisWay(const March& march) { return march.type == March::joinRally && march.state == "go"; }

static bool isShown(const March& march) {
    switch (march.type) {
        case March::attack:
            // An attack is shown on its way out only. One from the player's own alliance also
            // needs the name of a player as its target.
            return march.state == "go" && (march.guildId != userProxy.guildId || !march.toUserName.empty());
        case March::joinRally: return march.state != "go" && march.state != "follow";
        case March::rally: return march.state != "back" && march.state != "follow";
    }
    return false;
}

void UnionWarProxy::setData(const Value& actionList) {
    if (actionList) setActions(readMarches(actionList));
}

void UnionWarProxy::setActions(const std::vector<March>& marches) {
    wars.clear();
    blackKnights.clear();
    for (auto& march : marches) {
        if (march.type == March::blackKnight) blackKnights.push_back(march);
        if (isShown(march)) wars.push_back(withMembers(march));
    }
    // This needs a pass of its own: a member may stand before his rally in the list, and addMember
    // passes over a rally that is not in wars yet.
    for (auto& march : marches)
        if (isOnHisWay(march)) addMember(march);
    std::stable_sort(wars.begin(), wars.end(), [](auto& a, auto& b) { return a.goTime < b.goTime; });
}

void UnionWarProxy::addMember(const March& march) {
    // A massActionId of 0 means no rally; without the first test all marches with 0 would match
    // each other.
    for (auto& war : wars)
        if (war.massActionId && war.massActionId == march.massActionId)
            war.massArmy2.insert(war.massArmy2.begin(), memberOf(march));
}

void UnionWarProxy::insertAction(const March& march) {
    auto held = std::find_if(wars.begin(), wars.end(), [&](auto& war) { return war.id == march.id; });
    if (held != wars.end()) {
        *held = withMembers(march);
    } else {
        wars.push_back(withMembers(march));
    }
}

void UnionWarProxy::removeAction(const March& march) {
    // The march of a member takes only him out of the rally; any other march takes the whole war
    // off the list.
    bool isMember = march.type == March::joinRally && march.massActionId != march.id;
    if (!isMember) std::erase_if(wars, [&](auto& war) { return war.id == march.id; });
    for (auto& war : wars)
        if (isMember && war.massActionId == march.massActionId)
            std::erase_if(war.massArmy2, [&](auto& member) { return member.uid == march.uid; });
}

void UnionWarProxy::forget(int64_t id) {
    auto isIt = [id](const March& march) { return march.id == id; };
    std::erase_if(wars, isIt);
    std::erase_if(blackKnights, isIt);
}

void UnionWarProxy::updateMarch(const March& march) {
    bool isOurs = march.guildId == userProxy.guildId || proxy::unionMemberProxy.getMemberByUid(march.targetUid);
    // Without an alliance guildId is 0, and a stranger without one would pass as ours, hence the
    // first test.
    if (!userProxy.guildId || !isOurs) return;
    auto& state = march.state;
    if (march.type == March::attack && !march.targetUid.empty()) {
        isShown(march) ? insertAction(march) : removeAction(march);
        fire(notice::UPDATE_WAR);
    } else if (march.type == March::joinRally && state == "mass") {
        if (march.targetUid == UserProxy::uid && march.toGuildShortName.empty()) return;
        insertAction(march);
        fire(notice::UPDATE_WAR);
    } else if (isOnHisWay(march)) {
        // A march that was sped up comes as "go" once more; adding it again would list the member
        // twice.
        if (march.preSpeedUpTime) return;
        addMember(march);
    } else if (march.type == March::joinRally && (state == "back" || state == "returned" || state == "del")) {
        removeAction(march);
        if (state == "returned") fire(notice::DISMISS_MASS);
    } else if (march.type == March::rally) {
        state == "go" ? insertAction(march) : removeAction(march);
        if (state != "go") fire(notice::UPDATE_WAR);
    } else if (march.type == March::blackKnight && (state == "go" || state == "del")) {
        forget(march.id);
        if (state == "go") blackKnights.push_back(march);
        fire(notice::UPDATE_WAR);
    } else if (march.type != March::joinRally) {
        forget(march.id);  // at a stronghold a rally goes on as another kind of march
    }
}
