/*
 * Keeps the marches known to the client and tells the map's view what to draw. Lists and pushes
 * are read into records, get their times and owner in complete, and go through updateMarch, which
 * stores, changes or removes them. The map of marches owns the records; targets, an index by
 * target tile, and mine, the player's own, point into it, so remove clears both before it erases.
 * Without a scene just the player's own marches are taken in.
 */
#include "model/march.h"

#include "engine/sound.h"
#include "engine/timer.h"
#include "model/alliancewar.h"
#include "model/hero.h"
#include "model/notices.h"
#include "model/stateobject.h"
#include "model/user.h"
#include "model/world.h"
#include "tables/text.h"

template MarchProxy& stateObject<MarchProxy>();

using proxy::marchProxy;

namespace {
// What a march does, and from when to when.
struct Phase {
    std::string_view state;
    enum Kind { moves, waits, stays, holds, ends } kind;  // holds: it stays, and the tile looks different from then on
    // Null means that the state sets no span; complete then leaves startTime and endTime as they
    // are.
    Seconds March::*begin = nullptr;
    Seconds March::*end = nullptr;
};
constexpr Phase phases[] = {
    {"mass", Phase::waits, &March::massTime, &March::goTime},    // the leader gathers a rally
    {"follow", Phase::waits, &March::massTime, &March::goTime},  // a member is with him
    {"go", Phase::moves, &March::goTime, &March::arriveTime},
    {"work", Phase::stays, &March::arriveTime, &March::workEndTime},
    {"explore", Phase::stays, &March::arriveTime, &March::workEndTime},
    {"repairing", Phase::stays, &March::arriveTime, &March::workEndTime},
    {"guildBuild", Phase::holds, &March::arriveTime, &March::workEndTime},
    {"guildDestroy", Phase::holds, &March::arriveTime, &March::workEndTime},
    {"guildGuard", Phase::holds},
    {"camp", Phase::holds},
    {"occupy", Phase::holds},
    {"aid", Phase::stays},  // in an ally's city
    {"back", Phase::moves, &March::workEndTime, &March::backTime},
    {"returned", Phase::ends},
    {"del", Phase::ends},
};
}  // namespace

// Null for an unknown state. updateMarch turns such marches away, so code that handles stored ones
// uses the result unchecked.
static const Phase* phaseOf(const March& march) {
    auto* found = std::find_if(std::begin(phases), std::end(phases), [&](auto& p) { return p.state == march.state; });
    return found == std::end(phases) ? nullptr : found;
}

// Whether the player is among the members of a rally.
static bool rides(const March& march) {
    bool rally = march.type == March::rally || (march.type == March::palace && march.massActionId);
    // massArmy is JSON text with the members' uids as keys.
    return rally && Value::parse(march.massArmy)[UserProxy::uid];
}

// Works out what the server leaves to the client.
static bool complete(March& march) {
    auto* phase = phaseOf(march);
    if (!phase || !march.id || !isTile(march.toPosX, march.toPosY) || !isTile(march.fromPosX, march.fromPosY)) {
        log("The march {} to {},{} in the state \"{}\" is dropped", march.id, march.toPosX, march.toPosY, march.state);
        return false;
    }
    // A rally has its leader's uid. A member counts it as his own just while it is in "go", so
    // this flag can change during the life of one march.
    march.isMySelf = march.uid == UserProxy::uid || (march.state == "go" && rides(march));
    // For example, "go" runs from goTime to arriveTime, and "back" from workEndTime to backTime.
    if (phase->begin) march.startTime = march.*phase->begin, march.endTime = march.*phase->end;
    return true;
}

template <class F>
static void eachMarch(const Value& actionList, F f) {
    constexpr size_t values = March::fieldNames().size();
    // The list has no separators: 41 values in a row make one march, in the order of the fields.
    // One field more or less would shift every record after the first, which this check catches at
    // compile time.
    static_assert(values == 41);
    // A rest of fewer than 41 values is ignored: 100 values give at most 2 marches.
    for (FlatList list(actionList); list.has(values);)
        if (auto march = list.record<March>(); complete(march)) f(std::move(march));
}

