// What the slot machine shows and brings.
#pragma once
#include "ui/form.h"

std::string symbolPicture(int symbol);         // the code of an item; 0 is the jackpot
int symbolAt(const Value& symbols, int reel);  // of one spin; from 1

class Layerslotreward : public FormPopup {
public:
    Layerslotreward(const Value& reply, int count);  // 1 or 10 spins

private:
    void showOne(const Value& rewards);
    void showTen(const Value& reply);
};
