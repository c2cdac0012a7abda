// What a mail says in one row.
#include "mail/mail.h"
#include "model/buff.h"
#include "model/user.h"
#include "tables/bonuses.h"
#include "tables/war.h"
#include "ui/cells/items.h"
#include "ui/format.h"
#include "ui/mailscreen.h"

static MailSummary ofBattle(const Mail& mail) {
    const bool attacks = mail["isAttack"].num() == 1;
    // A missing isWin, or one above 1, gives the title 105549; 1 gives 105117, and what is left
    // gives 105118. The detail adds lost and injured for the first side, so 300 and 200 read as
    // 500, while the second side counts its lost alone.
    const Value isWin = mail["isWin"];
    return {.icon = attacks ? "icon/mail_gongcheng_icon1.png" : "icon/mail_fangyu_icon1.png",
        .title = text(!isWin || isWin.num() > 1 ? 105549
                      : isWin.num() == 1        ? 105117
                                                : 105118),
        .detail = attacks && mail["state"].num() == 1
                      ? text(105585)
                      : fmt::format("{}{}  {}{}", text(108554),
                            number_format(mail["fLostArmyNum"].num() + mail["fInjuredNum"].num()), text(105019),
                            number_format(mail["mLostArmyNum"].num()))};
}

// The same mail type serves both sides: with isScout at 1 it tells the scout how it went,
// otherwise it tells the player who was scouted.
static MailSummary ofScout(const Mail& mail) {
    constexpr int HIDDEN = buff::hidden, SHIELDED = buff::peaceShield;
    constexpr const char* ICON = "icon/mail_zhencha_icon1.png";
    const int buff = int(mail["buffCode"].num());
    const std::string guild = mail["guildShortName"].text(), name = mail["name"].text();
    // A guild "ABC" and a name "Bob" give "(ABC)Bob"; without a guild the name stands alone.
    const std::string target = guild.empty() ? name : "(" + guild + ")" + name;
    if (mail["isScout"].num() == 1) {
        // Both wards share the title 114102, but only the shielded target is named. Any other ward
        // reads like a scouting that worked.
        if (buff == HIDDEN) return {ICON, text(114102), text(114005)};
        if (buff == SHIELDED) return {ICON, text(114102), text(3110117, target)};
        return {ICON, text(105527), text(114101, target)};
    }
    // Who was scouted: gatherers, the castle or a camp.
    const int64_t type = mail["scoutType"].num();
    const int title = type == 1 ? 105567 : type == 4 ? 105605 : 105523;
    const int detail = type == 1 ? 105667 : type == 4 ? 105668 : 105693;
    // A hidden scout changes only the detail; the title still tells what was scouted.
    return {ICON, text(title), text(buff == HIDDEN ? 105554 : detail, target)};
}

static MailSummary ofAlliance(const Mail& mail) {
    constexpr const char* ICON = "icon/mail_xitong_icon1.png";
    const std::string guild = mail["guildShortName"].text();
    // A kind without a case of its own, such as 4, gets the default words with the guild's name.
    // In case 6 the player named by the mail's uid is addressed directly, and others read the name
    // of the new manager.
    switch (mail.guildMailType) {
        case 1: return {ICON, text(103738), text(103739, guild)};
        case 2: return {ICON, text(103782), text(103787, guild)};
        case 3: return {ICON, text(103789), text(103790, guild)};
        case 5: return {ICON, text(115295), text(115296, mail["name"].text())};
        case 6:
            return {ICON, text(115251),
                mail.uid == UserProxy::uid ? text(115255) : text(115254, mail["newManagerName"].text())};
        default: return {ICON, text(103783), text(103784, guild)};
    }
}

static MailSummary ofMonster(const Mail& mail) {
    constexpr int WEAKEST = 10000101;  // whom old reports don't name
    // A missing code reads as 0 and is raised to 10000101, so the table is never asked for a lower
    // one.
    auto& monster = config::tempMonster[std::max(int(mail["monsterCode"].num()), WEAKEST)];
    return {"icon/mail_zhandou_icon1.png", text(103715),
        fmt::format(
            "{}  {}", levelText(text(monster.name), monster.level), text(mail["isWin"].num() == 1 ? 105117 : 105118))};
}

static MailSummary ofGathering(const Mail& mail) {
    // The gap comes before each gain except the first, so two of them read like "+500 Wood  +200
    // Food". No resources leave the detail empty.
    std::string gains;
    for (auto [kind, amount] : mail["resource"].members())
        gains += fmt::format(
            "{}+{} {}", gains.empty() ? "" : "  ", UserProxy::formatResource(amount.num()), itemOf(kind).name);
    return {"icon/mail_caiji_icon1.png", text(105516), gains};
}

// Both the rows of a list and the opened mail take their words from here, so a change shows in
// both. The types are asked first; mailActivity, mailAJiaSha and unknown types fall through to the
// end, where a titleCode other than 0 goes before the title.
MailSummary summarize(const Mail& mail) {
    if (mail.type == "mailMessage") return {{}, mail["name"].text(), mail["content"].text()};
    if (mail.type == "mailGuild") return ofAlliance(mail);
    if (mail.type == "mailWar") return ofBattle(mail);
    if (mail.type == "mailScout") return ofScout(mail);
    if (mail.type == "mailOccupy")
        return {
            "icon/mail_zhanling_icon1.png", text(105537), text(105538, placeText(mail["x"].num(), mail["y"].num()))};
    // The only summary that can be alarming: with the subtype aidLimitMax its row shows the detail
    // in red.
    if (mail.type == "mailWarTip")
        return {"icon/science_def_a_10.png", wordsOf(mail["tiptitle"]), wordsOf(mail["title"]),
            mail.subtype == "aidLimitMax"};
    if (mail.type == "mailFightMonster") return ofMonster(mail);
    if (mail.type == "mailGather") return ofGathering(mail);
    if (mail.type == "mailExplore") return {"icon/mail_zhandou_icon1.png", text(108675), exploredPlace(mail)};
    if (mail.type == "mailSiege")
        return {"icon/mail_fangyu_icon1.png", text(109032), text(mail["isWin"].flag() ? 105117 : 105118)};
    if (mail.type == "mailNotice") return {"icon/mail_gengxin_icon1.png", text(108945), wordsOf(mail["title"])};
    if (mail.subtype == "flyAway") return {"icon/mail_xitong_icon1.png", text(103734), text(105734)};
    return {"icon/mail_xitong_icon1.png", text(103734),
        wordsOf(mail["titleCode"].num() ? mail["titleCode"] : mail["title"])};
}
