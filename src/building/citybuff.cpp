// The boosts of the city with the time that they have left, and the items that bring one.
#include "engine/bars.h"
#include "engine/notice.h"
#include "engine/tableview.h"
#include "model/buff.h"
#include "model/global.h"
#include "model/notices.h"
#include "model/user.h"
#include "tables/city.h"
#include "ui/cells/buygoods.h"
#include "ui/cells/countdown.h"
#include "ui/cells/items.h"
#include "ui/doors/city.h"
#include "ui/doors/popups.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/openers.h"
#include "ui/screen.h"

namespace {
// Lists the boosts of the city and, for the one tapped, the items that can bring it. Both screens
// draw a boost with the same row, which looks up its items in userProxy.cityBuff, picks the latest
// end still ahead and counts down to it. The list screen pushes the detail screen with a reference
// to the table row. There the items are used or bought, and for a shield the way leads back to the
// open world. Each screen leaves its filling to the callback it gives to keep.
constexpr const char* LAYOUT = "layout/Layer_CityBuff.csb";
constexpr float ROW_HEIGHT = 156;

class BoostRow : public FormNode {
public:
    BoostRow() : FormNode(LAYOUT, "panel") {}

    void show(const CityBuffRow& boost) {
        const Item item = goodsItem(boost.items.front());
        icon.show({.picture = item.picture, .color = item.color});
        setTexts(*this, {{"text_title", text(boost.name)}, {"text_detail", text(boost.description)}});
        showTime(boost);
    }

private:
    // Of the item that works longest.
    void showTime(const CityBuffRow& boost) {
        // Starting from now lets one comparison drop both ended items and shorter ones. With now
        // at 1000 and ends 900, 1600 and 1300, the first is past, 1600 wins and 1300 is then too
        // early. whole stays 0 if nothing runs.
        int64_t end = proxy::now(), whole = 0;
        for (int item : boost.items) {
            auto used = proxy::userProxy.cityBuff.find(item);
            if (used == proxy::userProxy.cityBuff.end() || used->second <= end) continue;
            end = used->second;
            whole = config::tempGoods[item].para.amount;
        }
        auto& time = find<Text>("text_time");
        // The row may have shown another boost before, so the former countdown must stop before
        // the early return, or it would go on writing.
        stopCountdown(time);
        find("bgr_loading").setVisible(whole > 0);
        if (!whole) return;
        auto write = [whole, &bar = find<Bar>("loadingBar")](int64_t left) {
            // With 1800 left of a whole of 7200 the bar stands at 25.
            bar.setPercent(100 * float(left) / float(whole));
            return text(102298) + clockText(left);
        };
        // At the end the items are looked up again, so a boost renewed meanwhile goes on and an
        // ended one hides its bar. The boost is held by reference and has to outlive the row.
        countdown(time, {.end = end, .write = write, .ended = [this, &boost] { showTime(boost); }});
    }

    ItemCell& icon = find("icon").add<ItemCell>();
};

class SceneCityBuffInfo : public Screen {
public:
    explicit SceneCityBuffInfo(const CityBuffRow& boost) : Screen(LAYOUT, text(boost.name)), boost(boost) {
        setName("SceneCityBuffInfo");
        list.setCells([] { return std::make_unique<BuyGoodsItem>(); },
            [this](BuyGoodsItem& row, int index) { show(row, items[size_t(index)]); });
        keep(*this, [this] { refresh(); });
    }

private:
    void refresh() {
        head.show(boost);
        // The new items must be in place before the reload, since the cells read items by index.
        items = proxy::goodsProxy.getCityBuff({boost.items.begin(), boost.items.end()});
        list.reload(items.size(), ROW_HEIGHT);
        layout.find("txt_none").setVisible(items.empty());
    }

    void show(BuyGoodsItem& row, const Goods& goods) {
        // The use button copies goods, which refers into items, and refresh replaces those.
        row.show(
            goods, [goods] { cls::GoodsUseItem.show(goods.code, int(goods.num), [](const Value&) { openWorld(); }); },
            [this, &item = goods.row()] { buy(item); });

        Node& wait = row.find("wait");
        auto& time = wait.find<Text>("txt_time");
        stopCountdown(time);
        // Only a shield has to wait, and only while peaceTime lies ahead; other goods hide this
        // part.
        wait.setVisible(goods.row().isShield() && global.peaceTime > proxy::now());
        if (wait.visible()) countdown(time, {.end = global.peaceTime, .ended = [&wait] { wait.setVisible(false); }});
    }

    void buy(const GoodsRow& item) {
        // Whether the item is a shield is settled when the purchase is asked, so neither callback
        // needs the item once the answer comes.
        submit({.question = text(102371),
            .button = text(104906),
            .price = item.price,
            .message = "Purchase_And_Use_Goods",
            .content = {{"code", item.code}},
            .success =
                [shields = item.isShield()](const Value&) {
                    if (shields) fire(notice::ON_USE_PROTECT_PROP);
                },
            .screen = on(this, [shields = item.isShield()](const Value&) {
                if (shields) openWorld();
            })});
    }

    const CityBuffRow& boost;
    BoostRow& head = static_cast<BoostRow&>(layout.find("page").insert(std::make_unique<BoostRow>(), 0));
    TableView& list = layout.find<TableView>("list");
    GoodsList items;
};

class SceneCityBuff : public Screen {
public:
    SceneCityBuff() : Screen(LAYOUT, 102282) {
        auto& list = layout.find<TableView>("list");
        list.setCells([] { return std::make_unique<BoostRow>(); },
            [this](BoostRow& row, int index) {
                auto& boost = *boosts[size_t(index)];
                row.show(boost);
                press(row, [&boost] { director().push(std::make_unique<SceneCityBuffInfo>(boost)); });
            });
        keep(*this, [this, &list] {
            // Filled before the reload, because the row callback follows these pointers by index.
            boosts = CityBuffProxy::getData();
            list.reload(boosts.size(), ROW_HEIGHT);
        });
    }

private:
    std::vector<const CityBuffRow*> boosts;
};
const bool opened = cls::SceneCityBuff.opens<SceneCityBuff>();
}  // namespace
