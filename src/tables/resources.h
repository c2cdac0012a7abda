// What a lord has by the amount: each kind once, with all that the game knows of it.
#pragma once
#include "engine/fields.h"
#include "tables/codes.h"

#include <algorithm>
#include <span>

// So much of each: what something costs, or what somebody has.
struct Costs {
    int64_t food = 0, wood = 0, iron = 0, silver = 0, gold = 0, steel = 0, stone = 0, ball = 0;
    FIELDS(food, wood, iron, silver, gold, steel, stone, ball)
};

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

inline constexpr Resource GAINS[] = {
    {.key = "food",
        .amount = &Costs::food,
        .name = 102211,
        .picture = "ui/kit/icon_food.png",
        .color = 2,
        .changed = "resource_food_changed",
        .code = 300002,
        .building = building::farm,
        .bonus = buff::foodOutput,
        .booster = 200028,
        .packs = 200330,
        .field = 10001,
        .fieldName = 102013,
        .gathering = buff::foodGathering},
    {.key = "wood",
        .amount = &Costs::wood,
        .name = 102209,
        .picture = "ui/kit/icon_wood.png",
        .color = 2,
        .changed = "resource_wood_changed",
        .code = 300001,
        .building = building::sawmill,
        .bonus = buff::woodOutput,
        .booster = 200027,
        .packs = 200300,
        .field = 10002,
        .fieldName = 102011,
        .gathering = buff::woodGathering},
    {.key = "iron",
        .amount = &Costs::iron,
        .name = 102210,
        .picture = "ui/kit/icon_iron.png",
        .color = 2,
        .changed = "resource_iron_changed",
        .code = 300003,
        .castleLevel = 10,
        .building = building::ironMine,
        .bonus = buff::ironOutput,
        .booster = 200029,
        .packs = 200320,
        .field = 10003,
        .fieldName = 102012,
        .gathering = buff::ironGathering,
        .weight = 6},
    {.key = "silver",
        .amount = &Costs::silver,
        .name = 102208,
        .picture = "ui/kit/icon_silver.png",
        .color = 2,
        .changed = "resource_silver_changed",
        .code = 300004,
        .castleLevel = 15,
        .building = building::mithrilMine,
        .bonus = buff::silverOutput,
        .booster = 200030,
        .packs = 200310,
        .field = 10004,
        .fieldName = 102010,
        .gathering = buff::silverGathering,
        .weight = 24},
    {.key = "gold",
        .amount = &Costs::gold,
        .name = 107518,
        .picture = "ui/kit/icon_gold.png",
        .color = 4,
        .changed = "user_gold_changed",
        .field = 10005,
        .fieldName = 108581,
        .gathering = buff::goldGathering,
        .weight = 1000},
    {.key = "steel", .amount = &Costs::steel, .name = 102212, .picture = "ui/kit/icon_steel.png", .castleLevel = 10},
    {.key = "stone", .amount = &Costs::stone, .name = 109307, .picture = "goods/item627.png"},
    {.key = "ball", .amount = &Costs::ball, .name = 109308, .picture = "goods/item628.png"},

    // These raise the lord or his alliance; nothing is paid with them as with the others.
    {.key = "exp", .name = 107509, .picture = "ui/kit/icon_experience.png", .color = 2},
    {.key = "honor", .name = 115810, .picture = "ui/kit/icon_honour.png"},
    {.key = "allihonor", .name = 115810, .picture = "ui/kit/icon_honour.png"},
    {.key = "alliscore", .name = 115815, .picture = "ui/kit/icon_league.png"},
    {.key = "alliance_point", .name = 115815, .picture = "ui/kit/icon_league.png"},
};
// What a lord keeps, and of that what buildings, soldiers and research cost.
inline constexpr std::span<const Resource> RESOURCES{GAINS, std::ranges::find(GAINS, nullptr, &Resource::amount)},
    COSTS{GAINS, std::ranges::find(GAINS, 0, &Resource::code)};

namespace resource {
inline constexpr const Resource &food = GAINS[0], &wood = GAINS[1], &iron = GAINS[2], &silver = GAINS[3],
                                &gold = GAINS[4], &steel = GAINS[5], &stone = GAINS[6], &ball = GAINS[7],
                                &honour = GAINS[10], &alliancePoints = GAINS[11];
}

// findGain(&Resource::key, "food"), findGain(&Resource::building, building::farm); null where there is none.
template <class T>
constexpr const Resource* findGain(T Resource::*column, const std::type_identity_t<T>& value) {
    auto found = std::ranges::find(GAINS, value, column);
    return value == T{} || found == std::end(GAINS) ? nullptr : &*found;
}
