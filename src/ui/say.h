// What the player says to others, from any screen: his own words, and what he shares.
#pragma once
#include "engine/value.h"
#include "link/commands.h"

#include <functional>

enum class Ear {
    Kingdom = Push::toKingdom,
    Alliance = Push::toAlliance,
    Lord = Push::toLord,
    Members = Push::toMembers,
    Subjects = Push::toSubjects
};

Value ownLine(int type, const std::string& content);     // with all that others want to know of him
Value sharedLine(int type, const std::string& content);  // the same for a share with his alliance, without his flag
// On the battle field kingdom and alliance have rooms of their own; some lines are for those at home all the same.
enum class Heard { WhereHeIs, AtHome };
// `said` is called once the line is out. Else the player has been told why.
void say(Ear ear, const Value& line, std::function<void()> said = {}, Heard heard = Heard::WhereHeIs);
// Shows something to the alliance or to the kingdom: "luckyShare|" and what it is.
void share(Ear ear, const std::string& content, std::function<void()> shared = {}, Heard heard = Heard::WhereHeIs);
void shareGame();  // invites friends who don't play it yet
