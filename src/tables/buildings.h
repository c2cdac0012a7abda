// Codes of tempBuilding.
#pragma once

namespace building {
// Unscoped within its namespace, so building::castle converts to int by itself. The values are
// table codes with gaps (404000 is followed by 407000), so they can't serve as array indices or be
// counted through.
enum Code {
    castle = 400000,
    market = 401000,
    embassy = 402000,
    college = 403000,
    storehouse = 404000,
    warHall = 407000,
    tent = 410000,  // military tent
    hospital = 411000,
    mithrilMine = 412000,
    sawmill = 413000,
    ironMine = 414000,
    farm = 415000,
    trapWorkshop = 416000,
    watchtower = 417000,
    wall = 419000,
    barracks = 423000,
    stable = 424000,
    archeryRange = 425000,
    chariotWorkshop = 426000,
    square = 427000,
    wishingWell = 428000,
    blacksmith = 429000,
    tavern = 431000,
    ship = 432000,
    blackStore = 433000,
    materialWorkshop = 434000,
    statue = 436000,
};
}
