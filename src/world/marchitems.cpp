// Items for marches: one calls them back, others bring them there or home sooner. What isn't held can be bought.
#include "engine/tableview.h"
#include "model/march.h"
#include "model/notices.h"
#include "ui/buygoods.h"
#include "ui/cls.h"
#include "ui/countdown.h"
#include "ui/keep.h"
#include "ui/screen.h"

using proxy::goodsProxy, proxy::marchProxy;

namespace {
constexpr float ROW_HEIGHT = 152;

class MarchItems {
public:
    MarchItems(Node& in, std::string_view message, int64_t march, std::function<void()> used)
        : list(in.find<TableView>("list")), message(message), march(march), used(std::move(used)) {
        list.setCells([] { return std::make_unique<BuyGoodsItem>(); },
                      [this](BuyGoodsItem& row, int index) {
                          const Goods& item = items[size_t(index)];
                          row.show(
                              item, [this, item] { spend(item, false); }, [this, item] { spend(item, true); });
                      });
    }

    void show(GoodsList offered) {
        items = std::move(offered);
        list.reload(items.size(), ROW_HEIGHT);
    }

private:
    void spend(const Goods& item, bool buys) {
        auto* on = marchProxy.getMarch(march);
        if (!on) return used();
        Order order{.message = message,
                    .content = {{"isPurchaseAndUse", buys},
                                {"code", item.code},
                                {"actionId", march},
                                {"toPosX", on->toPosX},
                                {"toPosY", on->toPosY}},
                    .keys = {"gold"},
                    .success = [](const Value& reply) { applyGoods(reply); },
                    .screen = ::on(&list, [used = used](const Value&) { used(); })};
        if (buys) order.question = text(102371), order.button = text(104906), order.gold = item.row().price;
        submit(std::move(order));
    }

    TableView& list;
    const std::string message;
    const int64_t march;
    const std::function<void()> used;
    GoodsList items;
};

class SceneRecall : public Screen {
public:
    explicit SceneRecall(int64_t id)
        : Screen("layout/Scene_Common2.csb", 104039), items(layout, "World_Recall", id, [this] { onKeyBack(); }) {
        keep(*this, {notice::GOODS_CHANGED}, [this, id] {
            auto* march = marchProxy.getMarch(id);
            const bool isRally = march && march->type == March::rally;
            items.show(isRally ? goodsProxy.getRallyTroopRecall() : goodsProxy.getTroopRecall());
        });
    }

private:
    MarchItems items;
};
const bool recalls = cls::SceneRecall.opens<SceneRecall>();

class SceneSpeedUp : public FormPopup {
public:
    explicit SceneSpeedUp(int64_t id)
        : FormPopup("layout/Scene_SpeedUp.csb"), items(layout, "World_SpeedUp", id, [this] { close(); }) {
        if (auto* march = marchProxy.getMarch(id))
            countdown(layout.find<Text>("txt_time"), {.end = march->endTime,
                                                      .begin = march->startTime,
                                                      .bar = &layout.find<Bar>("progress"),
                                                      .ended = [this] { close(); }});
        keep(*this, {notice::GOODS_CHANGED}, [this] { items.show(goodsProxy.getMarchSpeedUp()); });
    }

private:
    MarchItems items;
};
const bool speedsUp = cls::SceneSpeedUp.opens<SceneSpeedUp>();
}  // namespace
