// What a lord has by the amount: each kind once, with all that the game knows of it. The rows are in the .cpp.
#pragma once
#include "tables/costs.h"

#include <algorithm>
#include <span>

struct Resource {
    std::string_view key;  // in replies and tables, and in names of nodes
    int64_t Costs::*amount = nullptr;
    int name = 0;  // text id
    const char* picture = "";
    int color = 3;                                // of its frame among items
    std::string_view changed = {};                // the notice that tells the change
    int code = 0;                                 // in tempResource, where gold buys what is missing
    int castleLevel = 0;                          // from which lords deal with it
    int building = 0, bonus = 0, booster = 0;     // that bring it in; the item that doubles that
    int packs = 0;                                // the first of the ten items that hold it
    int field = 0, fieldName = 0, gathering = 0;  // on the world map; the bonus for who gathers there
    int weight = 1;                               // of one, when carried
};

extern const std::span<const Resource> GAINS,
    RESOURCES,                                           // what a lord keeps,
    COSTS;                                               // and of that what buildings, soldiers and research cost
std::span<const Resource> resourcesAt(int castleLevel);  // of these, those that a lord of that level knows

namespace resource {
extern const Resource &food, &wood, &iron, &silver, &gold, &steel, &stone, &ball, &honour, &alliancePoints;
}

// findGain(&Resource::key, "food"), findGain(&Resource::building, building::farm); null where there is none.
template <class T>
constexpr const Resource* findGain(T Resource::*column, const std::type_identity_t<T>& value) {
    auto found = std::ranges::find(GAINS, value, column);
    return value == T{} || found == GAINS.end() ? nullptr : &*found;
}
