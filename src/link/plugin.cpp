#include "link/plugin.h"

#include <random>

#include <SDL.h>

#include "engine/store.h"
#include "engine/timer.h"
#include "link/settings.h"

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

void plugin::openPage(const std::string& address) {
    if (address.starts_with("https://") || address.starts_with("http://"))
        SDL_OpenURL(address.c_str());
    else
        log("{} is no page to open", address);
}

void plugin::exitGame() {
    SDL_Event quit{.type = SDL_QUIT};
    SDL_PushEvent(&quit);
}

void plugin::errorLog(std::string_view text) { log("str={}", text); }
