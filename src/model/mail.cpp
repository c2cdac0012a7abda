/*
 * Keeps the player's mails by id in one map that owns them, while folders hold sorted pointers
 * into it, so a mail has to leave its folder whenever it leaves the map. The overview and the
 * pages of lists enter through keep; pushed mails pass updateMail, which also books what they
 * changed for the player. Actions send a request and touch the stored mails when it succeeds,
 * looking them up by id again since they may have gone meanwhile. Changes to the unread numbers
 * end in countUnread, which hands the sum to the user model.
 */
#include "model/mail.h"

#include "model/army.h"
#include "model/equip.h"
#include "model/goods.h"
#include "model/hospital.h"
#include "model/notices.h"
#include "model/stateobject.h"
#include "model/system.h"
#include "model/territory.h"
#include "model/user.h"
#include "rules/day.h"
#include "tables/text.h"
#include "tables/war.h"

template EmailProxy& stateObject<EmailProxy>();

using proxy::emailProxy;
using proxy::userProxy;

static const PushCommand push(Push::mail, [](const Value& mail) { emailProxy.updateMail(mail); });

constexpr size_t PAGE = 10;
// Under these keys a value may come as JSON text; readMail unpacks them once, so that later code
// can walk them as maps.
constexpr std::string_view packed[] = {"army", "trap", "income", "resource", "unCollectedResource", "mBuff", "fBuff",
    "aidInfo", "mBuffDetail", "fBuffDetail", "massDetails", "enemyDetails", "details", "woundedArmy", "gift"};

Mail readMail(const Value& record) {
    Mail mail;
    // The explicit <Mail> picks the general template. A plain fill(mail, record) would choose the
    // overload for Mail, which calls readMail, and so recurse without end.
    fill<Mail>(mail, record);
    std::vector<Value::Member> members;
    for (auto [key, value] : record.members()) {
        bool isPacked = std::find(std::begin(packed), std::end(packed), key) != std::end(packed);
        members.emplace_back(key, isPacked ? unpacked(value) : value);
    }
    mail.record = Value::map(members);
    return mail;
}

std::string exploredPlace(const Mail& report) {
    const int64_t level = report["exploreId"].num();
    // One exploreId stands for the snowman and is no level, so it gets a text without a number.
    return level == territory::SNOWMAN ? text(109103) : text(108897, level);
}

static bool isLetter(const Mail& mail) {
    // Letters belong to no folder: each is a row of its own in the overview.
    return mail.type == "mailMessage" || mail.type == "mailGuild" || mail.type == "mailAJiaSha";
}

static bool isNewer(const Mail* a, const Mail* b) {
    // Ids settle ties, so mails of the same second keep a fixed order.
    return std::pair(a->recordTime.value, a->id) > std::pair(b->recordTime.value, b->id);
}

template <class Folders>
static auto folderOf(Folders& folders, std::string_view type) {
    // These three kinds share the war folder. The result is null for a type without a folder,
    // which callers use to tell letters from reports.
    if (type == "mailScout" || type == "mailOccupy" || type == "mailWarTip") type = "mailWar";
    auto found = std::find_if(folders.begin(), folders.end(), [&](auto& folder) { return folder.type == type; });
    return found == folders.end() ? nullptr : &*found;
}

// Their list shows them whole, and locks all or none.
static bool isLockedAsOne(const MailFolder& folder) {
    return folder.type == "mailGather" || folder.type == "mailFightMonster" || folder.type == "mailExplore";
}

// The order matters: getData puts the first three folders above all sorted rows.
EmailProxy::EmailProxy()
    : folders{{{"mailNotice"}, {"mailActivity"}, {"mailWar"}, {"mailFightMonster"}, {"mailExplore"}, {"mailSiege"},
          {"mailGather"}}} {}

void EmailProxy::load(Request::Callbacks callbacks) {
    callbacks.success = on(this, [this](const Value& content) { setData(content); });
    Request::send("Mail_Open", {}, std::move(callbacks));
}

