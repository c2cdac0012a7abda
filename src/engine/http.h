// HTTP on the main loop: fetch(this, {.url = address}, [this](const HttpReply& reply) { … });
#pragma once
#include "engine/owner.h"

#include <functional>
#include <optional>
#include <string>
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
};

// `done` is called once, from the main loop, never from within fetch. The exchange ends with its owner, but goes on
// while that sleeps; an owner of nullptr makes it app-wide.
void fetch(Owner* owner, HttpRequest request, std::function<void(const HttpReply& reply)> done);

void pollHttp();    // once a frame
bool isFetching();  // some answer is still awaited
