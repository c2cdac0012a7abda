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

// A table of them, named "list". What an order asks and shows is filled in as far as it doesn't say so itself.
class ItemOffers {
public:
    using Spend = std::function<Order(int item, bool buys)>;  // without a message there is nothing to ask for
    ItemOffers(Node& in, Spend order, std::function<void()> used);
    void show(GoodsList offered);

private:
    void spend(const Goods& item, bool buys);

    class TableView& list;
    Node& none;
    const Spend orderFor;
    const std::function<void()> used;
    GoodsList items;
};
