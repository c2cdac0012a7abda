/*
 * Answers web requests from this machine without ever waiting for a socket. Listener::poll takes
 * in connections and moves bytes between the sockets and two buffers of each connection.
 * nextRequest cuts a whole request from the front of `received`, and reply puts the answer at the
 * end of `sending`, which a later poll sends. A connection marked as closing stays until its
 * answers are out.
 */
#include "server/listener.h"

#include "engine/codec.h"
#include "engine/timer.h"

#include <netinet/in.h>
#include <sys/socket.h>

#include <unistd.h>

namespace server {

static constexpr size_t MOST = 4 << 20;  // bytes of a request

Listener::~Listener() { shut(); }

// May be called again, as by the destructor after an earlier call: the list is empty then and
// `listening` is -1.
void Listener::shut() {
    for (auto& connection : connections) close(connection.socket);
    connections.clear();
    if (listening >= 0) close(std::exchange(listening, -1));
}

// Gives the port, or 0 if it can't be had. Asked for port 0, the system chooses one, so the true
// number is read back from the socket.
int Listener::open(int port) {
    listening = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    int yes = 1;
    setsockopt(listening, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof(yes));
    sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof(address);
    auto* plain = reinterpret_cast<sockaddr*>(&address);
    if (bind(listening, plain, size) != 0 || listen(listening, 16) != 0) return 0;
    getsockname(listening, plain, &size);
    return ntohs(address.sin_port);
}

void Listener::poll() {
    // The listening socket doesn't block, so this ends once nobody is waiting.
    for (int came; (came = accept4(listening, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC)) >= 0;)
        connections.push_back({.socket = came, .heard = runTime()});

    for (auto each = connections.begin(); each != connections.end();) {
        bool open = true;
        char bytes[16384];
        // Beyond MOST the rest stays with the system until nextRequest has made room.
        while (open && each->received.size() <= MOST) {
            ssize_t count = recv(each->socket, bytes, sizeof(bytes), 0);
            if (count > 0) {
                each->received.append(bytes, size_t(count));
                each->heard = runTime();
            } else {
                // A count of 0 means that the other side has closed. errno tells something only
                // after a negative count.
                open = count < 0 && (errno == EAGAIN || errno == EINTR);
                break;
            }
        }
        while (open && !each->sending.empty()) {
            // Without MSG_NOSIGNAL, sending to a closed connection would raise a signal that by
            // default ends the process. What isn't taken now stays for the next poll.
            ssize_t count = send(each->socket, each->sending.data(), each->sending.size(), MSG_NOSIGNAL);
            if (count > 0) {
                each->sending.erase(0, size_t(count));
            } else {
                open = errno == EAGAIN || errno == EINTR;
                break;
            }
        }
        if (open && !(each->closing && each->sending.empty())) {
            ++each;
            continue;
        }
        close(each->socket);
        each = connections.erase(each);
    }
}

static std::string lower(std::string_view text) {
    std::string result(text);
    // tolower is undefined for negative values, which a plain char may have.
    for (char& c : result) c = char(std::tolower(static_cast<unsigned char>(c)));
    return result;
}

// Takes the part before `at` and removes both from the front. "a=1&b=2" cut at "&" gives "a=1" and
// leaves "b=2"; if `at` is missing, all is given and nothing left, which ends the loops below.
static std::string_view cut(std::string_view& from, std::string_view at) {
    size_t end = std::min(from.find(at), from.size());
    std::string_view part = from.substr(0, end);
    from.remove_prefix(std::min(end + at.size(), from.size()));
    return part;
}

std::optional<WebRequest> nextRequest(Listener::Connection& connection) {
    size_t end = connection.received.find("\r\n\r\n");
    if (end == std::string::npos) {
        if (connection.received.size() > 65536) connection.closing = true;
        return {};
    }
    WebRequest request;
    // Views into `received`: all that is needed must be copied before the request is erased from
    // it.
    std::string_view head = std::string_view(connection.received).substr(0, end);
    std::string_view line = cut(head, "\r\n");
    cut(line, " ");
    std::string_view target = cut(line, " ");
    request.path = cut(target, "?");
    while (!target.empty()) {
        // The second cut takes the name from `pair`, where only the value remains. If a name comes
        // twice, the last one counts.
        std::string_view pair = cut(target, "&"), name = cut(pair, "=");
        request.query[std::string(name)] = codec::urlDecode(pair);
    }
    while (!head.empty()) {
        std::string_view value = cut(head, "\r\n"), name = cut(value, ":");
        request.headers[lower(name)] = value.substr(std::min(value.find_first_not_of(' '), value.size()));
    }
    int64_t length = toNumber(request.headers["content-length"]);
    // The limit leaves 65536 bytes for the head within what poll takes in. Bodies sent in chunks
    // aren't read.
    if (length < 0 || length > int64_t(MOST) - 65536 || request.headers.count("transfer-encoding")) {
        connection.closing = true;
        return {};
    }
    size_t whole = end + 4 + size_t(length);
    // Nothing has been removed yet, so the next call begins anew with more bytes. Once complete,
    // exactly this request is erased, and one sent right behind it comes to the front.
    if (connection.received.size() < whole) return {};
    request.body = connection.received.substr(end + 4, size_t(length));
    connection.received.erase(0, whole);
    return request;
}

void reply(Listener::Connection& connection, const WebRequest& request, int status, std::string body) {
    auto accepts = request.headers.find("accept-encoding");
    bool packs = accepts != request.headers.end() && accepts->second.find("gzip") != std::string::npos;
    // Packed before the head is written, because Content-Length must count the bytes that are
    // really sent.
    if (packs) body = codec::deflate(body);
    connection.sending +=
        fmt::format("HTTP/1.1 {} {}\r\nContent-Type: application/json\r\n{}Content-Length: {}\r\n\r\n", status,
            status == 200 ? "OK" : "Refused", packs ? "Content-Encoding: gzip\r\n" : "", body.size());
    connection.sending += body;
}

}  // namespace server
