// What the process sets up once: who speaks to whom, the local server, the first scene.
#pragma once
#include "engine/timer.h"

class GameServer;

// The game as it runs; with it ends its local server, which then keeps its world.
class GameProcess {
public:
    GameProcess();
    ~GameProcess();

private:
    void startLocalServer();

    std::unique_ptr<GameServer> server;  // none when the settings name another
    Timer polling;
};
