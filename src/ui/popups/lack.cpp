// What is missing and what the rest costs in gold; what the player has just got.
#include "engine/listview.h"
#include "engine/place.h"
#include "model/gold.h"
#include "model/user.h"
#include "ui/cells/items.h"
#include "ui/doors/popups.h"
#include "ui/dye.h"

using proxy::userProxy;

namespace {
// Both popups below share one layout: this base fills the texts, the button and the list, and each
// subclass then changes only the nodes that are its own.
class GoodsPopup : public FormPopup {
protected:
    GoodsPopup(const Words& title, const Words& info, const Items& items, std::function<void()> action)
        : FormPopup("layout/Layer_Alert_LackResource.csb") {
        setTexts(layout, {{"text_task", title}, {"text_info", info}});
        setTaps(layout, {{"btn_trade", [this, action = std::move(action)] {
                              // The popup goes before the action runs, so what the action opens
                              // doesn't share the screen with it. An empty action is allowed, and
                              // the button then only takes the popup away.
                              remove();
                              if (action) action();
                          }}});
        auto& list = layout.find<ListView>("listview");
        showItems(list, items, true);
        // A few lie in the middle, more can be scrolled.
        Placement place = *list.placement();
        // With a frame 500 wide, goods 200 wide narrow the list to 200, while goods 800 wide leave
        // it at 500.
        place.across.size = Length{std::min(list.innerSize().width, list.size().width)};
        list.setPlacement(place);
    }
};

class PopupLackResource : public GoodsPopup {
public:
    PopupLackResource(const Lack& lack, std::function<void()> buy)
        : GoodsPopup(lack.title, lack.info, resources(lack), std::move(buy)) {
        int64_t cost =
            GoldProxy::calculateGoldFromItem(lack.items) + GoldProxy::calculateGoldFromResource(lack.resources);
        // Rounds to the nearest whole, halves upwards: 25 at a multiple of 0.5 costs 13.
        if (userProxy.channelSid == 1002) cost = std::llround(double(cost) * userProxy.channelGoodsMultiple);
        setTexts(layout, {{"text_cost", number_format(cost)}});
    }

private:
    // Static, as it runs for the base's arguments, before this object exists. The order of COSTS
    // decides the order of the cells, and a code that isn't in COSTS gets none.
    static Items resources(const Lack& lack) {
        Items items;
        for (auto& each : COSTS)
            if (auto found = lack.resources.find(each.code); found != lack.resources.end())
                items.push_back(itemOf(each.key, found->second));
        for (auto& [code, count] : lack.items) items.push_back(goodsItem(code, count));
        return items;
    }
};

class PopupRewardGoods : public GoodsPopup {
public:
    PopupRewardGoods(const Value& goods, int info, int title, std::function<void()> action)
        : GoodsPopup(title ? title : 102139, info ? info : 122073, itemsOf(goods), std::move(action)) {
        layout.find("cost").remove();
        dye(layout.find<Button>("btn_trade"), "green");
        setTexts(layout, {{"text_trade", 110031}});
    }
};

const bool opened =
    cls::PopupLackResource.opens<PopupLackResource>() && cls::PopupRewardGoods.opens<PopupRewardGoods>();
}  // namespace
