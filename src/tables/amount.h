// A number of things, as the tables pack them: "200306,6;200336,6" is a List<Amount, ';'>.
#pragma once
#include "tables/table.h"

struct Amount {
    int code = 0, count = 0;
    FIELDS(code, count)
    static constexpr char separator = ',';
};
