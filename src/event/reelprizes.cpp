/*
 * Turns the server's account of spins on the slot machine into pictures and words. The popup picks
 * its layout and its way of filling by the same count: one spin shows a single prize, more show a
 * row for each spin, and both end in showPrize. The readers of symbols are shared with the
 * machine, so its reels and the rows read a spin alike.
 */
#include "engine/listview.h"
#include "engine/timer.h"
#include "event/reels.h"
#include "tables/table.h"
#include "ui/cells/items.h"

// Symbol 0 is the jackpot and has no goods behind it.
std::string symbolPicture(int symbol) { return symbol ? goodsItem(symbol).picture : "icon/jackpot.png"; }

int symbolAt(const Value& symbols, int reel) {
    // The value is held in a variable because the view below points into its text. Reels count
    // from 1, and what follows the colon is the symbol: "2:200204" gives 200204.
    const Value packed = symbols[reel - 1];
    std::string_view symbol = packed.view();
    Cell::cut(symbol, ':');
    return int(toNumber(symbol));
}

// The last of the prizes, if there is an item or gold; "reward" is a share of the pool, of which the gold tells by
// itself.
static bool showPrize(const Node& in, const Value& gains) {
    std::string kind;
    int64_t amount = 0;
    for (auto [key, count] : gains.members()) kind = key, amount = count.num();
    const bool hasItem = !kind.empty() && kind != "reward";
    setTexts(in, {{"txt_message", kind.empty() ? 122086 : kind == "reward" ? 122094 : 122087}});
    const Item item = hasItem ? itemOf(kind, amount) : Item{};
    showItems(in.find("prize"), hasItem ? Items{item} : Items{});
    // Not every layout has this label, so its absence is allowed.
    if (auto* name = in.seek<Text>("txt_prize"))
        name->setText(hasItem ? item.name + " × " + number_format(amount) : "");
    return hasItem;
}

Layerslotreward::Layerslotreward(const Value& reply, int count)
    : FormPopup(count == 1 ? "layout/Layer_slot_reward.csb" : "layout/Layer_slot_reward_0.csb") {
    setTaps(layout, {{"btn_ok", [this] { close(); }}});
    if (count == 1) showOne(reply["rewards"]);
    else showTen(reply);
}

void Layerslotreward::showOne(const Value& rewards) {
    Value won;
    // The last entry that is not empty wins. If all are empty, won stays empty too, showPrize
    // returns false and the room for the prize is removed.
    for (Value gains : rewards)
        if (gains.size()) won = gains;
    if (!showPrize(layout, won)) layout.find("prize_room").remove();
}

// The list passes by itself, until a finger takes it.
void Layerslotreward::showTen(const Value& reply) {
    auto& list = layout.find<ListView>("list");
    const Value spins = reply["banditDatas"];
    for (size_t i = 0; i < spins.size(); ++i) {
        Node& row = list.addRow<FormNode>("layout/Layer_slot_reward_0.csb", "row");
        setTexts(row, {{"txt_title", text(111058, i + 1)}});
        for (int reel = 1; reel <= 5; ++reel)
            row.find<Image>(fmt::format("img_symbol_{}", reel)).setPicture(symbolPicture(symbolAt(spins[i], reel)));
        // Prizes belong to spins by position.
        showPrize(row, reply["rewards"][i]);
    }
    list.scrollTo(1);
    // The steps are laid out to end exactly at 1: the first goes to (12.3 + 1.6) / 100 = 0.139,
    // the eighth to (98.4 + 1.6) / 100.
    auto timer = every(
        this, 1, [&list, step = 0]() mutable { list.scrollTo((12.3f * float(++step) + 1.6f) / 100, 0.4); }, 8);
    list.onDragStart = [timer]() mutable { timer.stop(); };
}
