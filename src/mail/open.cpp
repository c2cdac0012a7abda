// What a tap on a mail leads to.
#include "engine/director.h"
#include "mail/mail.h"
#include "model/buff.h"
#include "tables/bonuses.h"
#include "ui/doors/chat.h"
#include "ui/doors/mail.h"
#include "ui/popups/alert.h"

using proxy::emailProxy;

// Reports of the war list; false for other mails.
static bool showReport(const Mail& mail) {
    if (mail.type == "mailWar") {
        // Both must hold for the short report: an attack by isAttack, and state 1. The same pair
        // picks the short detail in the summary.
        const bool isShort = mail["isAttack"].num() == 1 && mail["state"].num() == 1;
        (isShort ? cls::SceneBattleReport2 : cls::SceneBattleReport).push(mail);
    } else if (mail.type == "mailScout") {
        // The order matters: a hidden or shielded target goes to its own screen whichever side the
        // mail is for. Other wards except strawArmy are only logged, yet count as handled, so no
        // other screen opens for them.
        const int64_t ward = mail["buffCode"].num();
        if (ward == buff::hidden || ward == buff::peaceShield) cls::SceneBattleSpy2.push(mail);
        else if (ward && ward != buff::strawArmy) log("Nothing shows a scout's report of the kind {}", ward);
        else if (mail["isScout"].num() != 1) cls::SceneBattleSpy.push(mail);
        else (mail.subtype == "scoutGuildCastle" ? cls::SceneBattleSpy4 : cls::SceneBattleSpy3).push(mail);
    } else if (mail.type == "mailOccupy") {
        cls::SceneOccupyReport.push(mail);
    } else if (mail.type == "mailWarTip") {
        cls::SceneWarTip.push(mail);
    } else {
        return false;
    }
    return true;
}

void showMail(const Mail& mail) {
    // Reports are tried first, and a type that nothing here knows ends in SceneSystem. A
    // mailMessage opens the chat with its sender instead of a text.
    if (showReport(mail)) return;
    if (mail.type == "mailMessage") return cls::SceneChat.push(Value{{"uid", mail.uid}, {"name", mail["name"].text()}});
    if (mail.type == "mailGuild") return cls::SceneOutUnion.push(mail.id);
    cls::SceneSystem.push(mail);
}

void openMail(int64_t id, void (*show)(const Mail&)) {
    const Mail* mail = emailProxy.getMail(id);
    if (!mail) return;
    if (mail->isRead) return show(*mail);
    Alert::showLoading();
    // An unread mail is shown only once the reply is there. It is looked up again by its id, as
    // the pointer from above may no longer hold by then. The callback is tied to the screen
    // running at the time of the tap.
    emailProxy.read(id, {.screen = on(director().running(), [id, show](const Value&) {
        if (const Mail* mail = emailProxy.getMail(id)) show(*mail);
    })});
}

// The list opened below keeps the view and not a copy of the type, so its characters must outlive
// that list; a literal does.
void openFolder(std::string_view type) {
    // Some of them are read in their list.
    static const std::map<std::string_view, const ScreenDoor<>*> WHOLE = {{"mailGather", &cls::SceneResColReport},
        {"mailFightMonster", &cls::SceneMonsterReport}, {"mailExplore", &cls::SceneExploreReport},
        {"mailSiege", &cls::SceneBlackReport}};
    // Types in the map have a screen of their own; the rest get a common list, with 105519 as the
    // title unless they are notices or activities.
    if (auto whole = WHOLE.find(type); whole != WHOLE.end()) whole->second->push();
    else openMails({type}, type == "mailNotice" ? 108945 : type == "mailActivity" ? 103781 : 105519);
}
