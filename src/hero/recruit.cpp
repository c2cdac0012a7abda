/*
 * Invites guests of the tavern, books what they bring and reveals them one by one. `recruit()`
 * sends the request through `invite()`, whose reply goes to `store()` for the goods and to the
 * result popup for the show. There `goOn()` turns up a card and `present()` introduces a hero
 * before going on to the next, until none is left and another round may be asked for. That round
 * opens a new popup, which takes over the `left` callback. `Guests` are held by reference across
 * requests and popups, so they have to outlive both, as the constants in `GUESTS` do.
 */
#include "hero/recruit.h"

#include "engine/layout.h"
#include "engine/place.h"
#include "model/goods.h"
#include "model/hero.h"
#include "model/system.h"
#include "model/user.h"
#include "ui/cells/items.h"
#include "ui/doors/heroes.h"
#include "ui/doors/shop.h"
#include "ui/effects/celebration.h"
#include "ui/popups/alert.h"

using proxy::goodsProxy, proxy::userProxy;

// Only a single guest of type 0 can be free, and only with a free time left whose moment has come.
// The moment itself counts already. A request for 10 is never free, whatever is left.
bool isFree(const Guests& guests, int count) {
    const HeroRecruits& recruits = userProxy.heroRecruitInfo;
    return guests.type == 0 && count == 1 && recruits.freeTimes > 0 && recruits.freeTime <= proxy::now();
}

// Books the costs and gains on the player's side: tokens go unless the round was free, one book
// comes for each guest, and then the goods among `addTools`. Ten guests bring ten of
// `guests.book`.
static void store(const Value& reply, const Guests& guests, int count, bool wasFree) {
    applyReply(reply);
    if (!wasFree) goodsProxy.removeGoods(guests.token, count);
    goodsProxy.addGoods({{std::to_string(guests.book), count}});
    for (Value each : reply["addTools"])
        if (each["code"]) goodsProxy.addGoods({{each["code"].text(), each["num"]}});
}

// `came` gets what the guests have brought.
static void invite(
    const Guests& guests, int count, std::function<void(const Value& came)> came, std::function<void()> finished = {}) {
    constexpr int TOKENS = 30667;  // the package that brings some
    // Decided once, before sending, and handed on to `store()`. Asking again there could give
    // another answer, because time has passed and the reply has been applied.
    const bool free = isFree(guests, count);
    if (!free && goodsProxy.getGoodsNum(guests.token) < count) cls::LayerPackage.show(TOKENS);
    Alert::showLoading();
    // A single guest of type 0 is asked for with an empty message; every other request names the
    // count and the type, so ten of type 1 send index 10 and type 1.
    Request::send("CS_HERO_RECRUIT",
        guests.type == 0 && count == 1 ? Value::map({}) : Value{{"index", count}, {"type", guests.type}},
        {.success = [=, &guests](const Value& reply) { store(reply, guests, count, free); },
            .screen = [came = std::move(came)](const Value& reply) { came(reply["addTools"]); },
            .finished = std::move(finished)});
}

namespace {
constexpr const char* LAYOUT = "layout/Scene_NewHero_Findout_Result.csb";

// Who is new, or would be if he didn't serve the player already, is presented before the next one comes.
class LayerNewHeroFindoutResult : public FormPopup {
public:
    LayerNewHeroFindoutResult(const Guests& guests, int count, const Value& came, std::function<void()> left)
        : FormPopup(LAYOUT, {.dim = 190, .closesOnTap = false}), came(came), left(std::move(left)) {
        setTexts(layout,
            {{"btn_again", text(122722, count)}, {"txt_tokens", number_format(goodsProxy.getGoodsNum(guests.token))}});
        layout.find<Image>("img_token").setPicture(goodsItem(guests.token).picture);
        // Stays off until `goOn()` has no more cards to turn, so a new round can't start in the
        // middle of the show.
        layout.find<Button>("btn_again").setEnabled(false);
        setTaps(
            layout, {{"btn_ok", [this] { close(); }}, {"btn_again", [this, &guests, count] { again(guests, count); }}});
        // A single guest leaves `cards` empty, so the `goOn()` after his presentation finds
        // nothing more and enables the button. An empty reply goes to `layCards()`, which lays
        // nothing and enables it at once.
        if (count == 1 && came.size()) shine();
        else layCards();
    }

