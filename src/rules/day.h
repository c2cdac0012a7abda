// The units of time, and the day by the clock that the settings show. All times are in milliseconds.
#pragma once
#include <cstdint>

constexpr int64_t SECOND = 1000, MINUTE = 60 * SECOND, HOUR = 60 * MINUTE, DAY = 24 * HOUR;

namespace day {
constexpr int64_t SECONDS = DAY / SECOND;
constexpr int64_t ZONE = 8 * HOUR;  // so far that clock is ahead of UTC

constexpr int64_t of(int64_t time) { return (time + ZONE) / DAY; }      // its number
constexpr int64_t midnight(int64_t day) { return day * DAY - ZONE; }    // with which it begins
constexpr int64_t end(int64_t time) { return midnight(of(time) + 1); }  // the next midnight

constexpr int64_t MONDAY = 4;  // the first
constexpr int64_t week(int64_t time) { return (of(time) - MONDAY) / 7; }
constexpr int64_t weekEnd(int64_t time) { return midnight((week(time) + 1) * 7 + MONDAY); }
}  // namespace day
