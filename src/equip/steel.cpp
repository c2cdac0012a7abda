// Steel for the forge, out of the items that bring it.
#include "engine/tableview.h"
#include "model/equip.h"
#include "model/user.h"
#include "ui/cells/buygoods.h"
#include "ui/doors/equip.h"
#include "ui/doors/popups.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::goodsProxy;

namespace {
// A single item is melted at once; for more the player is first asked how many. Both ways end in
// melt, which holds the code by value because the reply comes long after the reference to goods
// may have ended.
void use(const Goods& goods) {
    const int code = goods.code;
    auto melt = [code](int64_t num) {
        submit({.message = "Use_Goods",
            .content = {{"id", 0}, {"code", code}, {"num", num}},
            .success = [code, num](const Value& reply) {
                applyGoods(reply.with("useCode", code).with("useNum", num));  // not every server tells
                Toast::show(text(104913, text(config::tempGoods[code].name)));
            }});
    };
    // Here num is 1, so there is nothing to choose.
    if (goods.num == 1) return melt(1);
    cls::GoodsUseItem.show(code, int(goods.num), [melt](const Value& chosen) { melt(chosen["useNum"].num()); });
}

class Layer_Equipment_Steel : public ScreenLayer {
public:
    Layer_Equipment_Steel()
        : ScreenLayer("layout/ForgeSteel.csb", 102212, {.closesAll = true}), list(layout.find<TableView>("list")) {
        list.setCells([] { return std::make_unique<BuyGoodsItem>(); },
            [this](BuyGoodsItem& row, int index) {
                // The tap carries its own copy of the goods, since items is replaced whenever the
                // page is filled again.
                row.show(items[size_t(index)], [goods = items[size_t(index)]] { use(goods); }, {});
            });
        setTaps(layout, {{"btn_get", [] { cls::Layer_Equipment_Get.show(int(EquipSource::Steel)); }}});
        keep(*this, [this] {
            constexpr float HEIGHT = 152;
            // The new items must be in place before reload, as the cells read them by index and
            // the count has to match.
            items = goodsProxy.getResourceSteel();
            list.reload(items.size(), HEIGHT);
            layout.find("empty").setVisible(items.empty());
            setTexts(layout, {{"txt_steel", number_format(proxy::userProxy.stock(resource::steel))}});
        });
    }

private:
    TableView& list;
    GoodsList items;
};
const bool opened = cls::Layer_Equipment_Steel.opens<Layer_Equipment_Steel>();
}  // namespace
