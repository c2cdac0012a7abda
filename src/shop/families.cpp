// Items of one kind, to use or to buy and use at once: VIP time, VIP points, faster gathering.
#include "model/goods.h"
#include "ui/cells/buygoods.h"
#include "ui/doors/popups.h"
#include "ui/doors/shop.h"
#include "ui/keep.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::goodsProxy;

namespace {
// Lists the items that a getter of goodsProxy returns. Subclasses give the title and the getter,
// and may override order, which makes what a tap sends, and used, which runs after success.
class ItemFamily : public Screen {
public:
    using Held = GoodsList (GoodsProxy::*)() const;
    ItemFamily(const Words& title, Held held)
        : Screen("layout/ItemTable.csb", title, {.closesAll = true}),
          items(
              layout, [this](int item, bool buys) { return order(item, buys); }, [] {}) {
        keep(*this, [this, held] { items.show((goodsProxy.*held)()); });
    }

protected:
    virtual Order order(int item, bool buys) {
        const int64_t held = goodsProxy.getGoodsNum(item);
        // With several held, the window for using them takes over with the full count, and the
        // empty Order leaves nothing to send from here.
        if (!buys && held > 1) return cls::GoodsUseItem.show(item, int(held)), Order{};
        return single(item, buys);
    }

    // One piece for each tap. When buying, a single message both buys and uses it.
    Order single(int item, bool buys) {
        return {.message = buys ? "Purchase_And_Use_Goods" : "Use_Goods",
            .content = {{"id", 0}, {"num", 1}, {"code", item}},
            .screen = on(this, [this, item](const Value&) {
                Toast::show(text(104913, text(config::tempGoods[item].name)));
                used();
            })};
    }

    virtual void used() {}

private:
    ItemOffers items;
};

struct VipItems : ItemFamily {
    using ItemFamily::ItemFamily;
    // Back leads to the VIP screen, whichever screen came before.
    void onKeyBack() override { cls::SceneVIP.replace(); }
};
struct SceneVipActivate : VipItems {
    SceneVipActivate() : VipItems(103003, &GoodsProxy::getVipActivate) {}
};
struct SceneVipIncrease : VipItems {
    SceneVipIncrease() : VipItems(103009, &GoodsProxy::getVipIncrease) {}
};

struct SceneResourceCollect : ItemFamily {
    SceneResourceCollect() : ItemFamily(101406, &GoodsProxy::getResourceCollect) {}
    // Uses one piece even if more are held, so the window for several doesn't come up.
    Order order(int item, bool buys) override { return single(item, buys); }
    // Leaves the screen as soon as one item has been used.
    void used() override { onKeyBack(); }
};

const bool opened = cls::SceneVipActivate.opens<SceneVipActivate>() &&
                    cls::SceneVipIncrease.opens<SceneVipIncrease>() &&
                    cls::SceneResourceCollect.opens<SceneResourceCollect>();
}  // namespace