std::vector<March> readMarches(const Value& actionList) {
    std::vector<March> marches;
    eachMarch(actionList, [&](March&& march) { marches.push_back(std::move(march)); });
    return marches;
}

std::optional<March> readMarch(const Value& record) {
    auto march = read<March>(record);
    return complete(march) ? std::optional(std::move(march)) : std::nullopt;
}

static const PushCommand push(Push::march, [](const Value& body) {
    auto march = body["uid"] ? readMarch(body) : std::nullopt;
    if (!march) return;
    if (march->state == "returned" && march->uid == UserProxy::uid) fire(notice::TOAST, {{"text", text(105666)}});
    // The war model reads the march first, since the next call moves it away.
    proxy::unionWarProxy.updateMarch(*march);
    marchProxy.updateMarch(std::move(*march), true);
});

void MarchProxy::setWorld(Owner& newScene, MarchView newView) {
    // clear comes first, because it also resets the scene and the view.
    clear();
    scene = newScene;
    view = std::move(newView);
}

void MarchProxy::clear() {
    scene = {};
    view = {};
    // The index goes before the marches to which it points, and is rebuilt below from those that
    // stay.
    targets.clear();
    std::erase_if(marches, [](auto& each) { return !each.second.isMySelf; });
    for (auto& [id, march] : marches) {
        // Unshown marches pass the test in updateMarch even when unchanged, so the next scene gets
        // their tips and tracks.
        march.shown = false;
        targets.emplace(tileKey(march.toPosX, march.toPosY), &march);
    }
}

void MarchProxy::setData(const Value& actionList) {
    // Whatever the list brings is marked again by updateMarch; a march left unmarked is no longer
    // on the server and gets removed.
    for (auto& [id, march] : marches) march.listed = false;
    eachMarch(actionList, [&](March&& march) { updateMarch(std::move(march)); });
    for (auto each = marches.begin(); each != marches.end();) {
        // The iterator steps on before remove erases the entry that it has left.
        auto march = each++;
        if (!march->second.listed) remove(march);
    }
}

void MarchProxy::updateMarch(March march, bool pushed) {
    auto* phase = phaseOf(march);
    if (!phase) return;
    if (phase->kind == Phase::ends || (!scene && !march.isMySelf)) {
        if (auto held = marches.find(march.id); held != marches.end()) {
            change(held->second, std::move(march));  // the map shows how it ended
            remove(held);
        }
        return;
    }
    Held& held = marches[march.id];
    // This is read before show sets the flag, as refreshTiles needs to know whether the march was
    // on the map already.
    bool known = held.shown;
    held.listed = true;
    if (!known || held != march) {
        // The old state and owner are taken before change overwrites them.
        bool setsOut = march.state == "go" && held.state != "go";
        bool wasMine = held.isMySelf;
        change(held, std::move(march));
        // A member's rally becomes his when it sets out and ceases to be on a later state, so mine
        // is adjusted both ways.
        if (held.isMySelf && !wasMine) mine.push_back(&held);
        if (!held.isMySelf && wasMine) std::erase(mine, &held);
        if (scene) show(held, wasMine);
        if (scene && setsOut && held.isMySelf) Audio::playEffect("sound41");
    }
    // Tiles are refreshed for pushes, not for marches from a whole list.
    if (scene && pushed) refreshTiles(held, known);
}

void MarchProxy::show(Held& march, bool wasMine) {
    march.shown = true;
    if (march.isMySelf) view.addTip(march);
    else if (wasMine) view.removeTip(march);

    // The id is captured, not the march, which may be removed or in another state when the wait
    // ends.
    if (march.type == March::joinRally && march.state == "back")
        after(scene.get(), 5, [this, id = march.id] {  // they seem to rest where the rally was
            if (auto* now = getMarch(id); now && now->state == "back") view.addTrack(*now);
        });
    else if (phaseOf(march)->kind == Phase::moves) view.addTrack(march);
    else if (march.state != "mass") view.removeTrack(march);
}

