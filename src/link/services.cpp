/*
 * Translations travel through send() and its queue, while pictures, gold and gift codes go
 * straight to fetch() and may be answered in any order. The `done` callbacks run only for a usable
 * answer. Uploads and gift codes report their outcome by toast; a failed gold request stays
 * silent.
 */
#include "link/services.h"

#include "engine/codec.h"
#include "engine/http.h"
#include "engine/pixels.h"
#include "link/request.h"
#include "link/settings.h"

#include <fstream>

namespace Request {

static std::string player() { return codec::urlEncode(hooks.playerId ? hooks.playerId() : ""); }

static std::string goldServer(const std::string& path) {
    return fmt::format("http://{}:{}{}", config::settings.SOCKET_HOST, config::settings.GOLD_PORT, path);
}

static void toast(int text) {
    if (hooks.toast) hooks.toast(text);
}

void translate(const std::string& text, const std::string& language,
    std::function<void(const std::string&, const std::string&)> done) {
    send("Translate", {{"target", language}, {"q", text}}, {.screen = [done = std::move(done)](const Value& reply) {
        // googleString is itself JSON in a text, so it is parsed a second time. Without a first
        // translation `done` is not called.
        Value first = Value::parse(reply["googleString"].view())["data"]["translations"][0];
        if (first) done(first["translatedText"].text(), first["detectedSourceLanguage"].text());
    }});
}

void upload(const std::string& file, int kingdom, std::function<void(const std::string&)> done) {
    // Text ids that count up from the first, so their order matters: TOO_LARGE is 108750.
    enum { UPLOADED = 108747, NOT_UPLOADED, NO_PICTURE, TOO_LARGE };
    constexpr std::streamsize LARGEST = 2 << 20;
    // One byte more than allowed: a file of 2097152 bytes passes, and reading 2097153 proves one
    // too large without loading the rest.
    std::string picture(LARGEST + 1, 0);
    std::ifstream chosen(file, std::ios::binary);  // the player's own, from anywhere
    chosen.read(picture.data(), LARGEST + 1);
    picture.resize(size_t(chosen.gcount()));
    // Drawn from the counter of the queued requests, so hooks.ended can report it like theirs;
    // both ways out must do so.
    const int number = ++asked;
    const bool isTooLarge = chosen.gcount() > LARGEST || hasTooManyPixels(picture);
    if (isTooLarge || !isPicture(picture)) {
        if (hooks.ended) hooks.ended(number);
        return toast(isTooLarge ? TOO_LARGE : NO_PICTURE);
    }
    fetch(nullptr,
        {.url = fmt::format("{}?uid={}&sid={}", config::settings.UPLOAD_URL, player(), kingdom), .body = picture},
        [done = std::move(done), number](const HttpReply& reply) {
            if (hooks.ended) hooks.ended(number);
            bool kept = reply.status == 200 && !reply.body.empty();
            toast(kept ? UPLOADED : NOT_UPLOADED);
            if (kept) done(reply.body);
        });
}

void askGold(std::function<void(int64_t)> done) {
    fetch(nullptr, {.url = goldServer("/getPlayerGold?Uid=" + player())},
        [done = std::move(done)](const HttpReply& reply) {
            // -1 stands for a body that is no number, which keeps a balance of 0 valid.
            int64_t gold = toNumber(reply.body, -1);
            if (reply.status == 200 && gold >= 0) done(gold);
        });
}

void sendCdKey(const std::string& code) {
    enum { WRONG_CODE = -9003, SENT = -9002 };
    fetch(nullptr, {.url = goldServer("/jihuoma?Index=" + codec::urlEncode(code) + "&UId=" + player())},
        [](const HttpReply& reply) {
            Value answer = Value::parse(reply.body);
            if (reply.status != 200 || !answer) return toast(101202);
            // Status 1 alone means a wrong code; any other value counts as sent.
            toast(answer["Status"].num() == 1 ? WRONG_CODE : SENT);
        });
}

}  // namespace Request
