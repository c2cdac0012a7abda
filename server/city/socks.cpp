// Around Christmas a sleigh flies over the city each hour and drops socks, which bring pieces of snow and other gifts.
#include "server/message.h"
#include "server/player.h"

#include <chrono>

namespace server {

// Starts at now, so whoever has no time stored yet finds the sleigh there at once.
static const Part<int64_t> sleighAt("sleigh", [](const Player&, std::string_view) { return now(); });

bool isChristmas() {
    namespace chrono = std::chrono;
    // The zone is added before cutting to whole days, so that the date changes at that zone's
    // midnight. The season runs from 18 December to 6 January, both included.
    const chrono::sys_time<chrono::milliseconds> shown{chrono::milliseconds{now() + day::ZONE}};
    const chrono::year_month_day today{chrono::floor<chrono::days>(shown)};
    const auto date = unsigned(today.day());
    return (today.month() == chrono::December && date >= 18) || (today.month() == chrono::January && date <= 6);
}

static Value round(const Player& player) {
    constexpr int SOCKS = 3;
    return {{"nextTime", sleighAt(player)}, {"remainingNum", sleighAt(player) <= now() ? SOCKS : 0}};
}

static const Message look("GET_CHRISTMAS_SOCKS_INFO", [](Player& player, const Value&) -> Value {
    return {{"christmasSocks", round(player)}};
});

static const Message collect("GET_CHRISTMAS_SOCKS", [](Player& player, const Value&) -> Value {
    // One code fills three of the six places, so an even draw gives it half of the time.
    constexpr int GIFTS[] = {201150, 201150, 201150, 200200, 200300, 200330};
    demand(isChristmas() && sleighAt(player) <= now(), Refusal::NotYet);
    // Set before the reply is built, so that round already shows the next visit and 0 remaining.
    sleighAt(player) = now() + HOUR;
    const int gift = GIFTS[below(std::size(GIFTS))];
    ++player.tools[gift];
    return {{"code", gift}, {"christmasSocks", round(player)}};
});

}  // namespace server
