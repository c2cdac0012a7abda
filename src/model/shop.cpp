/*
 * Keeps what the player has bought and which offers are open, fed by replies, by pushes and by the
 * delivery of purchases. A delivered product id is looked up in the tables of gold packs, monthly
 * cards and packages, and then passed on to the welfare state. Purchases are stored with their day
 * and cards with their end, and both are compared with the server's clock when asked for, so
 * nothing has to be cleared when a day ends. Offers drawn for the screen are remembered, so that
 * they do not change at every call.
 */
#include "model/shop.h"

#include "model/notices.h"
#include "model/stateobject.h"
#include "model/system.h"
#include "model/user.h"
#include "model/welfare.h"
#include "rules/day.h"

#include <random>

template ShopProxy& stateObject<ShopProxy>();

using proxy::shopProxy;

static const PushCommand pushes[] = {
    {Push::offers, [](const Value& body) { shopProxy.setPackagePush(body["eventPackagePush"]); }},
    {Push::delivered, [](const Value& body) { shopProxy.deliver(body["productId"].text()); }},
    {Push::offersTime, [](const Value& body) { shopProxy.setPackageCode(body["eventPackage"]); }},
};

using proxy::now;

void ShopProxy::setData(const Value& packs) {
    firstCharge.clear();
    for (auto [code, open] : packs.members())
        if (open.flag()) firstCharge.insert(int(toNumber(code)));
}

void ShopProxy::setMonthlyCard(const Value& monthlyCard) {
    if (monthlyCard) fill(cards, monthlyCard);
}

// An expired card reads like one that was never bought, with state none and end time 0, though its
// entry stays in the map.
MonthlyCard ShopProxy::getMonthlyPackage(int code) const {
    auto card = cards.find(code);
    return card == cards.end() || card->second.endTime <= now() ? MonthlyCard() : card->second;
}

// Rounds the time left up to whole days and takes off today once its reward is collected: 2.5 days
// left give 3, or 2 after collecting. Without a valid card the end time is 0 and the result far
// below zero, hence the lower bound.
int ShopProxy::getMonthlyPackageRestDay(int code) const {
    auto card = getMonthlyPackage(code);
    int64_t days = (card.endTime - now() + day::SECONDS - 1) / day::SECONDS - (card.state == MonthlyCard::collected);
    return int(std::max<int64_t>(days, 0));
}

void ShopProxy::collectMonthlyPackage(int code) {
    if (auto card = cards.find(code); card != cards.end()) card->second.state = MonthlyCard::collected;
}

// The tables differ in their row types but share these three id fields, and a match in any of them
// will do.
template <class Row>
static const Row* findProduct(const Table<Row>& table, const std::string& id) {
    auto row = std::find_if(table.begin(), table.end(),
        [&](auto& row) { return id == row.sku || id == row.pelmora_sku || id == row.pelmora_product_id; });
    return row == table.end() ? nullptr : &*row;
}

static int64_t today() { return day::of(now() * 1000); }

bool ShopProxy::isBoughtToday(int package) const {
    auto found = boughtOn.find(package);
    return found != boughtOn.end() && found->second == today();
}

// The three lookups do not exclude each other, so an id found in several tables takes effect in
// each. A card is replaced as a whole: it is open again and ends 30 days from now.
void ShopProxy::deliver(const std::string& productId) {
    if (productId.empty()) return;
    if (auto* pack = findProduct(config::tempGoldPrice, productId)) {
        firstCharge.erase(pack->code);
    }
    if (auto* card = findProduct(config::tempMonthlyCard, productId)) {
        cards[card->code] = {MonthlyCard::open, now() + 30 * day::SECONDS};
    }
    if (auto* package = findProduct(config::tempPackage, productId)) {
        // Stored before the notice is fired, so that a listener asking isBoughtToday already gets
        // true.
        boughtOn[package->code] = today();
        if (package->code == FIRST_PURCHASE) proxy::userProxy.setFirstEventPackage(true);
        fire(notice::USER_BUY_PACKAGE);
    }
    proxy::welfareProxy.deliver(productId);
}

