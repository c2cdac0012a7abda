// What other areas share with the shop.
#pragma once
#include "server/player.h"
#include "server/record.h"

#include <functional>

namespace server {

// Something that real money buys and that no table of the shop lists: the file of its area delivers it.
//   static const Sold fund("fund.tvl.648.16000", [](Player& player) { … });
class Sold {
public:
    using Deliver = std::function<void(Player& player)>;
    Sold(std::string_view product, Deliver deliver);
};

bool refreshOffers(Player& player);    // once their time is over; tells whether it was
Value doublePackages(Player& player);  // by code, for as long as he stays
Value packagesToday(Player& player);   // codes of those that are sold once a day, and he has bought
Value shopRecord(Player& player);      // what the login tells of offers, cards and the gold that was bought
bool redeem(Player& player, const std::string& code);  // a gift code, once; its gifts come by mail
void tellVipPackages(Player& player);                  // after a new VIP level
void gainVipPoints(Player& player, int64_t points);
void countSpentGold(Player& player, int64_t gold);
void addSubscription(const Player& player, Buffs& buffs);  // what it grants

// A record that lasts until day::end or day::weekEnd: FIELDS(until, …). Afterwards it is as fresh as at first, and
// `ended` hears of what was in it.
template <class T>
class PassingPart {
public:
    using Ended = void (*)(Player& player, const T& last);
    constexpr PassingPart(std::string_view key, int64_t (*end)(int64_t time), Ended ended = nullptr)
        : part(key), end(end), ended(ended) {}
    T& operator()(Player& player) const {
        T& record = part(player);
        if (record.until > now()) return record;
        const T last = std::exchange(record, T{});
        record.until = end(now());
        if (ended) ended(player, last);
        return part(player);
    }

private:
    Part<T> part;
    int64_t (*end)(int64_t time);
    Ended ended;
};

}  // namespace server
