/*
 * Turns the server's reply and the local table into Activity entries with full picture paths, and
 * tells whether a given second has only just passed.
 */
#include "activity/activity.h"

#include "model/system.h"
#include "tables/offers.h"

// For bare names only, once per entry: a second call would wrap the path again.
static void namePictures(Activity& activity) {
    activity.icon = fmt::format("ui/{}.png", activity.icon.empty() ? "limit_gathergold" : activity.icon);
    activity.iconbig = fmt::format("activity/{}.jpg", activity.iconbig);
}

std::vector<Activity> permanentActivities() {
    std::vector<Activity> all;
    for (auto& row : config::tempEventCenter) {
        all.push_back({.code = row.code, .name = row.name, .icon = row.icon, .iconbig = row.iconbig});
        namePictures(all.back());
    }
    return all;
}

std::vector<Activity> runningActivities(const Value& reply) {
    // The times in the reply are milliseconds.
    const int64_t now = proxy::now() * 1000;
    auto isRunning = [now](const Value& record) {
        // With a begin of 10'000 and a prepareTime of 3'000 it shows once now is past 7'000.
        return record["beginTime"].num() - record["prepareTime"].num() < now && now < record["endTime"].num();
    };
    std::vector<Activity> running;
    for (auto [key, record] : reply["activity"].members()) {
        const int code = int(toNumber(key));
        // A record without times passes only by its key, 100'001 to 999'999.
        const bool isTimed = record["prepareTime"] && record["code"], isTask = code > 100'000 && code < 1'000'000;
        if (isTimed ? !isRunning(record) : !isTask) continue;
        auto& activity = running.emplace_back(read<Activity>(record));
        if (!activity.code) activity.code = code;
        namePictures(activity);
    }
    return running;
}

bool hasJustPassed(int64_t time) {
    constexpr int64_t SOON = 10;
    // For 100 this holds from 100 to 109.
    return time <= proxy::now() && proxy::now() - time < SOON;
}