// Compares just the codes of the old and the new offers, which the map keeps sorted. Going from
// 30002 and 30007 to 30002 alone fires the notice; new data under the same codes is stored without
// one.
void ShopProxy::setPackagePush(const Value& packages) {
    if (!packages) return;
    const auto before = std::exchange(pushed, read<decltype(pushed)>(packages));
    constexpr auto code = [](auto& offer) { return offer.first; };
    if (!std::ranges::equal(before, pushed, {}, code, code)) fire(notice::USER_BUY_PACKAGE);  // what is open is old
}

// Each part replaces the old one only when the reply carries it, so a reply without
// "packagesToday" keeps the purchases known so far. An offer without a ratio counts as 1.
void ShopProxy::setOffers(const Value& reply) {
    const Value offers = reply["tempPackage"], cards = reply["tempSubCard"], bought = reply["packagesToday"];
    if (offers) ratios.clear();
    for (auto [code, offer] : offers.members()) ratios[int(toNumber(code))] = offer["ratio"].real(1);
    if (cards) subscriptions = cards;
    if (bought) boughtOn.clear();
    for (Value code : bought) boughtOn[int(code.num())] = today();
}

bool ShopProxy::sellsVipPackage(const Value& level) const {
    const int package = int(level["payCode"].num());
    return config::tempPackage.find(package) && level["payTimes"].num() <= 0 && !isBoughtToday(package);
}

double ShopProxy::getRatio(int package) const {
    auto found = ratios.find(package);
    return found == ratios.end() ? 1 : found->second;
}

// Works on a copy of the table's row and overwrites just the ids that the login has sent, so the
// table itself stays as it was.
CardRow ShopProxy::getSubscription(int code) const {
    const CardRow* row = config::tempSubscriptions.find(code);
    if (!row) return {};
    CardRow card = *row;
    const Value sold = subscriptions[code];
    if (Value id = sold["pelmora_product_id"]) fill(card.pelmora_product_id, id);
    if (Value id = sold["pelmora_sku"]) fill(card.pelmora_sku, id);
    return card;
}

// The subscription's own id comes first, before the discounts; for an unknown code it is that of
// an empty row.
std::vector<std::string> ShopProxy::getProductIds(int subscription) const {
    std::vector<std::string> ids{getSubscription(subscription).pelmora_product_id};
    for (auto id : subscriptions[subscription]["discount_sku"]) ids.push_back(id.text());
    return ids;
}

int ShopProxy::getChoice(int package) const {
    auto found = choices.find(package);
    return found == choices.end() ? 1 : found->second;
}

void ShopProxy::setPackageCode(const Value& code) {
    if (code) fill(packageCode, code);
}

static int pick(const std::vector<int>& codes) {
    static std::mt19937 random{std::random_device{}()};
    // Without this, size() - 1 would wrap around to a huge upper bound.
    if (codes.empty()) return 0;
    return codes[std::uniform_int_distribution<size_t>(0, codes.size() - 1)(random)];
}

// A draw holds as long as its package is still pushed; after that a new one is picked from the
// codes that the other place does not hold. The place must be 0 or 1, as 1 - place is the index of
// the other. With a single package pushed, the place asked first gets it and the other gets 0.
int ShopProxy::drawOffer(int place) {
    if (pushed.contains(drawn[place])) return drawn[place];
    std::vector<int> codes;
    for (auto& [code, data] : pushed)
        if (code != drawn[1 - place]) codes.push_back(code);
    return drawn[place] = pick(codes);
}

int ShopProxy::drawPackageKind() {
    if (packageType) return packageType;
    std::vector<int> types;
    // Each matching row adds its type, so a type with three rows is drawn three times as often as
    // one with a single row.
    for (auto& row : config::tempPackage)
        if (row.type < 6 || row.type == 11 || (row.type >= 32 && row.type <= 35)) types.push_back(row.type);
    return packageType = pick(types);
}
