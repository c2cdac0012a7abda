/*
 * Keeps the chat lines of four rooms in groups by id and tells the screens of new ones. The login
 * fills the kingdom's and the alliance's room, a request of their own the two of the battle field,
 * and pushes then add lines to the newest group. Other groups are fetched on demand and stay in
 * the map. Each way in passes complete() and setHorn(), so stored lines have their words and the
 * newest announcement is known.
 */
#include "model/chat.h"

#include "link/request.h"
#include "model/block.h"
#include "model/goods.h"
#include "model/notices.h"
#include "model/stateobject.h"
#include "model/user.h"
#include "tables/text.h"

template ChatRoomProxy& stateObject<ChatRoomProxy>();

using proxy::chatRoomProxy;
using proxy::userProxy;

static const PushCommand pushes[] = {
    {Push::inKingdom, [](const Value& line) { chatRoomProxy.world.add(line); }},
    {Push::inAlliance, [](const Value& line) { chatRoomProxy.guild.add(line); }},
    {Push::onField, [](const Value& line) { chatRoomProxy.battleField.add(line); }},
    {Push::inAllianceOnField, [](const Value& line) { chatRoomProxy.battleFieldGuild.add(line); }},
    {Push::letter,
        [](const Value& line) {
            fire(notice::CHAT_MAIL, {{"chat", line}});
        }},
};

std::string ChatLine::headIcon() const {
    return isSystem() ? "icon/advisor.png" : fmt::format("icon/icon_head_{}.png", image);
}

// The server leaves some words to the client.
static void complete(ChatLine& line) {
    if (line.isSystem()) line.fromName = text(103734);
    if (line.type == ChatLine::joinUs) line.content = text(115261, line.fromName);
}

static ChatLines readLines(const Value& records) {
    auto lines = read<ChatLines>(records);
    for (auto& line : lines) complete(line);
    return lines;
}

static ChatLines readFlatLines(const Value& flatList) {
    constexpr size_t values = ChatLine::fieldNames().size();
    // The login's list has no keys: a line is 26 values in the order of FIELDS, so that order has
    // to match what the server sends. A rest of fewer than 26 ends the loop.
    static_assert(values == 26);
    ChatLines lines;
    for (FlatList list(flatList); list.has(values);) complete(lines.emplace_back(list.record<ChatLine>()));
    return lines;
}

static bool isBlocked(const ChatLine& line) { return !line.isSystem() && proxy::blockProxy.isBlocked(line.fromId); }

// Goes back across groups, because add() leaves an empty newest group behind a full one. The
// pointer leads into the room's own lines and is good only until they change.
const ChatLine* ChatRoom::last() const {
    for (auto group = groups.rbegin(); group != groups.rend(); ++group)
        for (auto line = group->second.rbegin(); line != group->second.rend(); ++line)
            if (!isBlocked(*line)) return &*line;
    return nullptr;
}

std::string ChatRoom::getMessage() const {
    const ChatLine* line = last();
    return line ? line->fromName + ":" + line->content : text(105310);
}

void ChatRoom::setHorn(const ChatLine& line) {
    bool isNewer = !horn || horn->time < line.time;
    // Equal times don't count as newer, so reading a group again fires no second notice: with a
    // horn of time 100, a line of 100 is passed over and one of 101 replaces it.
    if (!kind.isKingdom || line.type != ChatLine::announcement || line.content.empty() || !isNewer) return;
    horn = line;
    fire(notice::CHAT_HORN_TOP, kind.isBattleField ? Value{{"isBattleField", true}} : Value());
}

const ChatLines& ChatRoom::keep(int64_t group, ChatLines lines) {
    for (auto& line : lines) setHorn(line);
    return groups[group] = std::move(lines);
}

void ChatRoom::setData(const Value& group, ChatLines lines) {
    groups.clear();
    newestGroup = group.num();
    if (!group) return;
    keep(newestGroup, std::move(lines));
}

void ChatRoom::getGroup(int64_t group, Then then, std::function<void()> finished) {
    auto held = groups.find(group);
    if (group < 0 || held != groups.end()) {
        // Held lines arrive before getGroup returns, and as a copy.
        then(group, group < 0 ? ChatLines() : held->second);
        if (finished) finished();
        return;
    }
    Value content{{"groupId", group}};
    if (!kind.type.empty()) content = content.with("type", kind.type);
    // A room is no Owner itself but a member of chatRoomProxy, so the reply is tied to the proxy.
    Request::send(kind.message, content,
        {.success = on(&chatRoomProxy,
             [this, then](const Value& reply) {
                 int64_t group = reply["groupId"].num();
                 then(group, keep(group, readLines(reply["chat"][kind.isKingdom ? "worldChat" : "guildChat"])));
             }),
            .finished = std::move(finished)});
}

static void payHorn(const ChatLine& line) {
    if (line.isUseGold) userProxy.gain(resource::gold, -config::tempGoods[goods::horn].price);
    else proxy::goodsProxy.removeGoods(goods::horn);
}

void ChatRoom::add(const Value& record) {
    auto line = read<ChatLine>(record);
    complete(line);
    if (line.type == ChatLine::horn && line.fromId == UserProxy::uid) payHorn(line);
    setHorn(line);
    auto& group = groups[newestGroup];
    group.push_back(line);
    // The line that fills a group opens the next: with a size of 20, the 20th line of group 7
    // creates an empty group 8.
    if (group.size() >= kind.groupSize) groups[++newestGroup];
    // A blocked sender's line is stored and counts towards the group's size; it only stays out of
    // the unread number and the notice.
    if (isBlocked(line)) return;
    ++unread;
    fire(kind.isKingdom ? notice::CHAT_ROOM_KINGDOM : notice::CHAT_ROOM_ALLIANCE,
        {{"chat", record.with("fromName", line.fromName).with("content", line.content)},
            {"isBattleField", kind.isBattleField}});
}

ChatRoomProxy::ChatRoomProxy() {
    listenAlways(this, notice::LOGGED_IN_AGAIN, [this](const Value&) { battleFieldLoaded = false; });
    listenAlways(this, notice::UPDATE_GUILDINFO, [this](const Value&) {
        // Going from alliance 5 to 9, the exchange returns 5 and stores 9, so the room is loaded
        // anew; the next notice finds 9 on both sides and stops here.
        if (std::exchange(guildId, userProxy.guildId) == userProxy.guildId) return;
        guild.setData({}, {});
        guild.unread = 0;
        if (!guildId) return;
        Request::send("Chat_Room_Message", {}, {.success = on(this, [this](const Value& reply) {
            guild.setData(reply["guildChatGroupId"].num(), readLines(reply["chat"]["guildChat"]));
        })});
    });
}

void ChatRoomProxy::setData(const Value& player) {
    // userProxy must know the player's alliance by now. Remembering it here keeps the next
    // UPDATE_GUILDINFO from loading the same room again.
    guildId = userProxy.guildId;
    world.setData(player["worldChatGroupId"], readFlatLines(player["worldChat"]));
    guild.setData(player["guildChatGroupId"], readFlatLines(player["guildChat"]));
}

void ChatRoomProxy::loadBattleField(std::function<void()> then) {
    if (battleFieldLoaded) return then();
    Request::send("Get_BattleField_Chat", {{"type", "all"}}, {.success = on(this, [this, then](const Value& reply) {
        battleField.setData(reply["worldGroupId"], readLines(reply["chat"]["worldChat"]));
        battleFieldGuild.setData(reply["guildGroupId"], readLines(reply["chat"]["guildChat"]));
        // Set only on success, so after a failed request the next call asks again.
        battleFieldLoaded = true;
        then();
    })});
}
