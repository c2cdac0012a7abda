/*
 * Shows goods in a table where a row offers to use the item if some are held and to buy it
 * otherwise. ItemOffers keeps the goods, the table's cells read them by index, and a tap goes
 * through spend, which gets an order from the owner's function, fills its gaps and submits it.
 */
#include "ui/cells/buygoods.h"

#include "engine/tableview.h"
#include "ui/cells/items.h"
#include "ui/format.h"

BuyGoodsItem::BuyGoodsItem() : FormNode("layout/Node_BuyGoodsItem.csb"), icon(find("img_icon_bg").add<ItemCell>()) {}

void BuyGoodsItem::show(const Goods& goods, std::function<void()> use, std::function<void()> buy) {
    auto& row = goods.row();
    icon.show(goodsItem(goods.code, goods.num));
    setTexts(*this,
        {{"txt_name", text(row.name)}, {"txt_desc", text(row.description)}, {"txt_price", number_format(row.price)}});
    find("btn_use").setVisible(goods.num > 0);
    find("btn_buy").setVisible(goods.num <= 0);
    setTaps(*this, {{"btn_use", std::move(use)}, {"btn_buy", std::move(buy)}});
}

ItemOffers::ItemOffers(Node& in, Spend order, std::function<void()> used)
    : list(in.find<TableView>("list")), none(in.find("txt_none")), orderFor(std::move(order)), used(std::move(used)) {
    list.setCells([] { return std::make_unique<BuyGoodsItem>(); },
        [this](BuyGoodsItem& row, int index) {
            // The taps keep their own copy of the goods, because `items` is replaced as a whole by
            // the next show.
            const Goods& item = items[size_t(index)];
            row.show(
                item, [this, item] { spend(item, false); }, [this, item] { spend(item, true); });
            row.setName(fmt::format("item_{}", item.code));
        });
}

void ItemOffers::show(GoodsList offered) {
    constexpr float ROW_HEIGHT = 152;
    // The goods must be in place before the reload, as the cells look them up by index.
    items = std::move(offered);
    list.reload(items.size(), ROW_HEIGHT);
    none.setVisible(items.empty());
}

void ItemOffers::spend(const Goods& item, bool buys) {
    Order order = orderFor(item.code, buys);
    // With no message there is nothing to send, so it counts as used at once.
    if (order.message.empty()) return used();
    order.success = [](const Value& reply) { applyGoods(reply); };
    if (!order.screen) order.screen = on(&list, [used = used](const Value&) { used(); });
    if (buys) order.question = text(102371), order.button = text(104906), order.price = item.row().price;
    submit(std::move(order));
}
