// The kingdoms. Each is a world of its own on the same land: its lords and alliances, its king, its wars. The server
// has one at hand, that of the player whom it serves; the others rest until somebody looks at them.
#pragma once
#include "server/message.h"
#include "server/realm.h"

namespace server {

using Kingdoms = std::map<int, Realm>;
Realm& firstKingdom();    // where all begin
Kingdoms& farKingdoms();  // others that somebody has seen, by number
std::vector<Realm*> allKingdoms();
void foundWorld();  // all begins anew
void enterKingdom(int64_t number);
void mendKingdoms();                                 // after they were read from a file
std::pair<std::string, int> firstKing(int kingdom);  // his name and his face
Value kingdomRecord(int64_t number);                 // as lists of kingdoms show it

inline const Part<int64_t> kingdomOf("sid", [](const Player&, std::string_view) { return int64_t{1}; });
bool livesHere(const Player& player);  // in the kingdom at hand

// Places lie alike everywhere, but what is there doesn't: numbers of its own for all that a kingdom has.
constexpr int IDS = 1000;           // alliances, and what they build
constexpr int PLACES = 10'000'000;  // tiles
inline int firstOf(int numbers) { return (realm().kingdom - 1) * numbers; }
std::pair<int, int> roomFor(int x, int y);   // a castle, near that tile of the first kingdom; in others elsewhere
std::string resident(std::string_view uid);  // who has the part here that this lord has in the first kingdom
int64_t homeOf(std::string_view uid);        // the kingdom of a lord

// While it lives, that kingdom is at hand. It refuses those that are closed to strangers.
class Abroad {
public:
    explicit Abroad(int64_t number);
    ~Abroad() { enterKingdom(home); }
    Abroad(const Abroad&) = delete;

private:
    const int home = realm().kingdom;
};

// A message that asks what is to be seen on the map that the client shows: `toSid` names the kingdom, if it isn't the
// player's own.
class Sight : public Message {
public:
    Sight(std::string_view name, Answer answer);
};

}  // namespace server
