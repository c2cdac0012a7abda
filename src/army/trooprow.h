// A kind of soldiers in a list, and how many of them the player takes.
#pragma once
#include "model/army.h"
#include "ui/cells/count.h"

class TroopRow : public FormNode {
public:
    explicit TroopRow(Troops inCity, bool byPercent = false);  // then it counts hundredths of a percent

    void setInCity(int64_t num);                  // when some have come or gone
    void show(int64_t count, bool isAll);         // without a word to onChange
    std::function<void(int64_t count)> onChange;  // by the player; it ends in show() with what he gets

    Troops inCity;

private:
    const bool byPercent;
    CountChooser& count;
    int64_t shown = 0;
};
