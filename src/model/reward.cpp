/*
 * Turns the text form of gains into Reward records and books them on the player's state.
 * Semicolons part the entries and commas their fields; an entry may begin with a word for its
 * kind, otherwise the key decides. Lottery and military rewards are read as well, but
 * collectRewards passes over them.
 */
#include "model/reward.h"

#include "model/goods.h"
#include "model/user.h"

constexpr std::pair<std::string_view, Reward::Kind> kinds[] = {
    {"tools", Reward::Item}, {"res", Reward::Amount}, {"lottery", Reward::Lottery}, {"military", Reward::Military}};

int Reward::name() const {
    if (kind == Item) return config::tempGoods[code].name;
    auto* gain = findGain(&Resource::key, key);
    return gain ? gain->name : 0;
}

std::vector<Reward> readRewards(std::string_view text) {
    std::vector<Reward> rewards;
    while (!text.empty()) {
        // Each cut shortens the text it takes from, so the order matters: of "gold,50" first gets
        // "gold" and entry keeps "50", while "5" leaves entry empty.
        auto entry = Cell::cut(text, ';'), first = Cell::cut(entry, ',');
        if (entry.empty()) {  // a lone number is the place of the one before
            if (!rewards.empty()) rewards.back().index = int(toNumber(first));
            continue;
        }
        auto* kind = std::ranges::find(kinds, first, &std::pair<std::string_view, Reward::Kind>::first);
        const bool isNamed = kind != std::end(kinds);
        auto key = isNamed ? Cell::cut(entry, ',') : first;
        Reward reward{.code = int(toNumber(key)), .key = std::string(key), .num = toNumber(entry)};
        // Without a word for the kind, "200100" has a code and is an item, while "gold" has the
        // code 0 and is an amount.
        reward.kind = isNamed ? kind->second : reward.code ? Reward::Item : Reward::Amount;
        rewards.push_back(std::move(reward));
    }
    return rewards;
}

std::vector<Reward> readRewards(const Value& texts) {
    std::vector<Reward> all;
    for (Value text : texts)
        for (auto& reward : readRewards(text.view())) all.push_back(std::move(reward));
    return all;
}

static void collectAmount(std::string_view key, int64_t num) {
    auto& user = proxy::userProxy;
    auto* resource = findGain(&Resource::key, key);
    if (resource && resource->amount) user.gain(*resource, num);
    // Experience is handed over as a new total, not as a gain.
    if (key == "exp") user.updateExp(user.getExp() + num);
}

void collectRewards(const std::vector<Reward>& rewards) {
    for (auto& reward : rewards) {
        if (reward.kind == Reward::Item) proxy::goodsProxy.addGoods({{reward.key, reward.num}});
        if (reward.kind == Reward::Amount) collectAmount(reward.key, reward.num);
    }
}
