// One TCP connection that never waits. Its user polls it, once a frame or less often. One that falls silent is lost
// half a minute after something was written.
#pragma once
#include <memory>
#include <string>
#include <string_view>

class Socket {
public:
    enum class State {
        Idle,  // never connected, or closed here
        Connecting,
        Open,
        Closed,   // by the other side
        Refused,  // nobody listens there
        UnknownHost,
        TimedOut,  // no answer to the connect
        Lost       // broke off
    };
    Socket();
    ~Socket();

    // Tries all addresses of the host, IPv6 and IPv4. Drops the connection held before.
    void connect(const std::string& host, int port, double seconds = 10);
    // Drives connecting and writing, and appends what came to `received`, also the last bytes before an end.
    State poll(std::string& received);
    // What the network doesn't take at once goes out with the next polls. False when there is no connection.
    bool write(std::string_view bytes);
    void close();

    State state() const { return now; }

private:
    struct Connection;
    std::unique_ptr<Connection> connection;
    State now = State::Idle;
};
