/*
 * Carries a purchase from the tap to the delivered goods. A product with a price first passes the
 * Counter, whose pay button hands it to Orders; one without goes there directly. Orders writes
 * each order to the device, sends it, and has a timer repeat it until a verdict comes or the tries
 * run out. The map on the device outlives the client, so resumeOrders() can send what an earlier
 * session left open. The callbacks live in memory only, and a resumed order has none.
 */
#include "ui/popups/purchase.h"

#include "engine/store.h"
#include "engine/timer.h"
#include "link/request.h"
#include "link/services.h"
#include "link/settings.h"
#include "model/equip.h"
#include "model/notices.h"
#include "model/shop.h"
#include "model/stateobject.h"
#include "model/user.h"
#include "tables/offers.h"
#include "ui/effects/winnings.h"
#include "ui/popups/toast.h"

#include <random>

using proxy::shopProxy, proxy::userProxy;

namespace {
using Then = std::function<void()>;

// The one way out for purchases that fail after payMoney() has accepted them: the player reads
// why, the screens get the notice, and the caller's own callback comes last.
void decline(const std::string& why, const Then& failure) {
    Toast::show(why);
    fire(notice::PELMORA_PAY, {{"success", false}, {"message", why}});
    if (failure) failure();
}

// Keeps orders twice: the stored map holds all that have no verdict yet, for every account on this
// device, and `waiting` holds those that this session is still asking about.
class Orders : public Owner {
public:
    void place(const Product& product, Then success, Then failure) {
        static std::random_device random;
        // The random part is padded to five digits, so that ids of one moment differ but keep
        // their length: a time of 1700000000 and a remainder of 42 give "170000000000042".
        const std::string id = fmt::format("{}{:05}", wallTime(), random() % 100000);
        const Value order{{"ServerId", std::to_string(config::settings.ServerId)}, {"UserName", UserProxy::uid},
            {"ChoseIndex", product.chooseIndex}, {"ProductId", product.id}, {"OrderId", id}};
        const Value content = order.with("ProductCode", codeOf(order));
        // Stored before it is sent: if the client closes in between, the order is still there to
        // resume.
        keep(kept().with(id, content));
        send(id, {content, std::move(success), std::move(failure)});
    }

    bool isOpen(std::string_view product) const {
        // Asks the stored map and not `waiting`, so an order that the timer has given up still
        // counts as open.
        for (auto [id, content] : kept().members())
            if (content["UserName"].view() == UserProxy::uid && content["ProductId"].view() == product) return true;
        return false;
    }

    void resume() {
        for (auto [id, content] : kept().members())
            if (content["UserName"].view() == UserProxy::uid && !waiting.contains(std::string(id)))
                send(std::string(id), {content});
    }

private:
    struct Order {
        Value content;
        Then success = {}, failure = {};
        int asked = 0;
    };

    static constexpr auto KEY = "orders";
    static Value kept() {
        Value orders = Value::parse(store::text(KEY));
        // Missing or unreadable text counts as no orders, so callers can always treat the result
        // as a map.
        return orders.isMap() ? orders : Value::map({});
    }
    static void keep(const Value& orders) {
        store::set(KEY, orders.json());
        stateChanged();
    }
    static void forget(const std::string& id) {
        std::vector<Value::Member> others;
        for (auto [each, content] : kept().members())
            if (each != id) others.emplace_back(each, content);
        keep(Value::map(others));
    }

    // The number that the store's channel gives the product today, else the one that it had when it was ordered.
    static int codeOf(const Value& order) {
        const auto* row = config::payMoney.find(order["ProductId"].text());
        return !row ? int(order["ProductCode"].num(1)) : config::settings.K_Third_SDK == 2 ? row->codeLx : row->code;
    }

    void send(const std::string& id, Order order) {
        constexpr double PAUSE = 3;
        if (!watch.running()) watch = every(this, PAUSE, [this] { askAgain(); });
        // Replaces the whole entry, so the count of tries starts again at 0.
        waiting[id] = std::move(order);
        send(id);
    }