void EmailProxy::setData(const Value& content) {
    std::set<int64_t> answered;  // which only the client may know
    for (auto& [id, mail] : mails)
        if (mail.isHead) answered.insert(id);
    // Letters are built anew from the reply, so the old ones go together with the conversations
    // that name them. No folder points to them.
    std::erase_if(mails, [](auto& each) { return isLetter(each.second); });
    conversations.clear();
    for (auto& folder : folders) {
        std::string name(folder.type);
        Value newest = content[name + "FirstItem"];
        const bool isOpened = folder.mails.size() > 1;
        if (folder.mails.empty() || folder.mails.front()->id != newest["id"].num()) {  // else nothing has come since
            clear(folder);
            // Without a newest mail there is nothing to page through.
            folder.isEnded = !newest;
        }
        // The server's count is taken, as the folder may have loaded just a part of its mails.
        folder.unread = int(std::clamp<int64_t>(content[name + "UnreadNum"].num(), 0, 99'999));
        if (newest) keep(readMail(newest));
        // A folder that held several mails and was cut down to its newest one asks for its first
        // page again. One that wasn't cleared still has more than one and sends nothing.
        if (isOpened && newest && folder.mails.size() == 1) getList(folder.type, false);
    }
    for (auto list : {"mailMessageList", "mailExploreList", "mailGuildList", "mailAJiaShaList"})
        for (Value record : content[list]) {
            Mail mail = readMail(record);
            // Rows sort by isOld and not by isRead, so a mail doesn't jump down the list at the
            // moment it is read.
            mail.isOld = mail.isRead;
            mail.isHead |= answered.contains(mail.id);
            keep(std::move(mail));
        }
    isRequest = true;
    showDialog = false;
    countUnread();
}

void EmailProxy::keep(Mail fresh) {
    if (!fresh.id || !(isLetter(fresh) || folderOf(folders, fresh.type)))
        return log("The mail {} of the type \"{}\" is dropped", fresh.id, fresh.type);
    // A conversation keeps just its last message: a new id replaces the noted one and erases that
    // mail, while the same id again erases nothing. For a new player the noted id is 0, which no
    // kept mail has.
    if (fresh.type == "mailMessage")
        if (auto last = std::exchange(conversations[fresh.uid], fresh.id); last != fresh.id) mails.erase(last);
    // Elements of an unordered_map stay in place when it grows, so folders may point to them. A
    // mail already held is overwritten there and not inserted into its list a second time.
    auto [place, isNew] = mails.try_emplace(fresh.id);
    Mail& mail = place->second;
    mail = std::move(fresh);
    if (auto* folder = folderOf(folders, mail.type); folder && isNew) {
        auto& list = folder->mails;
        list.insert(std::upper_bound(list.begin(), list.end(), &mail, isNewer), &mail);
    }
}

void EmailProxy::countUnread() {
    int sum = 0;
    for (auto& folder : folders) sum += getUnreadNum(folder.type);  // as many as their badges show
    // Mails with a folder are left out here, as its number already holds them, including those not
    // loaded.
    for (auto& [id, mail] : mails) sum += !mail.isRead && !folderOf(folders, mail.type);
    userProxy.setUnreadMailNum(sum);
    fire(notice::UPDATE_ALLEMAIL);
}

// What a fight or a journey has changed for the player.
static void settle(const Mail& mail) {
    if (Value exp = mail["exp"]) userProxy.updateExp(userProxy.getExp() + exp.num());
    // The difference counts: an mLostForce of 30 and a lostForce of 50 give -20, so the power
    // falls by 20.
    if (int64_t change = mail["mLostForce"].num() - mail["lostForce"].num())
        userProxy.updatePower(userProxy.getPower() + change);
    // Income of these kinds enters the stock here, whereas gifts enter it through claim or
    // readAll.
    if (mail.type == "mailFightMonster" || mail.type == "mailExplore") proxy::goodsProxy.addGoods(mail["income"]);
    // The maximum only rises, so a report of a lower level leaves it alone. The snowman's id is
    // kept out, or it would count as a level reached.
    if (const int level = int(mail["exploreId"].num()); level != territory::SNOWMAN)
        userProxy.passExploreMax = std::max(userProxy.passExploreMax, level);
    if (Value monster = mail["monsterCode"]; monster && mail["isFirstWin"].num() == 1)
        userProxy.killMonsterMaxLv =
            std::max(userProxy.killMonsterMaxLv, config::tempMonster[int(monster.num())].level);
}

static bool isAtHome(const Mail& fight) {
    // Missing coordinates read as -1, so a report without a place isn't taken for a fight at 0,0.
    auto stands = [&](auto& city) { return fight["atX"].num(-1) == city.x && fight["atY"].num(-1) == city.y; };
    return stands(userProxy) || (userProxy.isInBattleField() && stands(userProxy.getBattleField()));
}

static void takeWounded(const Mail& mail) {
    auto carry = [](const Value& army) {
        for (auto [code, troop] : army.members())
            proxy::healProxy.addNewWounded(int(toNumber(code)), troop["wounded"].num());
    };
    // The presence of the flag matters first, since 0 is a valid value: at 1 the player's troops
    // are looked up in massDetails, at 0 in enemyDetails.
    Value isAttack = mail["isAttack"];
    if (isAttack) {
        Value army = mail[isAttack.num() == 1 ? "massDetails" : "enemyDetails"][UserProxy::uid]["army"];
        carry(army);
        // Here the troops also leave the army at home: 40 wounded and 10 lost take 50 from it,
        // while 40 go to the hospital. In other fights just the wounded are booked.
        if (isAttack.num() == 0 && mail["fightType"].num() == 3 && isAtHome(mail))
            for (auto [code, troop] : army.members())
                proxy::armsProxy.lose(int(toNumber(code)), troop["wounded"].num() + troop["lost"].num());
    }
    if (mail.type == "mailFightMonster" || mail.type == "mailExplore") carry(mail["details"]);
    // Siege mails map a code straight to a count, not to a record with "wounded" in it.
    if (mail.type == "mailSiege")
        for (auto [code, count] : mail["woundedArmy"].members())
            proxy::healProxy.addNewWounded(int(toNumber(code)), count.num());
}

void EmailProxy::updateMail(const Value& record) {
    Mail mail = readMail(record);
    auto* folder = folderOf(folders, mail.type);
    // A pair of id and time is booked once, so a push that comes twice isn't settled twice. The
    // same id with another time passes. The checks before it keep dropped mails out of the set.
    if (!mail.id || !(folder || isLetter(mail)) || !booked.emplace(mail.id, mail.recordTime.value).second) return;
    const Mail* held = getMail(mail.id);
    // Before the overview is here the mail isn't stored. Just the total rises, until countUnread
    // replaces it.
    if (!isRequest) {
        userProxy.setUnreadMailNum(userProxy.getUnreadMailNum() + 1);
    } else if (held &&
               held->recordTime.value >= mail.recordTime.value) {  // a list has brought it already, but not its count
        // The larger number wins, so the badge doesn't fall below the unread mails in the loaded
        // list.
        if (folder)
            folder->unread = std::max(folder->unread, int(std::ranges::count(folder->mails, false, &Mail::isRead)));
        countUnread();
    } else {
        // The player's own message comes back as a push and must not count as unread.
        if (mail.type == "mailMessage" && mail.senderUid == UserProxy::uid) mail.isRead = true;
        if (folder) {
            ++folder->unread;
            // The newcomer takes over the lock of the newest mail, so that the folder stays all
            // locked or all open.
            if (isLockedAsOne(*folder) && !folder->mails.empty()) mail.isLocked = folder->mails.front()->isLocked;
        }
        // keep gets a copy, because the notices and bookings below still read this mail.
        keep(mail);
        countUnread();
    }
    if (mail.guildMailType == 1) fire(notice::INVITE_JOIN_UNION, {{"mailId", mail.id}});
    if (mail.guildMailType == 3) userProxy.askForGuildId = 0;
    if (mail.guildMailType == 2 || mail.guildMailType == 3)
        fire(notice::REFUSE_JOIN_UNION, {{"type", mail.guildMailType}});
    if (mail.guildMailType == 3) fire(notice::TOAST, {{"text", text(103790, mail["guildName"].text())}});
    // This runs for mails that a list brought first as well, since neither setData nor getList
    // books what a mail tells.
    settle(mail);
    takeWounded(mail);
}

Mail* EmailProxy::getMail(int64_t id) {
    auto mail = mails.find(id);
    return mail == mails.end() ? nullptr : &mail->second;
}

// Notices, activities and wars come first; of the others those that were unread when the overview came.
std::vector<Mail*> EmailProxy::getData() {
    std::vector<Mail*> first, rows;
    for (size_t i = 0; i < folders.size(); ++i)
        if (!folders[i].mails.empty()) (i < 3 ? first : rows).push_back(folders[i].mails.front());
    for (auto& [id, mail] : mails)
        if (!folderOf(folders, mail.type)) rows.push_back(&mail);
    std::sort(
        rows.begin(), rows.end(), [](auto* a, auto* b) { return a->isOld != b->isOld ? b->isOld : isNewer(a, b); });
    // The three go in front after the sorting, so neither their age nor isOld moves them.
    rows.insert(rows.begin(), first.begin(), first.end());
    return rows;
}

std::vector<Mail*> EmailProxy::getData(const std::vector<std::string_view>& types) {
    auto rows = getData();
    std::erase_if(rows, [&](auto* mail) { return std::find(types.begin(), types.end(), mail->type) == types.end(); });
    return rows;
}

const MailFolder* EmailProxy::getFolder(std::string_view type) const { return folderOf(folders, type); }

int EmailProxy::getUnreadNum(std::string_view type) const {
    if (auto* folder = getFolder(type)) return folder->unread;
    // Kinds without a folder have no number from the server; their stored mails are counted.
    return int(std::count_if(
        mails.begin(), mails.end(), [&](auto& each) { return each.second.type == type && !each.second.isRead; }));
}

Mail* EmailProxy::getUnreadInvitation() {
    // Rows come in the order of getData, so invitations unread at the overview are found before
    // older ones, the newest first.
    for (Mail* mail : getData({"mailGuild"}))
        if (mail->guildMailType == 1 && !mail->isHead) return mail;
    return nullptr;
}

void EmailProxy::clear(MailFolder& folder) {
    // The list is emptied before the mails go, so the folder holds no pointers to erased ones. Its
    // unread and isEnded are left to the caller.
    for (Mail* mail : std::exchange(folder.mails, {})) mails.erase(mail->id);
}

void EmailProxy::getList(std::string_view type, bool nextPage, Request::Callbacks callbacks) {
    auto* folder = folderOf(folders, type);
    if (!folder) return log("Mails of the type \"{}\" have no list", type);
    // The folder can be captured by pointer, as the array of folders doesn't move its elements
    // while this object lives.
    callbacks.success = on(this, [this, folder, nextPage](const Value& content) {
        Value page = content[folder->type];
        // The old list goes when the reply is here, not when the request is sent, so it stays in
        // place while waiting.
        if (!nextPage) clear(*folder);
        for (Value record : page) keep(readMail(record));
        // A short page is the last: 7 records end the list, 10 leave it open. If exactly 10 were
        // left, the next page comes empty and ends it.
        folder->isEnded = page.size() < PAGE;
        if (folder->mails.empty()) folder->unread = 0;
        countUnread();
    });
    // What the folder holds is skipped, pushed mails included: with 10 loaded and 1 pushed, the
    // next page starts after 11.
    Request::send("Mail_Get_List", {{"type", folder->type}, {"skip", nextPage ? int64_t(folder->mails.size()) : 0}},
        std::move(callbacks));
}

void EmailProxy::markRead(Mail& mail) {
    // Marking a mail twice lowers the folder's number once, and the number stops at 0.
    if (std::exchange(mail.isRead, true)) return;
    if (auto* folder = folderOf(folders, mail.type)) folder->unread = std::max(folder->unread - 1, 0);
}

void EmailProxy::read(int64_t id, Request::Callbacks callbacks) {
    Mail* mail = getMail(id);
    if (!mail) return;
    callbacks.success = on(this, [this, id](const Value&) {
        if (Mail* mail = getMail(id)) markRead(*mail);
        countUnread();
    });
    Request::send("Mail_Read", {{"type", mail->type}, {"ids", Value::list({id})}}, std::move(callbacks));
}

// Methods of EmailProxy must call this as ::markRead, since their own markRead hides it.
static void markRead(MailFolder& folder) {
    for (Mail* mail : folder.mails) mail->isRead = true;
    folder.unread = 0;
}

void EmailProxy::readFolder(std::string_view type) {
    auto* folder = folderOf(folders, type);
    if (!folder) return;
    // With no ids the request is for the whole folder, so its number drops to 0 even if not all
    // mails are loaded.
    Request::send("Mail_Read", {{"type", folder->type}, {"ids", Value::list({})}},
        {.success = on(this, [this, folder](const Value&) {
            ::markRead(*folder);
            countUnread();
        })});
}

static Value listOf(const std::vector<int64_t>& ids) { return Value::list({ids.begin(), ids.end()}); }

// Some servers tell only what came, not what he has now.
static void gainHonour(const Value& reply, const Value& gains) {
    // A reply with guildHonor gives the new total, so adding the gain would count it twice.
    if (!reply["guildHonor"]) userProxy.guildHonor += gains["allihonor"].num();
}

void EmailProxy::readAll(const std::vector<int64_t>& ids, Request::Callbacks callbacks) {
    callbacks.success = on(this, [this, ids](const Value& content) {
        // One id stands for its entire folder, as one row does in the overview: all loaded mails
        // there become read and received. A letter is marked alone.
        for (int64_t id : ids) {
            Mail* mail = getMail(id);
            if (!mail) continue;
            mail->isRead = mail->isReceived = true;
            auto* folder = folderOf(folders, mail->type);
            if (!folder) continue;
            ::markRead(*folder);
            for (Mail* each : folder->mails) each->isReceived = true;
        }
        countUnread();
        applyReply(content);
        // The honour stands either in the reply itself or among the added things.
        gainHonour(content, content["allihonor"] ? content : content["addToolMap"]);
        proxy::goodsProxy.addGoods(content["addToolMap"]);
        proxy::equipProxy.loadWon(content["addToolMap"]);
    });
    Request::send("Mail_Read_All", {{"types", Value::list({})}, {"ids", listOf(ids)}}, std::move(callbacks));
}

void EmailProxy::claim(int64_t id, Request::Callbacks callbacks) {
    Mail* mail = getMail(id);
    if (!mail) return;
    // Subtype and gift are captured now, because the mail may be erased before the reply comes.
    callbacks.success = on(this, [this, id, subtype = mail->subtype, gift = (*mail)["gift"]](const Value& content) {
        if (Mail* mail = getMail(id)) mail->isReceived = true, mail->isLocked = false;
        applyReply(content);
        gainHonour(content, gift);
        // For this subtype the reply names what was won. Otherwise the mail's own gift is added,
        // except for "kingdomGoods", which adds nothing to the goods here.
        if (subtype == "fightWorldBoss") proxy::goodsProxy.addGoods(content["addTools"]);
        else if (subtype != "kingdomGoods") proxy::goodsProxy.addGoods(gift);
        proxy::equipProxy.loadWon(gift);
    });
    Request::send("Get_Gifts_By_Email", {{"type", mail->type}, {"id", id}}, std::move(callbacks));
}

void EmailProxy::toggleLock(int64_t id, Request::Callbacks callbacks) {
    Mail* mail = getMail(id);
    if (!mail) return;
    callbacks.success = on(this, [this, id](const Value&) {
        if (Mail* mail = getMail(id)) mail->isLocked = !mail->isLocked;
    });
    Request::send("Mail_Locked", {{"type", mail->type}, {"ids", Value::list({id})}}, std::move(callbacks));
}

void EmailProxy::remove(const std::vector<int64_t>& ids, Request::Callbacks callbacks) {
    // The reply decides which mails go, not the ids asked for: whatever it doesn't list stays.
    callbacks.success = on(this, [this](const Value& content) { forgetDeleted(content); });
    Request::send("Mail_Delete", {{"types", Value::list({})}, {"ids", listOf(ids)}}, std::move(callbacks));
}

void EmailProxy::removeFolder(std::string_view type, Request::Callbacks callbacks) {
    auto* folder = folderOf(folders, type);
    if (!folder) return;
    callbacks.success = on(this, [this, folder](const Value& content) {
        clear(*folder);
        // This must precede forgetDeleted, which would otherwise request the list of the folder
        // just emptied.
        folder->isEnded = true;
        forgetDeleted(content);
    });
    Request::send(
        "Mail_Delete", {{"types", Value::list({folder->type})}, {"ids", Value::list({})}}, std::move(callbacks));
}

void EmailProxy::erase(int64_t id) {
    Mail* mail = getMail(id);
    if (!mail) return;
    // The mail is marked while it still exists, so that its folder's number falls. Its entry in
    // the map goes last, as the steps before it read the type and uid from there.
    markRead(*mail);
    if (auto* folder = folderOf(folders, mail->type)) std::erase(folder->mails, mail);
    if (mail->type == "mailMessage") conversations.erase(mail->uid);
    mails.erase(id);
}

void EmailProxy::forgetDeleted(const Value& content) {
    for (auto key : {"delMailActivity", "delMailNotice", "delMailWar", "delMailOther"}) {
        // joined keeps the text alive while ids is cut from it: "12|15" erases mail 12, then 15.
        Value joined = content[key];
        for (auto ids = joined.view(); !ids.empty();) erase(toNumber(Cell::cut(ids, '|')));
    }
    // An emptied folder either has nothing left on the server, or its first page is fetched to
    // fill the gap.
    for (auto& folder : folders) {
        if (!folder.mails.empty()) continue;
        if (folder.isEnded) folder.unread = 0;
        else getList(folder.type, false);  // older ones are left
    }
    countUnread();
}

std::string EmailProxy::formatTime(int64_t time) {
    constexpr int64_t LONG = 2 * day::SECONDS;
    // Exactly 48 hours already give the date, 47 hours still a span.
    return proxy::now() - time >= LONG ? SystemProxy::formatDate(time) : SystemProxy::ago(time);
}

std::vector<ReportTroop> EmailProxy::sortTroops(const Value& army) {
    std::vector<ReportTroop> troops;
    for (auto [code, value] : army.members()) troops.push_back({int(toNumber(code)), value});
    // Codes are compared as numbers: 1000 comes before 900, which the order of their texts would
    // reverse.
    std::sort(troops.begin(), troops.end(), [](auto& a, auto& b) { return a.code > b.code; });
    return troops;
}
