// HTTP on the main loop: fetch(this, {.url = address}, [this](const HttpReply& reply) { … });
#pragma once
#include "engine/owner.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct HttpRequest {
    std::string url;                        // http or https; redirects keep to these too
    std::optional<std::string> body = {};   // with one it is a POST, else a GET
    std::vector<std::string> headers = {};  // "Name: value"
    double seconds = 10;                    // for the whole exchange
    size_t limit = 16 << 20;                // bytes of the unpacked answer; a longer one fails
};

struct HttpReply {
    int status = 0;    // 0 when no whole answer came; `error` then says why
    std::string body;  // unpacked
    std::string error;
    std::vector<std::pair<std::string, std::string>> headers;

    std::string header(std::string_view name) const;  // in any case of letters
};

class HttpCall {
public:
    void cancel();  // `done` is not called any more
    bool running() const;

    struct State;
    std::weak_ptr<State> state;
};

// `done` is called once, from the main loop, never from within fetch. The exchange ends with its owner, but goes on
// while that sleeps; an owner of nullptr makes it app-wide.
HttpCall fetch(Owner* owner, HttpRequest request, std::function<void(const HttpReply& reply)> done);

void pollHttp();  // once a frame
