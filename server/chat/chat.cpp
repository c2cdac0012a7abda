// Chat: what the player says in a room comes back to him. A few lords of the kingdom talk too, and answer.
#include "server/chat/chat.h"

#include "server/alliance/alliance.h"
#include "server/kingdom/court.h"
#include "server/kingdom/kingdoms.h"
#include "server/mail/mail.h"
#include "server/message.h"
#include "server/realm.h"
#include "tables/goods.h"
#include "tables/text.h"

#include <algorithm>

namespace server {

namespace {
// The number in words refers to the text tables, and 0 means that only foreign holds something to
// say. The language is set only where there is something to translate.
struct Phrase {
    const char* lord;  // his uid
    int words;
    const char *foreign = "", *language = "";  // what he says in place of them
    std::string plain() const { return words ? text(words, realm().kingdom) : foreign; }
    std::string spoken() const { return *foreign ? foreign : plain(); }
};
// The order matters: the turn picks an entry by its remainder, which decides both the remark and
// its speaker. Translate searches the same table by what was spoken.
constexpr Phrase PHRASES[] = {{"1000207", 6530011}, {"1000311", 6530012, "Wer kommt mit zur alten M\u00fchle?", "de"},
    {"1000208", 6530013},
    {"1000415", 6530014,
        "\u0645\u0633\u0627\u0621 \u0627\u0644\u062e\u064a\u0631! \u0645\u0646 \u064a\u062d\u062a\u0627\u062c 200 "
        "\u0645\u0646 \u0627\u0644\u062e\u0634\u0628\u061f",
        "ar"},
    {"1000207", 6530015}, {"1000311", 0, "#003 #001"}, {"1000208", 6530016}, {"1000500", 6530017},
    {"1000415", 6530018, "\u0634\u0643\u0631\u0627", "ar"}, {"1000500", 6530019}};
constexpr Phrase FIELD_PHRASES[] = {
    {"1000500", 6530020}, {"1000311", 6530021}, {"1000207", 6530022}, {"1000901", 6530023}};
constexpr int ANSWERS[] = {6530024, 6530025, 6530026};

// A group's number is the index of its first line divided by this, so groupOf and newestGroup must
// use the same size.
constexpr size_t GROUP = 20;

// The speaker's alliance, office and castle level are written into the line, so older lines keep
// what held when they were said.
Value lineOf(const Lord& lord, int type, std::string_view words, int64_t time) {
    return {{"type", type}, {"serverId", realm().kingdom}, {"fromId", lord.uid}, {"fromName", lord.name},
        {"fromVipLevel", lord.vipLevel}, {"userflag", lord.userflag}, {"content", words}, {"time", time},
        {"guildId", allianceIdOf(lord.uid)}, {"image", lord.image}, {"shortName", shortNameOf(lord.uid)},
        {"longitude", 200}, {"latitude", 200}, {"castleLevel", lord.castleLevel}, {"special", officeOf(lord.uid)}};
}

// A room or a conversation: where its lines are kept, and the command that brings a new one.
struct Room {
    std::string key;
    int type;
    Push::Command command;
};
// The key serves twice: it names the place where the lines are stored, and it is what Asked
// remembers to find the room again.
const Room KINGDOM{"kingdomChat", 1, Push::inKingdom}, ALLIANCE{"allianceChat", 2, Push::inAlliance};
const Room FIELD_ROOM{"fieldChat", 1, Push::onField}, FIELD_ALLIANCE{"fieldAllianceChat", 2, Push::inAllianceOnField};
const Room& roomOf(std::string_view key) {
    for (auto* room : {&ALLIANCE, &FIELD_ROOM, &FIELD_ALLIANCE})
        if (room->key == key) return *room;
    // A key that matches none of the three above falls back to the kingdom's room.
    return KINGDOM;
}
// Each correspondent has a room of his own, such as "letters1000207". It is made on demand and
// returned by value.
Room letters(std::string_view uid) { return {"letters" + std::string(uid), 2, Push::letter}; }

bool isOfAlliance(const Room& room) { return room.key == ALLIANCE.key || room.key == FIELD_ALLIANCE.key; }
bool isIn(const Player& player, const Lord& lord, const Room& room) {
    // The first test keeps a player without an alliance from matching lords who have none either.
    return !isOfAlliance(room) || (allianceOf(player.uid) && allianceOf(player.uid) == allianceOf(lord.uid));
}
// Each alliance and each kingdom has lines of its own.
std::string placeOf(const Player& player, const Room& room) {
    if (isOfAlliance(room)) return fmt::format("{}{}", room.key, allianceIdOf(player.uid));
    // The first kingdom uses the bare key, the seventh "kingdomChat7". The field room is shared by
    // the kingdoms.
    return room.key == KINGDOM.key && realm().kingdom > 1 ? fmt::format("{}{}", room.key, realm().kingdom) : room.key;
}
const Lord& speakerOf(const Phrase& phrase) { return realm().lords[resident(phrase.lord)]; }
const Lord& speakerOf(int64_t turn) { return speakerOf(PHRASES[size_t(turn) % std::size(PHRASES)]); }

using Lines = std::vector<Value>;

// What was said before the player first looked.
Lines firstLines(const Player& player, const Room& room) {
    Lines lines;
    if (room.key == FIELD_ROOM.key || room.key == FIELD_ALLIANCE.key) {
        for (auto& phrase : FIELD_PHRASES)
            if (const Lord& lord = speakerOf(phrase); isIn(player, lord, room))
                lines.push_back(lineOf(lord, room.type, phrase.spoken(), now()));
        return lines;
    }
    // Conversations begin empty; only the rooms get invented lines.
    if (room.key != KINGDOM.key && room.key != ALLIANCE.key) return lines;
    constexpr int64_t BEFORE = 50;
    // Runs from the oldest to the newest, nine minutes apart: the first line is 450 minutes old,
    // the last 9. Phrase and speaker use the same index, so each lord says his own words; in the
    // alliance's room, lines of lords from elsewhere are left out.
    for (int64_t i = BEFORE; i > 0; --i) {
        const Phrase& phrase = PHRASES[size_t(BEFORE - i) % std::size(PHRASES)];
        if (const Lord& lord = speakerOf(BEFORE - i); isIn(player, lord, room))
            lines.push_back(lineOf(lord, room.type, phrase.spoken(), now() - i * 9 * MINUTE));
    }
    return lines;
}

// Gives the stored lines themselves, so changes to the result last. A place is filled when it is
// found empty, which means that a room without a speaker is tried again at the next call.
Lines& linesOf(Player& player, const Room& room) {
    const std::string place = placeOf(player, room);
    Lines& lines = Part<Lines>(place)(player);
    if (lines.empty()) lines = firstLines(player, room);
    return lines;
}

// Stores the line and pushes it, so that what the client shows now also appears when it asks for
// the group later. Going through linesOf puts the invented lines before the first real one.
void tell(Player& player, const Room& room, const Value& line) {
    linesOf(player, room).push_back(line);
    player.push(room.command, line);
}

// A letter is in the mailbox too.
void write(Player& player, const Lord& peer, const Value& line) {
    // The peer is the other party in both directions, so question and answer land in the same
    // conversation; senderUid tells who wrote.
    tell(player, letters(peer.uid), line);
    deliver(player, "mailMessage",
        {{"uid", peer.uid}, {"senderUid", line["fromId"]}, {"name", peer.name}, {"guildName", shortNameOf(peer.uid)},
            {"image", peer.image}, {"content", line["content"]}});
}

const Part<std::map<std::string, Value>> blockedBy("blockUsers");
bool isBlocked(const Player& player, const Lord& lord) { return blockedBy(player).contains(lord.uid); }

bool payHorn(Player& player, bool withGold) {
    const int64_t price = config::tempGoods[goods::horn].price;
    // Checks before it takes, so a refusal costs nothing.
    if (withGold ? player.gold < price : player.tools[goods::horn] < 1) return false;
    withGold ? player.payGold(price) : player.payTool(goods::horn);
    return true;
}

// --- What the player says

struct Asked {  // to whom he has spoken, who will answer
    std::string room, to;
    FIELDS(room, to)
};
const Part<Asked> askedBy("chatAnswer");

// One of them may have moved to another kingdom.
std::optional<Lord> addressee(const std::string& uid) {
    // Lives until the function returns, so the lookup happens while it is in force. The lord is
    // returned by value, and callers need no reference into that kingdom.
    const Abroad there(homeOf(uid));
    return findLord(uid);
}

// The path of whatever the player says: pay for a horn, stamp the line, store and push it, then
// remember whom to let answer at the next heartbeat.
void hear(Player& player, const Room& room, const Value& said) {
    constexpr int HORN = 4;
    // A horn that can't be paid ends here without an error: the line isn't stored, pushed or
    // answered.
    if (said["type"].num() == HORN && !payHorn(player, said["isUseGold"].flag())) return;
    // Time, office and flag come from the server and replace what the client sent under these
    // names.
    const Value line = said.with("time", now())
                           .with("special", officeOf(player.uid))
                           .with("userflag", realm().lords[player.uid].userflag);
    const std::string to = said["toId"].text();
    const auto peer = addressee(to);
    // An empty toId means a room. One that is given must belong to a known lord.
    demand(peer || to.empty(), Refusal::Gone);
    if (peer) write(player, *peer, line);
    else tell(player, room, line);
    askedBy(player) = {room.key, to};
}

const Command toKingdom(Push::toKingdom, [](Player& player, const Value& line) { hear(player, KINGDOM, line); });
const Command toAlliance(Push::toAlliance, [](Player& player, const Value& line) { hear(player, ALLIANCE, line); });
const Command toLord(
    Push::toLord, [](Player& player, const Value& line) { hear(player, letters(line["toId"].text()), line); });

// Of all who get such a letter one answers, each time another.
void circulate(Player& player, const Value& line, const std::vector<std::string>& readers) {
    if (readers.empty()) return;
    // The current second picks the reader: with four of them, second 1003 gives the last. Putting
    // his uid into toId makes hear file the letter with him and await his answer.
    const std::string& uid = readers[size_t(now() / 1000) % readers.size()];
    hear(player, letters(uid), line.with("toId", uid));
}

const Command toMembers(Push::toMembers, [](Player& player, const Value& line) {
    std::vector<std::string> readers;
    if (const Alliance* alliance = allianceOf(player.uid))
        for (auto& [uid, member] : alliance->members)
            if (!realm().lords[uid].isPlayer) readers.push_back(uid);
    circulate(player, line, readers);
});
const Command toSubjects(Push::toSubjects, [](Player& player, const Value& line) {
    std::vector<std::string> readers;
    // Nobody is collected unless the player is king, and circulate then does nothing.
    for (auto& [uid, lord] : realm().lords)
        if (!lord.isPlayer && kingUid() == player.uid) readers.push_back(uid);
    circulate(player, line, readers);
});

const Message toField("Send_BattleField_Chat", [](Player& player, const Value& line) -> Value {
    // The reply is empty because the line itself comes back as a push from tell.
    hear(player, line["protocolId"].num() == Push::toAlliance ? FIELD_ALLIANCE : FIELD_ROOM, line);
    return Value::map({});
});

// --- What the lords say, at the beats of the push channel's heart: an answer to the player, else something now and
// then

const Part<int64_t> turnOf("chatTurn");

// Whoever of an alliance the server plays; elsewhere those who have phrases.
const Lord* speakerIn(const Player& player, const Room& room, int64_t turn) {
    // Gathers those who may speak and picks one by the turn, so that they alternate. Players and
    // blocked lords are left out, and the result is null when nobody remains; callers must check
    // that.
    std::vector<const Lord*> speakers;
    auto add = [&](const Lord& lord) {
        if (!lord.isPlayer && !isBlocked(player, lord)) speakers.push_back(&lord);
    };
    if (!isOfAlliance(room))
        for (auto& phrase : PHRASES) add(speakerOf(phrase));
    else if (const Alliance* alliance = allianceOf(player.uid))
        for (auto& [uid, member] : alliance->members) add(realm().lords[uid]);
    return speakers.empty() ? nullptr : speakers[size_t(turn) % speakers.size()];
}

// Answers once: a letter through its addressee, a line in a room through whoever speakerIn picks.
// If the addressee is a player or blocked, the letter stays unanswered and nobody else steps in.
void answer(Player& player, const Asked& asked) {
    const int64_t turn = turnOf(player);
    const std::string words = text(ANSWERS[size_t(turn) % std::size(ANSWERS)], player.name);
    if (const auto lord = addressee(asked.to)) {
        if (!lord->isPlayer && !isBlocked(player, *lord)) writeLetter(player, *lord, words);
        return;
    }
    const Room& room = roomOf(asked.room);
    if (const Lord* lord = speakerIn(player, room, turn)) tell(player, room, lineOf(*lord, room.type, words, now()));
}

const Command beat(Push::heartbeat, [](Player& player, const Value&) {
    constexpr int64_t BEATS = 3;  // from one remark to the next
    // Counts each beat, also those that bring an answer. An answer on a beat that is due for a
    // remark therefore replaces that remark.
    const int64_t turn = turnOf(player)++;
    // The question is cleared before it is answered, so the next beat doesn't answer it again.
    if (const Asked asked = std::exchange(askedBy(player), {}); !asked.room.empty()) return answer(player, asked);
    if (turn % BEATS != 0) return;
    constexpr int64_t ROUND = 7;  // of which the first remark is made among allies
    // Turns 0, 3 and 6 give the remarks 0, 1 and 2.
    const int64_t remark = turn / BEATS;
    const Phrase& phrase = PHRASES[size_t(remark) % std::size(PHRASES)];
    // Remarks 0, 7 and 14 go to the alliance, and dividing by ROUND moves on by one ally each
    // time. At turn 21 remark 7 is said by the second of them. Without an ally to speak it goes to
    // the kingdom instead.
    if (const Lord* ally = remark % ROUND ? nullptr : speakerIn(player, ALLIANCE, remark / ROUND))
        return tell(player, ALLIANCE, lineOf(*ally, ALLIANCE.type, phrase.plain(), now()));
    const Lord& lord = speakerOf(phrase);
    if (!isBlocked(player, lord)) tell(player, KINGDOM, lineOf(lord, KINGDOM.type, phrase.spoken(), now()));
});

// --- Older lines

Value groupOf(Player& player, const Room& room, int64_t group, size_t size = GROUP) {
    auto& lines = linesOf(player, room);
    // A negative group counts as the first, and one beyond the end gives an empty list. Of 45
    // lines, group 2 holds the last 5.
    const size_t from = std::min(size_t(std::max<int64_t>(group, 0)) * size, lines.size());
    return Value::list({lines.begin() + long(from), lines.begin() + long(std::min(from + size, lines.size()))});
}

int64_t newestGroup(Player& player, const Room& room) {
    const auto count = int64_t(linesOf(player, room).size());
    // One is subtracted so that a full group stays the newest: 40 lines end in group 1, not in an
    // empty group 2. Without lines it is 0.
    return std::max<int64_t>(count - 1, 0) / int64_t(GROUP);
}

const Message rooms("Chat_Room_Message", [](Player& player, const Value&) -> Value {
    const int64_t world = newestGroup(player, KINGDOM), guild = newestGroup(player, ALLIANCE);
    return {{"worldChatGroupId", world}, {"guildChatGroupId", guild},
        {"chat", {{"worldChat", groupOf(player, KINGDOM, world)}, {"guildChat", groupOf(player, ALLIANCE, guild)}}}};
});
const Message kingdomGroup("Chat_Room_Kingdom_Group", [](Player& player, const Value& content) -> Value {
    const int64_t group = content["groupId"].num();
    return {{"groupId", group}, {"chat", {{"worldChat", groupOf(player, KINGDOM, group)}}}};
});
const Message allianceGroup("Chat_Room_Alliance_Group", [](Player& player, const Value& content) -> Value {
    const int64_t group = content["groupId"].num();
    return {{"groupId", group}, {"chat", {{"guildChat", groupOf(player, ALLIANCE, group)}}}};
});

// Both rooms with the newest lines, or an older group of one.
const Message fieldGroup("Get_BattleField_Chat", [](Player& player, const Value& content) -> Value {
    constexpr size_t FIELD_GROUP = 10;
    auto newest = [&](const Room& room) { return int64_t(linesOf(player, room).size() / FIELD_GROUP); };
    const bool isAll = content["type"].text() == "all";
    const int64_t world = isAll ? newest(FIELD_ROOM) : content["groupId"].num(),
                  guild = isAll ? newest(FIELD_ALLIANCE) : content["groupId"].num();
    return {{"groupId", content["groupId"]}, {"worldGroupId", world}, {"guildGroupId", guild},
        {"chat", {{"worldChat", groupOf(player, FIELD_ROOM, world, FIELD_GROUP)},
                     {"guildChat", groupOf(player, FIELD_ALLIANCE, guild, FIELD_GROUP)}}}};
});

Value page(Player& player, const std::string& uid, int64_t before) {
    constexpr size_t PAGE = 10;
    // A copy, since the filter below removes lines that must stay in the stored conversation.
    auto lines = linesOf(player, letters(uid));
    // The time is that of the oldest line the client has, and it is excluded itself. Zero or less
    // asks for the newest page.
    if (before > 0) std::erase_if(lines, [before](const Value& line) { return line["time"].num() >= before; });
    return Value::list({lines.end() - long(std::min(PAGE, lines.size())), lines.end()});
}

const Message conversation("Chat_Mail_Message", [](Player& player, const Value& content) -> Value {
    return {{"chat", page(player, content["toUid"].text(), content["time"].num())}};
});
const Message moderator("CS_GET_MOD_INFO", [](Player& player, const Value&) -> Value {
    const std::string uid = resident("1000207");
    return {{"toUid", uid}, {"chat", page(player, uid, 0)}};
});

// --- Other things that one does with a line

const Message translate("Translate", [](Player&, const Value& content) -> Value {
    auto phrase = std::ranges::find(PHRASES, content["q"].text(), &Phrase::spoken);
    // The end must be ruled out before the phrase is read. A phrase without a language, like text
    // that isn't in the table, comes back unchanged and as English.
    const bool isKnown = phrase != std::end(PHRASES) && *phrase->language;
    Value translation{{"translatedText", isKnown ? Value(text(phrase->words)) : content["q"]},
        {"detectedSourceLanguage", isKnown ? phrase->language : "en"}};
    // The translation is JSON packed as a string inside the reply.
    return {{"googleString", Value{{"data", {{"translations", Value::list({translation})}}}}.json()}};
});

const Message block("Block_User", [](Player& player, const Value& content) -> Value {
    const std::string uid = content["blockUser"].text();
    demand(!uid.empty() && uid != player.uid, "A lord can't block himself");
    const auto lord = findLord(uid);
    auto& blocked = blockedBy(player);
    // Removed first in either case, so blocking again refreshes the entry and unblocking someone
    // who wasn't blocked does no harm.
    blocked.erase(uid);
    if (content["isBlock"].flag())
        blocked[uid] = {{"uid", uid}, {"name", lord ? lord->name : "Lord " + uid}, {"guildShortName", shortNameOf(uid)},
            {"image", lord ? lord->image : 10001}, {"power", lord ? lord->force : 10'000}};
    return {{"blockUsers", toValue(blocked)}};
});

// Puts the lines end to end without names, 26 values for each, so the client can tell them only by
// position. Adding, dropping or moving one shifts whatever follows.
Value flat(const Value& group, int command) {
    std::vector<Value> values;
    for (Value line : group)
        for (Value value :
            {line["userflag"], Value(command), Value(), Value(1000), line["type"], line["serverId"], line["fromId"],
                line["fromName"], line["fromVipLevel"], line["toId"], line["toName"], Value(0), line["content"],
                line["time"], Value(), Value(), line["guildId"], line["head"], line["image"], line["shortName"],
                line["isUseGold"], line["longitude"], line["latitude"], line["castleLevel"], line["special"], Value()})
            values.push_back(value ? value : Value(""));
    return Value::list(values);
}
}  // namespace

void sayJoinUs(Player& player) {
    constexpr int JOIN_US = 5;
    tell(player, KINGDOM, lineOf(realm().lords[player.uid], JOIN_US, "", now()));
}

void writeLetter(Player& to, const Lord& from, std::string_view words) {
    // The sender is the peer here, so the letter lands in the same conversation as the player's
    // own letters to him.
    write(to, from, lineOf(from, 2, words, now()).with("toId", to.uid));
}

Value chatRecord(Player& player) {
    constexpr long KEPT = 200;  // older ones are forgotten, now that the client counts the groups anew
    // Must come before the groups are counted, because cutting lines off the front changes the
    // numbers of the rest. Of 230 lines the oldest 30 go, and the newest group is then 9.
    for (auto* room : {&KINGDOM, &ALLIANCE})
        if (auto& lines = linesOf(player, *room); lines.size() > KEPT) lines.erase(lines.begin(), lines.end() - KEPT);
    const int64_t world = newestGroup(player, KINGDOM), guild = newestGroup(player, ALLIANCE);
    return {{"worldChatGroupId", world}, {"worldChat", flat(groupOf(player, KINGDOM, world), Push::inKingdom)},
        {"guildChatGroupId", guild}, {"guildChat", flat(groupOf(player, ALLIANCE, guild), Push::inAlliance)},
        {"blockUsers", toValue(blockedBy(player))}};
}

}  // namespace server
