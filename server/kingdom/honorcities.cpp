// The four honor cities: an attack of some hours on their guards and on each other, then the payday of who holds them.
#include "model/palace.h"
#include "server/alliance/alliance.h"
#include "server/kingdom/kingdoms.h"
#include "server/kingdom/strongholds.h"
#include "server/message.h"
#include "tables/bonuses.h"
#include "tables/text.h"

namespace server {

namespace {
constexpr int64_t CALM = HOUR;
// The order is the order of events: advance goes to the next by adding one, and LASTS is read by
// the same number.
enum State { Peace, Fight, Income };
// Peace, fight and income together make 24 hours, so a war comes round at about the same time of
// day.
constexpr int64_t LASTS[] = {12 * HOUR, 4 * HOUR, 8 * HOUR};
enum Item { Box = 201268, Special = 201275 };
constexpr int BOXES = 12, SPECIALS = 4;           // that the holder hands out
constexpr int BOXES_EACH = 3, SPECIALS_EACH = 1;  // that a member gets of them

// The name is the number of a text, not the text itself.
struct Prize {
    int name, item;
    int64_t num;
};
constexpr Prize CONQUEROR{123047, 200302, 5}, ALLIES{123049, 200200, 10};

const Part<std::vector<Value>, Stronghold> governorsOf("satraps"), givenIn("given");
const Part<int, Stronghold> forgottenOf("forgotten");           // governors before those
const Part<std::vector<int>, Stronghold> victorsIn("victors");  // alliances that have had the prizes
const Part<int, Stronghold> boxesIn("boxes"), specialsIn("specials");

// The row must exist, as the pointer is followed unasked. So look at the type of a stronghold
// first, as the loops below do.
const HonorCityRow& rowOf(const Stronghold& city) { return *SpaProxy::getHonorCity(city.x, city.y); }

// What a city brings the alliance that holds it.
const Buffs& buffsOf(const HonorCityRow& row) {
    // In the order of the cities' index, which starts at 1: the city with index 2 brings output.
    static const Buffs BUFFS[] = {{{buff::gatheringSpeed, 0.1}, {buff::marchSpeed, 0.05}},
        {{buff::resourceOutput, 0.1}}, {{buff::trainingSpeed, 0.1}, {buff::healingSpeed, 0.1}},
        {{buff::researchSpeed, 0.05}, {buff::buildingSpeed, 0.05}}};
    return BUFFS[size_t(row.index - 1)];
}
}  // namespace

static Value governor(const std::string& uid, int64_t time) {
    const auto lord = findLord(uid);
    // A city nobody held still gets a record, with nothing but its time.
    if (!lord) return {{"time", time}};
    return {{"uid", uid}, {"name", lord->name}, {"guildShortName", shortNameOf(uid)}, {"image", lord->image},
        {"head", lord->head}, {"time", time}};
}

Strongholds freshHonorCities() {
    static constexpr const char* GOVERNORS[][2] = {
        {"1000207", "1000311"}, {"1000500", "1000902"}, {"1000901", "1000503"}, {"1000415", "1000501"}};
    Strongholds cities;
    for (auto& row : config::honorCities) {
        Stronghold& city = cities[tileKey(row.x, row.y)];
        // The first change of state is due three minutes after the founding, not after a full
        // term.
        city = {.x = row.x, .y = row.y, .type = MapObject::honorCity, .until = now() + 3 * MINUTE};
        auto& before = governorsOf(city) = {governor("", now() - 21 * DAY)};
        for (auto* uid : GOVERNORS[row.index - 1])
            before.push_back(governor(resident(uid), now() - 14 * DAY / int(before.size())));
        // The last governor is the one who holds the city, so the order of each pair in GOVERNORS
        // matters.
        city.holder = before.back()["uid"].text();
    }
    return cities;
}

// Added up afresh at each call, so a city that changes hands takes its buffs along.
Buffs cityBuffs(const std::string& uid) {
    Buffs sum;
    for (auto& [key, city] : strongholds())
        if (city.type == MapObject::honorCity && city.isHeldBy(uid))
            for (auto& [code, value] : buffsOf(rowOf(city))) sum[code] += value;
    return sum;
}

// --- As the client reads them

static Value rewards(const Stronghold& city) {
    auto tier = [](int item, int64_t num) { return Value::map({{std::to_string(item), Value(num)}}); };
    // The two prizes are always the same numbers, while boxes and specials show what is left to
    // hand out.
    return {{"firstRewards", Value::list({tier(CONQUEROR.item, CONQUEROR.num), tier(ALLIES.item, ALLIES.num),
                                 tier(Box, boxesIn(city))})},
        {"specialRewards", tier(Special, specialsIn(city))}};
}

static Value governorRecords(const Stronghold& city) {
    std::vector<Value> list;
    // The number goes on from those forgotten: with 2 of them, the first record here is 3.
    for (Value each : governorsOf(city)) list.push_back(each.with("number", forgottenOf(city) + int(list.size()) + 1));
    return Value::list(list);
}

static Value recordOf(const Stronghold& city) {
    // After Income, 2, comes (2 + 1) % 3 = 0, which is Peace again.
    Value record{{"posX", city.x}, {"posY", city.y}, {"state", city.state}, {"nextState", (city.state + 1) % 3},
        {"delay", std::max<int64_t>(0, city.until - shownTime())}, {"occupyId", city.holder},
        {"guildId", allianceIdOf(city.holder)}, {"satraps", governorRecords(city)},
        {"armys", garrisonRecord(city)["armys"]}, {"buffList", toValue(buffsOf(rowOf(city)))},
        {"firstRewardsNum", BOXES}, {"specialRewardsNum", SPECIALS}};
    if (const Value occupier = occupierOf(city)) record = record.with("occupyInfo", occupier);
    return join(record, rewards(city));
}

static Value recordsOf(const Strongholds& places) {
    Value records = Value::map({});
    // Goes by the table, and at() throws if a city has no stronghold, so each row needs one in
    // every kingdom.
    for (auto& row : config::honorCities)
        records = records.with(std::to_string(row.index), recordOf(places.at(tileKey(row.x, row.y))));
    return records;
}

// --- War and payday

// An alliance gets them for its first victory there.
static void givePrizes(Stronghold& city) {
    const Alliance* alliance = allianceOf(city.holder);
    auto& victors = victorsIn(city);
    // A holder without an alliance wins no prizes and leaves no mark. The id is kept for this city
    // alone, so the same alliance can still win them at another.
    if (!alliance || std::ranges::count(victors, alliance->id)) return;
    victors.push_back(alliance->id);
    for (auto& [uid, member] : alliance->members) {
        // The one who holds the city gets the conqueror's prize in place of the allies' one, not
        // on top of it.
        const Prize& prize = uid == city.holder ? CONQUEROR : ALLIES;
        if (realm().lords[uid].isPlayer)
            present(uid, prize.item, text(rowOf(city).name) + ": " + text(prize.name), prize.num);
    }
}

// Takes one step however late it is. The new term counts from now, so after a long standstill a
// fight still lasts its full four hours.
static void advance(Stronghold& city) {
    city.state = (city.state + 1) % 3;
    city.until = now() + LASTS[city.state];
    city.isOpen = city.state == Fight;
    city.coming.clear();
    // The armies must be sent off before a fight puts guards in the garrison, which overwrites
    // whoever stands there.
    sendAllHome(city);
    if (city.state == Peace) {
        specialsIn(city) = 0;  // boxes may wait for the next war
    } else if (city.state == Fight) {
        boxesIn(city) = 0;
        // At the start of a fight the last holder loses the city; it has to be won again from the
        // guards.
        city.holder.clear();
        city.garrison = {{.army = {{42300003, 300}, {42400003, 200}, {42500003, 200}}}};
        // The first attack is due an hour and some seconds after the opening; the seconds come
        // from the city's place.
        city.nextAttack = now() + CALM + chance(city.x, city.y, 70, 30) * SECOND;
    } else if (city.state == Income) {
        constexpr size_t REMEMBERED = 20;
        auto& governors = governorsOf(city);
        // Written down even if nobody took the city. The record then has just the time, and the
        // numbers go on.
        governors.push_back(governor(city.holder, now()));
        if (governors.size() > REMEMBERED) governors.erase(governors.begin()), ++forgottenOf(city);
        const bool isHeld = !city.holder.empty();
        boxesIn(city) = isHeld ? BOXES : 0;
        specialsIn(city) = isHeld ? SPECIALS : 0;
        // Without this, what members got after the last war would count against their share of the
        // new boxes.
        givenIn(city).clear();
        givePrizes(city);
    }
}

static bool live(Player& player) {
    Strongholds& places = strongholds();
    bool isChanged = false, isTold = false;
    for (auto& [key, city] : places) {
        if (city.type != MapObject::honorCity) continue;
        // Kept from before advance, so that a change can be told from a state that merely goes on.
        const int state = city.state;
        if (city.until <= now()) advance(city);
        isChanged |= besiege(player, city, CALM);
        isTold |= city.isNews();
        // The city with index 1 speaks for all of them, else the same news would come once for
        // each. The start of peace isn't announced.
        if (city.state == state || rowOf(city).index > 1 || city.state == Peace) continue;
        proclaim(Push::news, {{"type", 1}, {"content", text(city.state == Fight ? 110235 : 110236)}});
    }
    // Sent once after the loop, with all cities in it, however many of them have news.
    if (isTold) proclaim(Push::honorCities, {{"kingdomInfo", recordsOf(places)}});
    return isChanged || isTold;
}
static const Beat beat(live);

static const Sight info("CS_FAMOUS_CITY_GET_INFO", [](Player& player, const Value&) -> Value {
    live(player);  // whose time is up is asked for at once
    return {{"cities", recordsOf(strongholds())}};
});

static const Message nextWar("CS_FAMOUS_CITY_ACTIVITY_INFO", [](Player&, const Value&) -> Value {
    // The first honor city found answers for all. In peace its time runs out when the fight
    // starts, in income a whole peace is still to come: 2 hours left there mean 14 until the war.
    // During a fight it is the end of the fight.
    for (auto& [key, city] : strongholds())
        if (city.type == MapObject::honorCity)
            return {{"nextTime", city.state == Income ? city.until + LASTS[Peace] : city.until},
                {"isAhead", city.state != Fight}};
    return {{"nextTime", 0}};
});

static const Message fights("CS_FAMOUS_CITY_RECORD_INFO", [](Player&, const Value&) -> Value {
    Value records = Value::map({});
    for (auto& [key, city] : strongholds())
        if (city.type == MapObject::honorCity) records = records.with(rowOf(city).key, city.records);
    return {{"records", records}};
});

// --- Rewards

static const Message given("CS_FAMOUS_CITY_REWARDS_RECORDS", [](Player&, const Value&) -> Value {
    Value records = Value::map({});
    for (auto& [key, city] : strongholds())
        if (city.type == MapObject::honorCity) records = records.with(rowOf(city).key, Value::list(givenIn(city)));
    return {{"rewardRecords", records}};
});

static const Message give("CS_FAMOUS_CITY_DISTRIBUTION_REWARDS", [](Player& player, const Value& content) -> Value {
    constexpr Refusal NO_OFFICER{-6002};
    constexpr int OFFICER = 2, GAVE = 123071;
    Strongholds& places = strongholds();
    auto found = places.find(tileKey(int(content["poX"].num()), int(content["poY"].num())));
    demand(found != places.end() && found->second.type == MapObject::honorCity, "There is no such city");
    Stronghold& city = found->second;
    const Alliance& alliance = ownAlliance(player);
    // A smaller role is a higher rank, so roles up to 2 may hand out, and only where the city is
    // theirs.
    demand(city.isHeldBy(player.uid) && alliance.members.at(player.uid).role <= OFFICER, NO_OFFICER);
    const std::string uid = content["toUid"].text();
    demand(alliance.members.contains(uid), "He isn't a member");

    const bool isSpecial = content["type"].num() == 1;
    // A reference, so that taking one below takes it from the city. The state isn't asked: the
    // stock is 0 whenever there is nothing to give.
    int& stock = (isSpecial ? specialsIn : boxesIn)(city);
    const int item = isSpecial ? Special : Box;
    demand(stock > 0, NONE_LEFT);
    auto isSame = [&](auto& gift) { return gift["toUid"].view() == uid && gift["code"].num() == item; };
    // Counted by member and by item since the last payday: a fourth box is refused, and so is a
    // second special.
    demand(std::ranges::count_if(givenIn(city), isSame) < (isSpecial ? SPECIALS_EACH : BOXES_EACH), HAD_HIS);
    const Lord lord = findLord(uid).value_or(Lord{});
    --stock;
    givenIn(city).push_back({{"code", std::to_string(item)}, {"num", 1}, {"toUid", uid}, {"toName", lord.name},
        {"sendName", player.name}, {"time", now()}});
    // Residents who aren't players use up the stock and appear in the records, but nothing is sent
    // to them.
    if (lord.isPlayer) present(uid, item, text(GAVE, player.name, lord.name, text(config::tempGoods[item].name), 1));
    return rewards(city);
});

}  // namespace server
