// Nine cards: the player sees them, they are shuffled, and he turns over as many as he pays for.
#include "engine/press.h"
#include "lucky/lucky.h"
#include "model/goods.h"
#include "model/user.h"
#include "ui/captions.h"
#include "ui/cells/items.h"
#include "ui/colors.h"
#include "ui/doors/heroes.h"
#include "ui/dye.h"
#include "ui/effects/winnings.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/screen.h"

using proxy::userProxy;

// Sends the moves of the lucky wheel and plays the card game on a layer above it. askLucky puts
// its own success callback in place of the caller's, so callers leave their work to the screen
// callback. The layer keeps a copy of the game, and the state in it decides what a tap may do:
// dealt cards lie open, a shuffle closes them, and then each turn is paid for. Replies to a
// shuffle or a turn are filled into that copy before refresh reads it. Giving up hands the new
// prizes to ended.
void askLucky(Lucky what, const Value& more, Request::Callbacks callbacks) {
    callbacks.success = [](const Value& reply) {
        applyReply(reply);
        if (Value code = reply["code"]) proxy::goodsProxy.addGoods({{code.text(), reply["num"]}});
        if (Value won = reply["itemStr"]) collectRewards(readRewards(won.view()));
    };
    // The type is added to what the caller sends if that is a map; otherwise it goes out alone.
    Request::send(
        "CS_TURNTABLE", more.isMap() ? more.with("type", int(what)) : Value{{"type", int(what)}}, std::move(callbacks));
}

static Item itemOf(const LuckyCard& card) {
    switch (card.kind) {
        case LuckyCard::Thing: return goodsItem(card.code, card.num);
        case LuckyCard::Gold: return {.picture = "ui/kit/icon_gold.png", .color = 3, .name = text(115169, card.num)};
        case LuckyCard::Double: return {.picture = fmt::format("ui/turntable_num{}.png", card.num), .color = 3};
        case LuckyCard::Unknown: break;
    }
    // An unknown card ends up here, with a picture but neither name nor count.
    return {.picture = "goods/item005.png"};
}

CardNode::CardNode() : FormNode("layout/Node_LuckyCard.csb") {
    setAnchor({0.5f, 0.5f});
    close();
}

void CardNode::open(std::string_view written) {
    const LuckyCard card = readLuckyCard(written);
    const Item item = itemOf(card);
    find("face").setVisible(true);
    find("back").setVisible(false);
    find<Image>("img_frame").setPicture(fmt::format("ui/zb7-{}.png", item.color));
    find<Image>("img_icon").setPicture(item.picture);
    // The count is cleared for other kinds, since gold tells its number in the name and a doubling
    // in the picture.
    setTexts(*this, {{"txt_name", item.name}, {"txt_count", card.kind == LuckyCard::Thing ? "×" + item.count : ""}});
}

void CardNode::close() {
    find("face").setVisible(false);
    find("back").setVisible(true);
}

// The card narrows to nothing in half a second and widens again in another. halfWay runs while its
// width is zero, so the change of face is not seen.
void CardNode::turn(std::function<void()> halfWay) {
    run(sequence(
        eased(ease::backIn, scaleTo(0.5, 0, 1)), call(std::move(halfWay)), eased(ease::backOut, scaleTo(0.5, 1, 1))));
}

namespace {
constexpr size_t CARDS = 9;

class LayerLuckyFanpai : public ScreenLayer {
public:
    LayerLuckyFanpai(const LuckyGame& dealt, std::function<void(const Value&)> ended)
        : ScreenLayer("layout/Layer_lucky_fanpai.csb", 109313), game(dealt), ended(std::move(ended)) {
        setName("LayerLuckyFanpai");
        Node& table = layout.find("table");
        for (size_t i = 0; i < CARDS; ++i) {
            const Size size = table.size();
            auto& card = table.add<CardNode>();
            // Tags count from 1, as do the positions sent and received, and cardAt finds a card by
            // them. A card's index is therefore one less than its position.
            card.setTag(int(i) + 1);
            // Rows fill from the top left. Index 0 stands at 0.5/3 of the width and 2.5/3 of the
            // height, index 5 at 2.5/3 and 1.5/3; the inner division drops the remainder on
            // purpose.
            card.setPosition(size.width * (float(i % 3) + 0.5f) / 3, size.height * (2.5f - float(i / 3)) / 3);
            press(card, [this, i] { turn(int(i) + 1); });
            // Before the shuffle all cards that the game names lie open. If it names fewer than
            // nine, the rest stay closed.
            if (game.turntableState == LuckyGame::Dealt && i < game.randomItems.size()) card.open(game.randomItems[i]);
        }
        // A game taken up again shows the cards turned before. A position without a card is passed
        // over.
        for (auto& [pos, id] : game.sudokuInfos)
            if (auto* turned = cardAt(pos)) turned->open(id);
        evenOut(table, "txt_name");
        layout.find("stand").setScale(fitted());
        setTaps(layout, {{"btn_main", [this] { goOn(); }}, {"btn_balls", [] { openLuckyItems(LuckyMoney::Balls); }},
                            {"btn_share", [this] { shareCards(game.shared()); }},
                            {"btn_record", [this] { cls::LayerLuckyRecord.show(game.shared()); }}});
        keep(*this, [this] { refresh(); });
    }

