// Shortens the job of a building with items that the player holds.
#include "engine/bars.h"
#include "engine/listview.h"
#include "link/plugin.h"
#include "link/request.h"
#include "model/goods.h"
#include "model/hospital.h"
#include "model/notices.h"
#include "tables/offers.h"
#include "ui/cells/count.h"
#include "ui/cells/countdown.h"
#include "ui/cells/items.h"
#include "ui/doors/popups.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/popups/purchase.h"
#include "ui/popups/speedup.h"

using proxy::buildingProxy, proxy::goodsProxy;

namespace {
constexpr std::string_view UPGRADE = "Building_Upgrade_SpeedUp", HEALING = "Building_Firstaid_Treat_SpeedUp",
                           FORGING = "CS_EQUIPMENT_MANUFACTURE_SPEEDUP";

// Takes the reply in for use(). It is handed the id, the speed-up and the callback as copies and
// touches nothing of the popup, so it can run after the popup has closed.
void store(int64_t id, std::string_view speedUp, const Value& reply, const std::function<void()>& done) {
    applyReply(reply);
    applyGoods(reply, "openGoods");
    if (speedUp == HEALING) speedup::storeHealed(reply);
    // The time is asked for after the reply has been applied, so that what the reply changed
    // counts here.
    if (speedup::timeLeft(id).seconds <= 0) {
        // A forging that is over leaves here, without the notice and without done(). One that
        // still has time left goes on to both.
        if (speedUp == FORGING) return;
        if (speedUp == UPGRADE)
            if (const Building* upgraded = buildingProxy.getBuildingById(id);
                upgraded && upgraded->status != building::upgrading)  // else its end is still to be told
                speedup::raiseDefense(*upgraded);
    }
    fire(notice::SPEED_UP_GOODS, {{"buildingId", id}, {"message", speedup::completeMessage(speedUp)}});
    if (done) done();
}

class PopupSpeedUpGoods : public FormPopup {
public:
    // When no time is left the popup closes at once and the rest of the setup is skipped, so
    // message stays empty and no goods are listed.
    PopupSpeedUpGoods(int64_t buildingId, std::function<void()> done)
        : FormPopup("layout/Layer_SpeedUp_Goods.csb"),
          id(buildingId),
          done(std::move(done)),
          list(layout.find<ListView>("listView")),
          count(layout.find("count").add<CountChooser>()) {
        const TimeLeft left = speedup::timeLeft(id);
        if (left.seconds <= 0) {
            closeUnseen();
            return;
        }
        message = left.speedUp;
        freeTime = left.free;
        setTexts(layout, {{"text_title", 102358}, {"txt_timeLabel", 103931}, {"txt_left", clockText(freeTime)}});
        layout.find("free").setVisible(freeTime > 0);
        setTaps(layout, {{"btn_use", [this] { use(); }}, {"left", [this] { showPackage(package - 1); }},
                            {"right", [this] { showPackage(package + 1); }},
                            {"btn_pay", [this] { payMoney(productOf(*packages[package])); }}});
        // Set before refresh() makes the first choice, so that the label and the button follow
        // from the start. Three items of 300 seconds show as 900 seconds, and a count of zero
        // turns the button off.
        count.onChange = [this](int64_t chosen) {
            setTexts(layout, {{"txt_time", clockText(chosen * seconds())}});
            auto& use = layout.find<Button>("btn_use");
            use.setEnabled(chosen > 0);
            use.setBright(chosen > 0);
        };
        refresh();
        keep(*this, [this] { showTime(); });  // an ally may help meanwhile

        constexpr int FIRST_PACKAGE = 30691, LAST_PACKAGE = 30695;
        // Codes that the table lacks are passed over, so there may be fewer than five packages, or
        // none. Without any, the panel goes and showPackage() is not called here.
        for (int code = FIRST_PACKAGE; code <= LAST_PACKAGE; ++code)
            if (auto* row = config::tempPackage.find(code)) packages.push_back(row);
        if (packages.empty()) layout.find("Panel_pack").remove();
        else showPackage(0);
    }

private:
    // The seconds that one piece of the chosen item takes off. Zero stands for no choice, which
    // keeps -1 from being used as an index into owned.
    int64_t seconds() const { return selected < 0 ? 0 : owned[size_t(selected)].row().para.amount; }

    // Sets the bar by the whole job, not by the time since the popup opened. With 3600 seconds in
    // total and 900 left, it begins 2700 seconds ago and ends in 900.
    void showTime() {
        const TimeLeft left = speedup::timeLeft(id);
        countdown(layout.find<Text>("text_timer"), {.end = proxy::now() + left.seconds,
                                                       .begin = proxy::now() + left.seconds - left.total,
                                                       .bar = &layout.find<Bar>("loadingBar"),
                                                       .ended = [this] { close(); }});
    }