void MarchProxy::refreshTiles(const March& march, bool known) {
    auto isOf = [&](std::initializer_list<int> types) {
        return std::find(types.begin(), types.end(), march.type) != types.end();
    };
    using enum March::Type;
    if (march.state == "go") {
        // The player's own start, unless part of a rally, refreshes all tiles. Other marches have
        // their starting tile checked if they were shown before.
        if (march.isMySelf && !march.massActionId) view.updateTiles();
        else if (known) view.checkAndUpdate(march.fromPosX, march.fromPosY);
        return;
    }
    // The target looks different when a march holds it, when certain work begins on it, or when
    // such a march leaves. A returning attack counts just if it had a targetUid.
    bool changed = phaseOf(march)->kind == Phase::holds || (march.state == "work" && isOf({gather, attack, collect})) ||
                   (march.state == "back" && (isOf({gather, settle, buildFortress, buildMine, repair, collect}) ||
                                                 (march.type == attack && !march.targetUid.empty())));
    if (known && changed) view.checkAndUpdate(march.toPosX, march.toPosY);
}

void MarchProxy::allHome() {
    for (auto& hero : proxy::heroProxy.getHeros())  // also those on a map at which he doesn't look
        if (hero.status == Hero::marching) proxy::heroProxy.back(hero.code);
    // The loop runs over a copy, since remove takes each march out of mine.
    for (auto* march : std::vector(mine)) remove(marches.find(march->id));
    if (scene) view.updateTiles();
}

void MarchProxy::forgetRallies() {
    // Rallies led by the player stay, while those he joined go too.
    for (auto each = marches.begin(); each != marches.end();)
        if (auto march = each++; march->second.massActionId && march->second.uid != UserProxy::uid) remove(march);
}

void MarchProxy::remove(Marches::iterator gone) {
    Held& march = gone->second;
    // The view and the index are served while the march can still be read; erasing it comes last.
    bool wasMine = std::erase(mine, &march);
    if (scene && march.shown) {
        if (wasMine) view.removeTip(march);
        view.removeTrack(march);
    }
    leaveTile(march);
    marches.erase(gone);
}

void MarchProxy::change(Held& held, March&& march) {
    // The old entry is found by the old target, so it must go before the new values come. A fresh
    // record has no id and no entry yet.
    if (held.id) leaveTile(held);
    // Just the March part is assigned, so what Held adds to it survives.
    held.March::operator=(std::move(march));
    targets.emplace(tileKey(held.toPosX, held.toPosY), &held);
}

void MarchProxy::leaveTile(const March& march) {
    auto [first, last] = targets.equal_range(tileKey(march.toPosX, march.toPosY));
    // Several marches can share a target tile, so the entry is found by address.
    auto place = std::find_if(first, last, [&](auto& each) { return each.second == &march; });
    if (place != last) targets.erase(place);
}

const March* MarchProxy::getMarch(int64_t id) const {
    auto found = marches.find(id);
    return found == marches.end() ? nullptr : &found->second;
}

template <class F>
const March* MarchProxy::findAt(int x, int y, F fits) const {
    auto [first, last] = targets.equal_range(tileKey(x, y));
    auto found = std::find_if(first, last, [&](auto& each) { return fits(*each.second); });
    return found == last ? nullptr : found->second;
}

const March* MarchProxy::getAction(int x, int y, std::string_view state) const {
    return findAt(x, y, [&](const March& march) { return state.empty() || march.state == state; });
}

const March* MarchProxy::getMyAction(int x, int y) const {
    // getActionId gives 0 for none, which finds nothing here, as complete drops marches without an
    // id.
    if (auto* staying = getMarch(getActionId(x, y))) return staying;
    return findAt(x, y, [](const March& march) { return march.isMySelf && march.state != "back"; });
}

int64_t MarchProxy::getActionId(int x, int y) const {
    auto* staying = findAt(x, y, [](const March& march) {
        auto kind = phaseOf(march)->kind;
        return march.isMySelf && (kind == Phase::stays || kind == Phase::holds);
    });
    return staying ? staying->id : 0;
}

int64_t MarchProxy::getCollectBeginTime() const {
    auto collects = [](auto* march) { return march->type == March::collect && march->state == "work"; };
    auto found = std::find_if(mine.begin(), mine.end(), collects);
    // 0 means that none of the player's marches is collecting.
    return found == mine.end() ? 0 : int64_t{(*found)->arriveTime};
}
