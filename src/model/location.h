// The tiles that the player has marked on the world map.
#pragma once
#include "model/state.h"

struct Bookmark {
    enum Type { all = 0, favorite = 1, friendly = 2, enemy = 3 };
    int x = 0, y = 0, type = 0;
    std::string name;
    FIELDS(x, y, type, name)
};

class LocationProxy : public Owner {
public:
    void setData(const Value& collectionCoordinates);
    const std::vector<Bookmark>& getAll() const { return lists[Bookmark::all]; }
    const std::vector<Bookmark>& getFavorite() const { return lists[Bookmark::favorite]; }
    const std::vector<Bookmark>& getFriend() const { return lists[Bookmark::friendly]; }
    const std::vector<Bookmark>& getEnemy() const { return lists[Bookmark::enemy]; }

private:
    std::array<std::vector<Bookmark>, 4> lists;
};

namespace proxy {
inline LocationProxy& locationProxy = stateObject<LocationProxy>();
}
