/*
 * Sets the process up: errors and layout texts get their handlers, the loading scene is pushed,
 * and a local server starts if the settings name no server list. That server is polled on every
 * frame until the process object goes.
 */
#include "start/game.h"

#include "engine/layout.h"
#include "engine/store.h"
#include "link/channel.h"
#include "link/plugin.h"
#include "link/request.h"
#include "link/settings.h"
#include "model/user.h"
#include "server/server.h"
#include "server/steps.h"
#include "start/login.h"
#include "tables/text.h"
#include "ui/doors/start.h"
#include "ui/popups/alert.h"

void GameProcess::startLocalServer() {
    enum { NO_ROOM = 4000190, BEGUN_ANEW };
    server = std::make_unique<GameServer>();
    // Set before start(), so that trouble met while starting is reported too.
    server->onTrouble = [](GameServer::Trouble trouble) {
        const int words = trouble == GameServer::Trouble::NotSaved ? NO_ROOM : BEGUN_ANEW;
        after(nullptr, 1, [words] { Alert::ask({.words = text(words)}); });
    };
    if (!server->start()) return;
    server->leadClient();
    addDriveSteps(*server);
    polling = eachFrame(nullptr, [this](double) { server->poll(); });
}

// The frame callback uses server, so it has to end before that is destroyed.
GameProcess::~GameProcess() { polling.stop(); }

GameProcess::GameProcess() {
    onUncaughtError([](const std::string& error) { plugin::errorLog(UserProxy::uid + " " + error); });
    Layout::onText([](int id) { return text(id); });
    connectState();
    Alert::connect();
    connectLogin();

    constexpr int NEW_SETTINGS = 4000192;
    if (store::wereBroken()) after(nullptr, 1, [] { Alert::ask({.words = text(NEW_SETTINGS)}); });
    config::settings.ServerId = int(store::num("last_serverId", 1));
    cls::SceneLoading.push();  // brings the texts that the server writes
    if (config::settings.Get_ServerList_Url.empty()) startLocalServer();
}
