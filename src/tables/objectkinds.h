// What can stand on the world map: each kind once, with all that the game knows of it. What marches do there:
// server/world/errands.h.
#pragma once

struct ObjectTypes {
    enum Type {  // those that code names; the numbers are the server's
        resource = 1,
        monster = 2,
        castle = 3,
        camp = 4,
        ruins = 5,
        fortress = 6,
        mine = 7,
        palace = 8,
        trebuchet = 9,
        statue = 10,
        festiveTree = 11,
        allianceBuilding = 12,
        worldBoss = 14,
        honorCity = 15,
    };
    static constexpr int RAIDERS = 900001;  // code of their castles
};

struct ObjectKind : ObjectTypes {
    int type = 0;
    int name = 0;  // text id; 0: each has a name of its own
    const char* picture = "";
    const char* menu = "";      // of config::tileMenus, if it is always the same
    const char* sound = "";     // of a tap
    int size = 1;               // covers size × size tiles
    int attack = 0, visit = 0;  // energy that it takes to attack it, or to ride there for a gift
    bool isHunted = false;      // who attacks it is twice as fast, and his hunting bonuses help
};

const ObjectKind& objectKind(int type);  // free land for a type that no row has
