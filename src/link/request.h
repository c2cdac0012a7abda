// The one road for game requests: a named message with its parameters, signed and posted to the game server.
#pragma once
#include "engine/owner.h"
#include "engine/value.h"

#include <functional>
#include <string_view>

namespace Request {

// All callbacks get the reply's `content`. Each request ends once, with `finished` last.
struct Callbacks {
    std::function<void(const Value&)> success;  // always runs: state objects only
    std::function<void(const Value&)> screen;   // then this; write it as on(this, …)
    std::function<void(const Value&)> failure;  // refused: in place of the text that says so (`showRefusal`)
    std::function<bool(const Value&)> accepts;  // false: such a success is no usable reply
    std::function<void(int status)> error;      // no usable reply: in place of the network-error text
    std::function<void()> finished;             // on every end, also when it was never sent
    bool needsChannel = true;                   // not sent while the push channel is down
    bool isLogin = false;                       // `failure` takes all refusals; then what waits is asked again
    Value beside;                               // members that go beside the content, unsigned
};

void send(std::string_view message, const Value& content = {}, Callbacks callbacks = {});
void sendService(std::string_view message, const Value& content = {}, Callbacks callbacks = {});
void sendToCenter(std::string_view message, const Value& content, Callbacks callbacks = {});  // hears of purchases

void forgetAll();  // a new session: what was sent before ends without a reply

// While one lives, screens are built. What they ask while the push channel is down waits for the next login.
class Asking {
public:
    Asking() { ++depth; }
    ~Asking() { --depth; }
    static inline int depth = 0;
};

void showRefusal(const Value& content);  // what a refusal shows when no one handles it

// Filled by the floors above.
struct Hooks {
    std::function<std::string()> playerId, token;
    std::function<void(double seconds, double travelled)> serverTime;
    std::function<void()> stored;           // the state has taken a reply
    std::function<void(int number)> ended;  // the loading veil that waits for it goes down
    std::function<void()> online;           // so does the network veil
    std::function<void(int code, const Value& content)> refused;
    std::function<void(int text)> toast;
    std::function<void(std::string_view message)> guideBreak;  // the tutorial can't go on without it
};
extern Hooks hooks;
extern bool socketConnectedState;  // the push channel is usable
extern int asked;                  // so many requests until now: the number of the last one

// How a request travels; tests put their own server here.
using Answer = std::function<void(int status, const std::string& body)>;
using Transport = std::function<void(const std::string& url, const std::string& body, Answer answer)>;
extern Transport transport;

}  // namespace Request
