#include "model/state.h"

#include "engine/log.h"
#include "link/request.h"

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

static std::unordered_map<std::string_view, Store>& replyKeys() {
    static std::unordered_map<std::string_view, Store> all;
    return all;
}

ReplyKey::ReplyKey(std::string_view key, Store store) { replyKeys()[key] = std::move(store); }

static void applyKey(const Value& content, std::string_view key) {
    Value value = content[key];
    if (!value) return;
    if (auto store = replyKeys().find(key); store != replyKeys().end()) guarded(key, [&] { store->second(value); });
    else log("No state object takes \"{}\" of a reply", key);
}

void applyReply(const Value& content, std::initializer_list<std::string_view> keys) {
    static const std::unordered_map<std::string_view, std::vector<std::string_view>> groups = {
        {"stocks", {"food", "wood", "iron", "silver", "steel", "gold"}},
        {"force", {"lordForce", "armyForce", "amyForce", "buildingForce", "scienceForce", "heroForce", "killingNum",
                      "lossArmyNum", "treatArmyNum", "scoutNum", "attackCityWinNum", "attackCityLoseNum",
                      "defenseCityWinNum", "defenseCityLoseNum", "force"}}};
    for (auto key : keys) {
        if (auto group = groups.find(key); group == groups.end()) applyKey(content, key);
        else
            for (auto member : group->second) applyKey(content, member);
    }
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
}
