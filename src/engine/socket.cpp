/*
 * Opens a TCP connection through curl's multi interface and then moves raw bytes over it without
 * blocking. Connecting sets the attempt up and polls carry it on; once it is open, a poll first
 * sends what is queued and then reads. An end state drops the connection but is remembered, so
 * later polls return it until the next connect or close.
 */
#include "engine/socket.h"

#include <curl/curl.h>
#include <netinet/in.h>
#include <netinet/tcp.h>

// curl looks the name up without blocking, tries the addresses side by side and hands over the open connection.
struct Socket::Connection {
    // The timeout is at least 1 ms because curl takes 0 as its own long default: 0.0004 s would be
    // cut to 0.
    Connection(const std::string& host, int port, double seconds) {
        auto set = [this](CURLoption option, auto value) { curl_easy_setopt(curl, option, value); };
        bool isIpv6 = host.find(':') != host.npos && host.front() != '[';
        set(CURLOPT_URL, ("http://" + (isIpv6 ? "[" + host + "]" : host)).c_str());
        set(CURLOPT_PORT, long(port));
        set(CURLOPT_PROXY, "");
        set(CURLOPT_CONNECT_ONLY, 1L);
        set(CURLOPT_CONNECTTIMEOUT_MS, std::max(1L, long(seconds * 1000)));
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_QUICK_EXIT, 1L);
        set(CURLOPT_SOCKOPTFUNCTION, giveUpInSilence);
        curl_multi_add_handle(multi, curl);
    }
    ~Connection() {
        curl_multi_remove_handle(multi, curl);
        curl_easy_cleanup(curl);
        curl_multi_cleanup(multi);
    }

    // Bytes that nobody acknowledges end the connection, not after a quarter of an hour.
    static int giveUpInSilence(void*, curl_socket_t socket, curlsocktype) {
        const unsigned MILLISECONDS = 30'000;
        setsockopt(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, &MILLISECONDS, sizeof MILLISECONDS);
        return CURL_SOCKOPT_OK;
    }

    State connect() {
        int count = 0;
        curl_multi_perform(multi, &count);
        CURLMsg* message = curl_multi_info_read(multi, &count);
        if (!message) return State::Connecting;
        switch (message->data.result) {
            case CURLE_OK: return State::Open;
            case CURLE_OPERATION_TIMEDOUT: return State::TimedOut;
            case CURLE_COULDNT_CONNECT: return State::Refused;
            default: return State::UnknownHost;
        }
    }

    // Of 1000 bytes the network may take 600; the other 400 move to the front and are tried again
    // until curl says CURLE_AGAIN, which counts as success.
    bool send() {
        size_t sent = 0;
        CURLcode result = CURLE_OK;
        while (!unsent.empty() && (result = curl_easy_send(curl, unsent.data(), unsent.size(), &sent)) == CURLE_OK)
            unsent.erase(0, sent);
        return result == CURLE_OK || result == CURLE_AGAIN;
    }

    State receive(std::string& to) {
        constexpr size_t MOST = 1 << 20;  // the rest waits for the next poll
        char piece[16 << 10];
        for (size_t total = 0, count = 0; total < MOST; total += count) {
            CURLcode result = curl_easy_recv(curl, piece, sizeof(piece), &count);
            if (result == CURLE_AGAIN) break;
            if (result != CURLE_OK) return State::Lost;
            // Success without bytes means that the other side has closed; what was appended before
            // stays with the caller.
            if (count == 0) return State::Closed;
            to.append(piece, count);
        }
        return State::Open;
    }

    CURLM* multi = curl_multi_init();
    CURL* curl = curl_easy_init();
    std::string unsent;
};

Socket::Socket() = default;
// Defined here because unique_ptr can destroy a Connection only where the type is complete.
Socket::~Socket() = default;

void Socket::connect(const std::string& host, int port, double seconds) {
    connection = std::make_unique<Connection>(host, port, seconds);
    now = State::Connecting;
}

Socket::State Socket::poll(std::string& received) {
    if (now == State::Connecting) now = connection->connect();
    // No else: the poll that completes the connect already sends and reads.
    if (now == State::Open) {
        connection->send();  // whether it broke off shows in reading
        now = connection->receive(received);
    }
    if (now != State::Connecting && now != State::Open) connection.reset();
    return now;
}

bool Socket::write(std::string_view bytes) {
    // Bytes written while still connecting are refused, not queued.
    if (now != State::Open) return false;
    connection->unsent += bytes;
    return connection->send();
}

void Socket::close() {
    connection.reset();
    now = State::Idle;
}
