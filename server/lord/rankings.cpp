// The best lords and alliances of the kingdom, and the player's place among them.
#include "server/message.h"
#include "server/realm.h"

#include <span>

namespace server {

// A plain function pointer, so what is passed as a figure must be a function or a lambda without
// captures.
template <class Each>
using Figure = int64_t (*)(const Each&);

// All of them by key, the highest first.
template <class Map, class Each = typename Map::mapped_type>
static std::vector<const Each*> sorted(const Map& all, Figure<Each> figure) {
    // Pointers into the map instead of copies: ranking() later finds the player by address, so the
    // list must come from the same map as his own entry.
    std::vector<const Each*> list;
    for (auto& [key, each] : all) list.push_back(&each);
    // Stable, so equal figures keep the order of the map and the places of a tie don't change from
    // one request to the next.
    std::ranges::stable_sort(list, std::greater{}, [figure](auto* each) { return figure(*each); });
    return list;
}

// The place is looked up in the whole list, though only its head is sent: the 130th of 250 gets
// myRank 130 along with the best 100. An `own` that isn't in the list, as the null of a player
// without an alliance, gives 0.
template <class Each>
static Value ranking(
    const char* key, const std::vector<const Each*>& all, const Each* own, Value (*record)(const Each&)) {
    constexpr size_t SHOWN = 100;
    std::vector<Value> best;
    for (auto* each : std::span(all).first(std::min(all.size(), SHOWN))) best.push_back(record(*each));
    const auto place = std::ranges::find(all, own);
    return {{key, Value::list(best)}, {"myRank", place == all.end() ? 0 : place - all.begin() + 1}};
}

static Value lordRecord(const Lord& lord) {
    const Alliance* alliance = allianceOf(lord.uid);
    return {{"uid", lord.uid}, {"name", lord.name}, {"guildShortName", alliance ? alliance->shortName : ""},
        {"guildName", alliance ? alliance->name : ""}, {"image", lord.image}, {"head", lord.head},
        {"userflag", lord.userflag}, {"force", lord.force}, {"killingNum", lord.killingNum},
        {"castleLevel", lord.castleLevel}, {"lv", lord.level}};
}

// Nothing is stored, so a member takes his kills along when he leaves.
static int64_t killsOf(const Alliance& alliance) {
    int64_t sum = 0;
    for (auto& [uid, member] : alliance.members) sum += realm().lords[uid].killingNum;
    return sum;
}

static Value allianceRecord(const Alliance& alliance) {
    return {{"id", alliance.id}, {"name", alliance.name}, {"guildShortName", alliance.shortName},
        {"flag", alliance.flag}, {"boss", alliance.leader().name}, {"force", alliance.force()},
        {"killingNum", killsOf(alliance)}};
}

// The player is enrolled before the list is built. The arguments of ranking() are evaluated in no
// fixed order, so an entry made only by the lookup of his uid could come too late for the list.
static Message::Answer lords(Figure<Lord> figure) {
    return [figure](Player& player, const Value&) {
        enrol(player);
        return ranking("rankList", sorted(realm().lords, figure), &realm().lords[player.uid], lordRecord);
    };
}
static Message::Answer alliances(Figure<Alliance> figure) {
    return [figure](Player& player, const Value&) {
        return ranking<Alliance>(
            "guildList", sorted(realm().alliances, figure), allianceOf(player.uid), allianceRecord);
    };
}

// The levels are widened by hand, because a lambda turns into a Figure only if it returns exactly
// int64_t.
static const Message rankings[] = {{"Rank_Lord_Power", lords([](const Lord& lord) { return lord.force; })},
    {"Rank_Lord_Kills", lords([](const Lord& lord) { return lord.killingNum; })},
    {"Rank_Lord_Castle_Level", lords([](const Lord& lord) { return int64_t{lord.castleLevel}; })},
    {"Rank_Lord_Player_Level", lords([](const Lord& lord) { return int64_t{lord.level}; })},
    {"Rank_Alliance_Power", alliances([](const Alliance& alliance) { return alliance.force(); })},
    {"Rank_Alliance_Kills", alliances(killsOf)}};

}  // namespace server
