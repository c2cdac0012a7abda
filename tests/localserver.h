// The local game server in the place of the network: a fresh world, each request answered at once, pushes right after.
// Whatever is bought, claimed or used on the way: the client's bag, stocks, level and power stay what they
// are on the server.
#pragma once
#include "link/request.h"
#include "link/settings.h"
#include "model/goods.h"
#include "model/user.h"
#include "server/server.h"
#include "tables/lord.h"

#include <gtest/gtest.h>

class LocalServer : public GameServer {
public:
    explicit LocalServer(const std::string& uid = "1000001") {
        config::settings.DEV_UID = uid;
        Request::socketConnectedState = true;
        Request::hooks.stored = stateChanged;
        Request::transport = [this](const std::string& url, const std::string& body, const Request::Answer& reply) {
            const size_t method = url.rfind("method=");  // the centre server hears of purchases alone
            const std::string message = method == url.npos ? "Google_Play_Payment" : url.substr(method + 7);
            const Value request = Value::parse(body);
            if (request["messageId"].kind() != Value::Kind::Text) expectRow(message);  // those of the service have none
            const bool wasSame = isInStep();
            const Value answered = answer(message, request);
            for (auto& [command, pushed] : std::exchange(pushes, {})) dispatchPush(command, pushed);
            reply(200, answered.json());
            EXPECT_TRUE(!wasSame || !answersArrive || isInStep()) << message;
        };
        onPush = [this](int command, const Value& body) { pushes.emplace_back(command, body); };
    }
    ~LocalServer() { Request::transport = before; }

    // The content of the reply to a message sent by hand.
    Value ask(std::string_view message, const Value& content = {}) {
        expectRow(message);
        return answer(message, {{"content", content}})["content"];
    }

    std::vector<std::pair<int, Value>> pushes;
    bool answersArrive = true;  // a test that loses them says so

private:
    static void expectRow(std::string_view message) {
        EXPECT_TRUE(config::Protocols.find(std::string(message)))
            << "The game refuses " << message << ": it needs a row in res/config/Protocols.tsv";
    }
    bool isInStep() {
        server::Counts held;
        for (auto& [code, count] : player().tools)
            if (count > 0 && config::tempGoods.find(code)) held[code] = count;
        server::Counts shown;
        for (auto& goods : proxy::goodsProxy.getGoods()) shown[goods.code] = goods.num;
        const server::Player& lord = player();
        const UserProxy& known = proxy::userProxy;
        return held == shown && lord.level == known.getUserLevel() &&
               lord.powers()["force"].num() == known.getPower() &&
               std::ranges::all_of(RESOURCES, [&](auto& each) { return lord.*each.amount == known.stock(each); });
    }

    Request::Transport before = Request::transport;
};
