// Event pages open with what the server said last time, and follow its answer; with a new day, or after a lost line,
// they ask again.
#pragma once
#include "engine/notice.h"
#include "link/request.h"
#include "model/event.h"
#include "model/notices.h"

// `show` runs at once if there is something to show, and then for each new reply, as long as the page is there.
inline void recall(Owner* page, std::string_view message, std::function<void(const Value&)> show) {
    auto ask = [page, message, show] {
        Request::send(message, {},
            {.success = [message](const Value& reply) { proxy::eventProxy.lastReplies[std::string(message)] = reply; },
                .screen = on(page, show)});
    };
    if (const Value& last = proxy::eventProxy.lastReplies[std::string(message)]) show(last);
    ask();
    listen(page, notice::LOGGED_IN_AGAIN, [ask](const Value&) { ask(); });
}
