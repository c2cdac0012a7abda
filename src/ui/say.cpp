/*
 * Builds the lines a player says and sends them by one of two ways. share() picks the kind of line
 * and passes it to say(), which writes to the socket or, for the rooms of a battle field, sends a
 * request. The callback runs only after the line has gone out, and share() uses it for its notice.
 */
#include "ui/say.h"

#include "link/channel.h"
#include "link/plugin.h"
#include "link/request.h"
#include "model/user.h"
#include "tables/text.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"

using proxy::userProxy;

Value sharedLine(int type, const std::string& content) {
    constexpr int NOWHERE = 200;  // in place of degrees, when the device doesn't know where it is
    return {{"type", type}, {"serverId", userProxy.kingdom}, {"fromGuild", userProxy.guildId},
        {"shortName", userProxy.guildShortName}, {"fromId", lordId(UserProxy::uid)}, {"fromName", userProxy.name},
        {"fromVipLevel", userProxy.vipIsActive() ? userProxy.getVipLevel() : 0}, {"head", userProxy.head},
        {"image", userProxy.image}, {"content", content}, {"longitude", NOWHERE}, {"latitude", NOWHERE},
        {"castleLevel", userProxy.getLevel()}};
}

Value ownLine(int type, const std::string& content) {
    return sharedLine(type, content).with("userflag", userProxy.userflag);
}

void say(Ear ear, const Value& line, std::function<void()> said, Heard heard) {
    const int command = int(ear);
    const bool hasRoomThere = ear == Ear::Kingdom || ear == Ear::Alliance;
    if (!hasRoomThere || heard == Heard::AtHome || !userProxy.isNowInBattleField()) {
        // When the socket doesn't take the line, `said` is not called.
        if (Request::socketSend(line, command) && said) said();
        return;
    }
    Alert::showLoading();
    Request::send("Send_BattleField_Chat",
        line.with("toSid", userProxy.getBattleField().fieldSid).with("protocolId", command),
        {.screen = [said = std::move(said)](const Value&) {
            if (said) said();
        }});
}

void share(Ear ear, const std::string& content, std::function<void()> shared, Heard heard) {
    const bool isForAlliance = ear == Ear::Alliance;
    // Without an alliance nothing is sent, and `shared` isn't called.
    if (isForAlliance && !userProxy.guildId) return Toast::show(text(-2231));
    auto said = [shared = std::move(shared)] {
        Toast::show(text(115275));
        if (shared) shared();
    };
    say(ear, isForAlliance ? sharedLine(2, content) : ownLine(1, content), std::move(said), heard);
}

void shareGame() {
    plugin::share();
    Toast::show(text(6515022));
}
