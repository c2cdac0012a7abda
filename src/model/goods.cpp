/*
 * Holds the bag as a map from item code to count and picks sorted lists out of it. Replies reach
 * it either as a whole bag, which replaces the map, or as what went and what came, which is
 * applied to it. An item marked as new keeps its mark through later bags until clearGoodsUpTip.
 * The map holds no counts of 0: these appear only in the lists, for items that are missing but
 * offered or shown.
 */
#include "model/goods.h"

#include "model/building.h"
#include "model/stateobject.h"
#include "model/user.h"

template GoodsProxy& stateObject<GoodsProxy>();

using proxy::goodsProxy;

static const ReplyKey key("tools", [](const Value& tools) { goodsProxy.updateGoods(tools); });
static const PushCommand push(Push::bag, applyReply);

void applyGoods(const Value& reply, std::string_view gained) {
    // A whole bag already contains what was spent and gained, so nothing else of the reply may be
    // applied after it.
    if (Value whole = reply["tools"]) return goodsProxy.updateGoods(whole);
    if (Value spent = reply["useGoods"]) goodsProxy.removeGoodsList(spent);
    else if (Value code = reply["useCode"]) goodsProxy.removeGoods(int(code.num()), reply["useNum"].num(1));
    goodsProxy.addGoods(reply[gained]);
}

static bool isKnown(int code) { return config::tempGoods[code].code; }

// The bag comes as a flat list of id, code and count, or as a map of records.
static std::unordered_map<int, Goods> readBag(const Value& tools) {
    std::unordered_map<int, Goods> bag;
    auto put = [&](int code, int64_t num) {
        if (num > 0 && isKnown(code)) bag[code] = {code, num};
    };
    for (auto [id, record] : tools.members()) put(int(record["code"].num()), record["num"].num());
    if (tools.isList())
        for (FlatList list(tools); list.has(3);) {
            list.skip(1);
            // Read on its own line because two arguments of one call may be evaluated in either
            // order. The run 7, 200300, 2 puts 2 of item 200300.
            int code = int(list.num());
            put(code, list.num());
        }
    return bag;
}

void GoodsProxy::setData(const Value& tools) {
    // updateGoods marks all that was not held before, which at a first login is the whole bag. So
    // the old marks are copied first and put back afterwards.
    const auto old = bag;
    updateGoods(tools);
    for (auto& [code, goods] : bag) goods.up = old.contains(code) && old.at(code).up;
}

void GoodsProxy::updateGoods(const Value& tools) {
    if (!tools) return;
    auto old = std::exchange(bag, readBag(tools));
    for (auto& [code, goods] : bag) {
        auto before = old.find(code);
        // From 3 to 5 the item is new; from 5 to 4 it keeps the mark it had.
        goods.up = before == old.end() || goods.num > before->second.num || before->second.up;
    }
    // Some servers count the forge's materials in the storage alone.
    auto isForForge = [](auto& held) { return held.second.row().isForForge(); };
    // Stays true once set. Until then a bag without forge items says nothing about them, so the
    // old ones are carried over, with their marks; later their absence means that they are gone.
    tellsMaterials |= std::ranges::any_of(bag, isForForge);
    if (!tellsMaterials) std::ranges::copy_if(old, std::inserter(bag, bag.end()), isForForge);
}

void GoodsProxy::add(const Value& counts) {
    for (auto [key, count] : counts.members()) {
        int code = int(toNumber(key));
        if (!code || count.num() <= 0 || !isKnown(code)) continue;
        // A code not held yet starts from 0 here. Whatever is added counts as new, even if some
        // was held before.
        Goods& goods = bag[code];
        goods = {code, goods.num + count.num(), true};
    }
}

void GoodsProxy::remove(const Value& counts) {
    for (auto [key, count] : counts.members()) {
        auto held = bag.find(int(toNumber(key)));
        // The test itself subtracts. Taking 5 from 3 erases the entry instead of leaving -2, and
        // codes that are not held are passed over.
        if (held != bag.end() && (held->second.num -= count.num()) <= 0) bag.erase(held);
    }
}

void GoodsProxy::addGoods(const Value& counts) { refreshGoods({}, counts); }
void GoodsProxy::removeGoodsList(const Value& counts) { refreshGoods(counts, {}); }
void GoodsProxy::removeGoods(int code, int64_t count) { removeGoodsList({{std::to_string(code), count}}); }

void GoodsProxy::refreshGoods(const Value& removed, const Value& added) {
    if (!removed && !added) return;
    // Removal comes first, so that taking too much cannot eat into what arrives: with 2 held, 3
    // gone and 1 come, 1 is left.
    remove(removed);
    add(added);
}

void GoodsProxy::setCounts(const std::map<int, int64_t>& counts) {
    for (auto& [code, num] : counts) {
        // The right side is evaluated first and creates a missing entry with its mark unset. So
        // counts set here replace the old ones without making an item new.
        if (num > 0 && isKnown(code)) bag[code] = {code, num, bag[code].up};
        else bag.erase(code);
    }
}

void GoodsProxy::clearGoodsUpTip() {
    for (auto& [code, goods] : bag) goods.up = false;
    stateChanged();
}

