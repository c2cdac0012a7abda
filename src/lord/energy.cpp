// Food for the lord: items that bring energy, to use or to buy.
#include "rules/energy.h"

#include "engine/listview.h"
#include "model/goods.h"
#include "model/user.h"
#include "ui/cells/buygoods.h"
#include "ui/doors/shop.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"

using proxy::userProxy;

namespace {
class SceneEnergy : public FormPopup {
public:
    SceneEnergy() : FormPopup("layout/Scene_Energy.csb") {
        // Using or buying food changes both the energy and the goods, so the text and the rows are
        // renewed together.
        keep(layout, [this] {
            setTexts(layout, {{"txt_energy", shareText(userProxy.getEnergy(), energy::FULL)}});
            showGoods();
        });
    }

private:
    void showGoods() {
        auto& list = layout.find<ListView>("list");
        list.refill([&list] {
            for (auto& goods : proxy::goodsProxy.getIncreaseEnergy()) {
                auto& row = list.addRow<BuyGoodsItem>();
                row.setName(fmt::format("goods_{}", goods.code));
                // The goods are captured by value, because a tap comes after the loop and its
                // reference have ended.
                row.show(
                    goods, [goods] { use(goods); }, [goods] { buy(goods); });
            }
        });
    }

    // Reaching MOST exactly wastes nothing: if it were 200, then 150 + 50 would pass and 151 + 50
    // would not. The text above the list is measured against FULL instead.
    static bool wastes(const Goods& goods) { return userProxy.getEnergy() + goods.row().para.amount > energy::MOST; }

    static void use(const Goods& goods) {
        // One sender serves both ways below: at once, or only after the player has agreed to the
        // waste.
        auto send = [code = goods.code] {
            submit({.message = "Use_Goods",
                .content = {{"id", 0}, {"num", 1}, {"code", code}},
                .success = [](const Value& reply) { applyGoods(reply); }});
        };
        if (wastes(goods)) Alert::ask({.words = text(109277), .button = text(102137), .then = send});
        else send();
    }

    static void buy(const Goods& goods) {
        // A purchase asks in either case; a waste only changes the words of the question.
        submit({.question = wastes(goods) ? text(109277) : text(102371),
            .button = text(104906),
            .price = goods.row().price,
            .message = "Purchase_And_Use_Goods",
            .content = {{"code", goods.code}}});
    }
};
const bool opened = cls::SceneEnergy.opens<SceneEnergy>();
}  // namespace
