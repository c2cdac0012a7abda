// A TCP port on this machine that never waits, and HTTP on it.
#pragma once
#include <list>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace server {

class Listener {
public:
    struct Connection {
        int socket = -1;
        std::string received, sending;
        bool closing = false;  // once all is sent
        std::string uid;       // who has bound it
        double heard = 0;      // when something came last, by the run time
    };

    Listener() = default;
    Listener(const Listener&) = delete;
    ~Listener();
    int open(int port);  // on 127.0.0.1; 0 takes a free one. Gives the port, 0 when it is taken
    void poll();         // afterwards `received` holds what came
    void shut();         // breaks all connections and refuses new ones until it is opened again

    std::list<Connection> connections;

private:
    int listening = -1;
};

struct WebRequest {
    std::string path;
    std::map<std::string, std::string> query, headers;  // names of headers in lower case
    std::string body;
};
// The next whole request, taken from the connection; a broken or too large one closes it.
std::optional<WebRequest> nextRequest(Listener::Connection& connection);
void reply(Listener::Connection& connection, const WebRequest& request, int status, std::string body);

}  // namespace server
