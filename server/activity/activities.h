// The kingdom's calendar: each event is held again and again. It stands in the file that answers its messages:
//   static const Event wheel({.code = 90030, .days = 3, .entry = {{"name", 123127}, {"icon", "limit_treasure"}}});
// What a player does meanwhile is kept in parts of his record, which begins anew with each round:
//   static const Part<int, Parts> won("won");
//   ++won(wheel.record(player));
// A drive script meets the next change with `event 90030 SECONDS`.
#pragma once
#include "server/player.h"

namespace server {

class Event {
public:
    struct Plan {
        int code = 0;
        int days = 6, pause = 1;      // it runs, then rests
        int since = 30;               // hours that it has been running when the kingdom is founded
        Value entry = {};             // in the list of events; without one it is found elsewhere
        std::vector<int> tasks = {};  // rows of config::operateTaskConfig
        // What the player does while it runs, and what he gets for a round that is over.
        void (*did)(const Event&, Player& player, Deed deed, int subject, int64_t count) = nullptr;
        void (*ended)(const Event&, Player& player, Parts& record) = nullptr;
    };
    explicit Event(Plan plan);
    static const std::vector<const Event*>& all();
    static const Event* find(int code);  // null: there is none

    int64_t begin() const;  // of the round that runs, or comes next
    int64_t end() const { return begin() + plan.days * DAY; }
    int round() const;  // its number; the first is that in which the kingdom was founded
    int64_t endOf(int past) const { return end() - (round() - past) * (plan.days + plan.pause) * DAY; }
    bool isRunning() const { return begin() <= now(); }
    void hasten(int64_t seconds) const;  // its next begin or end comes in so many

    Parts& record(Player& player) const;      // empty at first; between the rounds nothing stays in it
    void endLastRound(Player& player) const;  // if it is over

    const Plan plan;

private:
    const std::string key = "event" + std::to_string(plan.code);
    const Part<Parts> recordOf{key};
};
void tellDays(Next& next);                       // the next midnight, and the next day of an event, or its begin or end
inline const Part<int, Parts> roundOf("round");  // to which a player's record belongs

inline const Part<bool> isEntering("isEntering");  // the client asks for the events by itself, once when it starts

Value eventsRecord(Player& player);  // what the login tells of them
Value contestRecord();               // of the contests alone

// What the player has done is counted by its kind, and by its subject: "12" monsters, "12:5" of them of level 5.
using Deeds = std::map<std::string, int64_t>;
inline const Part<Deeds> deedsOf("deeds");
inline const Part<Deeds, Parts> deedsBefore("before");  // an event began
std::string deedKey(Deed deed, int subject = 0);
int64_t countOf(const Deeds& deeds, Deed deed, int subject = 0);
void openRounds(Player& player);  // the tasks of what has begun count from here on
void tellEvents(Player& player, Deed deed, int subject, int64_t count);
void maybeFind(Player& player, int item, size_t odds);  // one time in so many

}  // namespace server
