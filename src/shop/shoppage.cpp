/*
 * Fills a shop page with the goods sold under one tab, in two columns of cards. The table makes
 * the cards and has them filled by index, and a card's button leads to the purchase if the gold
 * suffices.
 */
#include "engine/tableview.h"
#include "model/user.h"
#include "shop/bag.h"
#include "ui/cells/items.h"
#include "ui/doors/popups.h"
#include "ui/format.h"
#include "ui/popups/alert.h"

static void buy(const GoodsRow& row) {
    if (proxy::userProxy.stock(resource::gold) < row.price) Alert::showNoGold();
    else cls::GoodsBuyItem.show(row.code);
}

namespace {
class ShopCard : public FormNode {
public:
    ShopCard() : FormNode("layout/Scene_Goods.csb", "card"), cell(find("item").add<ItemCell>()) {}

    // Sets everything that depends on the goods, so that a card can be filled again for another
    // index.
    void show(const GoodsRow& row) {
        cell.show(goodsItem(row.code));
        setTexts(*this, {{"txt_name", row.name.id}, {"txt_price", number_format(row.price)}});
        setTaps(*this, {{"btn_buy", [&row] { buy(row); }}});
        setName(fmt::format("sold_{}", row.code));
    }

private:
    ItemCell& cell;
};
}  // namespace

void addShopPage(Node& in, GoodsTab tab) {
    constexpr float HEIGHT = 144;
    const auto sold = proxy::goodsProxy.getStore(tab);
    auto& list = in.find<TableView>("list");
    list.setColumns(2);
    // The filler keeps its own copy of sold, because the table goes on using it after this
    // function has returned.
    list.setCells([] { return std::make_unique<ShopCard>(); },
        [sold](ShopCard& card, int index) { card.show(*sold[size_t(index)]); });
    list.reload(sold.size(), HEIGHT);
    in.find("txt_empty").setVisible(sold.empty());
}
