/*
 * Holds the state of the palace and the honor cities, for the player's own kingdom and for one
 * other that the map shows. Pushes feed only the player's own proxies; palaceOnMap and citiesOnMap
 * choose between these and the visited pair. Remaining times are turned into end times on arrival,
 * and getData of the cities uses them to decide when to ask the server again.
 */
#include "model/palace.h"

#include "link/request.h"
#include "model/global.h"
#include "model/stateobject.h"
#include "model/system.h"
#include "model/user.h"

template PalaceProxy& stateObject<PalaceProxy>();
template SpaProxy& stateObject<SpaProxy>();

using proxy::palaceProxy;
using proxy::spaProxy;
using proxy::userProxy;

static const PushCommand pushes[] = {
    {Push::palace,
        [](const Value& body) {
            Value record = body["kingdomInfo"];
            // The same push can carry records of other types, which must not overwrite the palace.
            if (record["type"].num() == MapObject::palace) palaceProxy.setData(record);
        }},
    {Push::honorCities, [](const Value& body) { spaProxy.setData(body["kingdomInfo"]); }},
};

using proxy::now;

namespace {
struct Visited {  // the last other kingdom that he has looked at
    int kingdom = 0;
    std::unique_ptr<PalaceProxy> palace;
    std::unique_ptr<SpaProxy> cities;
};
}  // namespace

static Visited& visited() {
    auto& last = stateObject<Visited>();
    // Another kingdom on the map replaces both proxies and destroys the old ones, so a reference
    // from palaceOnMap or citiesOnMap must not be kept across that change.
    if (last.kingdom != global.toKingdomSid)
        last = {global.toKingdomSid, std::make_unique<PalaceProxy>(), std::make_unique<SpaProxy>(global.toKingdomSid)};
    return last;
}
bool isAbroad() { return userProxy.kingdom != global.toKingdomSid && !userProxy.isNowInBattleField(); }
Value onMap(const Value& question) {
    return userProxy.kingdom == global.toKingdomSid ? question : question.with("toSid", global.toKingdomSid);
}
PalaceProxy& palaceOnMap() { return isAbroad() ? *visited().palace : palaceProxy; }
SpaProxy& citiesOnMap() { return isAbroad() ? *visited().cities : spaProxy; }

// Only the exact tile matches: 599, 599 is the palace, but 599, 600 gives 0.
int getObjectType(int x, int y) {
    constexpr std::pair<int, int> PALACE{599, 599}, TREBUCHETS[] = {{595, 600}, {600, 595}, {605, 601}, {601, 605}};
    const std::pair tile{x, y};
    if (tile == PALACE) return MapObject::palace;
    return std::ranges::find(TREBUCHETS, tile) != std::end(TREBUCHETS) ? MapObject::trebuchet : 0;
}

void PalaceProxy::setData(const Value& record) {
    if (!record) return;
    palace = read<Palace>(record);
    // The record holds the seconds that are left, so the end time is reckoned after read has
    // replaced the whole palace.
    palace->stateEndTime = now() + record["countDown"].num();
}

bool PalaceProxy::isSelf() const {
    return palace && !palace->occupyInfo.occupyId.empty() && isOwnSide(palace->occupyInfo.occupyId, palace->guildId);
}

void SpaProxy::setData(const Value& record) {
    if (!record) return;
    told = true;
    // An answer ends the growth of the waiting time, so the next series of questions starts at 10
    // seconds again.
    pause = 10;
    cities.clear();
    for (Value city : record) {
        if (!city.isMap()) continue;  // other things may stand among them
        cities.push_back(read<HonorCity>(city));
        cities.back().stateEndTime = now() + secondsUp(city["delay"].num());
    }
}

// Returns what is held at once, even if it is empty or out of date; the answer to a request shows
// up in a later call.
const std::vector<HonorCity>& SpaProxy::getData() {
    const bool isOver = std::ranges::any_of(cities, [](auto& city) { return city.stateEndTime < now(); });
    if ((!told || isOver) && now() >= askAgain) request();
    return cities;
}

void SpaProxy::request() {
    constexpr int64_t LONGEST = 600;
    // While a question is under way, a second call neither sends nor lengthens the pause.
    if (std::exchange(asked, true)) return;
    // The old pause sets the next date and is then doubled: without answers the waits are 10, 20,
    // 40 and so on to 320, then 600 each time. Only getData heeds that date; a direct call to
    // request doesn't.
    askAgain = now() + std::exchange(pause, std::min(2 * pause, LONGEST));
    Request::send("CS_FAMOUS_CITY_GET_INFO", kingdom ? Value{{"toSid", kingdom}} : Value(),
        {.success = on(this, [this](const Value& content) { setData(content["cities"]); }),
            .failure = [](const Value&) {},  // nobody has tapped for it
            .error = [](int) {},
            .finished = on(this, [this] { asked = false; })});
}

// The pointer leads into the vector that setData refills, so look the city up anew after each
// answer.
HonorCity* SpaProxy::getCity(int x, int y) {
    auto found =
        std::find_if(cities.begin(), cities.end(), [&](auto& city) { return city.posX == x && city.posY == y; });
    return found == cities.end() ? nullptr : &*found;
}

const HonorCityRow* SpaProxy::getHonorCity(int x, int y) {
    auto& all = config::honorCities;
    auto found = std::find_if(all.begin(), all.end(), [&](auto& row) { return row.x == x && row.y == y; });
    return found == all.end() ? nullptr : &*found;
}

// Absent rewards leave the held ones in place, and a tile without a known city changes nothing.
void SpaProxy::updateData(int x, int y, const Value& specialRewards, const Value& firstRewards) {
    if (auto* city = getCity(x, y)) {
        if (specialRewards) city->specialRewards = specialRewards;
        if (firstRewards) city->firstRewards = firstRewards;
    }
}