    void send(const std::string& id) {
        const Value& order = waiting[id].content;
        // The code is worked out anew at each sending and may differ from the one that was stored
        // with the order.
        Request::sendToCenter("Google_Play_Payment", order.with("ProductCode", codeOf(order)),
            {.screen = on(this, [this, id](const Value& reply) { answered(id, reply["content"]); }),
                .error = on(this, [this, id](int) {
                    // Only the first sending reports a lost connection; the repeats would show the
                    // same toast every three seconds.
                    if (waiting.contains(id) && waiting[id].asked == 0) Toast::show(text(6515004));
                })});
    }

    // The server knows an order by its number, and delivers it once.
    void askAgain() {
        constexpr int MOST = 10;
        if (waiting.empty()) return watch.stop();
        Request::askGold([](int64_t gold) { userProxy.setStock(resource::gold, gold); });
        // The ids are copied first, because the loop below takes entries out of the map.
        std::vector<std::string> open;
        for (auto& [id, order] : waiting) open.push_back(id);
        for (auto& id : open) {
            // Tries 1 to 9 send the order again; the tenth tick, about 30 seconds after a lone
            // order was placed, gives it up.
            if (++waiting[id].asked < MOST) {
                send(id);
                continue;
            }
            // Leaves `waiting` only. The order remains in the stored map, so resume() sends it
            // again after a login.
            auto order = waiting.extract(id);
            decline(text(6515004), order.mapped().failure);
        }
    }

    void answered(const std::string& id, const Value& reply) {
        constexpr int OK = 1000;
        const int feedback = int(reply["feedback"].num());
        if (!feedback || !waiting.contains(id)) return;  // the server can't tell yet, or has told already
        const Order order = waiting.extract(id).mapped();
        // Any verdict settles the order, a refusal too, so it is forgotten before the two cases
        // part.
        forget(id);
        if (feedback != OK) return decline(text(hasText(feedback) ? feedback : 4000143), order.failure);
        applyReply(reply);
        proxy::equipProxy.loadWon(reply["reward"]);
        shopProxy.deliver(order.content["ProductId"].text());  // the push may have been lost with the line
        showWinnings(itemsOf(reply["reward"]));
        Toast::show(text(4000177));
        fire(notice::PELMORA_PAY, {{"success", true}, {"message", "success"}});
        // Last, so that the callback finds the reply applied and the goods delivered.
        if (order.success) order.success();
    }

    std::map<std::string, Order> waiting;  // by their numbers
    Timer watch;
};
Orders& orders = stateObject<Orders>();

// The store of the desktop build: it takes no money, and says so.
class Counter : public FormPopup {
public:
    Counter(const Product& product, Then success, Then failure) : FormPopup("layout/Store.csb"), failure(failure) {
        const std::string price = priceText(product.cny, "");
        setTexts(layout, {{"txt_name", product.name}, {"txt_price", price}, {"btn_pay", text(6515002, price)}});
        layout.find("txt_name").setVisible(!product.name.empty());
        setTaps(layout, {{"btn_pay", [=, this] {
                              // remove() and not close(): paying must not pass through onExit(),
                              // which declines the purchase.
                              remove();
                              orders.place(product, success, failure);
                          }}});
    }
    void onExit() override {
        Popup::onExit();
        decline(text(4000143), failure);
    }

private:
    const Then failure;
};
}  // namespace

void payMoney(const Product& product, Then success, Then failure) {
    if (product.id.empty() || !director().running()) {
        log("There is nothing to buy under this price");
        if (failure) failure();
    } else if (product.cny > 0) {
        showPopup<Counter>(product, std::move(success), std::move(failure));
    } else {
        // Without a price there is nothing to agree to, so the Counter is left out.
        orders.place(product, std::move(success), std::move(failure));
    }
}

void resumeOrders() { orders.resume(); }
bool isOrdered(std::string_view product) { return orders.isOpen(product); }

std::string priceText(int cny, const std::string& dollars) {
    if (cny == 0) return text(122044);
    // For 30 and "4.99" this gives "$4.99", but "￥30" on platform "3906" or when no dollar price
    // is known. The Counter passes an empty one and so shows yuan.
    const bool isInDollars = config::settings.PLATFORM != "3906" && !dollars.empty();
    return isInDollars ? "$" + dollars : "￥" + number_format(cny);
}
