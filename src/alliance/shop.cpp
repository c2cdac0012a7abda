// The shop of the alliance. Members buy what it holds with their honour; its leaders fill it with the alliance's
// points.
#include "engine/tableview.h"
#include "model/alliance.h"
#include "model/goods.h"
#include "model/user.h"
#include "ui/cells/items.h"
#include "ui/cells/tabs.h"
#include "ui/doors/alliance.h"
#include "ui/effects/winnings.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/screen.h"

using proxy::unionGoodsProxy, proxy::userProxy;

namespace {
constexpr const char* LAYOUT = "layout/Layer_UnionShop.csb";

// All that differs between buying for oneself and ordering for the alliance; the screen has one
// path for both and reads the rest from here.
struct Side {
    const char* message;
    const Resource& currency;
    int points, help;  // text ids
    bool isStock;      // what the alliance can order
};
// In the order of the tabs, as `side` uses the chosen tab for the index: 0 is the shop, 1 the
// stock.
const Side SIDES[] = {{"Guild_Purchase_Goods_By_Honor", resource::honour, 115810, 115818, false},
    {"Guild_Purchase_Goods", resource::alliancePoints, 105003, 115820, true}};

class ShopCard : public FormNode {
public:
    ShopCard() : FormNode(LAYOUT, "card") {}

    // Called again when the card is given other goods, so the button's handler is replaced along
    // with picture and price. Price and currency picture come from different places, the goods'
    // row and the side.
    void show(const Amount& goods, const Side& side, std::function<void()> buy) {
        const GoodsRow& row = config::tempGoods[goods.code];
        icon.show(goodsItem(goods.code, goods.count));
        find<Image>("img_price").setPicture(side.currency.picture);
        setTexts(*this, {{"txt_name", row.name.id}, {"txt_price", number_format(row.alliance_price)}});
        setTaps(*this, {{"btn_buy", std::move(buy)}});
    }

private:
    // Made after the base has loaded the layout, which `find` needs.
    ItemCell& icon = find("item").add<ItemCell>();
};

class SceneUnionShop : public Screen {
public:
    SceneUnionShop() : Screen(LAYOUT, 115206) {
        list.setColumns(2);
        list.setCells([] { return std::make_unique<ShopCard>(); },
            [this](ShopCard& card, int index) {
                const Amount& goods = shown[size_t(index)];
                // The handler takes the code by value, since `refresh` empties `shown` and a
                // reference into it would dangle.
                card.show(goods, side(), [this, code = goods.code] { buy(code); });
            });
        for (auto* tab : {"tab_shop", "tab_stock"}) tabs.add(layout.find<Button>(tab));
        // Set before the first tab is chosen, and after the cells and tabs exist, because a
        // refresh needs all of them.
        tabs.onChoose = [this](int) { refresh(); };
        tabs.choose(0);
        setTaps(layout, {{"btn_info", [this] { Alert::tell(text(side().help)); }}});
        keep(*this, [this] { refresh(); });
    }

private:
    const Side& side() const { return SIDES[tabs.chosen()]; }

    void refresh() {
        // Filled anew for either side: the catalogue gives each of its goods with a count of 0,
        // while the shop gives what the alliance holds, with its counts.
        shown.clear();
        if (side().isStock)
            for (auto* row : UnionGoodsProxy::getCatalogue()) shown.push_back({row->code, 0});
        else shown = unionGoodsProxy.getData();
        list.reload(shown.size(), 148);
        // Each side shows the purse it is paid from: the alliance's score for orders, the player's
        // own honour for purchases.
        const int64_t points = side().isStock ? userProxy.getGuildInfo()["score"].num() : userProxy.guildHonor;
        layout.find<Image>("img_points").setPicture(side().currency.picture);
        setTexts(layout, {{"txt_points", fmt::format("{}: {}", text(side().points), number_format(points))}});
        layout.find("txt_none").setVisible(shown.empty());
    }

    void buy(int code) {
        // The two requests want the code in different forms: 7 goes as the number 7 for an order
        // and as the string "7" for a purchase.
        const Value named = side().isStock ? Value(code) : Value(std::to_string(code));  // as the stock has it
        const GoodsRow& row = config::tempGoods[code];
        // The price is the one on the card, in the side's currency. The screen's own part runs
        // only through `on(this, ...)`, while `store` is static and needs no screen.
        submitFor("addGoods", {.question = text(104919, text(row.name)),
                                  .button = text(108591),
                                  .price = Price{row.alliance_price, side().currency},
                                  .message = side().message,
                                  .content = {{"num", 1}, {"code", named}},
                                  .success = store,
                                  .screen = on(this, [this](const Value&) { refresh(); })});
    }

    // Serves both sides: the list of goods comes packed and is unpacked before it is stored, the
    // score goes in as it is. The refresh then reads both sides' figures from the model.
    static void store(const Value& reply) {
        userProxy.changeGuildInfo("storeItemList", unpacked(reply["storeItemList"]));
        userProxy.changeGuildInfo("score", reply["score"]);
    }

    TableView& list = layout.find<TableView>("list");
    Tabs tabs;
    std::vector<Amount> shown;
};
const bool opened = cls::SceneUnionShop.opens<SceneUnionShop>();
}  // namespace
