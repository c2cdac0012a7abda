// What stands on the world map around the open view.
#pragma once
#include "engine/geometry.h"
#include "model/state.h"
#include "tables/objectkinds.h"

constexpr int worldWidth = 1201;  // tiles, in both directions
constexpr int tileKey(int x, int y) { return int(unsigned(y) * unsigned(worldWidth) + unsigned(x)); }
constexpr bool isTile(int x, int y) { return x >= 0 && y >= 0 && x < worldWidth && y < worldWidth; }

// Who holds the palace, a trebuchet or an honor city.
struct Occupier {
    std::string occupyId, occupyName, guildShortName, head, userflag;
    int image = 0, flag = 0;  // flag: of the alliance
    FIELDS(occupyId, occupyName, guildShortName, head, userflag, image, flag)
};
bool isOwnSide(const std::string& uid, int64_t guildId);  // the player or his alliance

struct MapObject : ObjectTypes {
    int64_t id = 0;
    int x = 0, y = 0, size = 1;  // covers size × size tiles from x, y on
    int code = 0;
    std::string uid;                      // of the owner, empty for none
    int type = 0, lv = 0;                 // type: its ObjectKind, 0 for free land
    int64_t amount = 0;                   // left in a resource field
    std::string army, hero;               // JSON texts
    int stateFire = 0, stateProtect = 0;  // 1: it burns; 1 or 2: shielded

    std::string name, guildShortName, userflag;  // of a castle
    int nameplate = 0, flag = 0, skinCode = 0;

    int64_t guildId = 0;  // of what alliances build or hold
    int state = 0;        // fortress: 0, 1 unfinished; 2, 5 finished; 3, 4 destroyed; 6 under attack. Trebuchet: 1 free
    int serialNum = 0;    // of a fortress
    Value occupyInfo;     // of a trebuchet: an Occupier

    Seconds expireTime;  // of a world boss
    int64_t maxHp = 0, curentHp = 0;

    FIELDS(id, x, y, size, code, uid, type, lv, amount, army, hero, stateFire, stateProtect, name, guildShortName,
        userflag, nameplate, flag, skinCode, guildId, state, serialNum, occupyInfo, expireTime, maxHp, curentHp)

    int key() const { return tileKey(x, y); }  // of its first tile
};

// The map that draws the objects fills this in. Objects go by the key of their first tile.
struct WorldView {
    std::function<void(const std::vector<int>& gone, const std::vector<int>& come)> updateObjects;  // gone first
    std::function<void(const MapObject& object, bool moved)> addObject;  // moved: a castle arrives from elsewhere
    std::function<void(int key)> removeObject;
    std::function<void(const MapObject& object)> refreshObject;  // a castle, or the state of a trebuchet
    std::function<void(int x, int y)> onMigrate;  // the server moved the player's castle: go there and load the tiles
};

class WorldProxy : public Owner {
public:
    WorldProxy();
    ~WorldProxy();

    void setWorld(Owner& map, WorldView view);  // for as long as the map lives
    void clear();                               // when it is left

    void setData(const Value& itemList);                    // of World_Get_Items: all that is near
    void update(const Value& gone, const Value& itemList);  // what has left its tile since, has come or changed
    void addObject(MapObject object, bool moved);
    void removeObject(int x, int y) { remove(tileKey(x, y)); }  // the one that begins there

    const MapObject* getObject(int x, int y) const;  // that covers the tile
    const MapObject* searchItemByType(int type);     // another one each time, then the first again
    const MapObject* searchItemByCode(int code);

    // Where the player's castle stands: in his kingdom, or on the battle field while he looks at that.
    std::pair<int, int> getMyLocation() const;
    void setMyLocation(int x, int y);  // it has moved there
    bool isMyLocation(int x, int y) const { return getMyLocation() == std::pair{x, y}; }
    Vec2 getMyTile() const;  // the middle of that tile, where his marches start

    // Pushed changes.
    void addCastle(const Value& record);
    void refreshObject(const Value& record);
    void addFortress(const Value& record);
    void addMine(const Value& record);
    void addSnowman(const Value& record);
    void damageBoss(const Value& record);

private:
    struct Area;

    void remove(int key);
    // The map draws what alliances build by the state of the player's own, so that is asked first.
    void addWith(std::string_view message, const Value& record, std::function<void(const Value& content)> store);
    template <class F>
    const MapObject* search(F fits);

    Weak<Owner> map;
    WorldView view;
    std::unique_ptr<Area> area;  // what the last reply told
};

namespace proxy {
inline WorldProxy& worldProxy = stateObject<WorldProxy>();
}