    // Nobody turns the wheel while a game goes on.
    void onBack() override {
        // With a game on, going back leaves the whole screen and not just this layer, so the wheel
        // is not uncovered.
        if (game.turntableState) director().pop();
        else close();
    }

private:
    CardNode* cardAt(int pos) const { return static_cast<CardNode*>(layout.find("table").child(pos)); }

    // The price is that of the next card, whichever the player chooses.
    void refresh() {
        const int64_t price = luckyPrice(game.sudokuInfos.size());
        // Prices appear after the shuffle only, and vanish when luckyPrice gives nothing above
        // zero for the next card.
        const bool isShown = game.turntableState == LuckyGame::Shuffled && price > 0;
        for (size_t i = 1; i <= CARDS; ++i) {
            CardNode& card = *cardAt(int(i));
            card.find("price").setVisible(isShown);
            card.find<Text>("txt_price").setText(number_format(price));
            card.find<Text>("txt_price").setColor(userProxy.stock(resource::ball) < price ? COLOR_LIGHT_RED : WHITE);
        }
        const int words = game.turntableState == LuckyGame::Dealt      ? 109309
                          : game.turntableState == LuckyGame::Shuffled ? 109310
                                                                       : 101274;
        setTexts(layout, {{"txt_balls", number_format(userProxy.stock(resource::ball))}, {"btn_main", words}});
        // The number of the words stands for the state here: 109310 is the label for giving up,
        // which is the one in crimson.
        dye(layout.find<Button>("btn_main"), words == 109310 ? "crimson" : "green");
    }

    // One button for three steps: it closes when no game is on, shuffles dealt cards, and
    // otherwise asks whether to give up.
    void goOn() {
        if (game.turntableState == LuckyGame::None) return close();
        if (game.turntableState == LuckyGame::Dealt) return shuffle();
        Alert::ask({.words = text(109311), .button = text(109310), .isGrave = true, .then = on(this, [this] {
                        askLucky(Lucky::GiveUp, {}, {.screen = on(this, [this](const Value& reply) {
                            // Called before close, because ended belongs to this layer and may go
                            // with it.
                            ended(reply["turntableBody"]["turntableItemList"]);
                            close();
                        })});
                    })});
    }

    void shuffle() {
        askLucky(Lucky::Shuffle, {}, {.screen = on(this, [this](const Value& reply) {
            // The new state must be in before refresh, which then shows the prices, and turn
            // checks the same state.
            fill(game, reply["turntableBody"]);
            refresh();
            mix();
        })});
    }

    // All rush through the middle and back, twice.
    void mix() {
        const Vec2 middle = cardAt(5)->position();
        for (int pos = 1; pos <= int(CARDS); ++pos) {
            constexpr float FURTHER = 50;
            CardNode& card = *cardAt(pos);
            card.close();
            Vec2 way = middle - card.position();
            // The middle card has been closed like the others but stays in place. Its way is zero,
            // and the next step would push it aside.
            if (pos == 5) continue;
            // Each part goes 50 beyond the middle. A zero counts as not positive, so a way of
            // (200, 0) becomes (250, -50).
            for (float* part : {&way.x, &way.y}) *part += *part > 0 ? FURTHER : -FURTHER;
            // Every move is followed by its opposite, so the cards end where they began and their
            // positions still fit their tags.
            card.run(repeat(2, sequence(moveBy(0.5, way), moveBy(0.5, way * -1))));
        }
    }

    // Taps are ignored before the shuffle and on a card that is open already, so neither sends a
    // request.
    void turn(int pos) {
        const bool isOpen = std::ranges::count(game.sudokuInfos, pos, &LuckyGame::Turned::pos);
        if (game.turntableState != LuckyGame::Shuffled || isOpen) return;
        Alert::showLoading();  // the next card costs more
        askLucky(Lucky::Turn, {{"pos", pos}}, {.screen = on(this, [this, pos](const Value& reply) {
            fill(game, reply["turntableBody"]);
            refresh();
            // The price has moved on by now. The face is opened from the reply half-way through
            // the turn.
            cardAt(pos)->turn(on(this, [this, pos, reply] { show(pos, reply); }));
        })});
    }

    void show(int pos, const Value& reply) {
        const std::string written = reply["itemId"].text();
        const LuckyCard card = readLuckyCard(written);
        cardAt(pos)->open(written);
        // The number won comes from the reply, not from the card. A doubling shows its face and no
        // winnings.
        if (card.kind == LuckyCard::Thing) showWinnings({goodsItem(card.code, reply["num"].num())});
        if (card.kind == LuckyCard::Gold) showWinnings({itemOf("gold", reply["num"].num())});
    }

    LuckyGame game;
    const std::function<void(const Value&)> ended;
};
}  // namespace

void playCards(Node& wheel, const LuckyGame& game, std::function<void(const Value&)> ended) {
    wheel.add(std::make_unique<LayerLuckyFanpai>(game, std::move(ended)), POPUP_Z);
}
