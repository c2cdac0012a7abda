// State objects: the client's copy of the player's state, one area each, reached as proxy::userProxy and the like.
#pragma once
#include "engine/fields.h"
#include "engine/notice.h"
#include "engine/owner.h"
#include "link/commands.h"

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

void onStateReset(std::function<void()> reset);
void resetState();  // a new session: every state object is as fresh as at the start, all but the player's id

// The one object of its kind, at a fixed address. A reset ends its timers and listeners with the old data.
//   namespace proxy { inline UserProxy& userProxy = stateObject<UserProxy>(); }
// Its .cpp makes it (model/stateobject.h), so that no other file pays for that.
template <class T>
T& stateObject();

// Times come in milliseconds and are kept in seconds: most are cut, those of running jobs and waits are rounded
// up, so that nothing is shown as done or free before the server thinks so.
constexpr int64_t secondsDown(int64_t milliseconds) { return milliseconds / 1000; }
constexpr int64_t secondsUp(int64_t milliseconds) { return (milliseconds + 999) / 1000; }

// A time in a record: filled from milliseconds, read in seconds.
struct Seconds {
    int64_t value = 0;
    Seconds() = default;
    Seconds(int64_t value) : value(value) {}
    operator int64_t() const { return value; }
};
inline void fill(Seconds& field, const Value& milliseconds) { field.value = secondsDown(milliseconds.num()); }
struct JobTime : Seconds {  // of a running job or a wait
    using Seconds::Seconds;
};
inline void fill(JobTime& field, const Value& milliseconds) { field.value = secondsUp(milliseconds.num()); }

// Some lists and maps come packed as a JSON text.
inline Value unpacked(const Value& value) {
    return value.kind() == Value::Kind::Text ? Value::parse(value.view()) : value;
}

// Holds the place of a value that nobody reads.
struct Unread {
    bool operator==(const Unread&) const = default;
};
inline void fill(Unread&, const Value&) {}

// Records packed into one flat list of values, as marches and map objects come.
class FlatList {
public:
    explicit FlatList(const Value& list) : list(list) {}

    template <class... T>
    void take(T&... fields) {  // the next values
        (fill(fields, next()), ...);
    }
    template <Record T>
    T record() {  // whose fields are the next values
        T record;
        record.fields([&](auto&... fields) { take(fields...); });
        return record;
    }

    bool has(size_t count) const { return at + count <= list.size(); }
    Value next() { return at < list.size() ? list[at++] : Value(); }
    int64_t num() { return next().num(); }
    void skip(size_t count) { at = std::min(at + count, list.size()); }

private:
    Value list;
    size_t at = 0;
};

// Many replies carry the same keys ("gold", "tools", "building", …). The state object that a key belongs to says once
// how it is stored:   static const ReplyKey gold("gold", [](const Value& gold) { … });
// and whoever gets a reply about the player hands it over:   applyReply(reply);
// Where a key means something else, as a gain in place of the total, he puts that right before.
class ReplyKey {
public:
    ReplyKey(std::string_view key, std::function<void(const Value&)> store);
};
void applyReply(const Value& content);

// Tells open screens that something of the player's state has changed, with notice::STATE_CHANGED: once a frame, and
// not while a finger rests on the screen, as what lies under it may move. Whatever replies and pushes change is told
// already.
void stateChanged();

// What a push command does: the state object that it concerns says so once, as with ReplyKey.
//   static const PushCommand heal(Push::fire, [](const Value& body) { … });
class PushCommand {
public:
    PushCommand(Push::Command command, std::function<void(const Value& body)> handler);
};
void dispatchPush(int command, const Value& body);  // one that nobody knows is dropped
