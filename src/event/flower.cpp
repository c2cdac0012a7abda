// The flower festival: every flower brings a chest nearer. Some are free, the others take a seed from the bag.
#include "engine/bars.h"
#include "link/request.h"
#include "model/goods.h"
#include "model/notices.h"
#include "model/system.h"
#include "ui/doors/events.h"
#include "ui/doors/shop.h"
#include "ui/effects/winnings.h"
#include "ui/form.h"
#include "ui/format.h"
#include "ui/keep.h"

namespace {
// CHESTS must ascend to LAST, which also fills the bar, so the bar is full just when the last
// chest opens. A chest's index plus one is its number in the layout's node names, and the hours
// use the same numbers.
constexpr int SEED = 200813, LAST = 21, CHESTS[] = {1, 3, 6, 10, 15, LAST};  // turns that open them

class LayerNewFlower : public FormPopup {
public:
    explicit LayerNewFlower(int tip) : FormPopup("layout/Layer_New_Flower.csb") {
        // A tip of 0 means no text. The two counters are blanked so that nothing from the layout
        // stands there before the server has answered.
        setTexts(layout, {{"txt_tip", tip ? text(tip) : ""}, {"txt_turns", ""}, {"txt_free", ""}});
        for (size_t i = 0; i < std::size(CHESTS); ++i)
            setTexts(layout, {{fmt::format("chest_{}/txt_turn", i + 1), std::to_string(CHESTS[i])},
                                 {fmt::format("hour_{}/txt_hour", i + 1), fmt::format("{:02}:00", hourOf(i))}});
        setTaps(layout, {{"btn_flower", [this] { turn(); }}});
        keepTicking(*this, [this] { showTime(); });
        keep(*this, {notice::LOGGED_IN_AGAIN}, [this] { load(); });  // each day some are free
    }

private:
    void load() {
        Request::send("CS_FLOWER_INFO", {}, {.screen = on(this, [this](const Value& reply) {
            // The total is read here alone, and before show, which prints it. The reply to a click
            // goes through show as well and is shown against the total kept from here.
            total = reply["total"].num();
            show(reply);
        })});
    }

    void show(const Value& reply) {
        const int64_t turns = reply["count"].num();
        free = reply["freeCount"].num();
        setTexts(layout,
            {{"txt_turns", shareText(turns, LAST)}, {"txt_free", fmt::format("{}{}/{}", text(105876), *free, total)}});
        // 7 turns of 21 fill a third; turns beyond the last chest stay at 100.
        layout.find<Bar>("bar").setPercent(std::min(100.f, 100 * float(turns) / LAST));
        for (size_t i = 0; i < std::size(CHESTS); ++i)
            if (turns >= CHESTS[i])
                layout.find<Image>(fmt::format("chest_{}/img_chest", i + 1)).setPicture("common/xbbxlq2.png");
    }

    void turn() {
        // An unknown number of free turns differs from none: until the first reply a tap does
        // nothing, so nobody is sent off for seeds while free turns may be left.
        if (!free) return;
        // Seeds matter once the free turns are used up. With neither, the goods scene opens and no
        // request goes out.
        if (*free == 0 && proxy::goodsProxy.getGoodsNum(SEED) == 0) return cls::SceneGoods.push(1, 0);
        submitFor("openGoods",
            {.message = "CS_FLOWER_CLICK", .screen = on(this, [this](const Value& reply) { show(reply); })});
    }

    // Six hours of the server's day are marked.
    static int hourOf(size_t mark) { return 1 + 4 * int(mark); }
    void showTime() {
        const std::string time = SystemProxy::formatDate(get_timezone_offset(proxy::now()));
        setTexts(layout, {{"txt_clock", text(105259) + time}});
        // The hour is the two digits after the first blank of the formatted time, so this hangs on
        // that format: a day, a blank and 13:45 give 13. hourOf yields 1, 5, 9, 13, 17 and 21, so
        // the fourth mark shows from 13:00 until 14:00.
        const int64_t hour = toNumber(time.substr(time.find(' ') + 1, 2));
        for (size_t i = 0; i < std::size(CHESTS); ++i)
            layout.find(fmt::format("hour_{}/mark", i + 1)).setVisible(hour == hourOf(i));
    }

    std::optional<int64_t> free;  // turns; none until the server has told them
    int64_t total = 0;
};
const bool opened = cls::LayerNewFlower.opens<LayerNewFlower>();
}  // namespace
