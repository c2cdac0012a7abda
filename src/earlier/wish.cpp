// Earlier popups of the fountain: what wishes are, and one wish for gold.
#include "model/wish.h"

#include "link/request.h"
#include "model/goods.h"
#include "ui/doors/city.h"
#include "ui/effects/winnings.h"
#include "ui/form.h"

using proxy::wishProxy;

namespace {
struct NodeWishDetails : FormPopup {
    NodeWishDetails() : FormPopup("layout/Layer_Notice.csb") { setTexts(layout, {{"txt_words", 102327}}); }
};

class NodeWishPop : public FormPopup {
public:
    explicit NodeWishPop(const std::string& resource) : FormPopup("layout/Layer_WishPop.csb") {
        setTexts(layout, {{"txt_gold", number_format(wishProxy.getWishGold(resource))}});
        // resource is captured by copy, because the tap comes after the constructor's argument may
        // be gone.
        setTaps(layout, {{"btn_buy", [this, resource] { wish(resource); }}});
    }

private:
    void wish(const std::string& resource) {
        auto& button = layout.find<Button>("btn_buy");
        // Disabled before the request leaves, so that one tap cannot become two wishes; finished
        // enables it again.
        button.setEnabled(false);
        Request::send("Building_Fountain_Wish", {{"resName", resource}},
            {.success =
                    [](const Value& reply) {
                        applyReply(reply);
                        applyGoods(reply, "haveGift");
                        wishProxy.setRemainTimes(reply["totalCount"]);
                    },
                .screen = on(this,
                    [this](const Value& reply) {
                        showWinnings(itemsOf(reply["haveGift"]));
                        close();
                    }),
                .finished = on(this, [&button] { button.setEnabled(true); })});
    }
};
const bool opened = cls::NodeWishDetails.opens<NodeWishDetails>() && cls::NodeWishPop.opens<NodeWishPop>();
}  // namespace