    // `left` is empty if `again()` has handed it to the next popup, and then it is not called
    // here.
    void onExit() override {
        Popup::onExit();
        if (left) left();
    }

private:
    static std::unique_ptr<Node> cardOf(const Value& guest) {
        auto card = Layout::loadPart(LAYOUT, "card");
        // Anchored in the middle, so that cards grow and turn about their centre.
        card->setAnchor({0.5f, 0.5f});
        const int hero = int(guest["hero"].num());
        card->find("hero").setVisible(hero);
        if (!hero) {
            card->find("gift")
                .add<ItemCell>(goodsItem(int(guest["code"].num()), guest["num"].num()), true)
                .setPlacement({});
            return card;
        }
        const HeroRow& row = config::tempHeroDetail[hero];
        card->find<Image>("img_ground").setPicture(fmt::format("ui/recruit_herobg{}.png", row.color));
        card->find<Image>("img_hero").setPicture("hero/" + row.pic + "_full.png");
        setTexts(*card, {{"txt_name", int(row.name)}});
        return card;
    }

    // Beams come down, and in their light one card grows.
    void shine() {
        constexpr float LARGE = 1.7f;
        auto& rays = layout.find("rays");
        rays.setVisible(true);
        rays.setScale(2);
        rays.run(scaleTo(0.35, 1));
        rays.run(forever(rotateBy(40, 360)));
        for (auto name : {"beam_1", "beam_2"}) {
            Node& beam = layout.find(name);
            beam.setVisible(true);
            beam.setScale(1, 0);
            beam.run(scaleTo(0.25, 1, 1));
        }
        // The card waits 0.25 seconds, just as long as the beams take to come down, then grows for
        // 0.35. It is never turned, so its back is taken off first.
        Node& card = layout.find("stage").add(cardOf(came[0]));
        card.setPlacement({});
        card.find("back").remove();
        card.setScale(0);
        card.run(sequence(delay(0.25), eased(ease::backOut, scaleTo(0.35, LARGE)), call([this] { present(); })));
    }

    // Each has its place from the start: none moves when the next one turns.
    void layCards() {
        constexpr size_t ACROSS = 4;
        for (size_t i = 0; i < came.size(); ++i) {
            // Starts a new row at every fourth card: ten guests make rows of 4, 4 and 2.
            if (i % ACROSS == 0) layout.find("cards").add<Row>().setGap(8);
            Node& place = layout.find("cards").children().back()->add<Node>();
            Node& card = place.add(cardOf(came[i]));
            // The holder takes the card's size, so the place is kept while the card itself is
            // hidden.
            place.setSize(card.size());
            card.setPlacement({});
            card.setVisible(false);
            cards.push_back(&card);
        }
        goOn();
    }

    void goOn() {
        if (shown >= cards.size()) return layout.find<Button>("btn_again").setEnabled(true);
        Node& card = *cards[shown];
        card.setVisible(true);
        Node& back = card.find("back");
        // A hero's card grows open-faced out of nothing. Others make a full turn of 0.4 seconds
        // and lose their back after 0.3, while still turning.
        if (came[shown]["hero"]) {
            back.remove();
            card.setScale(0);
            card.run(sequence(eased(ease::backOut, scaleTo(0.26, 1)), call([this] { present(); })));
        } else {
            card.run(sequence(together(turnCard(0.4, 360), sequence(delay(0.3), call([&back] { back.remove(); }))),
                call([this] { present(); })));
        }
    }

    // `shown` moves on before anything else, so the next `goOn()` takes the following card. `hero`
    // is a new hero's code, while `asShards` is the code of one who came as shards. With neither,
    // it is plain goods and the next card follows at once.
    void present() {
        const Value guest = came[shown++];
        const int hero = int(guest["hero"].num()), asShards = int(guest["analysis"].num());
        if (!hero && !asShards) return goOn();
        // Brings back the popup, which was made invisible for the hero, before the next card
        // turns.
        const std::function<void()> next = on(this, [this] {
            layout.setOpacity(255);
            goOn();
        });
        celebrate(
            [=, table = Weak<Node>(layout)] {
                // The celebration may call this after the popup is gone, hence the weak reference.
                if (table) table->setOpacity(0);  // the stage is the hero's alone
                return cls::LayerNewHeroheroshow.show(hero ? hero : asShards, asShards != 0, next);
            },
            false);
    }

    void again(const Guests& guests, int count) {
        auto& button = layout.find<Button>("btn_again");
        button.setEnabled(false);
        invite(guests, count,
            on(this,
                [this, &guests, count](const Value& next) {
                    // Taking `left` out before `close()` keeps this popup's exit from calling it.
                    // However many rounds follow one another, it runs once, when the last popup is
                    // left.
                    showPopup<LayerNewHeroFindoutResult>(guests, count, next, std::exchange(left, {}));
                    close();
                }),
            on(this, [&button] { button.setEnabled(true); }));
    }

    const Value came;
    std::function<void()> left;
    size_t shown = 0;
    std::vector<Node*> cards;
};
}  // namespace

// The callback is tied to the scene running now, not to a popup, since none is open yet.
void recruit(const Guests& guests, int count, std::function<void()> left) {
    invite(guests, count, on(director().running(), [&guests, count, left](const Value& came) {
        showPopup<LayerNewHeroFindoutResult>(guests, count, came, left);
    }));
}
