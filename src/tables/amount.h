// Records that many tables pack into their cells: "200306,6;200336,6" is a List<Amount, ';'>.
#pragma once
#include "tables/table.h"

template <char Separator>
struct GoodsAmount {
    Ref<"tempGoods"> code;
    int count = 0;
    FIELDS(code, count)
    static constexpr char separator = Separator;
};
using Amount = GoodsAmount<','>;

struct PrizeAmount {
    PrizeKind kind;
    int count = 0;
    FIELDS(kind, count)
    static constexpr char separator = ',';
};

struct BuffValue {
    Ref<"tempBuffList"> buff;
    double value = 0;
    FIELDS(buff, value)
    static constexpr char separator = ',';
};
