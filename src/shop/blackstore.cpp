// The mystery shop: rows of goods that change each day, or for gold at once.
#include "engine/action.h"
#include "engine/layout.h"
#include "engine/listview.h"
#include "engine/store.h"
#include "engine/timer.h"
#include "model/goods.h"
#include "model/notices.h"
#include "model/shop.h"
#include "model/user.h"
#include "ui/cells/countdown.h"
#include "ui/cells/packages.h"
#include "ui/doors/shop.h"
#include "ui/dye.h"
#include "ui/effects/winnings.h"
#include "ui/keep.h"
#include "ui/popups/purchase.h"
#include "ui/screen.h"

static constexpr auto FILE_NAME = "layout/Layer_Mystery_Shop_New.csb";

namespace {
// Filled from one record of the server's list; code, cost and item go back with the order.
struct Ware {
    int code = 0;
    int64_t count = 0, cost = 0;
    std::string costType;
    int discount = 0, color = 0, receive = 0;  // color: its grade, 1 to 3; receive: 0 once it is sold
    Value item;                                // its id
    FIELDS(code, count, cost, costType, discount, color, receive, item)
};

// The entries of a map whose keys are numbers, in their order.
std::map<int, Value> ordered(const Value& map) {
    // Keys of type int put 2 before 10, which text keys would not. Should two keys read as the
    // same number, the later one wins.
    std::map<int, Value> entries;
    for (auto [key, value] : map.members()) entries[int(toNumber(key))] = value;
    return entries;
}

// One ware with its price and buy button. The card outlives its ware: refreshing the shop calls
// show again on the same card, so whatever depends on the ware is set there and not in the
// constructor.
class WareCard : public FormNode {
public:
    WareCard(const Value& record, int row, std::function<void()> bought)
        : FormNode(FILE_NAME, "card"), row(row), bought(std::move(bought)), cell(find("item").add<ItemCell>()) {
        setAnchor({0.5f, 0.5f});  // it turns about its middle
        show(record);
    }

    void show(const Value& record) {
        // Starts from an empty Ware, so that a field the new record lacks doesn't keep the value
        // of the ware before.
        fill(ware = {}, record);
        // Guards the lookup in GRADES as well: grade 3 reads entry 2, while 0 or 4 would read
        // outside the array. A ware without a grade shows no discount and no sparkle either.
        const bool hasGrade = ware.color >= 1 && ware.color <= 3;
        static constexpr const char* GRADES[] = {"ui/black_blue.png", "ui/black_purple.png", "ui/black_orange.png"};
        find("img_grade").setVisible(hasGrade);
        find("discount").setVisible(hasGrade);
        find("sparkle").setVisible(hasGrade);
        if (hasGrade) find<Image>("img_grade").setPicture(GRADES[ware.color - 1]);
        cell.show(goodsItem(ware.code, ware.count));
        find<Image>("img_cost").setPicture("ui/kit/icon_" + ware.costType + ".png");
        setTexts(*this, {{"txt_discount", percentText(ware.discount)},
                            {"txt_cost", ware.costType == "gold" ? number_format(ware.cost)
                                                                 : UserProxy::formatResource(ware.cost)}});
        auto& button = find<Button>("btn_buy");
        // A record that says nothing of receive leaves it at 0, and the button stays off.
        button.setEnabled(ware.receive == 1);
        button.setBright(button.enabled());
        setTaps(*this, {{"btn_buy", [this] { buy(); }}});
    }

private:
    // Sends the row's number as id, next to the ware's own item id. A price in gold adds a
    // question to the order; other resources go without one. Once the purchase is through, bought
    // loads the whole shop again.
    void buy() {
        Order order{.message = "CS_BLACK_MARKET_BUY",
            .content = {{"id", row}, {"item", ware.item}, {"code", ware.code}, {"cost", ware.cost}},
            .screen = on(this, [this](const Value&) { bought(); })};
        if (ware.costType == "gold")
            order.question = text(102371), order.button = text(108591), order.price = ware.cost;
        submitFor("reward", std::move(order));
    }

    const int row;
    const std::function<void()> bought;
    ItemCell& cell;
    Ware ware;
};

// New wares come in two ways. load builds the rows and cards afresh, for instance after a
// purchase; refresh keeps the cards and turns them one after another to their new content.
class LayerBlackStore : public ScreenLayer {
public:
    LayerBlackStore() : ScreenLayer(FILE_NAME, 133240, {.help = 109414}) {
        store::set(UserProxy::uid + "isDoneBlackStore", true);
        setTaps(layout, {{"btn_refresh", [this] { refresh(); }, "sound52"}});
        // Hidden until the reply has told which of them apply; showPrice and showSpecial then set
        // them.
        for (auto part : {"package", "today", "txt_free", "cost"}) layout.find(part).setVisible(false);
        keep(*this, {notice::LOGGED_IN_AGAIN}, [this] { load(); });
    }

private:
    void load() {
        submit({.message = "CS_BLACK_MARKET", .screen = on(this, [this](const Value& reply) {
                    showRows(reply["goodsList"]);
                    showSpecial(reply["todayValues"]);
                    showPrice(reply["needGold"]);
                    // nextDay is a span in seconds, which secondsDown turns into an end for the
                    // countdown. load is handed over to ask for the new day's wares, and its reply
                    // sets the next countdown.
                    countdown(layout.find<Text>("txt_time"),
                        {.end = secondsDown(reply["nextDay"].num()), .asks = [this] { load(); }});
                })});
    }

