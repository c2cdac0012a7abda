// The marches on the world map: those of the player, and all that the open map shows.
#pragma once
#include "model/state.h"

#include <optional>

struct March {
    enum Type {
        gather = 1,
        attack = 2,  // a city, a camp or a monster
        scout = 3,
        settle = 4,  // camp on an empty tile
        explore = 5,
        transport = 6,  // resources for a friend
        reinforce = 7,
        joinRally = 8,  // also the leader's, while he gathers
        rally = 9,
        buildFortress = 10,
        garrison = 11,
        buildMine = 12,
        repair = 13,
        collect = 14,  // at an alliance mine
        exploreSnowman = 16,
        palace = 20,  // or a trebuchet
        honorCity = 21,
        blackKnight = 31,
    };

    int64_t id = 0;
    std::string uid, userName;  // whose it is
    int image = 0;
    std::string head;
    int64_t guildId = 0;
    std::string guildShortName;
    int fromPosX = 0, fromPosY = 0;
    std::string toUserName;  // these are empty when the target is no player
    int toCastleLv = 0, toImage = 0;
    std::string toGuildShortName;
    int toPosX = 0, toPosY = 0;
    int type = 0;
    Seconds massTime, goTime, arriveTime, workEndTime, backTime;  // rally called, away, there, done, home
    Seconds preSpeedUpTime;                                       // 0 unless it was sped up
    std::string army;                                             // JSON text: soldiers by code
    std::string state;                                            // go, back, …: see the phases in march.cpp
    int size = 1;                                                 // of the target in tiles
    std::string income;                                           // JSON text: what it brings home
    int64_t massActionId = 0;                                     // its rally, 0 for none
    std::string massArmy;      // JSON text: the members of a rally by uid, {image, head, userName, army}
    int64_t massLastTime = 0;  // how long the rally gathers, as it was ordered
    int exploreNum = 0;
    std::string hero;     // JSON text: {code}
    int resultState = 0;  // of its fight, 0 for none
    std::string targetUid;
    std::string blackData;  // JSON text: the way of a Black Knight
    Seconds blackKnightNextTime;

    bool isMySelf = false;  // the player's own, or a rally that he rides with
    Unread fromId, toId, items, isSendToClient, isForceSend;

    // In the order of the server's lists.
    FIELDS(id, uid, userName, image, head, guildId, guildShortName, fromId, fromPosX, fromPosY, toId, toUserName,
        toCastleLv, toImage, toGuildShortName, toPosX, toPosY, type, massTime, goTime, arriveTime, workEndTime,
        backTime, preSpeedUpTime, army, state, size, items, income, massActionId, massArmy, massLastTime, exploreNum,
        hero, isMySelf, isSendToClient, isForceSend, resultState, targetUid, blackData, blackKnightNextTime)

    int64_t startTime = 0, endTime = 0;  // of the present state, 0 when it has no end

    bool operator==(const March&) const = default;
};

std::vector<March> readMarches(const Value& actionList);  // a flat list; bad ones are left out
std::optional<March> readMarch(const Value& record);

// The scene that shows the marches fills this in.
struct MarchView {
    std::function<void()> updateTiles;                        // load what is around the centre anew
    std::function<void(int x, int y)> checkAndUpdate;         // the same if that tile is near the centre
    std::function<void(const March&)> addTip, removeTip;      // a row in the list of the player's marches
    std::function<void(const March&)> addTrack, removeTrack;  // the troops and their way; add replaces, too
};

class MarchProxy : public Owner {
public:
    void setWorld(Owner& scene, MarchView view);  // for as long as the scene lives
    void clear();                                 // when it is left: only the player's marches are kept

    void setData(const Value& actionList);  // of World_Login: the player's marches and those near the centre
    void updateMarch(March march, bool pushed = false);

    const March* getMarch(int64_t id) const;
    const March* getAction(int x, int y, std::string_view state = {}) const;  // heading for that tile or there
    const March* getMyAction(int x, int y) const;  // the player's own that stays there, else one on its way there
    int64_t getActionId(int x, int y) const;       // the player's march that stays at that tile, 0 for none
    const std::vector<const March*>& getMyActions() const { return mine; }
    int getCount() const { return int(mine.size()); }
    void allHome();                       // the player's marches have come home at once
    void forgetRallies();                 // of others, once he has left their alliance
    int64_t getCollectBeginTime() const;  // at the alliance mine, 0 when the player doesn't collect there

private:
    struct Held : March {
        bool shown = false;   // by the present view
        bool listed = false;  // by the server's last list, or pushed since
    };
    using Marches = std::unordered_map<int64_t, Held>;

    void show(Held& march, bool wasMine);
    void refreshTiles(const March& march, bool known);
    void remove(Marches::iterator gone);
    void change(Held& held, March&& march);
    void leaveTile(const March& march);
    template <class F>
    const March* findAt(int x, int y, F fits) const;

    Weak<Owner> scene;
    MarchView view;
    Marches marches;
    std::unordered_multimap<int, const March*> targets;  // by the tile that they head for
    std::vector<const March*> mine;
};

namespace proxy {
inline MarchProxy& marchProxy = stateObject<MarchProxy>();
}
