// Heaven's treasure: each draw wins one of the prizes that are left, for more keys than the one before.
#include "model/reward.h"
#include "rules/events.h"
#include "server/activity/activities.h"
#include "server/message.h"

namespace server {

static const Event treasure({.code = 90030,
    .days = 4,
    .entry = {{"name", 123127}, {"des1", 6403026}, {"icon", "limit_treasure"}, {"iconbig", "treasure"}},
    .did = [](const Event&, Player& player, Deed deed, int, int64_t) {
        constexpr size_t SELDOM = 8;
        if (deed == Deed::Monsters) maybeFind(player, ::treasure::KEY, SELDOM);
    }});

constexpr const char* PRIZES[] = {"200201,5", "200300,3", "200330,3", "200202,2", "200562,1", "200031,3", "200203,10",
    "200350,2", "200061,5", "200352,1", "200002,1", "200565,5"};

// Places count from 1 and the array from 0, so place 1 gives "tools,200201,5;1". The place stands
// behind the semicolon.
static std::string prize(int place) { return fmt::format("tools,{};{}", PRIZES[place - 1], place); }

static Value listOf(const std::vector<int>& places) {
    std::vector<Value> prizes;
    for (int place : places) prizes.push_back(prize(place));
    return Value::list(prizes);
}

// Gives a reference into the player's record of this event, so what a draw appends stays there,
// and both messages read the same list.
static std::vector<int>& wonBy(Player& player) {
    static const Part<std::vector<int>, Parts> wonIn("won");
    return wonIn(treasure.record(player));
}

static const Message ring("HEAVEN_TREASURE_INFO", [](Player& player, const Value&) -> Value {
    std::vector<int> all;
    for (int place = 1; place <= int(std::size(PRIZES)); ++place) all.push_back(place);
    return {{"heavenTreasure", {{"rewards", listOf(all)}, {"heavenTreasureStatus", listOf(wonBy(player))}}}};
});

static const Message draw("CS_HEAVEN_TREASURE", [](Player& player, const Value&) -> Value {
    demand(treasure.isRunning(), Refusal::NotYet);
    // The & belongs to won alone: won is the kept list, left a fresh one built for this draw.
    std::vector<int>&won = wonBy(player), left;
    for (int place = 1; place <= int(std::size(PRIZES)); ++place)
        if (!std::ranges::count(won, place)) left.push_back(place);
    // With all twelve places won there is nothing left to draw. The refusal has to come before the
    // keys are paid and before below is asked for a number out of none.
    demand(!left.empty(), Refusal::NotYet);
    // The price hangs on how many prizes he had before this draw, so it is worked out before the
    // new place joins won.
    const int keys = ::treasure::keysFor(won.size());
    player.payTool(::treasure::KEY, keys);

    const int drawn = left[size_t(below(left.size()))];
    won.push_back(drawn);
    for (auto& reward : readRewards(std::string_view(prize(drawn)))) player.tools[reward.code] += reward.num;
    return {{"rewards", prize(drawn)}, {"keys", toValue(Counts{{::treasure::KEY, keys}})},
        {"heavenTreasureStatus", listOf(won)}};
});

}  // namespace server
