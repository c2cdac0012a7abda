// The push channel: one TCP connection on which the server tells what happens, kept alive and bound to the player.
#pragma once
#include "engine/value.h"

#include <functional>

namespace Request {

void socketConnect();  // drops the old channel
void socketClose();
// False when the frame can't go out now; the player has been told.
bool socketSend(const Value& body, int command);
void loginAgain();  // what the client shows may be old

// Filled by the floors above.
struct ChannelHooks {
    std::function<void()> lost;       // the network veil comes up; it goes down with Request::Hooks::online
    std::function<void()> gaveUp;     // after 150 s without a connection, and again after each further 150 s
    std::function<void()> heartbeat;  // every 10 s from the first connection on
    std::function<void()> relogin;    // the server has forgotten the login, or the client missed something
    std::function<void(int command, const Value& body)> push;
};
extern ChannelHooks channelHooks;

}  // namespace Request
