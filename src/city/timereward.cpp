/*
 * Puts a button at the wharf that gives out goods whenever the proxy says they can be received.
 * refresh() switches between a bubble and a countdown, and the end of the countdown calls it
 * again. A touch on button or bubble goes through open() and the popup to receive(), whose reply
 * books the goods, shows them and refreshes.
 */
#include "city/bubble.h"
#include "city/cityview.h"
#include "city/parts.h"
#include "link/request.h"
#include "model/goods.h"
#include "model/welfare.h"
#include "tables/text.h"
#include "ui/cells/countdown.h"
#include "ui/doors/popups.h"
#include "ui/effects/winnings.h"
#include "ui/popups/toast.h"

using proxy::timeRewardProxy;

// At the wharf something arrives from time to time.
class TimeReward : public Button {
public:
    TimeReward() : Button("common/Zhujun.png"), plate(add<Image>("ui/name_icon1.png")) {
        setPosition(CityView::WHARF);
        plate.setSize({146, 40});
        plate.setPosition(size().width / 2, -20);
        time.setAnchor({0.5f, 0.5f});
        // The middle of the plate, which is 146 by 40.
        time.setPosition(73, 20);
        setPress({.sound = "sound24"});
        onTap([this] { open(); });
        refresh();
    }

private:
    void refresh() {
        const bool ready = timeRewardProxy.canReceive();
        plate.setVisible(!ready);
        // The old bubble goes in either case, so a second refresh() never leaves two.
        if (bubble) bubble->remove();
        if (ready) bubble = addBubble(*this, {40, 60}, "icon/icon_item.png", [this] { open(); });
        else countdown(time, {.end = timeRewardProxy.getNextTime(), .ended = [this] { refresh(); }});
    }

    void open() {
        if (!timeRewardProxy.canReceive()) return Toast::show(text(111094));
        cls::PopupGetItem.show(
            timeRewardProxy.getItemCode(), timeRewardProxy.getItemCount(), on(this, [this] { receive(); }));
    }

    void receive() {
        // The item is noted when the request is sent, so the winnings show what was asked for even
        // if the reply moves the proxy on.
        Request::send("Time_Reward", {},
            {.success =
                    [](const Value& reply) {
                        applyReply(reply);
                        applyGoods(reply, "addGoods");
                    },
                .screen = on(this, [this, item = goodsItem(timeRewardProxy.getItemCode(),
                                              timeRewardProxy.getItemCount())](const Value&) {
                    showWinnings({item});
                    refresh();
                })});
    }

    // Must stay declared before time, whose initialiser adds the text to it.
    Image& plate;
    Text& time = plate.add<Text>("", 20.f);
    Weak<Button> bubble;
};

void addTimeReward(City& city) { city.buildBgr.add(std::make_unique<TimeReward>(), 99); }
