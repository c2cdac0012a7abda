// A lord and his client, played against the local server. Time goes as the test turns it.
#pragma once
#include "engine/timer.h"
#include "model/system.h"
#include "model/user.h"
#include "tests/client.h"
#include "tests/localserver.h"

class Play : public testing::Test {
protected:
    explicit Play(const std::string& uid = "1000001") : server(uid) {
        Request::transport = [this, wire = Request::transport](auto& url, auto& body, auto answer) {
            sent.push_back(url.substr(url.rfind("method=") + 7));
            auto deliver = [=] { wire(url, body, answer); };
            isSlow ? late.push_back(deliver) : deliver();
        };
        login();
    }

    // The client learns what a test has changed on the server.
    void login() {
        proxy::systemProxy.setServerTime(wallTime() / 1000);
        UserProxy::uid = player.uid;
        proxy::userProxy.setData(server.ask("User_Login"));
    }
    void show() {  // what a test has changed in the client's state
        stateChanged();
        client.wait();
    }
    void hear() {  // what the server has pushed
        for (auto& [command, body] : std::exchange(server.pushes, {})) dispatchPush(command, body);
    }
    // Lets that time pass, for the server's lords too.
    void live(int seconds, int step = 1) {
        for (int i = 0; i < seconds; i += step) {
            setWallTime(wallTime() + step * 1000);
            proxy::systemProxy.setServerTime(wallTime() / 1000);
            server.poll();
            hear();
            client.wait();
        }
    }
    double worth() const {  // all that he has, by the shop's prices
        constexpr int STONE = 10;
        double sum = double(player.gold + STONE * (player.stone + player.ball));
        sum += double(player.food + player.wood) / 250 + double(player.iron) / 50 + double(player.silver) / 12.5;
        for (auto& [code, num] : player.tools) {
            auto& item = config::tempGoods[code];
            const bool isHarvest = item.useType == "food" || item.useType == "wood";
            sum += double(num) * (isHarvest ? double(item.para.amount) / 250 : item.price);
        }
        return sum;
    }

    void deliver() {  // the answers held back while it was slow
        isSlow = false;
        for (auto& each : std::exchange(late, {})) each();
        client.wait();
    }

    void tap(std::string_view name) {
        client.tap(name);
        client.wait(0.5);
    }
    static bool shows(std::string_view name) { return robot::find(name); }
    std::string read(std::string_view name) { return client.find(name).shownText(); }
    // PICTURES=/tmp/look ./test Bag: what the test sees, to look at
    static void look(const std::string& picture) {
        if (const char* folder = std::getenv("PICTURES")) takeShot(std::string(folder) + "/" + picture + ".png");
    }

    LocalServer server;
    server::Player& player = server.player();
    Client client;
    std::vector<std::string> sent;  // messages
    std::vector<std::function<void()>> late;
    bool isSlow = false;
};
