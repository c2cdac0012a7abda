/*
 * Fills a row with an item's icon, texts and price, and shows one of two buttons by the number
 * held: 3 gives btn_use, 0 gives btn_buy. Each show() sets both taps anew.
 */
#include "ui/buygoods.h"

#include "ui/format.h"
#include "ui/items.h"

BuyGoodsItem::BuyGoodsItem() : FormNode("layout/Node_BuyGoodsItem.csb"), icon(find("img_icon_bg").add<ItemCell>()) {}

void BuyGoodsItem::show(const Goods& goods, std::function<void()> use, std::function<void()> buy) {
    auto& row = goods.row();
    icon.show(goodsItem(goods.code, goods.num));
    setTexts(
        *this,
        {{"txt_name", text(row.name)}, {"txt_desc", text(row.description)}, {"txt_price", number_format(row.price)}});
    find("btn_use").setVisible(goods.num > 0);
    find("btn_buy").setVisible(goods.num <= 0);
    setTaps(*this, {{"btn_use", std::move(use)}, {"btn_buy", std::move(buy)}});
}
