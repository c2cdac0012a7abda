// The other end of the wire, as a test wants it.
#pragma once
#include <netinet/in.h>
#include <sys/socket.h>

#include <atomic>
#include <functional>
#include <string>
#include <thread>
#include <unistd.h>

// Listens on 127.0.0.1 alone and lets each test say what goes over the wire, byte by byte.
class Peer {
public:
    using Talk = std::function<void(Peer&, const std::string& request)>;
    // With awaitsRequest it reads a whole HTTP request before it talks.
    explicit Peer(Talk talk, bool awaitsRequest = true) : listener(socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof(address);
        // No port is set, so the system picks a free one and getsockname tells which. Listening
        // starts before the thread does, so a client can connect as soon as the constructor is
        // done.
        bind(listener, reinterpret_cast<sockaddr*>(&address), size);
        listen(listener, 8);
        getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
        port = ntohs(address.sin_port);
        thread = std::thread([this, talk = std::move(talk), awaitsRequest] {
            while ((connection = accept(listener, nullptr, nullptr)) >= 0) {
                talk(*this, awaitsRequest ? readRequest() : "");
                close(connection);
            }
        });
    }
    ~Peer() {
        // The flag ends send and hang, the shutdown wakes accept, and the listener is closed only
        // when the thread no longer uses it.
        leaving = true;
        shutdown(listener, SHUT_RDWR);
        thread.join();
        close(listener);
    }

    std::string url(const std::string& path = "/") const { return "http://127.0.0.1:" + std::to_string(port) + path; }
    bool send(std::string_view bytes) {
        while (!bytes.empty() && !leaving) {
            // Without MSG_NOSIGNAL, writing to a client that has hung up would raise SIGPIPE and
            // end the test program.
            ssize_t count = ::send(connection, bytes.data(), bytes.size(), MSG_NOSIGNAL);
            if (count <= 0) return false;
            bytes.remove_prefix(size_t(count));
        }
        return !leaving;
    }
    std::string read(size_t count) {
        std::string bytes(count, '\0');
        // Waits for the full count; fewer bytes mean that the connection ended, and an error gives
        // an empty string.
        bytes.resize(size_t(std::max<ssize_t>(0, recv(connection, bytes.data(), count, MSG_WAITALL))));
        return bytes;
    }
    void hang() {
        char byte;
        while (!leaving && recv(connection, &byte, 1, MSG_DONTWAIT) != 0) usleep(1000);
    }
    void reset() {
        // Lingering for zero seconds makes the later close send a reset in place of an orderly
        // end.
        linger hard{1, 0};
        setsockopt(connection, SOL_SOCKET, SO_LINGER, &hard, sizeof(hard));
    }

    int port = 0;

private:
    std::string readRequest() {
        std::string request;
        // Going byte by byte stops exactly at the blank line, so the body is left for the read
        // below, which takes as many bytes as Content-Length says.
        while (request.find("\r\n\r\n") == request.npos) {
            std::string byte = read(1);
            if (byte.empty()) return request;
            request += byte;
        }
        size_t length = request.find("Content-Length: ");
        return length == request.npos ? request : request + read(std::stoul(request.substr(length + 16)));
    }

    int listener, connection = -1;
    std::atomic<bool> leaving = false;
    std::thread thread;
};
