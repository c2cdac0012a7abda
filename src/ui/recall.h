// Event pages open with what the server said last time, and follow its answer; with a new day, or after a lost line,
// they ask again.
#pragma once
#include "link/request.h"
#include "model/event.h"
#include "ui/keep.h"

// `show` runs at once if there is something to show, and then for each new reply, as long as the page is there.
inline void recall(Node* page, std::string_view message, std::function<void(const Value&)> show) {
    auto ask = [page, message, show] {
        Request::send(message, {},
            {.success = [message](const Value& reply) { proxy::eventProxy.lastReplies[std::string(message)] = reply; },
                .screen = on(page, show)});
    };
    if (const Value& last = proxy::eventProxy.lastReplies[std::string(message)]) show(last);
    ask();
    askEachLogin(*page, ask);
}
