/*
 * Keeps one list of listeners for each notice name and calls them in the order they joined. Both
 * ways of listening append to the same list; they differ in a flag that fire weighs against the
 * owner's awake().
 */
#include "engine/notice.h"

#include "engine/log.h"

#include <deque>
#include <string>
#include <unordered_map>

namespace {
struct Listener {
    Weak<Owner> owner;
    NoticeHandler handler;
    bool always;
};
// A deque keeps its elements in place while a handler adds listeners.
struct Channel {
    std::deque<Listener> listeners;
    int firing = 0;
};
}  // namespace

static Channel& channel(std::string_view notice) {
    static auto& channels = *new std::unordered_map<std::string, Channel>;
    return channels[std::string(notice)];
}

static void add(Owner* owner, std::string_view notice, NoticeHandler handler, bool always) {
    channel(notice).listeners.push_back({owner, std::move(handler), always});
}

void listen(Owner* owner, std::string_view notice, NoticeHandler handler) {
    add(owner, notice, std::move(handler), false);
}

void listenAlways(Owner* owner, std::string_view notice, NoticeHandler handler) {
    add(owner, notice, std::move(handler), true);
}

void fire(std::string_view notice, const Value& data) {
    Channel& to = channel(notice);
    ++to.firing;
    // The count is taken beforehand, so a listener that a handler adds here waits for a later
    // firing.
    for (size_t i = 0, count = to.listeners.size(); i < count; ++i) {
        Listener& listener = to.listeners[i];
        if (listener.owner && (listener.always || listener.owner->awake()))
            guarded(notice, [&] { listener.handler(data); });
    }
    // A handler may fire the same notice again. Erasing waits for the outermost call, as it would
    // shift the indices of loops still running.
    if (--to.firing == 0) std::erase_if(to.listeners, [](const Listener& each) { return !each.owner; });
}
