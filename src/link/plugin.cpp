#include "link/plugin.h"

#include "engine/app.h"
#include "engine/store.h"
#include "engine/timer.h"
#include "link/settings.h"

#include <random>

static std::function<void(const std::string&)> callback;

static void answer(const std::string& message) {
    after(nullptr, 0, [message] {
        if (callback) callback(message);
    });
}

void plugin::setCallback(std::function<void(const std::string&)> heard) { callback = std::move(heard); }

void plugin::login() {
    answer(fmt::format("login|{}|{}||||{}", config::settings.DEV_UID, config::settings.DEV_TOKEN, getUid()));
}

void plugin::logout() { answer("logout"); }

std::string plugin::getUid() {
    static constexpr auto KEY = "__uid__";
    std::string id = store::text(KEY);
    if (!id.empty()) return id;
    std::random_device random;
    id = std::to_string(wallTime() / 1000 * 10000 + random() % 10000);
    store::set(KEY, id);
    return id;
}

std::string plugin::get_tovalue(double dollars) { return std::to_string(int64_t(std::ceil(dollars * 6 - 1e-6))); }

void plugin::getSubStatus(const std::string&, const std::string&,
                          const std::function<void(const std::string&)>& heard) {
    heard(config::settings.DEV_SUB_STATUS);
}

void plugin::takePhoto(const std::function<void(const std::string&)>& chosen) { pickPicture(chosen); }
void plugin::pickPicture(const std::function<void(const std::string&)>& chosen) {
    if (!config::settings.DEV_PICTURE.empty()) chosen(config::settings.DEV_PICTURE);
}

void plugin::openStore(const std::string& address) { openPage(address); }
void plugin::gotoAppGoogleStore() { openPage(config::settings.GOOGLEPLAY_URL); }
void plugin::share() {}  // a desktop has nobody to share with
void plugin::showConversation() { openPage(config::settings.WEBVIEW_EMAIL_GM_URL); }
void plugin::reportChat(const std::string&) {}  // nobody reads reports of the desktop build
void plugin::exitGame() { quit(); }
void plugin::errorLog(std::string_view text) { log("str={}", text); }