    // Reads the goods again and builds the rows from nothing, so the earlier choice is lost and a
    // new one is made at the end.
    void refresh() {
        owned = goodsProxy.getSpeedUps(message);
        list.clear();
        for (auto& goods : owned) {
            Item item = goodsItem(goods.code, goods.num);
            // The number of rows before this one is added is its own index. It equals the index in
            // owned, so select() can use one number for both.
            item.details = [this, index = list.rowCount()] { select(index); };
            Node& frame = list.addRow<ItemCell>(item, true).find("img_goods_bg");
            frame.add<FormNode>("layout/Layer_SpeedUp_Goods.csb", "chosen");
        }
        // The free seconds need no items: with 1000 left and 300 free, the need is 700.
        select(chooseItem(speedup::timeLeft(id).seconds - freeTime));
        // The chosen row comes last, so that it has the final say in where the list stands.
        for (int shown : {selected + 1, selected - 1, selected}) list.showRow(shown);  // with its neighbours
    }

    // The largest item of which some, but not one alone, cover the need.
    int chooseItem(int64_t need) const {
        // The first match wins, so the result hangs on the order of owned. For a need of 4000, one
        // item of 3600 fails as it cannot cover it, while three of 1800 make 5400 and are taken.
        for (size_t i = 0; i < owned.size(); ++i) {
            const int64_t each = owned[i].row().para.amount;
            if (each < need && need <= each * owned[i].num) return int(i);
        }
        // Without a match the last item is taken. An empty list gives -1, which select() reads as
        // no choice.
        return int(owned.size()) - 1;
    }

    void select(int index) {
        selected = index;
        for (int i = 0; i < list.rowCount(); ++i) list.row(i)->find("chosen").setVisible(i == index);
        // With no goods the range shrinks to zero, and the method ends before owned is indexed.
        if (index < 0) return count.setRange({.least = 0, .most = 0});

        constexpr int64_t SHORT = 600;  // seconds that may be wasted, rather than waited for
        // At least 1, because the count below is divided by it.
        const int64_t need = speedup::timeLeft(id).seconds - freeTime, each = std::max<int64_t>(1, seconds());
        count.setRange({.most = owned[size_t(index)].num, .canBeNone = true, .roundsUp = each <= SHORT});
        // A need of 500 with items of 300 is rounded up to 2, wasting 100 seconds. A need of 10000
        // with items of 3600 is rounded down to 2, leaving 2800 to wait for or to cover with
        // smaller items.
        count.setCount(need <= SHORT ? (need + each - 1) / each : need / each);
    }

    void use() {
        if (!count.count() || isSending) return;
        // Code and number are fixed at the tap, since the player may first have to answer a
        // question, and refresh() can change the choice meanwhile.
        auto send = on(this, [this, code = owned[size_t(selected)].code, num = count.count()] {
            isSending = true;
            Request::send("Use_Goods", {{"code", code}, {"num", num}, {"id", id}},
                {.success = [id = id, message = message, done = done](
                                const Value& reply) { store(id, message, reply, done); },
                    .screen = on(this, [this](const Value&) { goOn(); }),
                    .finished = on(this, [this] { isSending = false; })});
        });
        // Compared with all the time left, free part included. With 1000 seconds left, three items
        // of 300 go out unasked, while four make 1200 and need a yes.
        if (count.count() * seconds() > speedup::timeLeft(id).seconds)
            Alert::ask({.words = text(103930), .button = text(102137), .then = send});
        else send();
    }

    // Runs after a successful use. It closes when the job is over, when less than the free time
    // remains or when no fitting item is left, and otherwise chooses anew for the smaller need.
    void goOn() {
        const int64_t left = speedup::timeLeft(id).seconds;
        if (left <= 0 || left < freeTime || goodsProxy.getSpeedUps(message).empty()) return close();
        refresh();
    }

    // Goes round at both ends: of five packages, -1 becomes 4 and 5 becomes 0. The size is added
    // before the cast, as a negative number would turn into a huge one. There must be at least one
    // package.
    void showPackage(int index) {
        package = size_t(index + int(packages.size())) % packages.size();
        const PackageRow& row = *packages[package];
        Items items;
        for (auto& gift : row.content) items.push_back(goodsItem(gift.thing.code, gift.count));
        showItems(layout.find("items"), items);
        setTexts(layout, {{"txt_package", row.name.id}, {"price", "￥" + plugin::shownPrice(row.tovalue)},
                             {"btn_pay", "￥" + number_format(row.cny)}});
    }

    const int64_t id;
    const std::function<void()> done;
    ListView& list;
    CountChooser& count;
    // The kind of speed-up that the job takes. It picks the goods in refresh() and decides in
    // store() what follows the reply.
    std::string_view message;
    // Read once on opening; later needs are all reckoned with this value.
    int64_t freeTime = 0;
    GoodsList owned;
    // Index into owned and into the rows of the list alike, or -1 for none.
    int selected = -1;
    std::vector<const PackageRow*> packages;
    size_t package = 0;
    bool isSending = false;
};
const bool opened = cls::PopupSpeedUpGoods.opens<PopupSpeedUpGoods>();
}  // namespace
