// What the local game server answers, message by message. Each has its number in res/config/Protocols.tsv.
//
// A screen needs a reply? Either write it down as server/replies/<Message>.json, the reply's content as it stands: it
// is read anew at each request, so that the client can stay open meanwhile. "now", "now+90" and "now-90" in it become
// that time (in milliseconds, the numbers are seconds). Or answer from the player's state, in the file of its area:
//
//   static const Message buyWorker("User_Buy_Worker", [](Player& player, const Value& content) -> Value {
//       int64_t days = content["num"].num();
//       player.payGold(250 * days);                     // refuses when he has too little; then nothing changes
//       player.workers[2].exceedTime = …;
//       return {{"gold", player.gold}, {"workers", player.workersRecord()}};
//   });
//
// Anything without either gets plain success. What a real server pushes: player.push(Push::stocks, {…}).
#pragma once
#include "server/player.h"

#include <functional>
#include <string_view>

namespace server {

class Message {
public:
    using Answer = std::function<Value(Player& player, const Value& content)>;
    Message(std::string_view name, Answer answer);

    static const Answer* find(std::string_view name);
};

// What the client sends through the push channel, by its command.
class Command {
public:
    using Handler = std::function<void(Player& player, const Value& body)>;
    Command(Push::Command command, Handler handler);

    static const Handler* find(int command);
};

// What goes on by itself, about once a second; in an absence at each moment at which something comes to pass, and every
// five minutes. Tells whether anything has happened.
class Beat {
public:
    using Step = bool (*)(Player& player);
    explicit Beat(Step step);

    static bool pass(Player& player);
    static int64_t last(const Player& player);  // when it has passed; 0: never
};

Value fixedReply(std::string_view name);  // of server/replies; missing when there is none
Value firstRecord(const Player& player);  // the one with which he has begun
template <class T>
T asAtFirst(const Player& player, std::string_view key) {
    return read<T>(firstRecord(player)[key]);
}
// The same maps and lists, with what `f` makes of all that stands in them.
Value changed(const Value& value, const std::function<Value(const Value& each)>& f);
Value withTimes(const Value& value);                  // "now+90" in it becomes that time
Value join(const Value& first, const Value& second);  // the members of both; the second's hold

}  // namespace server
