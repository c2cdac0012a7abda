// Event pages open with what the server said last time, and follow its answer.
#pragma once
#include "link/request.h"
#include "model/event.h"

// `show` runs at once if there is something to show, and then for the new reply; write it as on(this, …).
inline void recall(std::string_view message, const std::function<void(const Value&)>& show) {
    if (const Value& last = proxy::eventProxy.lastReplies[std::string(message)]) show(last);
    Request::send(message, {},
        {.success = [message](const Value& reply) { proxy::eventProxy.lastReplies[std::string(message)] = reply; },
            .screen = show});
}
