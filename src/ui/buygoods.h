// The row of an item in lists that offer to use it: one that isn't held can be bought and used at once.
//   list.addRow<BuyGoodsItem>().show(goods, [this] { use(); }, [this] { buy(); });
#pragma once
#include "model/goods.h"
#include "ui/form.h"

class BuyGoodsItem : public FormNode {
public:
    BuyGoodsItem();
    void show(const Goods& goods, std::function<void()> use, std::function<void()> buy);

private:
    class ItemCell& icon;
};
