/*
 * Asks the server what can be traded, shows it in two columns of cards, and trades after a
 * question. The reply fills `offers`, and the table gives each card an offer by its index; a tap
 * leads through ask() to trade(). The answer to a trade updates goodsProxy and the amount held,
 * and the cards are filled again.
 */
#include "ui/popups/exchange.h"

#include "engine/tableview.h"
#include "model/goods.h"
#include "ui/cells/items.h"
#include "ui/effects/winnings.h"
#include "ui/format.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"

using proxy::goodsProxy;

namespace {
constexpr auto FILE_NAME = "layout/Layer_Ice_Castle_exchange.csb";

struct Offer {
    int code = 0;
    int64_t price = 0;
};

// A card is made without an offer and gets one through show(). The tap handler reads the member
// only when tapped, so it trades what the card shows at that moment.
class OfferCard : public FormNode {
public:
    explicit OfferCard(std::function<void(const Offer&)> trade) : FormNode(FILE_NAME, "card") {
        press(*this, {.scale = 0.95f, .slack = 20}, [this, trade = std::move(trade)] { trade(offer); });
    }
    void show(const Offer& shown) {
        offer = shown;
        find<Image>("img_icon").setPicture(goodsItem(offer.code).picture);
        setName(fmt::format("offer_{}", offer.code));
        setTexts(
            *this, {{"txt_name", config::tempGoods[offer.code].name.id}, {"txt_price", number_format(offer.price)}});
        // Read when the card is filled; a change in goodsProxy appears only after the table is
        // refilled.
        find("img_owned").setVisible(goodsProxy.getGoodsNum(offer.code) > 0);
    }

private:
    Offer offer;
};

class ActivityExChange : public FormPopup {
public:
    explicit ActivityExChange(const Value& info) : FormPopup(FILE_NAME), list(layout.find<TableView>("list")) {
        constexpr float HEIGHT = 208;
        // The map's keys are item codes as text, its values the prices: "17" with 30 becomes the
        // offer {17, 30}.
        for (auto [code, price] : info["changeMap"].members()) offers.push_back({int(toNumber(code)), price.num()});
        // Stable, so that offers of equal price keep the order they have in the reply.
        std::ranges::stable_sort(offers, {}, &Offer::price);
        list.setColumns(2);
        list.setCells([this] { return std::make_unique<OfferCard>([this](const Offer& offer) { ask(offer); }); },
            [this](OfferCard& card, int index) { card.show(offers[size_t(index)]); });
        // Comes last: the table needs its columns, its cell functions and the sorted offers.
        list.reload(offers.size(), HEIGHT);
        showHeld(info);
    }

private:
    // Serves both replies, the list's and the trade's, so each must carry "myNum".
    void showHeld(const Value& reply) { setTexts(layout, {{"txt_held", number_format(reply["myNum"].num())}}); }

    // The offer belongs to a card that may show another one before the player answers; therefore
    // only the code is copied into `then`.
    void ask(const Offer& offer) {
        Alert::ask({.words = text(109101, offer.price, text(config::tempGoods[offer.code].name)),
            .button = text(102280),
            .price = offer.price,
            .paidIn = "common/snow_Fragment.png",
            .then = on(this, [this, code = offer.code] { trade(code); })});
    }

    // The work is split: `success` changes the stock of goods and needs no popup, while `screen`
    // is bound to this popup, whose members it uses.
    void trade(int code) {
        submitFor(
            "addGoods", {.message = "CS_GET_CHRISMAS_CASTLE",
                            .content = {{"code", code}},
                            .success = [](const Value& reply) { goodsProxy.removeGoodsList(reply["deleteGoods"]); },
                            .screen = on(this, [this, code](const Value& reply) {
                                constexpr int WHERE_LOOKS_ARE = 6548001;
                                if (config::tempGoods[code].useType == "skin") Toast::show(text(WHERE_LOOKS_ARE));
                                showHeld(reply);
                                // The trade may have changed which items the player owns, so the
                                // marks on the cards are set anew.
                                list.refill();
                            })});
    }

    TableView& list;
    std::vector<Offer> offers;  // the cheapest first
};
}  // namespace

// The popup is made only from the reply. It is tied to the scene that was running when the
// question was sent, not to the one running when the answer comes.
void openExchange() {
    submit({.message = "GET_CHRISMAS_CASTLE_INFO",
        .screen = on(director().running(), [](const Value& reply) { showPopup<ActivityExChange>(reply); })});
}
