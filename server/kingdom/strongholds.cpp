/*
 * Lets lords fight for strongholds, hold them together and lose them again. Troops arrive through
 * storm, those of a player by join and those of the server's lords by besiege, and stand in the
 * garrison as copies of what marched. Whoever must go is moved to `leaving`; on each player's
 * beat, follow compares both lists with his marches and sends his people home. The places belong
 * to the realm at hand, while news waits in `heralds`, where proclaim adds it and the beat passes
 * on what a player hasn't heard yet.
 */
#include "server/kingdom/strongholds.h"

#include "server/army/host.h"
#include "server/mail/mail.h"
#include "server/message.h"
#include "server/world/errands.h"
#include "tables/text.h"

namespace server {

enum Words { DrivenOut = 110231, BeatenBack = 110232, Guard = 123109 };

namespace {
struct News {
    Push::Command command;
    Value body;
    int64_t time;
};
// `heard` counts from the front of `news`, so whoever removes old news must lower every count as
// well, as proclaim does.
struct Herald {
    std::vector<News> news;               // what everybody hears
    std::map<std::string, size_t> heard;  // how much of it, by player
};
}  // namespace
// This lies outside the realm, so a new world doesn't clear it by itself; strongholds() does that
// when it makes fresh places.
static std::map<int, Herald> heralds;  // by kingdom

static Strongholds freshStrongholds() {
    Strongholds places = freshPalace();
    places.merge(freshHonorCities());
    return places;
}
Strongholds& strongholds() {
    static const Part<Strongholds, Realm> strongholdsOf("strongholds", [](const Realm&, std::string_view) {
        heralds.erase(realm().kingdom);  // of the world before
        return freshStrongholds();
    });
    return strongholdsOf(realm());
}

// Places that a fresh world lacks, or whose tile or type differs, are thrown out. Then merge adds
// those that are missing and leaves the others with their holders and garrisons, as it doesn't
// replace a key that exists.
void mendStrongholds() {
    Strongholds known = freshStrongholds(), &places = strongholds();
    std::erase_if(places, [&](auto& each) {
        auto& [key, place] = each;
        return !known.contains(key) || place.key() != key || place.type != known[key].type;
    });
    places.merge(known);
}

// A copy again: to change a place, go through strongholds().
std::optional<Stronghold> strongholdAt(int x, int y) {
    const Strongholds& places = strongholds();
    auto place = places.find(tileKey(x, y));
    return place == places.end() ? std::nullopt : std::optional(place->second);
}

// The first test for an alliance is needed because two lords without one have equal ids, and would
// otherwise be allies.
static bool areAllies(const std::string& a, const std::string& b) {
    return a == b || (allianceIdOf(a) && allianceIdOf(a) == allianceIdOf(b));
}
// A place without a holder is held by nobody, not even by the guard, whose uid is empty too.
bool Stronghold::isHeldBy(const std::string& uid) const { return !holder.empty() && areAllies(holder, uid); }

static int64_t countOf(const Troop& troop) {
    int64_t sum = 0;
    for (auto& [code, num] : troop.army) sum += num;
    return sum;
}
int64_t Stronghold::soldiers() const {
    int64_t sum = 0;
    for (auto& troop : garrison) sum += countOf(troop);
    return sum;
}

// Asking uses the news up: a second call without a change gives false. The alliance is part of it,
// so a holder who changes sides is news, but a change in the garrison isn't.
bool Stronghold::isNews() {
    const std::string now = fmt::format("{} {} {}", state, holder, allianceIdOf(holder));
    return std::exchange(told, now) != now;
}

// --- As the client reads it

MapObject objectOf(const Stronghold& place) {
    return {.id = place.key(),
        .x = place.x,
        .y = place.y,
        .size = place.size(),
        .uid = place.holder,
        .type = place.type,
        .lv = 10,
        .guildId = allianceIdOf(place.holder),
        .state = place.state,
        .occupyInfo = occupierOf(place)};
}

static const Standing trebuchets([](int, int, int) {
    std::vector<MapObject> objects;
    for (auto& [key, place] : strongholds())
        if (place.type == MapObject::trebuchet) objects.push_back(objectOf(place));
    return objects;
});

// Empty if there is no such lord, which palaceRecord relies on. A lord without an alliance gets an
// empty short name and flag 0.
Value occupierOf(const Stronghold& place) {
    const auto lord = findLord(place.holder);
    if (!lord) return {};
    const Alliance* alliance = allianceOf(lord->uid);
    return {{"occupyId", lord->uid}, {"occupyName", lord->name},
        {"guildShortName", alliance ? alliance->shortName : ""}, {"userflag", lord->userflag}, {"image", lord->image},
        {"head", lord->head}, {"flag", alliance ? alliance->flag : 0}};
}

Value garrisonRecord(const Stronghold& place) {
    std::vector<Value> armys;
    for (auto& troop : place.garrison) {
        const auto lord = findLord(troop.uid);
        armys.push_back({{"uid", troop.uid}, {"name", lord ? lord->name : text(Guard)},
            {"image", lord ? lord->image : -1}, {"head", lord ? lord->head : ""}, {"army", toValue(troop.army)}});
    }
    return {{"armys", Value::list(armys)}, {"armyNum", place.soldiers()}, {"armyLimit", GARRISON}};
}

// --- Battles

Side garrisonOf(const Player& player, const Stronghold& place) {
    constexpr double WALL = 0.1;
    Side side{.wall = WALL, .isAtHome = true};
    // The fighters must keep the order of the garrison, because thin gives the losses back by
    // position.
    for (auto& troop : place.garrison) {
        const auto lord = findLord(troop.uid);
        Side host{.fighters = {{.uid = troop.uid,
                      .name = lord ? lord->name : text(Guard),
                      .army = troop.army,
                      .hero = troop.hero,
                      .stats = {.level = troop.heroLevel}}}};
        // The player's own troop is reckoned from all that he has. Of another lord only the buffs
        // are taken, since his army and hero are already known from the troop.
        if (troop.uid == player.uid) host = hostOf(player, troop.army, troop.hero);
        else if (lord) host.buffSources = hostOf(*lord, 0).buffSources;
        // The buffs of the first troop count for the whole side, so whoever came first matters.
        if (side.fighters.empty()) side.buffSources = host.buffSources;
        side.fighters.push_back(host.fighters[0]);
    }
    return side;
}

// What is left of them; those who are fewer than one are gone.
static void thin(std::vector<Troop>& troops, const Side& side) {
    // Fighter i must belong to troop i, and there may be no fewer fighters than troops. This holds
    // for the attackers too, whom the callers of storm put together.
    for (size_t i = 0; i < troops.size(); ++i) troops[i].army = side.fighters[i].left();
}

// The new line goes to the front and the list ends at 30, so the oldest falls out.
void remember(Stronghold& place, const Value& fight) {
    constexpr size_t MOST = 30;
    std::vector<Value> records = {join(fight, {{"x", place.x}, {"y", place.y}, {"time", now()}})};
    for (Value each : place.records)
        if (records.size() < MOST) records.push_back(each);
    place.records = Value::list(records);
}

// Troops with march 0, the guard and the server's lords, have no march to bring home and just
// vanish. The others are copied to `leaving` before the garrison is thinned. `fits` is asked twice
// for them and must answer alike.
static bool sendHome(Stronghold& place, const std::function<bool(const Troop&)>& fits) {
    for (auto& troop : place.garrison)
        if (troop.march && fits(troop)) place.leaving.push_back(troop);
    return std::erase_if(place.garrison, fits) > 0;
}
void sendAllHome(Stronghold& place) {
    sendHome(place, [](auto&) { return true; });
}

// Only his own uid is cleared, not that of an ally who holds the place. Allies who stood with him
// there are sent home by the next follow, as nobody holds it then.
void giveUp(const std::string& uid) {
    for (auto& [key, place] : strongholds()) {
        if (place.holder == uid) place.holder.clear();
        for (auto* troops : {&place.garrison, &place.leaving})
            std::erase_if(*troops, [&](auto& troop) { return troop.uid == uid; });
    }
}

bool storm(Player& player, Stronghold& place, Side& attackers, std::vector<Troop>& troops) {
    // The first troop leads: its lord becomes the holder, and his alliance decides whether there
    // is a fight. An empty list throws here.
    const std::string leader = troops.at(0).uid;
    if (!place.isHeldBy(leader) && place.soldiers() > 0) {
        Battle battle{
            .attackers = attackers, .defenders = garrisonOf(player, place), .x = place.x, .y = place.y, .kind = 4};
        battle.fight();
        // Both sides take their losses before anybody leaves the garrison, since removing a troop
        // would shift the positions.
        thin(troops, battle.attackers);
        thin(place.garrison, battle.defenders);
        remember(
            place, {{"type", battle.isWon ? DrivenOut : BeatenBack}, {"attacker", battle.attackers.fighters[0].name},
                       {"defender", battle.defenders.fighters[0].name}});
        // This applies whether the player attacked or defended.
        if (const auto own = battle.fighter(player.uid))
            for (auto& [code, toll] : own->tolls) player.wounded[code] += toll.wounded;
        endFight(player, battle);
        // Defenders without soldiers leave even when the place was kept, so that their heroes get
        // home.
        sendHome(place, [](auto& troop) { return !countOf(troop); });
        if (!battle.isWon) return false;
    }
    // Reached after a victory or when no soldiers stood there. An ally's place skips this: the
    // troops join him and he stays the holder.
    if (!place.isHeldBy(leader)) {
        sendAllHome(place);
        place.holder = leader;
    }
    for (auto& troop : troops)
        if (countOf(troop)) place.garrison.push_back(troop);
        else if (troop.march) place.leaving.push_back(troop);  // the hero alone
    return true;
}

// --- The player's troops

bool storm(Player& player, int x, int y, Side& attackers, std::vector<Troop>& troops) {
    Strongholds& places = strongholds();
    auto place = places.find(tileKey(x, y));
    int64_t soldiers = 0;
    for (auto& troop : troops) soldiers += countOf(troop);
    // Those inside and those arriving may be 500,000 together: where 400,000 stand, 100,000 more
    // find room, but 100,001 don't. A refusal leaves the troops untouched, by which join knows it
    // from a defeat.
    if (place == places.end() || !place->second.isOpen || place->second.soldiers() + soldiers > GARRISON) return false;
    return storm(player, place->second, attackers, troops);
}

// This is checked apart from the arrival, when storm looks at isOpen once more, as the war may
// have ended meanwhile.
void demandWar(Player&, const March&, const MapObject& place) {
    demand(strongholds().at(place.key()).isOpen, Refusal::NotYet);
}

static bool join(Player& player, Campaign&, March& march, const MapObject&) {
    std::vector<Troop> troops = {{player.uid, march.id, march.army, march.hero, march.heroLevel}};
    Side host = hostOf(player, march.army, march.hero);
    if (storm(player, march.x, march.y, host, troops)) {
        // follow looks for this very state: a troop whose march has another one is taken out of
        // the garrison.
        march.state = "occupy";
        march.army = troops[0].army;
        return true;
    }
    // The old army is compared with the new one: exchange hands out the old by value, while the
    // right side is a reference that is read after the swap. If they are equal, storm has refused
    // him without a fight.
    const bool hasFought = std::exchange(march.army, troops[0].army) != march.army;
    if (hasFought) march.resultState = march.army.empty() ? fallen : beaten;
    return hasFought;
}

// A rally has no function for the arrival here, but it is held to the same demand for war.
static const Errands errands({{MapObject::palace, Type::palace, Errand::anyone, join, demandWar},
    {MapObject::trebuchet, Type::palace, Errand::anyone, join, demandWar},
    {MapObject::honorCity, Type::honorCity, Errand::anyone, join, demandWar},
    {MapObject::palace, Type::joinRally, Errand::others, nullptr, demandWar},
    {MapObject::trebuchet, Type::joinRally, Errand::others, nullptr, demandWar},
    {MapObject::honorCity, Type::joinRally, Errand::others, nullptr, demandWar}});

// What has become of his troops meanwhile. Tells whether anything has.
static bool follow(Player& player, Campaign& campaign, Stronghold& place) {
    auto isHis = [&](const Troop& troop) { return troop.uid == player.uid; };
    // He parts when the place is held by nobody or by another side, for instance after leaving the
    // alliance. The guard has no uid and stays.
    auto hasParted = [&](const Troop& troop) { return !troop.uid.empty() && !place.isHeldBy(troop.uid); };
    // This comes before the loop over `leaving`, so that his own troops set out in the same beat.
    // Those of other players wait there for their lords.
    bool isChanged = sendHome(place, hasParted);
    for (auto& troop : place.leaving) {
        if (!isHis(troop)) continue;
        isChanged = true;
        auto march = campaign.marches.find(troop.march);
        if (march == campaign.marches.end()) continue;
        march->second.army = troop.army;
        // Without soldiers the way takes no time, so the hero is back at once.
        goHome(march->second, now(), troop.army.empty() ? 0 : travelTime(player, march->second));
        player.push(Push::march, record(march->second));
    }
    std::erase_if(place.leaving, isHis);
    for (auto& troop : place.garrison) {
        if (!isHis(troop)) continue;
        auto march = campaign.marches.find(troop.march);
        const bool isThere = march != campaign.marches.end() && march->second.state == "occupy";
        // He has called the march back or it is gone, so the troop is emptied here and removed at
        // the end. Otherwise the garrison's numbers are the true ones and are copied to the march.
        if (!isThere) troop.army.clear();
        else if (march->second.army == troop.army) continue;
        else march->second.army = troop.army, player.push(Push::march, record(march->second));
        isChanged = true;
    }
    // The removal stands first in the condition, because after a true isChanged it would be
    // skipped.
    return std::erase_if(place.garrison, [](auto& troop) { return !countOf(troop); }) || isChanged;
}

// --- The server's lords

static const Lord* nextEnemy(const Stronghold& place) {
    std::vector<const Lord*> enemies;
    for (auto& [uid, lord] : realm().lords)
        if (!lord.isPlayer && allianceOf(uid) && !place.isHeldBy(uid)) enemies.push_back(&lord);
    // chance answers alike for the same question, so the second is put in to let the choice vary.
    const int turn = int(now() / SECOND % 1'000'000);
    return enemies.empty() ? nullptr : enemies[chance(place.key(), turn, 60, uint32_t(enemies.size()))];
}

static March marchOf(const Lord& lord, const Stronghold& place) {
    constexpr double SHARE = 0.3;
    constexpr int64_t FIRST = 800'000'000, WAY = 25 * SECOND;
    constexpr int AWAY = 9;  // where they have gathered
    const Fighter host = hostOf(lord, SHARE).fighters[0];
    // The seconds stand above the last seven digits, which keeps them apart from keys below
    // 10,000,000: key 5 in second 42 gives 1,220,000,005. They repeat after 1000 seconds, long
    // after the 25 of the way.
    return {.id = FIRST + place.key() + now() / SECOND % 1000 * 10'000'000,
        .uid = lord.uid,
        .fromX = place.x + (lord.x < place.x ? -AWAY : AWAY),
        .fromY = place.y + (lord.y < place.y ? -AWAY : AWAY),
        .type = place.type == MapObject::honorCity ? Type::honorCity : Type::palace,
        .x = place.x,
        .y = place.y,
        .size = place.size(),
        .goTime = now(),
        .arriveTime = now() + WAY,
        .army = host.army,
        .hero = host.hero,
        .heroLevel = host.stats.level};
}

// These are the moments at which besiege or the change of state has something to do; a new kind of
// deadline belongs here too.
void tellWars(Next& next) {
    for (auto& [key, place] : strongholds()) {
        next.meet(place.until);
        if (place.isOpen) next.meet(place.nextAttack);
        for (auto& march : place.coming) next.meet(march.arriveTime);
    }
}

bool besiege(Player& player, Stronghold& place, int64_t pause) {
    bool isChanged = false;
    for (auto& march : place.coming) {
        if (place.isOpen && march.arriveTime > now()) continue;
        isChanged = true;
        const auto lord = findLord(march.uid);
        // March 0 marks him as a lord of the server, so when he is driven out, sendHome simply
        // drops him.
        std::vector<Troop> troops = {{march.uid, 0, march.army, march.hero, march.heroLevel}};
        // When war is over or the lord is gone, the march ends without a fight and is removed
        // below.
        if (!place.isOpen || !lord) continue;
        Side host = hostOf(*lord, 0);
        host.fighters[0].army = march.army;
        storm(player, place, host, troops);
    }
    if (isChanged) std::erase_if(place.coming, [&](auto& march) { return !place.isOpen || march.arriveTime <= now(); });
    if (!place.isOpen || place.nextAttack > now()) return isChanged;
    // Counted from now, so attacks that were missed aren't made up for. The pause passes even if
    // no enemy is found.
    place.nextAttack = now() + pause;
    if (const Lord* enemy = nextEnemy(place)) place.coming.push_back(marchOf(*enemy, place));
    return true;
}

// --- What everybody hears

void proclaim(Push::Command command, const Value& body) {
    constexpr size_t KEPT = 50;
    auto& [news, heard] = heralds[realm().kingdom];
    news.push_back({command, body, now()});
    if (news.size() <= KEPT) return;
    news.erase(news.begin());
    // The counts move with the list: after the oldest of 51 is dropped, a player who had heard 30
    // has heard 29 of the rest. Zero stays zero, since below it an unsigned number would wrap
    // round to a huge one.
    for (auto& [uid, count] : heard) count -= count > 0;
}

namespace {
struct Present {
    int item = 0;
    std::string words;
    int64_t num = 1;
    FIELDS(item, words, num)
};
}  // namespace
static const Part<std::vector<Present>, Lord> presentsFor("presents");

// The gift waits with the lord until his own beat mails it. The uid must be known, since the
// brackets would make a new lord of any other.
void present(const std::string& uid, int item, const std::string& words, int64_t num) {
    presentsFor(realm().lords[uid]).push_back({item, words, num});
}

static const Beat beat([](Player& player) {
    const size_t pushed = player.pushes.size();
    Campaign& campaign = campaignOf(player);
    bool isChanged = false;
    // With |= follow runs for each place, even after one has changed.
    for (auto& [key, place] : strongholds()) isChanged |= follow(player, campaign, place);

    auto& [news, heard] = heralds[realm().kingdom];
    // Whoever is new here starts behind the last news and hears only what comes later. News older
    // than a day is counted as heard but not pushed. While Past lives, the count stands still and
    // the news waits.
    size_t& known = heard.try_emplace(player.uid, news.size()).first->second;
    for (; known < news.size() && !Past::lives(); ++known)  // who was away hears what is still news
        if (auto& each = news[known]; now() - each.time < DAY) player.push(each.command, each.body);

    // The list is emptied before the mails go out, so each gift is sent once.
    for (auto& [item, words, num] : std::exchange(presentsFor(realm().lords[player.uid]), {}))
        deliver(player, "mailAJiaSha",
            {{"title", "110241"}, {"content", words}, {"isReceived", false}, {"gift", {{std::to_string(item), num}}}});
    return isChanged || player.pushes.size() > pushed;
});

}  // namespace server
