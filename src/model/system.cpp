#include "model/system.h"

#include "model/exacttime.h"
#include "model/notices.h"
#include "model/stateobject.h"
#include "rules/day.h"
#include "tables/text.h"

#include <ctime>

template SystemProxy& stateObject<SystemProxy>();

static double ahead = 0;  // of the run time
double exactTime() { return ahead + runTime(); }

void SystemProxy::start() {
    if (clock.running()) return;
    if (!serverTime) {
        serverTime = wallTime() / 1000;
        ahead = double(wallTime()) / 1000 - runTime();
    }
    clock = eachFrame(this, [this](double) { follow(); });
}

// A second told is told only once, also where a reply turns the clock back by a moment.
void SystemProxy::follow() {
    constexpr double ROUNDING = 1e-5;
    const auto seconds = int64_t(exactTime() + ROUNDING);
    if (seconds == serverTime || seconds == serverTime - 1) return;
    serverTime = seconds;
    fire(notice::SERVER_TIME_CHANGED);
}

void SystemProxy::setServerTime(int64_t seconds) {
    serverTime = seconds;
    ahead = double(seconds) - runTime();
    fire(notice::SERVER_TIME_CHANGED);
}

// It was said at some moment since the request went out, so a slow reply turns no right clock back.
void SystemProxy::hear(double said, double travelled) {
    const double least = said - runTime();
    ahead = std::clamp(ahead, least, least + travelled);
    follow();
}

static std::string written(int64_t time, const char* form) {
    std::time_t seconds = time;
    std::tm local{};
    localtime_r(&seconds, &local);
    char text[32];
    return {text, std::strftime(text, sizeof text, form, &local)};
}

std::string SystemProxy::formatDate(int64_t time) { return written(time, "%Y-%m-%d %H:%M:%S"); }
std::string SystemProxy::ago(int64_t time) {
    const int64_t age = proxy::now() - time;
    const auto [count, unit] = age >= day::SECONDS ? std::pair(age / day::SECONDS, 105592)
                               : age >= 3600       ? std::pair(age / 3600, 105591)
                                                   : std::pair((age + 59) / 60, 105590);
    return age > 0 ? text(105593, text(unit, count)) : "";
}
std::string SystemProxy::formatDate2(int64_t time) { return written(time, "%Y.%m.%d"); }
std::string SystemProxy::formatDates(int64_t begin, int64_t end) {
    return text(6544005, formatDate2(begin), formatDate2(end));
}
