/*
 * Turns codes, resource names, rewards and server replies into Items, and draws those in cells.
 * The itemsOf overloads reduce their sources to single entries, and itemOf decides by the text of
 * the kind whether it is a resource, equipment, a hero or goods. Goods and equipment that the
 * tables lack still get a picture and count. Cells know nothing of the source: they show what the
 * Item holds, and take taps only if it has details.
 */
#include "ui/cells/items.h"

#include "engine/listview.h"
#include "engine/place.h"
#include "model/user.h"
#include "tables/goods.h"
#include "tables/war.h"
#include "ui/colors.h"
#include "ui/doors/popups.h"

static std::string countOf(int64_t num) { return num > 0 ? number_format(num) : ""; }

// The server may have more things than the client's tables.
static Item unknownItem(int64_t num) { return {.picture = "goods/item005.png", .count = countOf(num)}; }

Item goodsItem(int code, int64_t num) {
    const GoodsRow* row = config::tempGoods.find(code);
    if (!row) return unknownItem(num);
    return {.picture = "goods/" + row->icon + ".png",
        .color = row->color,
        .count = countOf(num),
        .name = text(row->name),
        .kind = row->useType == "skin" ? "skin" : "",
        .details = [code] { cls::LayerGoodItem.show(code); }};
}

Item equipItem(int code, int quality, int64_t num) {
    const EquipRow* row = config::DB_tempEquips.find(code);
    if (!row) return unknownItem(num);
    const EquipSetRow* set = config::DB_tempEquipSets.find(row->setcode);
    return {.picture = (set ? "equipcombin/" : "equipments/") + row->pic,
        .color = quality + (set && quality == 5 ? 2 : 1),  // the best of a set are golden
        .count = countOf(num),
        .name = text(row->name),
        .badge = set ? "equipcombin/" + set->pic + ".png" : "",
        .details = [code, quality] { cls::LayerEquipItem.show(code, quality); }};
}

Item heroItem(int code) {
    const HeroRow& row = config::tempHeroDetail[code];
    return {.picture = "hero/" + row.pic + ".png",
        .color = row.color,
        .count = fmt::format("{}★", row.star),
        .name = text(row.name)};
}

Item itemOf(std::string_view kind, int64_t num) {
    // Not a resource or a code, so it must be caught before the lookups below.
    if (kind == "more") return {.picture = "icon/shop_gold5.png", .color = 3};
    constexpr int64_t SHORT = 10'000;  // fits as it is
    const Resource* resource = findGain(&Resource::key, kind);
    if (!resource) {
        std::string_view quality = kind;  // of "500002|2"
        // Cutting leaves what follows the bar in `quality`: "500002|2" gives code 500002 and
        // quality 2. For a plain "200001" nothing is left, so it isn't equipment.
        const int code = int(toNumber(Cell::cut(quality, '|')));
        if (!quality.empty()) return equipItem(code, int(toNumber(quality)), num);
        // Heroes share the number space with goods: 70001 to 79999 are theirs, the two ends are
        // not.
        return code > 70000 && code < 80000 ? heroItem(code) : goodsItem(code, num);
    }
    return {.picture = resource->picture,
        .color = resource->color,
        .count = num < SHORT ? countOf(num) : UserProxy::formatResource(num),
        .name = text(resource->name),
        .kind = std::string(kind),
        .num = num};
}

Item itemOf(const Reward& reward) {
    return reward.kind == Reward::Item ? goodsItem(reward.code, reward.num) : itemOf(reward.key, reward.num);
}

template <class List, class F>
static Items each(const List& list, F make) {
    Items items;
    for (auto&& entry : list) items.push_back(make(entry));
    return items;
}
Items itemsOf(const std::vector<Reward>& rewards) {
    return each(rewards, [](const Reward& reward) { return itemOf(reward); });
}
Items itemsIn(int chest) {
    return each(config::tempGoods[chest].para1, [](auto& amount) { return goodsItem(amount.code, amount.count); });
}
Items itemsOf(const std::vector<Amount>& amounts) {
    return each(amounts, [](const Amount& amount) { return goodsItem(amount.code, amount.count); });
}
Items itemsOf(const Value& gains) {
    // What isn't a map is read as rewards first, from a list or from a table's text. A map goes
    // entry by entry, its keys serving as kinds.
    if (!gains.isMap()) return itemsOf(gains.isList() ? readRewards(gains) : readRewards(gains.view()));
    return each(gains.members(), [](const Value::Member& gain) { return itemOf(gain.first, gain.second.num()); });
}

// "War Drum, 12 Hours" breaks before its number, not after it.
static std::string keepNumbers(std::string name) {
    for (size_t at = name.find(' '); at != name.npos; at = name.find(' ', at + 1))
        if (at > 0 && std::isdigit(static_cast<unsigned char>(name[at - 1]))) name.replace(at, 1, "\u00a0");
    return name;
}

ItemCell::ItemCell(const Item& item, bool isNamed)
    : FormNode(isNamed ? "layout/Node_goods_named.csb" : "layout/Node_goods.csb") {
    show(item);
}

void ItemCell::show(const Item& item) {
    auto& frame = find<Image>("img_goods_bg");
    // Frames exist for 1 to 7; the clamp keeps an odd colour from asking for a picture that isn't
    // there.
    frame.setPicture(fmt::format("common/common_itembg{}.png", std::clamp(item.color, 1, 7)));
    frame.find<Image>("img_icon").setPicture(item.picture);
    frame.find<Image>("img_badge").setPicture(item.badge);
    frame.find("count_plate").setVisible(!item.count.empty());
    frame.find<Text>("txt_num").setText(item.count);
    // Only the named layout has this text, hence seek and a check.
    if (auto* name = seek<Text>("txt_name")) {
        name->setText(keepNumbers(item.name));
        name->setColor(qualityColor(item.color));
    }
    Node& whole = *children().front();  // with its name
    // A cell can be shown again with another item, so one without details must drop the tap of the
    // item before.
    if (item.details) press(whole, {.sound = "sound52"}, item.details);
    else whole.stopTouch();
}

void showItems(Node& in, const Items& items, bool areNamed) {
    auto* list = dynamic_cast<ScrollView*>(&in);
    // A scrolling list takes the cells in its content node; any other node takes them directly.
    Node& row = list ? list->content() : in;
    row.removeChildren();
    for (auto& item : items) row.add<ItemCell>(item, areNamed);
}

void showItemRows(Node& column, const Items& items, size_t inRow) {
    column.removeChildren();
    // Seven items with inRow 3 make rows of 3, 3 and 1. inRow must be at least 1, or the loop
    // wouldn't advance.
    for (size_t i = 0; i < items.size(); i += inRow)
        showItems(column.add<Row>(), {items.begin() + i, items.begin() + std::min(i + inRow, items.size())}, true);
}
