// Stones turn the lucky wheel, balls turn its cards: the items that bring them, held or to buy.
#include "engine/tableview.h"
#include "lucky/lucky.h"
#include "model/goods.h"
#include "model/user.h"
#include "ui/cells/buygoods.h"
#include "ui/doors/popups.h"
#include "ui/keep.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::goodsProxy, proxy::userProxy;

namespace {
// Lists the items that bring either stones or balls, each to be used or bought. The kind of money
// is fixed when the layer is made and picks the title, the picture, the stock and the list.
// refresh fetches the items before it reloads the table, because the rows are filled by index from
// that same list. Using and buying both go out as orders, and their replies end in a toast.
class LayerAstrostone : public ScreenLayer {
public:
    explicit LayerAstrostone(LuckyMoney money)
        : ScreenLayer("layout/Layer_Astrostone.csb", money == LuckyMoney::Stones ? 109307 : 109308),
          money(money),
          list(layout.find<TableView>("list")) {
        layout.find<Image>("img_money").setPicture(isStones() ? "goods/item627.png" : "goods/item628.png");
        list.setCells([] { return std::make_unique<BuyGoodsItem>(); },
            [this](BuyGoodsItem& row, int index) {
                const Goods& item = items[size_t(index)];
                // Each callback holds its own copy of the item, since a later refresh replaces the
                // list that the reference points into.
                row.show(
                    item, [this, item] { use(item); }, [this, item] { buy(item); });
            });
        keep(*this, [this] { refresh(); });
    }

private:
    bool isStones() const { return money == LuckyMoney::Stones; }

    void refresh() {
        constexpr float ROW = 152;
        setTexts(layout, {{"txt_money", number_format(isStones() ? userProxy.stock(resource::stone)
                                                                 : userProxy.stock(resource::ball))}});
        items = isStones() ? goodsProxy.getAstrostone() : goodsProxy.getBall();
        list.reload(items.size(), ROW);
    }

    void buy(const Goods& item) {
        // The name is taken now, as the item need not last until the reply comes.
        submit({.question = text(102371),
            .button = text(104906),
            .price = item.row().price,
            .message = "Purchase_And_Use_Goods",
            .content = {{"code", item.code}},
            .success = [name = item.row().name](const Value&) { Toast::show(text(104913, text(name))); }});
    }

    void use(const Goods& item) {
        // With several in hand the popup takes over, given the number held. A single one is used
        // at once, without a question.
        if (item.num > 1) {
            cls::GoodsUseItem.show(item.code, int(item.num));
            return;
        }
        submit({.message = "Use_Goods",
            .content = {{"id", 0}, {"code", item.code}, {"num", 1}},
            .success = [code = item.code](const Value& reply) {
                applyGoods(reply.with("useCode", code));  // not every server tells
                Toast::show(text(104913, text(config::tempGoods[code].name)));
            }});
    }

    const LuckyMoney money;
    TableView& list;
    GoodsList items;
};
}  // namespace

void openLuckyItems(LuckyMoney money) { showPopup<LayerAstrostone>(money); }
