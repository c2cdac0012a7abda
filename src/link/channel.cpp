/*
 * Keeps one connection to the server open and turns what arrives on it into calls of the hooks.
 * Channel::poll() runs each frame: it reads the socket, passes the bytes through take() to the
 * FrameReader and reconnects when needed. A connection that has just opened is bound to the player
 * by bind(). The functions at the end own the single Channel, and sending goes through it.
 */
#include "link/channel.h"

#include "engine/log.h"
#include "engine/socket.h"
#include "engine/timer.h"
#include "link/commands.h"
#include "link/frames.h"
#include "link/request.h"
#include "link/settings.h"

namespace Request {

ChannelHooks channelHooks;

constexpr double TICK_SECONDS = 1, RECONNECT_SECONDS = 5, GIVE_UP_SECONDS = 150, HEARTBEAT_SECONDS = 10;
constexpr int NOT_SENT = 101202;  // "Network error, check your link"

// A hook that nobody has filled is passed over.
template <class Hook, class... Args>
static void call(const Hook& hook, const Args&... args) {
    if (hook) hook(args...);
}

namespace {
class Channel : public Owner {
public:
    Channel() {
        connect();
        eachFrame(this, [this](double dt) { poll(dt); });
    }
    bool send(int command, const Value& body) { return socket.write(writeFrame(command, body)); }

private:
    void connect() {
        frames.clear();  // half a frame of the old connection belongs to no new one
        sinceAttempt = 0;
        socket.connect(config::settings.SOCKET_HOST, config::settings.SOCKET_PORT, RECONNECT_SECONDS);
    }

    void poll(double dt) {
        // Read before socket.poll(), which may change it; the two states together tell an opening
        // from a loss.
        bool wasOpen = socket.state() == Socket::State::Open;
        sinceAttempt += dt;
        std::string received;
        auto state = socket.poll(received);
        // Bytes that make no frames end the connection, and the new state lets the same pass go on
        // to lose() and reconnect.
        if (!received.empty() && !take(received)) {
            socket.close();
            state = socket.state();
        }
        if (state == Socket::State::Open) {
            if (!wasOpen) bind();
            return;
        }
        if (wasOpen) lose();
        // Two clocks: trying starts again with each lose(), so the hook lost is called every 5 s
        // while the link is down; offline runs on until bind() or until 150 s are full.
        trying += dt;
        offline += dt;
        if (offline >= GIVE_UP_SECONDS) {
            offline = 0;
            call(channelHooks.gaveUp);
        }
        if (trying >= RECONNECT_SECONDS) lose();
        // A server that turns everyone away is not asked more often than this.
        if (state != Socket::State::Connecting && sinceAttempt >= TICK_SECONDS) connect();
    }

    void bind() {
        offline = 0;
        send(Push::bind, identity());
        // The timer outlives a lost connection, so later binds must not start a second one.
        if (!std::exchange(beating, true)) every(this, HEARTBEAT_SECONDS, [this] { beat(); });
    }

    void beat() {
        send(Push::heartbeat, identity());
        call(channelHooks.heartbeat);
    }

    void lose() {
        trying = 0;
        socketConnectedState = false;
        call(channelHooks.lost);
    }

    bool take(const std::string& received) {
        socketConnectedState = true;
        call(hooks.online);
        return frames.read(received, [this](const Frame& frame) {
            // Any feedback but 1000 goes to the player as a message number, and the body is not
            // read.
            if (frame.feedback != 1000) return call(hooks.toast, frame.feedback);
            if (frame.command != Push::bound) return call(channelHooks.push, frame.command, frame.body);
            // What was pushed while the connection was lost comes with a new login alone.
            if (std::exchange(wasBound, true) || frame.body["relogin"].num() == 1) loginAgain();
        });
    }

    static Value identity() { return {{"uid", hooks.playerId ? hooks.playerId() : ""}}; }

    Socket socket;
    FrameReader frames;
    double sinceAttempt = 0, trying = 0, offline = 0;
    bool beating = false, wasBound = false;
};
}  // namespace

static std::unique_ptr<Channel> channel;

void socketConnect() {
    channel = std::make_unique<Channel>();
    // Counts as connected at once; if nothing opens within 5 s, lose() takes it back.
    socketConnectedState = true;
}

void socketClose() {
    channel.reset();
    socketConnectedState = false;
}

bool socketSend(const Value& body, int command) {
    if (channel && channel->send(command, body)) return true;
    log("The frame {} is not sent: the push channel is down", command);
    call(hooks.toast, NOT_SENT);
    return false;
}

void loginAgain() { call(channelHooks.relogin); }

}  // namespace Request
