#include "link/request.h"

#include "engine/codec.h"
#include "engine/http.h"
#include "engine/log.h"
#include "engine/timer.h"
#include "link/plugin.h"
#include "link/settings.h"
#include "tables/lord.h"

#include <random>

namespace Request {

Hooks hooks;
bool socketConnectedState = false;

static void post(const std::string& url, const std::string& body, Answer answer) {
    HttpRequest request{.url = url, .body = body, .headers = {"Content-Type: application/json"}};
    if (hooks.token)
        if (auto token = hooks.token(); !token.empty()) request.headers.push_back("Authorization: Bearer " + token);
    fetch(nullptr, std::move(request), [answer = std::move(answer)](const HttpReply& reply) {
        if (reply.status != 200) log("Request failed: {}", reply.status ? std::to_string(reply.status) : reply.error);
        answer(reply.status, reply.body);
    });
}

Transport transport = post;

template <class Hook, class... Args>
static void call(const Hook& hook, Args&&... args) {
    if (hook) hook(std::forward<Args>(args)...);
}

static Value withRandomCode(const Value& content) {
    static std::mt19937 random{std::random_device{}()};
    return content.with("random_code", std::uniform_int_distribution(1, 100000)(random));
}

// Numbers and texts are signed, in the byte order of their "key=value" forms; flags and nested tables are not.
static std::string signedText(const Value& content) {
    std::vector<std::string> parts;
    for (auto [key, value] : content.members()) {
        bool counts = value.kind() == Value::Kind::Whole || value.kind() == Value::Kind::Real ||
                      value.kind() == Value::Kind::Text;
        if (counts) parts.push_back(std::string(key) + "=" + value.text());
    }
    std::sort(parts.begin(), parts.end());
    std::string text;
    for (auto& part : parts) text += part + "&";
    return text + config::settings.SIGN_SECRET;
}

static std::string addressOf(const std::string& server, const std::string& who) {
    auto& settings = config::settings;
    settings.RAN_KEY = wallTime() / 1000;
    settings.RESVISION = 121;
    std::string parameters =
        fmt::format("{}&appid={}&ran={}&resver={}", who, settings.APP_ID, settings.RAN_KEY, settings.RESVISION);
    return server + "p=" + codec::urlEncode(codec::base64(parameters));
}

static std::string address(std::string_view message) {
    std::string player = hooks.playerId ? hooks.playerId() : "";
    return fmt::format("{}&method={}", addressOf(config::settings.SERVER_URL, "uid=" + player), message);
}

static Value messageId(std::string_view message) {
    auto* row = config::Protocols.find(std::string(message));
    if (!row) log("The message {} has no id", message);
    return row ? Value(row->messageId) : Value();
}

void showRefusal(const Value& content) { call(hooks.refused, int(content["feedback"].num()), content); }

static void succeed(const Callbacks& callbacks, const Value& content) {
    guarded("a reply", [&] { call(callbacks.success, content); });
    guarded("a reply", [&] { call(callbacks.screen, content); });
}

// Sent by the client itself, again and again: the player hears nothing of them.
static bool isBackground(std::string_view message) {
    return message == "User_Get_System_Time" || message == "User_Refresh_Food" ||
           message == "CS_GET_BLACK_KNIGHT_SCORE";
}

static void fail(std::string_view message, const Callbacks& callbacks, int status) {
    constexpr int NETWORK_ERROR = 101202;
    guarded("a failed request", [&] {
        if (message == "User_Login" && callbacks.failure) callbacks.failure({});
        else if (callbacks.error) callbacks.error(status);
        else if (!isBackground(message)) call(hooks.toast, NETWORK_ERROR);
        call(hooks.guideBreak, message);
    });
}

static void receive(std::string_view message, const Callbacks& callbacks, int status, const std::string& body) {
    if (!isBackground(message)) call(hooks.ended, message);
    if (status != 200) return fail(message, callbacks, status);

    call(hooks.online);
    Value reply = Value::parse(body), content = reply["content"];
    if (!content) {
        log("The reply to {} can't be read ({} bytes)", message, body.size());
        return fail(message, callbacks, status);
    }
    if (Value time = reply["serverTime"]) call(hooks.serverTime, time.num() / 1000);

    int64_t feedback = content["feedback"].num();
    if (feedback == 1000) return succeed(callbacks, content);
    guarded("a refused request", [&] {
        bool isForAll = feedback == -1004 || feedback == -1005;  // an update, or the server is closed
        bool isHandled = callbacks.failure && !isForAll && feedback != -1000;
        if (!isHandled && feedback != -1000) showRefusal(content);
        // Without its retry a refused login leads nowhere.
        if (isHandled || (callbacks.failure && message == "User_Login")) callbacks.failure(content);
        if (!isForAll) call(hooks.guideBreak, message);
    });
}

static bool mayGoWithoutChannel(std::string_view message) {
    return message == "Google_Play_Payment" || message == "User_Login" || message == "World_Login" ||
           message == "World_Get_Items";
}

void send(std::string_view message, const Value& content, Callbacks callbacks) {
    if (callbacks.needsChannel && !socketConnectedState && !mayGoWithoutChannel(message)) {
        log("{} is not sent: the push channel is down", message);
        call(hooks.ended, message);
        call(hooks.guideBreak, message);
        guarded("an unsent request", [&] { call(callbacks.finished); });
        return;
    }
    Value filled = withRandomCode(content);
    filled = filled.with("sign", codec::base64(signedText(filled)));
    Value body{{"messageId", messageId(message)}, {"content", filled}};
    for (auto [key, value] : callbacks.beside.members()) body = body.with(key, value);

    transport(address(message), body.json(),
              [message = std::string(message), callbacks = std::move(callbacks)](int status, const std::string& reply) {
                  receive(message, callbacks, status, reply);
                  guarded("the end of a request", [&] { call(callbacks.finished); });
              });
}

void sendService(std::string_view message, const Value& content, Callbacks callbacks) {
    Value filled = withRandomCode(content);
    filled = filled.with("sign", codec::urlEncode(signedText(filled)));
    Value body{{"messageId", message}, {"content", filled}};
    if (hooks.playerId) body = body.with("uid", hooks.playerId());
    if (hooks.token) body = body.with("token", hooks.token());
    for (auto [key, value] : callbacks.beside.members()) body = body.with(key, value);
    transport(address(message), body.json(),
              [message = std::string(message), callbacks = std::move(callbacks)](int status, const std::string& text) {
                  call(hooks.ended, message);
                  Value reply = Value::parse(text);
                  if (status != 200 || !reply) {
                      call(hooks.toast, 4000149);
                      guarded("a failed request", [&] { call(callbacks.error, status); });
                  } else if (reply["feedback"].num() == 1000) {
                      succeed(callbacks, reply);
                  } else {
                      call(hooks.toast, int(reply["feedback"].num()));
                      guarded("a refused request", [&] { call(callbacks.failure, reply); });
                  }
                  guarded("the end of a request", [&] { call(callbacks.finished); });
              });
}

void sendToCenter(std::string_view message, const Value& content, Callbacks callbacks) {
    Value body{{"messageId", messageId(message)}, {"content", content}};
    transport(addressOf(config::settings.CENTER_SERVER_URL, "openId=" + plugin::getUid() + "&platform=default"),
              body.json(), [callbacks = std::move(callbacks)](int status, const std::string& text) {
                  Value reply = Value::parse(text);
                  if (status == 200 && reply) succeed(callbacks, reply);
                  else guarded("a failed request", [&] { call(callbacks.error, status); });
                  guarded("the end of a request", [&] { call(callbacks.finished); });
              });
}

}  // namespace Request
