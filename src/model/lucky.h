// The lucky cards that the lucky wheel deals: nine of them, which the player turns over one by one.
#pragma once
#include "engine/fields.h"

// As the server writes one: "3|tools,200201,5", "4|Gold_50" or "5|Double_2". Lords share them, so the text may be any.
struct LuckyCard {
    enum Kind { Unknown, Thing, Gold, Double };
    Kind kind = Unknown;
    int code = 0;     // of the thing
    int64_t num = 0;  // how many, how much gold, how many times what comes next
};
LuckyCard readLuckyCard(std::string_view text);

// In balls: the first card is free, each further one costs twice the one before.
constexpr int64_t luckyPrice(size_t turned) { return turned ? int64_t{1} << (turned - 1) : 0; }

struct LuckyGame {
    enum State { None, Dealt, Shuffled };  // Dealt: the cards lie open
    struct Turned {
        int pos = 0;     // its place on the table, 1 to 9
        std::string id;  // the card, as it is written
        FIELDS(pos, id)
    };
    std::vector<std::string> randomItems;
    std::vector<Turned> sudokuInfos;
    int turntableState = None;
    FIELDS(randomItems, sudokuInfos, turntableState)

    Value shared() const;  // as lords show it: {value: the card, pos: when it was turned, from 1}
};
