/*
 * Sends requests one by one and sorts each reply into the callbacks of its asker. The three send
 * functions build a body and hand it to travel(), which queues it; sendNext() gives the front to
 * the transport and, once that answers, takes it off, reports it and starts the next. Replies to
 * send() are judged by receive(), the others by their own lambdas. The session number lets late
 * answers of a forgotten session be dropped, and `unasked` keeps questions until a login succeeds.
 */
#include "link/request.h"

#include "engine/codec.h"
#include "engine/director.h"
#include "engine/http.h"
#include "engine/log.h"
#include "engine/timer.h"
#include "link/frames.h"
#include "link/plugin.h"
#include "link/settings.h"
#include "tables/lord.h"

#include <deque>
#include <optional>
#include <random>

namespace Request {

Hooks hooks;
bool socketConnectedState = false;
int asked = 0;

static void post(const std::string& url, const std::string& body, Answer answer) {
    HttpRequest request{.url = url, .body = body, .headers = {"Content-Type: application/json"}, .limit = 4 << 20};
    // The token is read when the request leaves the queue, so one that changed during the wait is
    // the one sent.
    if (hooks.token)
        if (auto token = hooks.token(); !token.empty()) request.headers.push_back("Authorization: Bearer " + token);
    fetch(nullptr, std::move(request), [answer = std::move(answer)](const HttpReply& reply) {
        // Status 0 means that no HTTP answer came; sendNext() and the senders rely on that value
        // to tell a lost connection from a server's error.
        if (reply.status != 200) log("Request failed: {}", reply.status ? std::to_string(reply.status) : reply.error);
        answer(reply.status, reply.body);
    });
}

Transport transport = post;

// Requests travel one after the other: the server takes them in their order, and no older total overtakes a newer one.
namespace {
// `heard` takes the answer and is skipped once the session is forgotten; `finished` runs in either
// case. The number is what hooks.ended reports.
struct Waiting {
    std::string url, body;
    Answer heard;
    std::function<void()> finished;
    int number;
};
// Kept as it was asked, before the random code and signature, so that asking again makes both
// anew.
struct Question {
    void (*ask)(std::string_view message, const Value& content, Callbacks callbacks);
    std::string message;
    Value content;
    Callbacks callbacks;
};
}  // namespace

static std::deque<Waiting> queue;  // the first is under way, if one is
static std::vector<Question> unasked;
static bool isUnderway = false, isForgetting = false;
static int session = 0;
static double travelled = 0;  // seconds that the reply now heard has taken

template <class Hook, class... Args>
static void call(const Hook& hook, Args&&... args) {
    // Hooks and callbacks that nobody has filled are passed over.
    if (hook) hook(std::forward<Args>(args)...);
}

static void end(const std::function<void()>& finished) {
    if (finished) guarded("the end of a request", finished);
}

static void sendNext() {
    if (isUnderway || queue.empty()) return;
    isUnderway = true;
    // Copies, because a transport that answers within the call takes the front off the queue while
    // these are still in use.
    const std::string url = queue.front().url, content = queue.front().body;
    transport(url, content, [begun = session, sentAt = runTime()](int status, const std::string& body) {
        // forgetAll() has already ended this request. Going on would take a request of the new
        // session off the queue.
        if (begun != session) return;
        // The flag falls and the request leaves the queue before anyone hears. A callback may thus
        // ask something and start the next request; sendNext() at the end then finds one under way
        // and returns.
        isUnderway = false;
        travelled = runTime() - sentAt;
        std::deque<Waiting> ended;
        // With three waiting, status 0 ends all three in their order; status 500 ends the first
        // alone, and the second is sent.
        if (status == 0) ended = std::exchange(queue, {});  // the others would wait as long for the same
        else ended.push_back(std::move(queue.front())), queue.pop_front();
        for (auto& each : ended) {
            call(hooks.ended, each.number);
            // A callback before this one may have called forgetAll(). The rest of `ended` is then
            // no longer heard, but still gets its end, as forgetAll() can't see this local list.
            if (begun == session) each.heard(status, body);
            end(each.finished);
        }
        sendNext();
    });
}

static void travel(std::string url, std::string body, Answer heard, std::function<void()> finished) {
    if (isForgetting) return;
    queue.push_back({std::move(url), std::move(body), std::move(heard), std::move(finished), ++asked});
    sendNext();
}

void forgetAll() {
    // Raised first, so that an answer still on its way no longer matches. The queue is swapped out
    // before the loop, which the ends therefore can't disturb.
    ++session;
    isUnderway = false;
    isForgetting = true;  // what the ends of the old session ask is no business of the new one
    for (auto& each : std::exchange(queue, {})) {
        call(hooks.ended, each.number);
        end(each.finished);
    }
    unasked.clear();
    isForgetting = false;
}

static void askAgain() {
    // The list is emptied before the first question is asked, since asking may put questions into
    // it again.
    for (auto& each : std::exchange(unasked, {})) each.ask(each.message, each.content, std::move(each.callbacks));
}

static Value withRandomCode(const Value& content) {
    static std::mt19937 random{std::random_device{}()};
    // From 1 to 100000, both included. It goes in before signing and is therefore signed as well.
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
    // Whole parts are sorted, not keys: "a1=5" comes before "a=3", since "1" is a smaller byte
    // than "=". The text is then "a1=5&a=3&" and the secret.
    std::sort(parts.begin(), parts.end());
    std::string text;
    for (auto& part : parts) text += part + "&";
    return text + config::settings.SIGN_SECRET;
}

static std::string addressOf(const std::string& server, const std::string& who) {
    auto& settings = config::settings;
    // Both settings are changed for the whole program, when the request is asked and not when it
    // leaves the queue. wallTime() counts milliseconds.
    settings.RAN_KEY = wallTime() / 1000;
    settings.RESVISION = 121;
    std::string parameters =
        fmt::format("{}&appid={}&ran={}&resver={}", who, settings.APP_ID, settings.RAN_KEY, settings.RESVISION);
    // Base64 may contain "+", "/" and "=", which mean something else in a query, so it is
    // URL-encoded on top.
    return server + "p=" + codec::urlEncode(codec::base64(parameters));
}

static std::string address(std::string_view message) {
    std::string player = hooks.playerId ? hooks.playerId() : "";
    return fmt::format("{}&method={}", addressOf(config::settings.SERVER_URL, "uid=" + player), message);
}

static Value messageId(std::string_view message) {
    auto* row = config::Protocols.find(std::string(message));
    // An unknown message is still sent, with an empty id.
    if (!row) log("The message {} has no id", message);
    return row ? Value(row->messageId) : Value();
}

void showRefusal(const Value& content) { call(hooks.refused, int(content["feedback"].num()), content); }

// The order matters: `success` changes the state, hooks.stored announces it, and `screen` then
// draws from what is already new.
static void succeed(const Callbacks& callbacks, const Value& content) {
    guarded("a reply", [&] { call(callbacks.success, content); });
    call(hooks.stored);
    guarded("a reply", [&] { call(callbacks.screen, content); });
}

constexpr int NETWORK_ERROR = 101202;

// Sent again and again: the player hears nothing of them.
static bool isBackground(std::string_view message) {
    return message == "User_Refresh_Food" || message == "CS_GET_BLACK_KNIGHT_SCORE";
}

// The first that applies wins: the `error` callback, a login's `failure` with empty content, then
// the toast. A background message is silent only if it has no `error` callback.
static void fail(std::string_view message, const Callbacks& callbacks, int status) {
    guarded("a failed request", [&] {
        if (callbacks.error) callbacks.error(status);
        else if (callbacks.isLogin && callbacks.failure) callbacks.failure({});
        else if (!isBackground(message)) call(hooks.toast, NETWORK_ERROR);
    });
}

static void receive(std::string_view message, const Callbacks& callbacks, int status, const std::string& body) {
    if (status != 200) return fail(message, callbacks, status);

    call(hooks.online);
    Value reply = Value::parse(body, LONGEST_LIST), content = reply["content"];
    if (!content) {
        log("The reply to {} can't be read ({} bytes)", message, body.size());
        // The status is 200 here, so an `error` callback can't take 200 for a success.
        return fail(message, callbacks, status);
    }
    // Milliseconds become seconds with their fraction: 1700000000500 gives 1700000000.5.
    // `travelled` was set by sendNext() just before.
    if (int64_t time = reply["serverTime"].num(); time > 0) call(hooks.serverTime, double(time) / 1000, travelled);

    int64_t feedback = content["feedback"].num();
    if (feedback == 1000) {
        if (!callbacks.accepts || callbacks.accepts(content)) {
            succeed(callbacks, content);
            // After succeed(), so that the waiting questions are built with what the login's
            // callbacks have set.
            if (callbacks.isLogin) askAgain();
            return;
        }
        log("The reply to {} is not whole", message);
        return fail(message, callbacks, status);
    }
    guarded("a refused request", [&] {
        bool isForAll = feedback == -1004 || feedback == -1005;  // an update, or the server is closed
        // A refused login says itself why, and leads on.
        bool isHandled = callbacks.failure && (callbacks.isLogin || (!isForAll && feedback != -1000));
        // For a request that is no login, -1000 shows nothing, and -1004 goes to showRefusal()
        // even if `failure` is set. A login with `failure` gets both there.
        if (isHandled) callbacks.failure(content);
        else if (feedback != -1000) showRefusal(content);
    });
}

void send(std::string_view message, const Value& content, Callbacks callbacks) {
    if (callbacks.needsChannel && !socketConnectedState) {
        log("{} is not sent: the push channel is down", message);
        // It takes a number and ends it at once, so the count also covers requests that never
        // travel.
        call(hooks.ended, ++asked);
        if (director().isAnswering()) call(hooks.toast, NETWORK_ERROR), call(hooks.guideBreak, message);
        if (Asking::depth) unasked.push_back({send, std::string(message), content, callbacks});
        return end(callbacks.finished);
    }
    Value filled = withRandomCode(content);
    // The signature is computed before it is added, and `beside` joins the body later: neither is
    // part of the signed text.
    filled = filled.with("sign", codec::base64(signedText(filled)));
    Value body{{"messageId", messageId(message)}, {"content", filled}};
    for (auto [key, value] : callbacks.beside.members()) body = body.with(key, value);

    std::optional<Question> question;
    // Copied before `finished` is taken out below, so the repeated request has an end of its own.
    if (Asking::depth && callbacks.needsChannel) question = {send, std::string(message), content, callbacks};
    // Travels apart from the other callbacks, since it must run even when the answer is dropped.
    auto finished = std::exchange(callbacks.finished, {});
    travel(
        address(message), body.json(),
        [message = std::string(message), callbacks = std::move(callbacks), question = std::move(question),
            breaksGuide = director().isAnswering() && !callbacks.isLogin](int status, const std::string& reply) {
            if (status == 0 && question) unasked.push_back(*question);  // the channel's loss shows a moment later
            receive(message, callbacks, status, reply);
            // Only a lost connection breaks the guide, not a refusal. breaksGuide was settled when
            // the request was asked, as the director may be in another state by now.
            if (status == 0 && breaksGuide) call(hooks.guideBreak, message);
        },
        std::move(finished));
}

// Unlike send(), this ignores needsChannel, uses the name itself as the id and URL-encodes the
// signature. `feedback` stands at the top of the reply, and the callbacks get the whole reply.
void sendService(std::string_view message, const Value& content, Callbacks callbacks) {
    Value filled = withRandomCode(content);
    filled = filled.with("sign", codec::urlEncode(signedText(filled)));
    Value body{{"messageId", message}, {"content", filled}};
    if (hooks.playerId) body = body.with("uid", hooks.playerId());
    if (hooks.token) body = body.with("token", hooks.token());
    for (auto [key, value] : callbacks.beside.members()) body = body.with(key, value);
    std::optional<Question> question;
    if (Asking::depth) question = {sendService, std::string(message), content, callbacks};
    auto finished = std::exchange(callbacks.finished, {});
    travel(
        address(message), body.json(),
        [message = std::string(message), callbacks = std::move(callbacks), question = std::move(question)](
            int status, const std::string& text) {
            if (status == 0 && question) unasked.push_back(*question);
            Value reply = Value::parse(text, LONGEST_LIST);
            if (status != 200 || !reply) {
                // The toast comes in addition to `error`, where fail() would show one or the
                // other.
                call(hooks.toast, 4000149);
                guarded("a failed request", [&] { call(callbacks.error, status); });
            } else if (reply["feedback"].num() == 1000) {
                succeed(callbacks, reply);
            } else {
                call(hooks.toast, int(reply["feedback"].num()));
                guarded("a refused request", [&] { call(callbacks.failure, reply); });
            }
        },
        std::move(finished));
}

// The content goes unsigned, under the installation's id instead of the player's. Any readable
// reply with status 200 is a success: `feedback`, `failure` and `accepts` play no part, and
// nothing is kept for asking again.
void sendToCenter(std::string_view message, const Value& content, Callbacks callbacks) {
    Value body{{"messageId", messageId(message)}, {"content", content}};
    auto finished = std::exchange(callbacks.finished, {});
    travel(
        addressOf(config::settings.CENTER_SERVER_URL, "openId=" + plugin::getUid() + "&platform=default"), body.json(),
        [callbacks = std::move(callbacks)](int status, const std::string& text) {
            Value reply = Value::parse(text, LONGEST_LIST);
            if (status == 200 && reply) succeed(callbacks, reply);
            else guarded("a failed request", [&] { call(callbacks.error, status); });
        },
        std::move(finished));
}

}  // namespace Request
