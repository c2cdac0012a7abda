#include "model/reward.h"

#include "model/goods.h"
#include "model/user.h"

constexpr std::pair<std::string_view, Reward::Kind> kinds[] = {
    {"tools", Reward::Item}, {"res", Reward::Amount}, {"lottery", Reward::Lottery}, {"military", Reward::Military}};

constexpr std::pair<std::string_view, int> names[] = {
    {"gold", 107518},
    {"exp", 107509},
    {"food", 107514},
    {"wood", 107511},
    {"silver", 107512},
    {"iron", 107513},
    {"honor", 115810},
    {"allihonor", 115810},
    {"alliscore", 115815},
    {"alliance_point", 115815},
    {"stone", 109307},
    {"ball", 109308},
};

template <class Table>
static auto find(const Table& table, std::string_view key) {
    auto entry = std::find_if(std::begin(table), std::end(table), [&](auto& each) { return each.first == key; });
    return entry == std::end(table) ? nullptr : entry;
}

int Reward::name() const {
    if (kind == Item) return config::tempGoods[code].name;
    auto* word = find(names, key);
    return word ? word->second : 0;
}

std::vector<Reward> readRewards(std::string_view text) {
    std::vector<Reward> rewards;
    while (!text.empty()) {
        auto entry = Cell::cut(text, ';'), first = Cell::cut(entry, ',');
        if (entry.empty()) {  // a lone number is the place of the one before
            if (!rewards.empty()) rewards.back().index = int(toNumber(first));
            continue;
        }
        auto* kind = find(kinds, first);
        auto key = kind ? Cell::cut(entry, ',') : first;
        Reward reward{.code = int(toNumber(key)), .key = std::string(key), .num = toNumber(entry)};
        reward.kind = kind ? kind->second : reward.code ? Reward::Item : Reward::Amount;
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
    if (key == "food") user.updateFood(user.getFood() + num);
    if (key == "wood") user.updateWood(user.getWood() + num);
    if (key == "iron") user.updateIron(user.getIron() + num);
    if (key == "silver") user.updateSilver(user.getSilver() + num);
    if (key == "gold") user.updateGold(user.getGold() + num);
    if (key == "exp") user.updateExp(user.getExp() + num);
    if (key == "stone") user.stone += num;
    if (key == "ball") user.ball += num;
}

void collectRewards(const std::vector<Reward>& rewards) {
    for (auto& reward : rewards) {
        if (reward.kind == Reward::Item) proxy::goodsProxy.addGoods({{reward.key, reward.num}});
        if (reward.kind == Reward::Amount) collectAmount(reward.key, reward.num);
    }
}
