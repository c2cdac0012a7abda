// Chat: what the player says in a room comes back to him.
#include "server/message.h"

namespace server {

static Command::Handler echo(int command) {
    return [command](Player& player, const Value& line) {
        player.push(command, line.with("time", now()).with("protocolId", command));
    };
}
static const Command kingdom(11003, echo(11004)), alliance(11005, echo(11006)), whisper(11007, echo(11008));

}  // namespace server
