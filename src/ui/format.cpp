#include "ui/format.h"

#include <fmt/core.h>

#include <cmath>
#include <ctime>

std::string number_format(int64_t number) {
    std::string text = std::to_string(number);
    for (int at = int(text.size()) - 3; at > (number < 0); at -= 3) text.insert(size_t(at), ",");
    return text;
}

std::string returnFormat2(double number) {
    constexpr double ERROR = 1e-6;  // 0.29 * 100 is a little less than 29
    return fmt::format("{}", std::floor(number * 100 + ERROR) / 100);
}

std::string formatDays(int64_t seconds) {
    return fmt::format("{}d {}:{}:{}", seconds / 86400, seconds / 3600 % 24, seconds / 60 % 60, seconds % 60);
}

int64_t get_timezone_offset(int64_t time) {
    constexpr int SERVER_ZONE = 8 * 3600;
    const std::time_t here = time;
    std::tm local;
    localtime_r(&here, &local);
    return time - local.tm_gmtoff + SERVER_ZONE;
}

std::string lordName(const std::string& alliance, const std::string& name) {
    return alliance.empty() ? name : fmt::format("({}){}", alliance, name);
}
