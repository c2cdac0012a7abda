/*
 * Hands the parts of replies and the pushes to the handlers that state objects have registered for
 * them, and tells screens of changes. The lists of handlers and resets live inside functions, so
 * that they exist as soon as a static object of another file registers, whatever the order of
 * initialisation.
 */
#include "model/state.h"

#include "engine/director.h"
#include "engine/log.h"
#include "engine/registry.h"
#include "engine/timer.h"
#include "link/request.h"
#include "model/notices.h"

static std::vector<std::function<void()>>& resets() {
    static std::vector<std::function<void()>> all;
    return all;
}

void onStateReset(std::function<void()> reset) { resets().push_back(std::move(reset)); }

void resetState() {
    Request::forgetAll();
    for (size_t i = 0; i < resets().size(); ++i) resets()[i]();
}

using Store = std::function<void(const Value&)>;

static auto& replyKeys() {
    static Registry<std::string_view, Store> all("reply key");
    return all;
}

ReplyKey::ReplyKey(std::string_view key, Store store) { replyKeys().add(key, std::move(store)); }

void applyReply(const Value& content) {
    for (auto [key, value] : content.members())
        if (auto* store = replyKeys().find(key); store && value) guarded(key, [&, value = value] { (*store)(value); });
}

// Calls made while the timer runs join the notice already due. A touch leaves the timer running,
// so the notice comes in the first frame without one. The timer stops before the notice is fired,
// so a listener that calls this again starts a new round.
void stateChanged() {
    static Timer telling;
    if (telling.running()) return;
    telling = eachFrame(nullptr, [](double) {
        if (director().isTouched()) return;
        telling.stop();
        fire(notice::STATE_CHANGED);
    });
}

static std::unordered_map<int, std::vector<Store>>& pushHandlers() {
    static std::unordered_map<int, std::vector<Store>> all;
    return all;
}

PushCommand::PushCommand(Push::Command command, Store handler) {
    pushHandlers()[command].push_back(std::move(handler));
}

void dispatchPush(int command, const Value& body) {
    auto found = pushHandlers().find(command);
    if (found == pushHandlers().end()) return;
    for (auto& handler : found->second) guarded("a push", [&] { handler(body); });
    stateChanged();
}
