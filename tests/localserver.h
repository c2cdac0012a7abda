// The local game server in the place of the network: a fresh world, each request answered at once, pushes right after.
#pragma once
#include "link/request.h"
#include "link/settings.h"
#include "model/state.h"
#include "server/server.h"

class LocalServer : public GameServer {
public:
    explicit LocalServer(const std::string& uid = "1000001") {
        config::settings.DEV_UID = uid;
        Request::socketConnectedState = true;
        Request::hooks.stored = stateChanged;
        Request::transport = [this](const std::string& url, const std::string& body, const Request::Answer& reply) {
            const size_t method = url.rfind("method=");  // the centre server hears of purchases alone
            const std::string message = method == url.npos ? "Google_Play_Payment" : url.substr(method + 7);
            reply(200, answer(message, Value::parse(body)).json());
            for (auto& [command, pushed] : std::exchange(pushes, {})) dispatchPush(command, pushed);
        };
        onPush = [this](int command, const Value& body) { pushes.emplace_back(command, body); };
    }
    ~LocalServer() { Request::transport = before; }

    // The content of the reply to a message sent by hand.
    Value ask(std::string_view message, const Value& content = {}) {
        return answer(message, {{"content", content}})["content"];
    }

    std::vector<std::pair<int, Value>> pushes;

private:
    Request::Transport before = Request::transport;
};
