// What the alliances' messages share: who may do what, and how the members hear of it.
#pragma once
#include "server/kingdom/kingdoms.h"
#include "server/player.h"

namespace server {

Alliance& ownAlliance(const Player& player);  // refuses a lord without one
// The rights are the rows of the client's own table, by their names: 115912 to promote.
Alliance& demandRight(const Player& player, int right);
Alliance& allianceById(const Value& id);                     // refuses when it has gone
Abroad visitAlliance(const Value& id);                       // the kingdom of that one
int roleOf(const Alliance& alliance, std::string_view uid);  // 0: no member

void leadGreatAlliance(const Player& player);  // of fifty, whom he has called together from his neighbourhood

bool hasRoom(const Alliance& alliance);
void join(Alliance& alliance, const std::string& uid);  // refuses when it is full; takes back what he asked of others
void leave(Alliance& alliance, const std::string& uid);
std::vector<Lord*> freeLords(const Player& player, const Alliance& alliance, size_t most);  // who may join it
bool growAlliances(const Player& player);  // those that the server's lords lead; tells whether anybody joined

enum class Happening { Joined = 1, Left, CityAttacked, FieldAttacked, CampAttacked };
void chronicle(Alliance& alliance, Happening type, const Value& params);
void chronicle(Alliance& alliance, Happening attack, const std::string& member, const std::string& enemy, int x, int y);
Value chronicleOf(const Alliance& alliance);
// On its board; `from`: the author's own alliance, if any.
Value write(Alliance& alliance, const Lord& author, const Alliance* from, std::string_view words);

// A newcomer's page, as the client's lists show it.
Value lordEntry(const Lord& lord);
void checkName(const std::string& name);  // refuse what no alliance may be called
void checkShortName(const std::string& name);
bool hasAsked(const Alliance& alliance, std::string_view uid);
void forgetRequest(Alliance& alliance, std::string_view uid);

void tellMembers(Player& player);  // his alliance's record, after a change
enum class AllianceMail { Invitation = 1, Accepted, Refused, Notice, Move, LeaderReplaced };
void sendMail(Player& player, AllianceMail kind, const Alliance& alliance, const Lord& sender, const Value& more = {});

// When its announcement was written; the first one is as old as the alliance is known.
inline const Part<int64_t, Alliance> announcedAt("whineTime", [](const Alliance&, std::string_view) { return now(); });
inline const Part<int, Lord> invitedTo("invitedTo");            // the alliance of which he thinks
inline const Part<int, Lord> formerAlliance("formerAlliance");  // the last one, to which he doesn't return by himself
inline const Part<std::string, Lord> invitedBy("invitedBy");    // to move closer to that member's city
inline const Part<int64_t> invitedAt(                           // when an alliance asked the player last
    "invitedAt", [](const Player& player, std::string_view) { return player.firstLoadTime; });

void liveOn(Player& player);  // every ten seconds: what the other lords do meanwhile

}  // namespace server
