/*
 * Shows an item to be made, lists its materials with what is held against what is needed, and
 * offers one button. The constructor counts the materials and settles in isCovered whether they
 * suffice, which decides what a tap does. If they do, the tap sends the order, and the reply
 * closes the popup. Otherwise the popup closes and the caller's findMaterials takes over.
 */
#include "shop/compose.h"

#include "model/goods.h"
#include "ui/cells/items.h"
#include "ui/colors.h"
#include "ui/effects/winnings.h"
#include "ui/popups/toast.h"

using proxy::goodsProxy;

PopupCompose::PopupCompose(int code, std::function<void()> findMaterials)
    : FormPopup("layout/Layer_Compose.csb"), code(code) {
    constexpr int GIFT_KEY = 200803;  // as many as there are go at once, and none can be bought
    const ComposeRow& recipe = config::tempCompose[code];
    const Item made = goodsItem(code);
    layout.find("item_bg").add<ItemCell>(Item{.picture = made.picture, .color = made.color});
    setTexts(layout, {{"goodname", made.name}, {"gooddes", config::tempGoods[code].description.id}});

    std::vector<int64_t> held;
    for (int material : recipe.material) held.push_back(goodsProxy.getGoodsNum(material));
    // Materials held 7 and 3 times give 3. No materials need an answer of their own, as
    // min_element would return the end, which can't be read.
    const int64_t least = held.empty() ? 0 : *std::ranges::min_element(held);
    const bool takesAll = std::ranges::count(recipe.material, GIFT_KEY) > 0;
    bool isCovered = !held.empty();
    for (size_t i = 0; i < held.size(); ++i) {
        // held, recipe.material and recipe.num share one index, so the table's two lists must be
        // equally long.
        const int64_t need = recipe.num[i];
        isCovered = isCovered && held[i] >= need;
        // With the gift key among the materials, held counts of 7 and 3 and a need of 1 show 3 as
        // the need for both.
        addMaterial(recipe.material[i], held[i], takesAll ? std::max(least, need) : need);
    }

    auto& button = layout.find<Button>("btn_compose");
    if (!isCovered) button.setTitle(text(108591));
    // Off if something lacks that can't be bought; with other materials lacking, the tap leads on
    // to finding them.
    button.setEnabled(isCovered || !takesAll);
    button.setBright(isCovered || !takesAll);
    setTaps(layout, {{"btn_compose",
                        [=, this] {
                            if (isCovered) return compose(least);
                            close();
                            findMaterials();
                        },
                        "sound52"}});
}

void PopupCompose::addMaterial(int code, int64_t held, int64_t need) {
    auto& cell = layout.find("materials").add<FormNode>("layout/Node_ComposeItem.csb");
    cell.find("bgr").add<ItemCell>(goodsItem(code));
    setTexts(cell, {{"text_info", number_format(held)}, {"text_info_need", "/ " + number_format(need)}});
    if (held < need) cell.find<Text>("text_info").setColor(COLOR_RED);
}

// As many as the materials cover: the server reckons that itself.
void PopupCompose::compose(int64_t num) {
    submitFor("addGoods", {.message = "Compose_Goods",
                              .content = {{"code", code}, {"num", num}},
                              .screen = on(this, [this](const Value& reply) {
                                  if (!reply["addGoods"])
                                      Toast::show(text(107502) + text(4305004) + text(config::tempGoods[code].name));
                                  close();
                              })});
}
