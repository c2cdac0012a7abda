#include "model/shop.h"

#include "model/notices.h"
#include "model/stateobject.h"
#include "model/system.h"

#include <random>

template ShopProxy& stateObject<ShopProxy>();

using proxy::shopProxy;

static const PushCommand pushes[] = {
    {18018, [](const Value& body) { shopProxy.setPackagePush(body["eventPackagePush"]); }},
    {19002, [](const Value& body) { shopProxy.deliver(body["productId"].text()); }},
    {20011, [](const Value& body) { shopProxy.setPackageCode(body["eventPackage"]); }},
};

static int64_t now() { return proxy::systemProxy.getServerTime(); }

void ShopProxy::setData(const Value& packs) {
    firstCharge.clear();
    for (auto [code, open] : packs.members())
        if (open.kind() != Value::Kind::Flag || open.flag()) firstCharge.insert(int(toNumber(code)));
}

void ShopProxy::setMonthlyCard(const Value& monthlyCard) {
    if (monthlyCard) fill(cards, monthlyCard);
}

MonthlyCard ShopProxy::getMonthlyPackage(int code) const {
    auto card = cards.find(code);
    return card == cards.end() ? MonthlyCard() : card->second;
}

int ShopProxy::getMonthlyPackageRestDay(int code) const {
    auto card = getMonthlyPackage(code);
    int64_t days = (card.endTime - now() + 86399) / 86400 - (card.state == MonthlyCard::collected);
    return int(std::max<int64_t>(days, 0));
}

void ShopProxy::collectMonthlyPackage(int code) {
    if (auto card = cards.find(code); card != cards.end()) card->second.state = MonthlyCard::collected;
}

template <class Row>
static const Row* findProduct(const Table<Row>& table, const std::string& id) {
    auto row = std::find_if(table.begin(), table.end(), [&](auto& row) {
        return id == row.sku || id == row.pelmora_sku || id == row.pelmora_product_id;
    });
    return row == table.end() ? nullptr : &*row;
}

void ShopProxy::deliver(const std::string& productId) {
    if (productId.empty()) return;
    if (auto* pack = findProduct(config::tempGoldPrice, productId)) {
        firstCharge.erase(pack->code);
        fire(notice::USER_CHARGE);
    }
    if (auto* card = findProduct(config::tempMonthlyCard, productId)) {
        cards[card->code] = {MonthlyCard::open, now() + 30 * 86400};
        fire(notice::USER_BUY_MONTHLY_PACKAGE);
    }
    if (findProduct(config::tempPackage, productId)) fire(notice::USER_BUY_PACKAGE);
}

void ShopProxy::setPackagePush(const Value& packages) {
    if (!packages) return;
    fill(pushed, packages);
    fire(notice::USER_BUY_PACKAGE);
}

void ShopProxy::setOffers(const Value& reply) {
    ratios.clear(), productIds.clear();
    for (auto [code, offer] : reply["tempPackage"].members()) ratios[int(toNumber(code))] = offer["ratio"].real(1);
    for (auto [code, card] : reply["tempSubCard"].members()) {
        auto& ids = productIds[int(toNumber(code))] = {card["pelmora_product_id"].text()};
        for (auto id : card["discount_sku"]) ids.push_back(id.text());
    }
}

double ShopProxy::getRatio(int package) const {
    auto found = ratios.find(package);
    return found == ratios.end() ? 1 : found->second;
}

std::vector<std::string> ShopProxy::getProductIds(const CardRow& card) const {
    auto found = productIds.find(card.code);
    auto ids = found == productIds.end() ? std::vector<std::string>{""} : found->second;
    if (ids[0].empty()) ids[0] = card.pelmora_product_id;
    return ids;
}

void ShopProxy::setPackageCode(const Value& code) {
    if (code) fill(packageCode, code);
}

static int pick(const std::vector<int>& codes) {
    static std::mt19937 random{std::random_device{}()};
    if (codes.empty()) return 0;
    return codes[std::uniform_int_distribution<size_t>(0, codes.size() - 1)(random)];
}

int ShopProxy::draw(int place) {
    if (pushed.contains(drawn[place])) return drawn[place];
    std::vector<int> codes;
    for (auto& [code, data] : pushed)
        if (code != drawn[1 - place]) codes.push_back(code);
    return drawn[place] = pick(codes);
}

int ShopProxy::randomShopPackageType1() {
    if (packageType) return packageType;
    std::vector<int> types;
    for (auto& row : config::tempPackage)
        if (row.type < 6 || row.type == 11 || (row.type >= 32 && row.type <= 35)) types.push_back(row.type);
    return packageType = pick(types);
}
