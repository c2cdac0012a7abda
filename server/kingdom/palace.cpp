// The palace and its trebuchets: a war of some hours each day, then peace under the king whom it has made.
#include "server/kingdom/court.h"
#include "server/kingdom/kingdoms.h"
#include "server/kingdom/strongholds.h"
#include "server/message.h"
#include "tables/text.h"

namespace server {

namespace {
// WAR and PEACE together make a day. Each is counted from the moment when the change is noticed,
// so a late turn moves all that follow. CALM lies between two lords of the server who set out for
// the same place.
constexpr int64_t FIRST = 5 * MINUTE, WAR = 4 * HOUR, PEACE = 20 * HOUR;
constexpr int64_t CALM = HOUR, RELOADS = 10 * MINUTE;
// Between wars the palace is Over and a trebuchet in Peace. In war both are Free or Held, which
// live derives from the holder.
enum State { Peace, Free, Held, Over };

constexpr std::pair<int, int> PALACE{599, 599}, TREBUCHETS[] = {{595, 600}, {600, 595}, {605, 601}, {601, 605}};
const int PALACE_KEY = tileKey(PALACE.first, PALACE.second);
}  // namespace

// The trebuchets keep `until` at zero before their first war, since live goes by the palace's
// alone.
Strongholds freshPalace() {
    Strongholds places;
    auto add = [&](std::pair<int, int> at, int type) -> Stronghold& {
        return places[tileKey(at.first, at.second)] = {.x = at.first, .y = at.second, .type = type};
    };
    Stronghold& palace = add(PALACE, MapObject::palace);
    palace.state = Over;
    palace.until = now() + FIRST;
    palace.holder = kingUid();
    for (auto at : TREBUCHETS) add(at, MapObject::trebuchet);
    return places;
}

// The countdown stops at zero when a state is overdue. Without a known holder occupyInfo is left
// out, whereas trebuchetRecord sends it empty.
static Value palaceRecord(const Stronghold& palace) {
    Value record{{"type", palace.type}, {"state", palace.state}, {"isOpen", true},
        {"guildId", allianceIdOf(palace.holder)}, {"occupyTime", palace.until},
        {"countDown", std::max<int64_t>(0, (palace.until - shownTime()) / SECOND)}};
    const Value occupier = occupierOf(palace);
    return occupier ? record.with("occupyInfo", occupier) : record;
}

static Value trebuchetRecord(const Stronghold& trebuchet) {
    return {{"type", trebuchet.type}, {"x", trebuchet.x}, {"y", trebuchet.y}, {"state", trebuchet.state},
        {"guildId", allianceIdOf(trebuchet.holder)}, {"occupyInfo", occupierOf(trebuchet)}};
}

static void announce(const Stronghold& place) {
    proclaim(Push::palace,
        {{"kingdomInfo", place.type == MapObject::palace ? palaceRecord(place) : trebuchetRecord(place)}});
}

// --- War and peace

static bool isOfPalace(const Stronghold& place) { return place.type != MapObject::honorCity; }

// The palace loses its holder too, so even the king must win it again, though nothing here takes
// his crown.
static void open(Strongholds& places) {
    for (auto& [key, place] : places) {
        if (!isOfPalace(place)) continue;
        sendAllHome(place);
        place.holder.clear();
        place.isOpen = true;
        place.state = Free;
        place.until = now() + WAR;
        // The first lord sets out 10 to 19 minutes after the opening. The number belongs to the
        // tile, which tends to spread the attacks over the places.
        place.nextAttack = now() + (10 + chance(place.x, place.y, 70, 10)) * MINUTE;
    }
    proclaim(Push::news, {{"type", 1}, {"content", text(110233)}});
}

static void end(Strongholds& places) {
    Stronghold& palace = places[PALACE_KEY];
    // Crowning comes before kingUid is asked again, so that the new king holds the palace in
    // peace. If nobody holds it at the end, the old king stays.
    if (!palace.holder.empty()) crown(palace.holder);
    palace.holder = kingUid();
    for (auto& [key, place] : places) {
        if (!isOfPalace(place)) continue;
        sendAllHome(place);
        place.coming.clear();
        place.isOpen = false;
        place.state = place.type == MapObject::palace ? Over : Peace;
        place.until = now() + PEACE;
        if (place.type == MapObject::trebuchet) place.holder.clear();
    }
    constexpr const char* SETTLED = "110009";
    const Lord king = findLord(kingUid()).value_or(Lord{});
    proclaim(Push::news, {{"type", 1}, {"code", SETTLED}, {"content", text(110234, king.name)}});
}

// A line tells of all shots of one lord in a war.
static void rememberShot(Stronghold& palace, const std::string& lord, int64_t hit) {
    constexpr int HIT = 110238;
    std::vector<Value> others;
    // His earlier hits in this war are added to the new one and their line is dropped; all other
    // lines stay in their order. `until - WAR` is the moment of the opening. After a line of 120,
    // a hit of 80 leaves one line of 200.
    for (Value each : palace.records) {
        const bool isHis = each["type"].num() == HIT && each["attacker"].view() == lord;
        if (isHis && each["time"].num() > palace.until - WAR) hit += each["hit"].num();
        else others.push_back(each);
    }
    palace.records = Value::list(others);
    remember(palace, {{"type", HIT}, {"attacker", lord}, {"defender", number_format(hit)}, {"hit", hit}});
}

// Who holds a trebuchet shoots at the others' garrison in the palace. In a whole war one of them hits a fifth of it.
static bool shoot(Player& player, Stronghold& trebuchet, Stronghold& palace) {
    // One shot in 10 minutes makes about 24 in 4 hours, and 0.99 to the power of 24 leaves 79 of
    // 100 soldiers.
    constexpr double TOLL = 0.01;
    const bool isEnemy = !trebuchet.holder.empty() && !trebuchet.isHeldBy(palace.holder);
    static const Part<int64_t, Stronghold> loadedAt("loaded");
    // Reloading begins only with a shot, so a trebuchet that finds no enemy in the palace stays
    // ready.
    if (!isEnemy || !palace.soldiers() || loadedAt(trebuchet) > now()) return false;
    loadedAt(trebuchet) = now() + RELOADS;
    int64_t dead = 0;
    for (auto& troop : palace.garrison)
        for (auto& [code, num] : troop.army) {
            // Rounded down for each kind of soldier in each troop: of 250 fall 2, of 99 none. A
            // shot may thus kill nobody, yet it is proclaimed and costs the reload.
            const auto hit = int64_t(double(num) * TOLL);
            num -= hit;
            dead += hit;
            // Only the garrison shrinks here; follow in strongholds.cpp carries the loss over to
            // the player's march.
            if (troop.uid == player.uid) player.count("lossArmyNum", hit);
        }
    if (dead) rememberShot(palace, findLord(trebuchet.holder).value_or(Lord{}).name, dead);
    proclaim(Push::trebuchetShot, {{"x", trebuchet.x}, {"y", trebuchet.y}, {"dieNum", dead}});
    return true;
}

static bool live(Player& player) {
    Strongholds& places = strongholds();
    Stronghold& palace = places[PALACE_KEY];
    // The palace's clock turns war and peace for the trebuchets as well. However long nobody has
    // looked, one call turns once, and the new state begins now.
    const bool isOver = palace.until <= now();
    if (isOver) palace.isOpen ? end(places) : open(places);
    bool isChanged = isOver;
    for (auto& [key, place] : places) {
        if (!isOfPalace(place)) continue;
        // The order matters: besiege may change the holder, the state is derived from the holder,
        // and isNews must see the outcome of both.
        isChanged |= besiege(player, place, CALM);
        if (place.isOpen) place.state = place.holder.empty() ? Free : Held;
        if (place.type == MapObject::trebuchet) isChanged |= shoot(player, place, palace);
        if (!place.isNews()) continue;
        announce(place);
        isChanged = true;
    }
    return isChanged;
}
static const Beat beat(live);

// --- What the screens ask

static const Sight info("Throne_getInfo", [](Player& player, const Value&) {
    live(player);  // where nobody has looked for long
    return palaceRecord(strongholds()[PALACE_KEY]);
});

// The caller gets a copy, so changes to it are lost. Honor cities are found as well, which lets
// both garrison messages share this.
static Stronghold placeAt(const Value& content) {
    const Strongholds& places = strongholds();
    auto place = places.find(tileKey(int(content["poX"].num()), int(content["poY"].num())));
    demand(place != places.end(), "Nobody fights for that place");
    return place->second;
}

static const Sight records("CS_OFFICIAL_RECORD", [](Player&, const Value& content) -> Value {
    return {{"records", placeAt(content).records}};
});

// The holder and his alliance may look. While nobody holds the place, isHeldBy is false for
// everyone, so all are refused.
static Value garrison(Player& player, const Value& content) {
    const Stronghold place = placeAt(content);
    demand(place.isHeldBy(player.uid), Refusal::Locked);
    return garrisonRecord(place);
}
static const Message garrisonOfPalace("CS_OFFICIAL_OCCUPY_ARMYS", garrison);
static const Message garrisonOfCity("CS_FAMOUS_CITY_OCCUPY_INFO", garrison);

}  // namespace server
