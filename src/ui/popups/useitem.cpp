// Uses or buys some of an item.
#include "link/request.h"
#include "model/alliance.h"
#include "model/army.h"
#include "model/chat.h"
#include "model/goods.h"
#include "model/hero.h"
#include "model/notices.h"
#include "model/user.h"
#include "model/world.h"
#include "rules/energy.h"
#include "ui/cells/count.h"
#include "ui/cells/goodslist.h"
#include "ui/cells/items.h"
#include "ui/doors/chat.h"
#include "ui/doors/heroes.h"
#include "ui/doors/lord.h"
#include "ui/doors/popups.h"
#include "ui/doors/world.h"
#include "ui/dye.h"
#include "ui/effects/celebration.h"
#include "ui/format.h"
#include "ui/openers.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"

using proxy::userProxy;

// A count above 1 is written behind the name: 3 gives the name and " × 3", while 1 gives the name
// alone.
static std::string several(const GoodsRow& item, int64_t num) {
    return text(item.name) + (num > 1 ? " × " + number_format(num) : "");
}

namespace {
using Done = std::function<void(const Value& reply)>;

// The common form behind using and buying. The constructor fills in the item and the range, but
// gives the button nothing to do: each subclass has to call offerUse() or offerPurchase() in its
// own constructor. Both ways end in finish(), which closes the form and tells the opener.
class ItemPopup : public FormPopup {
protected:
    ItemPopup(int code, int64_t most, Done done)
        : FormPopup("layout/Layer_UseItem.csb"),
          code(code),
          row(rowOf(code)),
          isOne(most <= 1),
          count(layout.find("count").add<CountChooser>()),
          done(std::move(done)) {
        const Item item = goodsItem(code);
        setTexts(layout,
            {{"txt_name", item.name}, {"txt_desc", row.description.id}, {"total_num", "/ " + number_format(most)}});
        layout.find("goods_bg").add<ItemCell>(Item{.picture = item.picture, .color = item.color});
        // A most of 0, as when he can't afford even one, still gives a range up to 1. isOne is
        // true then, so amount() answers 1 without asking the chooser.
        count.setRange({.most = std::max<int64_t>(1, most)});
        if (isOne) layout.find("amount").remove();
    }

    void offerUse(int64_t needed) {
        const int64_t each = std::max(1, row.para.amount);
        // Rounds up to the number of items that covers the need: for 250 at 100 each, (250 + 99) /
        // 100 = 3. An amount of 0 in the table counts as 1, which keeps the division valid.
        count.setCount((needed + each - 1) / each);
        setTexts(layout, {{"txt_title", 105460}, {"txt_use", 105460}, {"txt_tip", text(104955, text(row.name))}});
        layout.find("cost").remove();
        setTaps(layout, {{"btn_use", [this] { ask(); }}});
    }
    void offerPurchase() {
        setTexts(layout, {{"txt_title", 108591}, {"txt_use", 108591}, {"txt_tip", text(104919, text(row.name))}});
        dye(layout.find<Button>("btn_use"), "gold");
        // Set before setCount(1), so that a change made by that call already reaches the price.
        // The product is reckoned in 64 bits because count is an int64_t.
        count.onChange = [this](int64_t count) { setTexts(layout, {{"txt_price", number_format(count * row.price)}}); };
        count.setCount(1);
        setTaps(layout, {{"btn_use", [this] { buy(); }}});
    }
    // What his gold pays for, rounded down: 1,050 gold at a price of 100 gives 10. A price of 0 is
    // divided as 1, and the result stops at AT_ONCE.
    static int64_t affordable(int code) {
        constexpr int64_t AT_ONCE = 999'999;  // more aren't sold
        return std::min(AT_ONCE, userProxy.stock(resource::gold) / std::max(1, config::tempGoods[code].price));
    }

    static const GoodsRow& rowOf(int code) {
        // Static, because `row` keeps a reference for as long as the popup lives. Code 0 stands
        // for no item and gets this empty row instead of a lookup.
        static const GoodsRow none;
        return code ? config::tempGoods[code] : none;
    }

private:
    int64_t amount() const { return isOne ? 1 : count.count(); }

