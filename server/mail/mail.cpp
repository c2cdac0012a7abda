// Mails are kept as the client reads them, newest first. A new player finds those of server/replies/firstmails.json.
#include "server/mail/mail.h"

#include "server/alliance/tech.h"
#include "server/kingdom/kingdoms.h"
#include "server/message.h"
#include "server/realm.h"
#include "tables/text.h"

#include <set>

namespace server {

using Mails = std::vector<Value>;
// The client gets further pages by raising `skip`.
constexpr size_t PAGE = 10;
constexpr int MOST = 200;  // older ones are forgotten, but for locked ones and gifts

// These folders are sent as a newest mail and a number of unread ones, and then page by page.
// Messages, alliance mails and gifts aren't here, because Mail_Open sends their lists whole.
constexpr std::string_view FOLDERS[] = {
    "mailNotice", "mailActivity", "mailWar", "mailFightMonster", "mailExplore", "mailSiege", "mailGather"};

// Four types share the folder of war.
static std::string_view folderOf(const Value& mail) {
    // Mails of the type mailWar itself, the fourth, pass through unchanged.
    const auto type = mail["type"].view();
    return type == "mailScout" || type == "mailOccupy" || type == "mailWarTip" ? "mailWar" : type;
}

static const Part<Mails> mailsOf(
    "mails", [](const Player&, std::string_view key) { return ::read<Mails>(fixedReply("firstmails")[key]); });

static bool isUnread(const Value& mail) { return mail["isRead"].num() == 0; }
// The field must be there and be false: a mail without it has no gift, and one with true has been
// claimed.
static bool hasGift(const Value& mail) { return mail["isReceived"] && !mail["isReceived"].flag(); }

// Puts the mail in its place by time, gives it an id and the fields that the other functions rely
// on, and then makes room if the box is too full.
void deliver(Player& player, std::string_view type, const Value& mail) {
    Mails& mails = mailsOf(player);
    if (type == "mailMessage")  // the last one of each conversation
        std::erase_if(
            mails, [&](auto& each) { return each["type"].view() == type && each["uid"].text() == mail["uid"].text(); });
    // Counts on from 100, so the first mail delivered gets 101. The counter is kept apart from the
    // mails, so the id of a deleted mail isn't given out again.
    static const Part<int64_t> lastId("lastMail", [](const Player&, std::string_view) { return int64_t{100}; });
    const int64_t id = ++lastId(player);
    // What the player wrote himself arrives as read and doesn't raise his unread count.
    const bool isOwn = mail["senderUid"].text() == player.uid;
    const Value record =
        join(mail, {{"id", id}, {"type", type}, {"isRead", int(isOwn)}, {"isLocked", false}, {"recordTime", now()},
                       {"sid", kingdomOf(player)}});  // where the places lie of which it tells
    // Goes in before the first mail that isn't newer, which keeps the box newest first; of two
    // with the same time, the later delivery leads.
    auto isOlder = [&](auto& each) { return each["recordTime"].num() <= record["recordTime"].num(); };
    mails.insert(std::ranges::find_if(mails, isOlder), record);
    auto isSpare = [](auto& each) { return !each["isLocked"].flag() && !hasGift(each); };
    // Only spare mails are counted and dropped, so locked ones and waiting gifts don't push others
    // out. The search runs from the back and finds the oldest. The base of a reverse iterator lies
    // one past its element, hence the std::next. With 201 spare mails the oldest goes and 200
    // stay.
    if (std::ranges::count_if(mails, isSpare) > MOST)
        mails.erase(std::next(std::find_if(mails.rbegin(), mails.rend(), isSpare)).base());
    player.push(Push::mail, record);
}

// An empty gift sends no mail at all. The isReceived of false is what makes the gift claimable and
// keeps the mail from being dropped or deleted until then.
void sendPrize(Player& player, const Value& title, const Value& gift, int64_t para, int about) {
    if (gift.size() == 0) return;
    deliver(player, "mailAJiaSha",
        {{"subtype", "eventScore"}, {"title", title}, {"content", about}, {"para1", para}, {"isReceived", false},
            {"gift", gift}});
}

void sendLeft(Player& player, const Value& title, const Value& gift) {
    constexpr int ABOUT = 6542500;
    sendPrize(player, title, gift, 0, ABOUT);
}

void tellShieldHeld(Player& player, const Lord& attacker) {
    constexpr int PEACE = 6208117, KEPT_OFF = 3110123, HELD = 3110124;
    deliver(player, "mailWarTip", {{"tiptitle", PEACE}, {"title", HELD}, {"content", text(KEPT_OFF, attacker.name)}});
}

// Adds up kind by kind: 5 food together with 3 food and 2 wood is 8 food and 2 wood. The first
// gift comes by value, so the caller's own stays as it was.
Value together(Value gift, const Value& more) {
    for (auto [kind, count] : more.members()) gift = gift.with(kind, gift[kind].num() + count.num());
    return gift;
}

Value mailWith(Player& player, int64_t id) {
    for (auto& mail : mailsOf(player))
        if (mail["id"].num() == id) return mail;
    return {};
}

// Replaces the whole record, so the caller must hand over a complete mail, best one got from
// mailWith() and altered. An id that isn't in the box changes nothing.
void changeMail(Player& player, const Value& changed) {
    for (auto& mail : mailsOf(player))
        if (mail["id"].num() == changed["id"].num()) mail = changed;
}

int64_t unreadMails(Player& player) { return std::ranges::count_if(mailsOf(player), isUnread); }

// Those that the request names: by their ids, or all of some types.
static std::function<bool(const Value&)> named(const Value& content) {
    // The sets are copied into the returned function, which therefore doesn't depend on the
    // request any more.
    std::set<int64_t> ids;
    std::set<std::string> types;
    for (Value id : content["ids"]) ids.insert(id.num());
    for (Value type : content["types"]) types.insert(type.text());
    // A single type counts only when no ids are given: ids of 7 with the type mailWar name mail 7
    // alone. Types are compared with folders, so mailWar takes in scout reports too.
    if (ids.empty() && content["type"]) types.insert(content["type"].text());
    return [=](const Value& mail) {
        return ids.contains(mail["id"].num()) || types.contains(std::string(folderOf(mail)));
    };
}

static const Message overview("Mail_Open", [](Player& player, const Value&) {
    const Mails mails = mailsOf(player);
    Value reply = Value::map({});
    for (auto type : FOLDERS) {
        int64_t unread = 0;
        Value newest;
        for (auto& mail : mails)
            if (folderOf(mail) == type) {
                // The box is newest first, so the first hit is the newest.
                if (!newest) newest = mail;
                unread += isUnread(mail);
            }
        if (newest) reply = reply.with(std::string(type) + "FirstItem", newest);
        reply = reply.with(std::string(type) + "UnreadNum", unread);
    }
    // These types are folders of their own, so the plain type is enough here.
    for (std::string type : {"mailMessage", "mailGuild", "mailAJiaSha"}) {
        Mails list;
        std::ranges::copy_if(mails, std::back_inserter(list), [&](auto& mail) { return mail["type"].view() == type; });
        reply = reply.with(type + "List", Value::list(list));
    }
    return reply;
});

static const Message list("Mail_Get_List", [](Player& player, const Value& content) -> Value {
    const std::string type = content["type"].text();
    Mails page;
    // Counted down only by mails of this folder, as the test of the folder comes first. A skip of
    // 10 passes over ten of them and the page begins with the eleventh.
    int64_t skip = content["skip"].num();
    for (auto& mail : mailsOf(player))
        if (folderOf(mail) == type && skip-- <= 0 && page.size() < PAGE) page.push_back(mail);
    return Value::map({{type, Value::list(page)}});
});

static const Message read("Mail_Read", [](Player& player, const Value& content) -> Value {
    Mails& mails = mailsOf(player);
    int64_t count = 0;
    // Counts just those that were still unread, so the same request sent again answers 0.
    for (auto isNamed = named(content); auto& mail : mails)
        if (isNamed(mail) && isUnread(mail)) mail = mail.with("isRead", 1), ++count;
    return {{"mailCountByType", count}};
});

// Pays the gift out and returns the altered mail. The caller must check hasGift() first and put
// the result back into the box, or the gift could be claimed once more. The lock goes too, so the
// mail can then be deleted or forgotten.
static Value claim(Player& player, const Value& mail) {
    const Value gift = mail["gift"];
    for (auto [kind, count] : gift.members()) player.gain(kind, count.num());
    return mail.with("isReceived", true).with("isLocked", false);
}

// What the player has after a claim.
static Value claimed(Player& player) {
    return join(player.stocks(), {{"guildHonor", earnHonor(player, 0)}, {"heros", player.herosRecord()}});
}

// Honour and alliance points have two names each.
static std::string gainOf(std::string_view kind) {
    // Both names of a kind lead to one entry, so their amounts are added together in the reply.
    return kind == "honor" ? "allihonor" : kind == "alliance_point" ? "alliscore" : std::string(kind);
}

// What comes in pages is read to its end, and its gifts claimed, though the client names only those that it holds.
static const Message readAll("Mail_Read_All", [](Player& player, const Value& content) {
    Mails& mails = mailsOf(player);
    const auto isNamed = named(content);
    // Holds views of FOLDERS, not of the mails, so they stay valid while the mails are rewritten
    // below. A folder is read to its end as soon as one of its mails is named; the other types
    // only as far as they are named.
    std::set<std::string_view> whole;
    for (auto type : FOLDERS)
        if (std::ranges::any_of(mails, [&](auto& mail) { return folderOf(mail) == type && isNamed(mail); }))
            whole.insert(type);
    int64_t count = 0;
    std::map<std::string, int64_t> gains;
    for (auto& mail : mails) {
        if (!isNamed(mail) && !whole.contains(folderOf(mail))) continue;
        // Must come before the mail is marked as read, or nothing would be counted.
        count += isUnread(mail);
        mail = mail.with("isRead", 1);
        if (!hasGift(mail)) continue;
        const Value gift = mail["gift"];
        for (auto [kind, num] : gift.members()) gains[gainOf(kind)] += num.num();
        mail = claim(player, mail);
    }
    // Without a gift the stocks haven't changed, and the count alone is enough.
    const Value reply{{"mailCountByType", count}};
    return gains.empty() ? reply : join(claimed(player), reply.with("addToolMap", toValue(gains)));
});

static const Message claimGifts("Get_Gifts_By_Email", [](Player& player, const Value& content) {
    Mails& mails = mailsOf(player);
    auto mail = std::ranges::find(mails, content["id"].num(), [](auto& each) { return each["id"].num(); });
    // A mail that is gone and a gift already claimed are refused alike, so a repeated request pays
    // nothing.
    demand(mail != mails.end() && hasGift(*mail), Refusal::NotYet);
    *mail = claim(player, *mail);
    // The gift stays in the mail after the claim, so it can still be read here.
    const bool isLoot = (*mail)["subtype"].view() == "fightWorldBoss";
    return isLoot ? claimed(player).with("addTools", (*mail)["gift"]) : claimed(player);
});

// Turns the lock of each named mail over by itself: a second request undoes the first, and a mixed
// choice stays mixed.
static const Message lock("Mail_Locked", [](Player& player, const Value& content) {
    Mails& mails = mailsOf(player);
    for (auto isNamed = named(content); auto& mail : mails)
        if (isNamed(mail)) mail = mail.with("isLocked", !mail["isLocked"].flag());
    return Value::map({});
});

// Locked mails and those with a waiting gift stay, and the reply doesn't name them. It lists the
// ids that are gone for each folder, joined as in "101|105".
static const Message erase("Mail_Delete", [](Player& player, const Value& content) {
    Mails& mails = mailsOf(player);
    std::map<std::string, std::string> gone;  // by the folder that the reply names
    const auto tell = [&gone](const char* folder, const Value& id) {
        std::string& ids = gone[folder];
        ids += (ids.empty() ? "" : "|") + id.text();
    };
    // The client may still hold mails that deliver() has dropped. Their folder can't be known any
    // more, so they go under delMailOther.
    for (Value id : content["ids"])  // those that were forgotten meanwhile
        if (!mailWith(player, id.num())) tell("delMailOther", id);
    for (auto isNamed = named(content); auto& mail : mails) {
        if (!isNamed(mail) || mail["isLocked"].flag() || hasGift(mail)) continue;
        const auto type = folderOf(mail);
        tell(type == "mailNotice"     ? "delMailNotice"
             : type == "mailActivity" ? "delMailActivity"
             : type == "mailWar"      ? "delMailWar"
                                      : "delMailOther",
            mail["id"]);
        // Only emptied here, after its id was told, and removed below in one go, since erasing
        // inside the loop would invalidate it.
        mail = {};
    }
    std::erase_if(mails, [](auto& mail) { return !mail; });
    return toValue(gone);
});

}  // namespace server
