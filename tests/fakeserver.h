// A server with fixed replies: keeps what was sent and answers at once.
#pragma once
#include "link/request.h"

#include <map>
#include <vector>

class FakeServer {
public:
    FakeServer() {
        Request::socketConnectedState = true;
        Request::transport = [this](const std::string& url, const std::string& body, Request::Answer answer) {
            std::string message = url.substr(url.rfind("method=") + 7);
            sent.push_back({message, Value::parse(body)["content"]});
            if (status != 200) return answer(status, "");
            auto reply = replies.find(message);
            Value content = reply == replies.end() ? Value{{"feedback", 1000}} : reply->second;
            if (!content["feedback"]) content = content.with("feedback", 1000);
            answer(200, Value{{"serverTime", serverTime}, {"content", content}}.json());
        };
    }
    ~FakeServer() { Request::transport = before; }

    // The newest request of that name; a missing value when there was none.
    Value last(std::string_view message) const {
        for (auto each = sent.rbegin(); each != sent.rend(); ++each)
            if (each->message == message) return each->content;
        return {};
    }

    struct Sent {
        std::string message;
        Value content;
    };
    std::vector<Sent> sent;
    std::map<std::string, Value> replies;  // the contents
    int status = 200;
    int64_t serverTime = 1'700'000'000'000;

private:
    Request::Transport before = Request::transport;
};
