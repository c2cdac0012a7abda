// What can be done with a tile of the world map: the buttons of its ring menu, by what stands there.
#pragma once
#include "tables/table.h"

struct TileButton {
    PictureName<"icon/world_{}.png"> name;  // what it does, and its picture
    TextId label;
    FIELDS(name, label)
    static constexpr char separator = ',';
};

struct TileMenuRow {
    std::string key;                    // the kind of object, and whose it is
    std::string panel;                  // normal, or natural: with a figure of the object
    List<TileButton, ';'> own, abroad;  // in the player's kingdom and on the battle field; in other kingdoms
    FIELDS(key, panel, own, abroad)
};

namespace config {
extern const Table<TileMenuRow> tileMenus;
}
