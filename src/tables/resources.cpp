/*
 * Holds one row for each thing that a lord has by the amount, and cuts from that single array the
 * shorter lists that other code walks through. GAINS is the whole array, RESOURCES a front part of
 * it and COSTS a shorter front part, so the order of the rows decides what belongs to which. The
 * named references in the namespace resource point into the same array, so their addresses can be
 * compared with what findGain() returns.
 */
#include "tables/resources.h"

#include "tables/bonuses.h"
#include "tables/buildings.h"

// The rows with a code come first, then the others with an amount, then those without. A new row
// must go into its own group, or the spans below end too early or take in too much.
static constexpr Resource ROWS[] = {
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

// Each shorter span ends at the first row that lacks the field: RESOURCES at "exp", after eight
// rows, and COSTS at "gold", after four.
constexpr std::span<const Resource> GAINS{ROWS}, RESOURCES{ROWS, std::ranges::find(ROWS, nullptr, &Resource::amount)},
    COSTS{ROWS, std::ranges::find(ROWS, 0, &Resource::code)};

std::span<const Resource> resourcesAt(int castleLevel) {
    // The count serves as the length of a front part, so castleLevel must not fall from row to row
    // within COSTS. With 0, 0, 10 and 15, a lord of level 12 gets three rows: food, wood and iron.
    const auto known = std::ranges::count_if(COSTS, [&](auto& kind) { return kind.castleLevel <= castleLevel; });
    return COSTS.first(size_t(known));
}

// Being consteval, this turns a key without a row into a compile error, as the null from
// findGain() can't be dereferenced there. It needs GAINS to be defined above.
static consteval const Resource& row(std::string_view key) { return *findGain(&Resource::key, key); }

namespace resource {
// The keys "honor" and "alliance_point" have rows of their own with the same name and picture;
// these references take "allihonor" and "alliscore".
constexpr const Resource &food = row("food"), &wood = row("wood"), &iron = row("iron"), &silver = row("silver"),
                         &gold = row("gold"), &steel = row("steel"), &stone = row("stone"), &ball = row("ball"),
                         &honour = row("allihonor"), &alliancePoints = row("alliscore");
}
