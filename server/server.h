// The local game server: answers the client for play without a live server, and in the tests. It lives in the client's
// own process and does its work in poll(), so it is always at the client's time. `message.h` says how to add answers.
//   GameServer server;
//   if (config::settings.Get_ServerList_Url.empty() && server.start()) server.leadClient();  // then poll() each frame
#pragma once
#include "server/kingdom/kingdoms.h"
#include "server/listener.h"
#include "server/player.h"
#include "server/realm.h"

#include <future>
#include <map>
#include <set>
#include <string>
#include <string_view>

class GameServer {
public:
    GameServer();
    ~GameServer();

    // Listens on 127.0.0.1, 0 for a free port, and takes up the world kept in the writable folder.
    bool start(int httpPort = 0, int pushPort = 0);
    void leadClient() const;        // the build settings that bring the client here
    void poll();                    // once a frame
    void leaveFor(double seconds);  // as if it were gone

    // A request's body in, the reply's envelope out, without the wire. The player is that of DEV_UID, unless named.
    Value answer(std::string_view message, const Value& body, std::string uid = {});
    // Hears when the world can't be kept, or was found broken and begins anew.
    enum class Trouble { NotSaved, Broken };
    std::function<void(Trouble)> onTrouble;
    // Hears what is pushed while no push channel is bound; tests dispatch it.
    std::function<void(int command, const Value& body)> onPush;

    // Made on first sight: a new one when the uid ends in "new", one whose wall burns when it ends in "fire". From now
    // on his kingdom is at hand.
    server::Player& player(const std::string& uid = {});
    void push(const std::string& uid, int command, const Value& body);
    std::map<std::string, Value, std::less<>> additions;  // members for the answers to these messages

private:
    using Connection = server::Listener::Connection;
    std::string address() const;
    Value answerPlainly(std::string_view message, const Value& body, const std::string& uid);
    std::optional<server::Refused> attempt(
        std::string_view what, server::Player& player, const std::function<void()>& act);
    void serveWeb(Connection& connection, const server::WebRequest& request);
    std::string lastPlayer() const;
    std::string gameOf(const std::string& uid) const;
    Value checked(const server::WebRequest& request, const std::string& uid);
    void servePush(Connection& connection);
    void hear(Connection& connection, int command, const Value& body);
    bool hears(const std::string& uid) const;  // pushes reach him
    void sendPushes(server::Player& player);
    void load();
    void save();
    void endSaving();

    server::Listener web, channel;
    int webPort = 0, channelPort = 0;
    struct World {
        std::map<std::string, server::Player> players;
        server::Realm& realm = server::firstKingdom();
        server::Kingdoms& farKingdoms = server::farKingdoms();
        int64_t time = 0, device = 0;  // when it was kept: by its own clock and by the device's
        FIELDS(players, realm, farKingdoms, time, device)
    } world;
    std::set<std::string> loggedIn;  // since the start
    int64_t backAt = 0;
    double savedAt = 0;                       // by the run time
    bool changed = false, isOrdered = false;  // since it was kept; ordered: by a player
    bool keeps = true;
    std::future<bool> saving;
};
