// The player on the world map, whose marches the local server moves.
#pragma once
#include "engine/label.h"
#include "engine/timer.h"
#include "model/army.h"
#include "model/exacttime.h"
#include "model/hero.h"
#include "model/system.h"
#include "model/user.h"
#include "server/message.h"
#include "server/world/land.h"
#include "tests/client.h"
#include "tests/localserver.h"
#include "tests/now.h"
#include "ui/doors/world.h"
#include "world/marchtrack.h"
#include "world/worldmap.h"

class Marches : public testing::Test {
protected:
    Marches() {
        proxy::systemProxy.start();
        UserProxy::uid = server.player().uid;
        server.player().fedTime = INT64_MAX;  // they eat nothing: what is there can be counted
        proxy::userProxy.setData(server.ask("User_Login"));
        proxy::armsProxy.setData(server::toValue(server.player().army), {});
        cls::SceneWorld.push(WorldVisit{});
        // The pushes are moved out before the first is dispatched, so one added meanwhile lands in
        // the emptied list and waits for the next frame.
        clock = eachFrame(nullptr, [this](double) {
            server.poll();
            for (auto& [command, body] : std::exchange(server.pushes, {})) dispatchPush(command, body);
        });
        client.wait(0.5);
    }
    // The callback reaches the server through this, so it must end before the members are
    // destroyed.
    ~Marches() override { clock.stop(); }

    MapObject nearest(int type, int level = 0) {
        Value found = server.ask("CS_WORLD_GET_RESOURCE_POINT",
            {{"x", proxy::userProxy.x}, {"y", proxy::userProxy.y}, {"type", type}, {"lv", level}})["typeList"][0];
        return *server::objectAt(server.player(), int(found["x"].num()), int(found["y"].num()));
    }
    // The army travels as JSON text, from soldier code to count; the default sends 500 and 200, so
    // 700 in all.
    static Value order(
        int type, const MapObject& target, const char* army = R"({"42300001":500,"42500002":200})", int hero = 70019) {
        return {{"type", type}, {"state", "go"}, {"toPosX", target.x}, {"toPosY", target.y}, {"code", target.code},
            {"size", target.size}, {"army", army}, {"heroCode", hero}};
    }
    void send(const Value& order) {
        (*server::Command::find(12001))(server.player(), order);
        client.wait(0.1);
    }
    const March& march() { return *proxy::marchProxy.getMyActions().at(0); }
    MarchTrack& track() { return *director().running()->seek<MarchTrack>("marchTrack"); }
    std::vector<std::string> rows() {  // what the list says, from the top
        std::vector<std::string> texts;
        for (auto& row : director().running()->find("marchTip").children())
            texts.push_back(row->find<Text>("txt_to").text());
        return texts;
    }
    // Until the player's march is in that state, or has come home.
    void waitFor(const char* state) {
        // 3600 rounds of half a second make the half hour. The list is checked first because
        // march() needs an entry. A march that came home ends the wait without a failure, so the
        // caller must tell the two apart.
        for (int left = 3600; !proxy::marchProxy.getMyActions().empty() && march().state != state; client.wait(0.5))
            if (--left == 0) {
                ADD_FAILURE() << "half an hour has passed, and the march's state is " << march().state;
                return;
            }
    }

    LocalServer server;
    Client client;
    Timer clock;
};
