// The tiles that the player has marked on the world map.
#pragma once
#include "model/state.h"

struct Bookmark {
    enum Type { all = 0, favorite = 1, friendly = 2, enemy = 3 };
    int x = 0, y = 0, type = 0;
    std::string name;                   // text 108103 unless the player gave it another
    int id = 0, status = 0, lv = 0;     // the kind of what stood there, its code and level
    std::string uname, guildShortName;  // of a castle
    FIELDS(x, y, type, name, id, status, lv, uname, guildShortName)
};

class LocationProxy : public Owner {
public:
    void setData(const Value& collectionCoordinates);
    const std::vector<Bookmark>& get(Bookmark::Type type = Bookmark::all) const { return lists[type]; }

private:
    std::array<std::vector<Bookmark>, 4> lists;
};

namespace proxy {
inline LocationProxy& locationProxy = stateObject<LocationProxy>();
}
