/*
 * Keeps one constant row for each kind of thing on the world map and finds the row for a type
 * number. A row names just what differs from the defaults in ObjectKind: the resource row gives
 * its type alone, so it covers one tile and takes no energy to attack. Rows are found by type and
 * not by place, so the numbers may have gaps.
 */
#include "tables/objectkinds.h"

#include <algorithm>

// A kind that needs no more than its row is drawn by its picture over a plate with its name.
constexpr ObjectKind OBJECT_KINDS[] = {
    {.name = 108103, .picture = "world/plain.png", .sound = "sound50"},  // free land
    {.type = ObjectKind::resource},
    {.type = ObjectKind::monster, .attack = 5, .isHunted = true},
    {.type = ObjectKind::castle, .sound = "sound1", .size = 2},
    {.type = ObjectKind::camp, .name = 102008, .picture = "world/camp.png", .sound = "sound7"},
    {.type = ObjectKind::ruins,
        .name = 109016,
        .picture = "world/ruins.png",
        .menu = "ruins",
        .sound = "sound1",
        .size = 2},
    {.type = ObjectKind::fortress, .name = 4300030, .picture = "territory/10007.png", .size = 2, .attack = 5},
    {.type = ObjectKind::mine, .name = 4300031, .picture = "territory/10008.png", .size = 2},
    {.type = ObjectKind::palace, .name = 110070, .picture = "world/palace.png", .size = 2},
    {.type = ObjectKind::trebuchet, .name = 110081, .picture = "world/trebuchet1.png"},
    {.type = ObjectKind::statue, .name = 105875, .picture = "world/statue.png", .menu = "world_statue", .visit = 10},
    {.type = ObjectKind::festiveTree,
        .name = 109412,
        .picture = "world/ChriTree.png",
        .menu = "world_chriTree",
        .visit = 10},
    {.type = ObjectKind::allianceBuilding, .size = 2},
    {.type = ObjectKind::worldBoss, .menu = "worldBoss", .sound = "sound50", .size = 2, .attack = 10, .isHunted = true},
    {.type = ObjectKind::honorCity, .sound = "sound50", .size = 2},
};

const ObjectKind& objectKind(int type) {
    auto* found = std::ranges::find(OBJECT_KINDS, type, &ObjectKind::type);
    // The row without a type keeps 0 and must stay first: it is the answer for a type that no row
    // has, such as 13.
    return found == std::end(OBJECT_KINDS) ? OBJECT_KINDS[0] : *found;
}