    void ask() {
        // Only energy that would rise above the limit needs a question; reaching it exactly does
        // not. use() runs from .then alone, so declining uses nothing.
        if (row.useType == "manual" && row.para.amount * amount() + userProxy.getEnergy() > energy::MOST)
            Alert::ask({.words = text(109277), .button = text(102137), .then = on(this, [this] { use(); })});
        else use();
    }

    // The order of the cases matters. Items that need another screen go first, then those the
    // opener uses himself, and only then does the loading veil go up for a request. What no case
    // has caught is sent as ordinary goods.
    void use() {
        enum Code {
            newName = 200021,
            newHead = 200026,
            horn = 200033,
            firstBoost = 200027,
            lastBoost = 200030,
            firstSteel = 201208,
            lastSteel = 201217,
            randomMove = 200001,
            kingdomMove = 200005,
            wish = 200031,
            own = 200800,
            toLeader = 201256,
        };
        if (code == newName || code == newHead) {
            (code == newName ? cls::PopupRename : cls::PopupChangeHead).show(on(this, [this] {
                // The other popup does the work and this one waits beneath it. Only its callback
                // closes this form and reports one item used.
                finish({{"useNum", 1}});
            }));
            return;
        }
        if (code == toLeader) return moveToLeader();
        if (code == horn) {
            // Read once and captured, so that loading the room and opening it go by the same
            // answer, even if `open` runs later.
            const bool isField = userProxy.isNowInBattleField();
            auto open = on(this, [isField] { cls::SceneChatRoomKingdom.replace(true, isField); });
            return isField ? proxy::chatRoomProxy.loadBattleField(open) : open();
        }
        const bool isSteel = code >= firstSteel && code <= lastSteel;
        // Nothing is sent here: the opener gets only the number chosen. Steel without a callback
        // has nobody to use it and goes on to the request below.
        if (!code || (done && isSteel)) {  // who opened this uses them
            finish({{"useNum", amount()}});
            return;
        }
        Alert::showLoading();  // a second tap would use as many again
        if (code >= firstBoost && code <= lastBoost) {
            Request::send("Use_Goods_Produce_Speedup", {{"id", -1}, {"isUsingGoods", 1}, {"code", code}},
                {.success =
                        [code = code](const Value& reply) {
                            applyReply(reply);
                            applyGoods(reply);
                            Toast::show(text(104913, text(config::tempGoods[code].name)) + "\n" +
                                        text(6515007, proxy::goodsProxy.getGoodsNum(code)));
                        },
                    .screen = on(this, [this](const Value&) {
                        // Counts on the new stock having been applied by .success before this
                        // runs. This path never calls finish(), so `done` hears nothing of boosts.
                        if (proxy::goodsProxy.getGoodsNum(code) == 0) close();  // else the next can follow
                    })});
            return;
        }
        // These codes have a message of their own with the number in its name, such as
        // "Use_Goods_200031" for the wish; the others share "Use_Goods".
        const bool hasOwnMessage = code == wish || code == randomMove || code == kingdomMove || code == own;
        Request::send(hasOwnMessage ? fmt::format("Use_Goods_{}", code) : "Use_Goods",
            userProxy.withField({{"id", 0}, {"code", code}, {"num", amount()}}),
            {.success = store, .screen = on(this, [this](const Value& reply) { finish(reply); })});
    }

    // The map lets him choose the very place.
    void moveToLeader() {
        const Member* leader = proxy::unionMemberProxy.getLeaderToVisit();
        if (!leader) {
            if (userProxy.guildId) Toast::show(text(6515008));
            return;
        }
        // Copied out of the member, because the lambda runs only when the world has opened and
        // must not rely on the pointer or on this popup by then.
        const int x = leader->x, y = leader->y;
        openWorld({.x = x, .y = y, .opened = [=, code = code](Scene&) { cls::PopupMigrate.show(x, y, code); }});
    }

    // `done` is read after close(), so the popup object has to outlive that call until this method
    // returns. Closing first also leaves the way clear for whatever `done` opens.
    void finish(const Value& reply) {
        close();
        if (done) done(reply);
    }