int64_t GoodsProxy::getGoodsNum(int code) const {
    auto held = bag.find(code);
    return held == bag.end() ? 0 : held->second.num;
}

// The map has no order of its own and std::sort may swap equals, so the code decides between items
// of the same order_num.
static void sortByOrder(GoodsList& list) {
    std::sort(list.begin(), list.end(),
        [](auto& a, auto& b) { return std::pair(a.row().order_num, a.code) < std::pair(b.row().order_num, b.code); });
}

template <class Wanted>
static GoodsList select(const std::unordered_map<int, Goods>& bag, Wanted wanted) {
    GoodsList list;
    for (auto& [code, goods] : bag)
        if (wanted(goods)) list.push_back(goods);
    sortByOrder(list);
    return list;
}

GoodsList GoodsProxy::getGoods() const {
    return select(bag, [](auto&) { return true; });
}
GoodsList GoodsProxy::getGoods(GoodsTab tab) const {
    return select(bag, [&](auto& goods) { return goods.row().page2 == int(tab); });
}
int GoodsProxy::getUpCount() const {
    return int(std::count_if(bag.begin(), bag.end(), [](auto& each) { return each.second.up; }));
}
int GoodsProxy::getUpCount(GoodsTab tab) const {
    auto isNew = [&](auto& each) { return each.second.up && each.second.row().page2 == int(tab); };
    return int(std::count_if(bag.begin(), bag.end(), isNew));
}

// Price and level matter only for missing items under Buyable; a held one is listed whatever its
// row says. Missing ones are listed with a count of 0.
GoodsList GoodsProxy::pick(const std::vector<int>& codes, Missing missing) const {
    GoodsList list;
    for (int code : codes) {
        auto& row = config::tempGoods[code];
        bool canBuy = row.price > 0 && row.lv <= proxy::userProxy.getLevel();
        if (auto held = bag.find(code); held != bag.end()) list.push_back(held->second);
        else if (missing == Missing::Shown || (missing == Missing::Buyable && canBuy)) list.push_back({code});
    }
    sortByOrder(list);
    return list;
}

// Both ends belong to the range: 200350 to 200353 are four codes.
GoodsList GoodsProxy::family(int first, int last, Missing missing) const {
    std::vector<int> codes;
    for (int code = first; code <= last; ++code) codes.push_back(code);
    return pick(codes, missing);
}

GoodsList GoodsProxy::getResource(const Resource& of) const { return family(of.packs, of.packs + 9, Missing::Buyable); }
GoodsList GoodsProxy::getCityBuff(const std::vector<int>& codes) const { return pick(codes, Missing::Buyable); }

// Items of type speedUp suit each job in the table, the others only the job whose end time they
// name. An unknown message gives an empty list, even if general items are held.
GoodsList GoodsProxy::getSpeedUps(std::string_view message) const {
    constexpr std::pair<std::string_view, std::string_view> useTypes[] = {
        {"Building_Upgrade_SpeedUp", "endUpgradeTime"},
        {"Building_Training_SpeedUp", "trainningEndTime"},
        {"Building_College_Study_SpeedUp", "studyEndTime"},
        {"Building_Fortress_Make_SpeedUp", "productEndTime"},
        {"Building_Firstaid_Treat_SpeedUp", "treatEndTime"},
        {"CS_EQUIPMENT_MANUFACTURE_SPEEDUP", "workEndTime"},
    };
    auto job =
        std::find_if(std::begin(useTypes), std::end(useTypes), [&](auto& each) { return each.first == message; });
    if (job == std::end(useTypes)) return {};
    auto list = select(bag, [&](auto& goods) {
        auto& useType = goods.row().useType;
        return useType == "speedUp" || useType == job->second;
    });
    // Stable, so that items of equal amount stay in the order of the bag.
    std::stable_sort(
        list.begin(), list.end(), [](auto& a, auto& b) { return a.row().para.amount > b.row().para.amount; });
    return list;
}

// False as well if no building stands there or getSpeedUps does not know its message.
bool GoodsProxy::hasSpeedUps(int site) const {
    auto* building = proxy::buildingProxy.getBuilding(site);
    return building && !getSpeedUps(proxy::buildingProxy.getTimeLeft(*building).speedUp).empty();
}

// The pointers lead into config::tempGoods, so they last only as long as its rows stay in place.
std::vector<const GoodsRow*> GoodsProxy::getStore(GoodsTab tab) const {
    std::vector<const GoodsRow*> sold;
    for (auto& row : config::tempGoods)
        if (row.page == int(tab) && row.lv_limit <= proxy::userProxy.getLevel()) sold.push_back(&row);
    std::stable_sort(sold.begin(), sold.end(), [](auto* a, auto* b) { return a->store_order < b->store_order; });
    return sold;
}

// Codes of a colour outside 1 to 5 are left out. Pieces of colours 3 and 5 with an item of colour
// 5 come out as piece 5, piece 3, item 5.
std::vector<int> GoodsProxy::sortPrizes(const std::vector<int>& pieces, const std::vector<int>& items) {
    std::vector<int> prizes;
    for (auto* codes : {&pieces, &items})
        for (int color = 5; color > 0; --color)
            for (int code : *codes)
                if (config::tempGoods[code].color == color) prizes.push_back(code);
    return prizes;
}
