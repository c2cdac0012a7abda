// What a player sets for himself: the logins that keep his castle safe, his notices, what others see of him.
#include "server/setting/account.h"

#include "server/kingdom/kingdoms.h"
#include "server/message.h"
#include "tables/lord.h"

namespace server {

// --- Logins of other houses. Each belongs to one castle.

using Login = Part<std::string, Lord>;
// Each serves twice: called with a lord it gives his login, and its key names the same login in
// messages and replies.
static const Login google("googleId"), facebook("facebookId");

// Searches every lord of every kingdom, so a login stays with one castle across all of them. An
// empty login finds nobody; without that check it would match the first lord who has none bound.
static const Lord* boundTo(const Login& kind, const std::string& login) {
    for (const Realm* kingdom : allKingdoms())
        for (auto& [uid, lord] : kingdom->lords)
            if (!login.empty() && kind(lord) == login) return &lord;
    return nullptr;
}

static Value bindLogin(const Player& player, const Login& kind, const Value& content) {
    constexpr Refusal TAKEN{-7114};
    const std::string login = content[kind.key].text();
    demand(!login.empty(), "A login has an id");
    const Lord* before = boundTo(kind, login);
    // Binding again what is already his own passes; only a login held by another uid is refused.
    // This must come before the write below, which replaces any earlier login of this kind.
    demand(!before || before->uid == player.uid, TAKEN);
    kind(realm().lords[player.uid]) = login;
    return {{kind.key, login}, {"googleEmail", content["googleEmail"]}};
}

void keepLogins(const Player& player, const Value& phone) {
    for (auto* kind : {&google, &facebook}) {
        const std::string login = phone[kind->key].text();
        // Fills gaps only: a login he already holds wins over the phone's, and one that belongs to
        // another castle is passed over in silence, where bindLogin() would refuse. If the phone
        // has none, an empty string is written over an empty string.
        if (std::string& held = (*kind)(realm().lords[player.uid]); held.empty() && !boundTo(*kind, login))
            held = login;
    }
}

// Once cleared, boundTo() no longer finds the login here, so another castle can bind it.
static Value unbindLogin(const Player& player, const Login& kind) {
    kind(realm().lords[player.uid]).clear();
    return Value::map({});
}

// Looks up by the login alone, whoever asks. A login without a castle is an ordinary answer, flag
// 0, and not a refusal. Otherwise both logins are told, whichever kind was asked for.
static Value castleOf(const Login& kind, const Value& content) {
    const Lord* lord = boundTo(kind, content[kind.key].text());
    if (!lord) return {{"flag", 0}};
    return {{"flag", 1}, {"uid", lord->uid}, {"googleId", google(*lord)}, {"facebookId", facebook(*lord)}};
}

static const Message accounts[] = {
    {"bindGoogle", [](Player& player, const Value& content) { return bindLogin(player, google, content); }},
    {"bindFacebook", [](Player& player, const Value& content) { return bindLogin(player, facebook, content); }},
    {"removeBindGoogle", [](Player& player, const Value&) { return unbindLogin(player, google); }},
    {"removeBindFacebook", [](Player& player, const Value&) { return unbindLogin(player, facebook); }},
    {"switchGoogleId", [](Player&, const Value& content) { return castleOf(google, content); }},
    {"switchFacebookId", [](Player&, const Value& content) { return castleOf(facebook, content); }},
    {"newgame",
        [](Player& player, const Value&) -> Value {
            // The uid is kept with the player as well as sent, so that other code can read it
            // through newGameOf. Asking again replaces the one before.
            newGameOf(player) = digits(9) + "newfree";  // he knows the tutorial
            return {{"uid", newGameOf(player)}};
        }},
};

// --- What the server only takes note of

static Value note(Player&, const Value&) { return Value::map({}); }
// These get an empty map as their answer and change nothing. Another message of this sort needs
// only a row here.
static const Message notes[] = {{"Bind_Account", note}, {"CS_CHECK_SUB_STATE", note}, {"CS_FACEBOOK_HERO_SHARE", note},
    {"GET_REFRESHPACKAGE_CODE", note}, {"Set_Apns_Token", note}, {"Set_Gcm_Token", note},
    {"User_Get_System_Time", note}};

// --- Switches

static const Part<Counts> switchesOf("messageNotification", asAtFirst);

static const Message notification("Message_Notification", [](Player& player, const Value& content) -> Value {
    const int code = int(content["notification"].num());
    // Checked before the write, so that only codes from the table get into his switches.
    demand(config::tempNotification.find(code), fmt::format("There is no notification {}", code));
    switchesOf(player)[code] = content["isOpen"].num();
    // The answer carries all of his switches, not just the one that changed.
    return {{"messageNotification", toValue(switchesOf(player))}};
});

static const Part<Value> settingOf("setting");
static const Message equipment("CS_PLAYER_SETTING", [](Player& player, const Value& content) -> Value {
    // Replaces the whole value, so a second member of "setting" would have to be merged in here or
    // be lost.
    settingOf(player) = {{"isShowEquip", content["value"].num()}};
    return Value::map({});
});

static const Part<std::string> languageOf("language");
static const Message language("User_Set_Language", [](Player& player, const Value& content) -> Value {
    languageOf(player) = content["language"].text();
    return Value::map({});
});

// Once, for a kind word in the store.
static const Part<int> hasCommented("isReceiveMarkScoreReward");
static const Message comment("User_comment", [](Player& player, const Value&) -> Value {
    constexpr int THANKS = 50;
    // The flag stays with the player, so a second request is refused before any gold is added.
    demand(!hasCommented(player), Refusal::NotYet);
    hasCommented(player) = 1;
    player.gold += THANKS;
    return {{"gold", player.gold}};
});

}  // namespace server