    // Static, so that it touches nothing of the popup: what the server granted is stored even when
    // the form has gone.
    static void store(const Value& reply) {
        if (const int hero = int(reply["heroCode"].num())) {
            // Has to be asked before applyReply(), which may add this very hero; afterwards a new
            // one would look like one he already had, and be shown as shards.
            const bool asShards = proxy::heroProxy.ownsHero(hero);
            celebrate([=] { return cls::LayerNewHeroheroshow.show(hero, asShards); }, false);
        }
        applyReply(reply);
        applyGoods(reply, "openGoods");
        if (Value x = reply["x"])  // his city has moved
            proxy::worldProxy.addCastle({{"uid", UserProxy::uid}, {"x", x}, {"y", reply["y"]}});
        // The reply holds either a whole map of troops or a single kind with its number. The
        // single kind is wrapped into a map of one entry, so that back() gets the same shape both
        // times.
        if (Value armys = reply["armys"]) proxy::armsProxy.back(armys);
        else if (Value kind = reply["armyCode"]) proxy::armsProxy.back(Value::map({{kind.text(), reply["armyNum"]}}));
        if (Value opened = reply["openGoods"]) {
            showPopup<PopupGoodsList>(opened);
        } else if (auto* goods = config::tempGoods.find(int(reply["useCode"].num()))) {
            Toast::show(text(104913, several(*goods, reply["useNum"].num(1))));
        }
    }

    void buy() {
        // Taken once at the tap, so that the request, the notice and the callback name the same
        // number even if the chooser moves while the server answers.
        const int64_t num = amount();
        Alert::showLoading();
        Request::send("Purchase_Goods", {{"code", code}, {"num", num}},
            {.success =
                    [](const Value& reply) {
                        applyReply(reply);
                        applyGoods(reply, "addGoods");
                    },
                .screen = on(this, [this, num](const Value&) {
                    Toast::show(text(104918, several(row, num)));
                    finish({{"num", num}});
                })});
    }

    const int code;
    const GoodsRow& row;
    const bool isOne;  // then there is nothing to choose
    CountChooser& count;
    const Done done;
};

class GoodsUseItem : public ItemPopup {
public:
    GoodsUseItem(int code, int most, const Done& used, int64_t needed) : ItemPopup(code, most, used) {
        offerUse(needed);
    }
};

class GoodsBuyItem : public ItemPopup {
public:
    GoodsBuyItem(int code, int most, const std::function<void(int64_t)>& bought)
        : ItemPopup(code, most ? most : affordable(code), [bought](const Value& order) {
              if (bought) bought(order["num"].num());
          }) {
        offerPurchase();
    }
};

class PopupBuyItem : public GoodsBuyItem {
public:
    PopupBuyItem(int code, const std::function<void(int64_t)>& bought) : GoodsBuyItem(code, 0, bought) {}
};

class PopupUseItem : public ItemPopup {
public:
    PopupUseItem(int code, int most, const Done& done, int64_t needed, const ItemOffer& offer)
        : ItemPopup(code, most, !offer.isSale && rowOf(code).isShield() ? showingTheCastle(done) : done) {
        offer.isSale ? offerPurchase() : offerUse(needed);
        // The opener's own words come after the offer, which has just written the usual ones and
        // would overwrite them.
        if (!offer.title.empty()) setTexts(layout, {{"txt_title", offer.title}});
        if (!offer.button.empty()) setTexts(layout, {{"txt_use", offer.button}});
        // Without an item there is no picture to show, and the opener's info takes the place of
        // the tip.
        if (code) return;
        layout.find("item").remove();
        setTexts(layout, {{"txt_tip", offer.info}});
    }

private:
    static Done showingTheCastle(const Done& used) {
        return [used](const Value& reply) {
            // The world is opened before the notice is fired, so that listeners there can hear it.
            // The opener's callback comes last and may be empty.
            openWorld();
            fire(notice::ON_USE_PROTECT_PROP);
            if (used) used(reply);
        };
    }
};

const bool opened = cls::GoodsUseItem.opens<GoodsUseItem>() && cls::GoodsBuyItem.opens<GoodsBuyItem>() &&
                    cls::PopupBuyItem.opens<PopupBuyItem>() && cls::PopupUseItem.opens<PopupUseItem>();
}  // namespace
