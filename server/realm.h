// What all players of the local game server share: the lords and their alliances. A lord whom the server plays and one
// who logs in look alike here, so chat, map, mail, rankings and alliances know one set of people.
#pragma once
#include "server/part.h"

#include <optional>

namespace server {

struct Lord {
    std::string uid, name, userflag, head;
    int image = 10001, vipLevel = 0;
    int level = 1, castleLevel = 1, x = 0, y = 0;
    int64_t force = 0, killingNum = 0, lastLoadTime = 0;
    bool isPlayer = false;  // somebody who logs in
    bool isProtected = false;
    Parts more;
    FIELDS(uid, name, userflag, head, image, vipLevel, level, castleLevel, x, y, force, killingNum, lastLoadTime,
        isPlayer, isProtected, more)

    bool isOnline() const;
};

struct Alliance {
    struct Member {
        int role = 5;  // 1 leads, 5 is new
        int64_t joinTime = 0;
        Parts more;
        FIELDS(role, joinTime, more)
    };
    int id = 0;
    std::string name, shortName, notice, whine;  // notice: for members; whine: for all
    int flag = 1, languageCode = -1, joinVerify = 1;
    std::map<int, std::string> titles;      // of the roles
    std::map<std::string, Member> members;  // by uid
    std::vector<std::string> requests;      // to join, by uid
    int changeShortNameNum = 0;
    Value board = Value::list({}), log = Value::list({});  // what was written and what has happened, newest last
    Parts treasury;                                        // chests of gold to share out
    Parts more;
    FIELDS(id, name, shortName, notice, whine, flag, languageCode, joinVerify, titles, members, requests,
        changeShortNameNum, board, log, treasury, more)

    const Lord& leader() const;
    int64_t force() const;
    Value record() const;  // as the client reads it
};

struct Site {  // where an alliance builds something on the world map, or has done so
    struct Troops {
        std::string uid;
        std::map<int, int64_t> army;
        int64_t march = 0, since = 0;  // march 0: of a lord whom the server plays
        double speed = 5;              // what they gather, a second
        FIELDS(uid, army, march, since, speed)

        double gathered(int64_t until) const { return double(until - since) / 1000 * speed; }
    };
    int id = 0, alliance = 0, code = 0, x = 0, y = 0;
    int number = 0;                        // of a fortress
    int state = 0;                         // as of a MapObject
    int64_t hp = 0, amount = 0, time = 0;  // amount: left to gather; time: when it had this hp
    std::vector<Troops> troops;
    FIELDS(id, alliance, code, x, y, number, state, hp, amount, time, troops)
};

struct Round {       // of an event
    int number = 0;  // from 1
    int64_t begin = 0;
    FIELDS(number, begin)
};

struct Realm {                                       // a kingdom
    int kingdom = 1;                                 // its number
    std::map<std::string, Lord, std::less<>> lords;  // by uid
    std::map<int, Alliance> alliances;
    std::map<int, Site> sites;
    std::map<int, Round> calendar;  // of events, by code
    Parts more;
    FIELDS(kingdom, lords, alliances, sites, calendar, more)
};
Realm& realm();                    // the one at hand: see kingdom/kingdoms.h
Realm freshRealm();                // as that kingdom begins
void ageLike(const Realm& older);  // a fresh one: it has been there for as long, and has the same events

int kingdomAge();                      // in days
int castleAfter(int first, int days);  // the level that a lord's castle has reached by then

std::optional<Lord> findLord(std::string_view uid);  // also one of the many who only have a castle on the map
Alliance* allianceOf(std::string_view uid);          // none: null
int allianceIdOf(std::string_view uid);              // 0 for none
bool areAllies(std::string_view uid, std::string_view other);
std::string shortNameOf(std::string_view uid);  // of his alliance
Lord* meetLord(std::string_view uid);           // from now on the realm knows him by name; null: there is none
void enrol(const Player& player);               // takes over what others see of him

}  // namespace server
