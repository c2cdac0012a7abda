/*
 * Holds the registers in which the server's areas enter their answers, order handlers and beats,
 * and from which these are looked up by name or number. The entries are made by constructors of
 * static objects. Beat::pass runs the steps for a player, and the functions at the end build
 * replies out of files and values.
 */
#include "server/message.h"

#include "engine/files.h"
#include "engine/registry.h"
#include "engine/timer.h"

namespace server {

// Created at the first call, so that static Messages in other files can register whichever file is
// initialized first.
static auto& messages() {
    static Registry<std::string_view, Message::Answer> all("answer to");
    return all;
}
Message::Message(std::string_view name, Answer answer) { messages().add(name, std::move(answer)); }
const Message::Answer* Message::find(std::string_view name) { return messages().find(name); }

static auto& commands() {
    static Registry<int, Command::Handler> all("order");
    return all;
}
Command::Command(Push::Command command, Handler handler) { commands().add(command, std::move(handler)); }
const Command::Handler* Command::find(int command) { return commands().find(command); }

static auto& beats() {
    static std::vector<Beat::Step> all;
    return all;
}
Beat::Beat(Step step) { beats().push_back(step); }

static const Part<int64_t> lastBeat("beat");
int64_t Beat::last(const Player& player) { return lastBeat(player); }

bool Beat::pass(Player& player) {
    constexpr int64_t PAUSE = 1000;
    // The distance counts in both directions, so a clock set back by a second or more does not
    // stop the beat. While Past::lives() holds, there is no pause.
    if (std::abs(now() - lastBeat(player)) < PAUSE && !Past::lives()) return false;
    lastBeat(player) = now();
    bool changed = false;
    for (auto step : beats()) guarded("beat", [&] { changed |= step(player); });  // one that fails stops no other
    return changed;
}

Value changed(const Value& value, const std::function<Value(const Value& each)>& f) {
    if (value.isMap()) {
        std::vector<Value::Member> members;
        for (auto [key, each] : value.members()) members.emplace_back(key, changed(each, f));
        return Value::map(members);
    }
    if (value.isList()) {
        std::vector<Value> items;
        for (Value each : value) items.push_back(changed(each, f));
        return Value::list(items);
    }
    return f(value);
}

// "now-90" gives now() less 90000. A text that goes on otherwise, such as "nowhere", stays as it
// is.
static Value timeIn(const Value& value) {
    std::string_view text = value.view();
    if (!text.starts_with("now")) return value;
    text.remove_prefix(3);
    if (text.empty()) return now();
    if (text[0] != '+' && text[0] != '-') return value;
    int64_t seconds = toNumber(text.substr(1));
    return now() + 1000 * (text[0] == '-' ? -seconds : seconds);
}
Value withTimes(const Value& value) { return changed(value, timeIn); }

Value fixedReply(std::string_view name) {
    // A name with a slash gets no reply, so the file lies directly in the folder.
    if (!files::isSafeName(name) || name.find('/') != name.npos) return {};
    auto file = files::read(fmt::format("../server/replies/{}.json", name));
    if (!file) return {};
    Value content = Value::parse(*file);
    if (!content.isMap()) log("server/replies/{}.json is no JSON object", name);
    return withTimes(content);
}

Value join(const Value& first, const Value& second) {
    std::vector<Value::Member> members;
    // Members that the second has too are left out here, or their key would appear twice.
    for (auto [key, value] : first.members())
        if (!second[key]) members.emplace_back(key, value);
    for (auto [key, value] : second.members()) members.emplace_back(key, value);
    return Value::map(members);
}

}  // namespace server
