/*
 * Turns figures, times and places into what the player reads, taking numbered texts from the
 * tables where words are needed.
 */
#include "ui/format.h"

#include "rules/day.h"

#include <fmt/core.h>

#include <algorithm>
#include <cmath>
#include <ctime>

std::string shareText(int64_t held, int64_t of) { return number_format(held) + "/" + number_format(of); }

std::string clockText(int64_t seconds) {
    seconds = std::max<int64_t>(seconds, 0);
    const int64_t days = seconds / day::SECONDS;
    // Hours wrap at 24, since whole days go in front: 179988 seconds are 2 days and 01:59:48.
    const std::string time = fmt::format("{:02}:{:02}:{:02}", seconds / 3600 % 24, seconds / 60 % 60, seconds % 60);
    return days ? text(105596, days, time) : time;
}

std::string placeText(int64_t x, int64_t y) { return text(108571, std::to_string(x), std::to_string(y)); }
std::string levelText(int64_t level) { return text(102272, level); }
std::string levelText(const std::string& name, int64_t level) { return text(121989, name, level); }

int64_t get_timezone_offset(int64_t time) {
    const std::time_t here = time;
    std::tm local;
    localtime_r(&here, &local);
    // The result is a shifted time, not an offset: the device's own offset at that moment comes
    // off, so that writing it as local time shows the server's zone.
    return time - local.tm_gmtoff + day::ZONE / 1000;
}

std::string lordName(const std::string& alliance, const std::string& name) {
    return alliance.empty() ? name : fmt::format("({}){}", alliance, name);
}
