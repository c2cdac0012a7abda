/*
 * Parses the lucky wheel's cards from their text and pairs the dealt cards with the order in which
 * they were turned, for showing to other lords.
 */
#include "model/lucky.h"

#include "tables/goods.h"

LuckyCard readLuckyCard(std::string_view text) {
    constexpr int64_t MOST = 1'000'000'000;
    constexpr int HIGHEST_FACTOR = 10;
    Cell::cut(text, '|');
    // A comma marks a thing: "3|tools,200201,5" loses "3" and "tools", then gives code 200201 and
    // a count of 5. A count below 1 becomes 1, while an unknown code makes the card Unknown.
    if (text.find(',') != text.npos) {
        Cell::cut(text, ',');
        const int code = int(toNumber(Cell::cut(text, ',')));
        if (!config::tempGoods.find(code)) return {};
        return {LuckyCard::Thing, code, std::clamp<int64_t>(toNumber(text), 1, MOST)};
    }
    const std::string_view kind = Cell::cut(text, '_');
    const int64_t num = toNumber(text);
    if (kind == "Gold" && num > 0 && num <= MOST) return {LuckyCard::Gold, 0, num};
    if (kind == "Double" && num > 0 && num <= HIGHEST_FACTOR) return {LuckyCard::Double, 0, num};
    return {};
}

Value LuckyGame::shared() const {
    std::vector<Value> cards;
    for (auto& card : randomItems) {
        Value shown{{"value", card}};
        for (size_t i = 0; i < sudokuInfos.size(); ++i)
            if (sudokuInfos[i].id == card) shown = shown.with("pos", int64_t(i) + 1);
        cards.push_back(shown);
    }
    return Value::list(cards);
}
