// What a player sets for himself: the logins that keep his castle safe, his notices, what others see of him.
#include "server/message.h"
#include "server/realm.h"
#include "tables/lord.h"

namespace server {

// --- Logins of other houses. Each belongs to one castle.

static Lord* boundTo(std::string_view kind, const std::string& login) {
    for (auto& [uid, lord] : realm().lords)
        if (!login.empty() && lord.more[kind].text() == login) return &lord;
    return nullptr;
}

static Value bind(const Player& player, std::string_view kind, const Value& content) {
    constexpr Refusal TAKEN{-7114};
    const std::string login = content[kind].text();
    demand(!login.empty(), "A login has an id");
    const Lord* before = boundTo(kind, login);
    demand(!before || before->uid == player.uid, TAKEN);
    Lord& lord = realm().lords[player.uid];
    lord.more = lord.more.with(kind, login);
    return {{kind, login}, {"googleEmail", content["googleEmail"]}};
}

static Value unbind(const Player& player, std::string_view kind) {
    Lord& lord = realm().lords[player.uid];
    lord.more = lord.more.with(kind, "");
    return Value::map({});
}

static Value castleOf(std::string_view kind, const Value& content) {
    const Lord* lord = boundTo(kind, content[kind].text());
    if (!lord) return {{"flag", 0}};
    return {{"flag", 1}, {"uid", lord->uid}, {"googleId", lord->more["googleId"].text()},
        {"facebookId", lord->more["facebookId"].text()}};
}

static const Message accounts[] = {
    {"bindGoogle", [](Player& player, const Value& content) { return bind(player, "googleId", content); }},
    {"bindFacebook", [](Player& player, const Value& content) { return bind(player, "facebookId", content); }},
    {"removeBindGoogle", [](Player& player, const Value&) { return unbind(player, "googleId"); }},
    {"removeBindFacebook", [](Player& player, const Value&) { return unbind(player, "facebookId"); }},
    {"switchGoogleId", [](Player&, const Value& content) { return castleOf("googleId", content); }},
    {"switchFacebookId", [](Player&, const Value& content) { return castleOf("facebookId", content); }},
    {"newgame",
        [](Player& player, const Value&) -> Value {
            player.remember("newGame", digits(9) + "newfree");  // he knows the tutorial
            return {{"uid", player.more["newGame"]}};
        }},
};

// --- Switches

static const Message notification("Message_Notification", [](Player& player, const Value& content) -> Value {
    const int code = int(content["notification"].num());
    demand(config::tempNotification.find(code), fmt::format("There is no notification {}", code));
    Value switches = player.more["messageNotification"];
    if (!switches) switches = fixedReply("player")["messageNotification"];
    player.remember("messageNotification", switches.with(std::to_string(code), content["isOpen"].num()));
    return {{"messageNotification", player.more["messageNotification"]}};
});

static const Message equipment("CS_PLAYER_SETTING", [](Player& player, const Value& content) -> Value {
    player.remember("setting", {{"isShowEquip", content["value"].num()}});
    return Value::map({});
});

static const Message language("User_Set_Language", [](Player& player, const Value& content) -> Value {
    player.remember("language", content["language"]);
    return Value::map({});
});

// Once, for a kind word in the store.
static const Message comment("User_comment", [](Player& player, const Value&) -> Value {
    constexpr int THANKS = 50;
    demand(!player.more["isReceiveMarkScoreReward"].flag(), Refusal::NotYet);
    player.remember("isReceiveMarkScoreReward", 1);
    player.gold += THANKS;
    return {{"gold", player.gold}};
});

}  // namespace server