    void showRows(const Value& goods) {
        static constexpr int TITLES[] = {105604, 104903, 104953, 104905};
        auto& list = layout.find<ListView>("list");
        // The cards belong to the list's rows, which refill replaces, so the pointers to them have
        // to go first.
        cards.clear();
        list.refill([&] {
            for (auto& [number, entries] : ordered(goods)) {
                auto& row = list.addRow<FormNode>(FILE_NAME, "row");
                // A row numbered outside 1 to 4 is still shown, but gets no title here, as TITLES
                // has no entry for it.
                if (number >= 1 && number <= int(std::size(TITLES))) setTexts(row, {{"txt_title", TITLES[number - 1]}});
                int place = 0;  // the next wares may bear other numbers
                for (auto& [id, entry] : ordered(entries)) {
                    // Wares with ids 7 and 9 in row 2 get places 1 and 2, and so the keys {2, 1}
                    // and {2, 2}.
                    ++place;
                    auto& card = row.find("cards").add<WareCard>(entry, number, [this] { load(); });
                    card.setName(fmt::format("ware_{}_{}", number, place));
                    cards[{number, place}] = &card;
                }
            }
        });
    }

    void refresh() {
        submit({.message = "CS_BLACK_MARKET_REFRESH", .screen = on(this, [this](const Value& reply) {
                    constexpr double LATER = 0.3, TURN = 0.5, BACK = 0.4;
                    for (auto& [number, entries] : ordered(reply["goodsList"])) {
                        double wait = 0;
                        int place = 0;
                        for (auto& [id, entry] : ordered(entries)) {
                            // Cards are matched by position, not by id. A ware for which there is
                            // no card is passed over and doesn't add to the wait.
                            auto found = cards.find({number, ++place});
                            if (found == cards.end()) continue;
                            WareCard* card = found->second;
                            // In each row the turns start at 0, 0.3, 0.6 seconds and so on. The
                            // content changes 0.4 seconds into a turn of 0.5, so the swap happens
                            // while the card is moving.
                            card->run(sequence(delay(wait), turnCard(TURN, 360)));
                            // The map being walked is a temporary and gone by the time this runs,
                            // so the closure keeps its own entry.
                            after(card, wait + BACK, [card, entry = entry] { card->show(entry); });
                            wait += LATER;
                        }
                    }
                    showPrice(reply["needGold"]);
                    // The next one costs gold: a second tap on the same spot mustn't ask for it.
                    auto& button = layout.find<Button>("btn_refresh");
                    button.setEnabled(false);
                    // 4 * 0.3 + 0.5 = 1.7 seconds, enough for a row of four cards: the last starts
                    // at 0.9 and ends at 1.4.
                    after(this, 4 * LATER + TURN, [&button] { button.setEnabled(true); });
                })});
    }

    // At a price of 0 the next refresh is free: the button is green, and txt_free stands in place
    // of the cost.
    void showPrice(const Value& gold) {
        dye(layout.find<Button>("btn_refresh"), gold.num() ? "gold" : "green");
        layout.find("txt_free").setVisible(gold.num() == 0);
        layout.find("cost").setVisible(gold.num() > 0);
        setTexts(layout, {{"txt_gold", number_format(gold.num())}});
    }

    // A package on offer, or what is cheap today.
    void showSpecial(const Value& today) {
        // find gives null when the drawn code has no row, and then today's ware is shown in place
        // of a package.
        const PackageRow* offer = config::tempPackage.find(proxy::shopProxy.drawOffer(1));
        layout.find("package").setVisible(offer);
        layout.find("today").setVisible(!offer);
        if (offer) {
            layout.find<Image>("img_chest").setPicture("EquipmentPackage/" + offer->chest_show);
            setTexts(layout, {{"txt_package", offer->name.id}, {"txt_price", priceOf(*offer)}});
            setTaps(layout, {{"img_chest", [offer] { cls::LayerPackage.show(offer->code); }},
                                {"btn_package", [offer] { buyPackage(*offer); }}});
            return;
        }
        const Item item = goodsItem(int(today["code"].num()), today["count"].num());
        Node& place = layout.find("today/item");
        // This runs on each load, so the cell from the time before has to go or the two would lie
        // on each other.
        place.removeChildren();
        place.add<ItemCell>(item);
        setTexts(
            layout, {{"txt_today", item.name + " × " + item.count}, {"txt_old", number_format(today["oldCost"].num())},
                        {"txt_now", number_format(today["cost"].num())}});
    }

    std::map<std::pair<int, int>, WareCard*> cards;  // by row and place
};

const bool opened = cls::Layer_Black_Store.opens<LayerBlackStore>();
}  // namespace
