// Rewards for the gold that is bought, and for the gold that is spent, while such an event runs.
#include "engine/bars.h"
#include "engine/layout.h"
#include "engine/listview.h"
#include "model/event.h"
#include "model/goods.h"
#include "model/notices.h"
#include "model/user.h"
#include "tables/offers.h"
#include "ui/cells/claimrow.h"
#include "ui/cells/countdown.h"
#include "ui/doors/shop.h"
#include "ui/effects/winnings.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/openers.h"
#include "ui/popups/alert.h"
#include "ui/screen.h"

using proxy::reChargeProxy;

namespace {
// Draws the event for bought gold straight from the server's answer: show() rebuilds every row
// from each reply, so the scene itself holds no copy of the steps.
class SceneRecharge : public Screen {
public:
    SceneRecharge() : Screen("layout/Scene_Recharge.csb", 109074, {.help = 4307006}) {
        setTexts(layout, {{"txt_tip", ""}, {"txt_progress", ""}, {"txt_time", ""}});
        keep(*this, {notice::PELMORA_PAY}, [this] { ask(); });
    }

private:
    // Values of a step's receive field as the server sends them; claimOf also writes Received into
    // its copy after a claim.
    enum State { Received = 0, Ready = 1, Ahead = 2 };

    void ask() {
        submit(
            {.message = "CS_GIFT_ACC_RECHARGE_INFO", .screen = on(this, [this](const Value& reply) { show(reply); })});
    }

    void show(const Value& event) {
        const int64_t bought = event["toGold"].num(), next = event["nextGold"].num();
        // A nextGold of 0 would be a division by zero, so it means a full bar. Otherwise 300
        // bought towards 500 gives 60 percent, and the tip names the missing 200.
        layout.find<Bar>("bar").setPercent(next ? 100 * float(bought) / float(next) : 100);
        setTexts(layout, {{"txt_progress", next ? shareText(bought, next) : number_format(bought)},
                             {"txt_tip", next ? text(4307003, next - bought) : text(109215)}});
        countdown(layout.find<Text>("txt_time"), {.end = secondsDown(event["endTime"].num())});

        std::map<std::pair<bool, int>, Value> steps;  // those received come last
        // The map does the sorting: false comes before true, then the index counts as a number, so
        // that 10 follows 9. With step 0 received and steps 1 and 2 not, the rows run 1, 2, 0.
        for (auto [index, step] : event["rechargeGold"].members())
            steps[{step["receive"].num() == Received, int(toNumber(index))}] = step;
        auto& list = layout.find<ListView>("list");
        list.clear();
        for (auto& [place, step] : steps) {
            auto& row = list.addRow<ClaimRow>();
            row.setName(fmt::format("step_{}", step["lv"].num()));
            row.show(claimOf(step, row));
        }
    }

    // The button's action keeps its own copy of the step but only a reference to the row, so the
    // row has to be the one that this claim is shown in.
    static Claim claimOf(const Value& step, ClaimRow& row) {
        const int64_t state = step["receive"].num();
        return {.title = text(109202, step["coin"].num()),
            .progress = "",
            .rewards = itemsOf(step["reward"]),
            .state = state == Ready      ? Claim::Ready
                     : state == Received ? Claim::Taken
                                         : Claim::Open,
            .claim =
                [step, &row] {
                    // The goods are booked in success, which needs no row. The drawing is bound to
                    // the row, because a new answer may clear the list while this one is still on
                    // its way.
                    submit({.message = "CS_GIFT_ACC_RECHARGE",
                        .content = {{"lv", step["lv"]}},
                        .success = [step](const Value&) { proxy::goodsProxy.addGoods(step["reward"]); },
                        .screen = on(&row, [step, &row](const Value&) {
                            showWinnings(itemsOf(step["reward"]));
                            // Only this row is drawn again, from a copy of the step marked as
                            // received. It keeps its place until the next show() sorts it to the
                            // end.
                            row.show(claimOf(step.with("receive", int(Received)), row));
                        })});
                },
            .go = [] { openNetSceneShop(); },
            .goTitle = text(4307005)};
    }
};

// The tiers as chests along a strip, and as rows.
class LayerRecharge : public FormPopup {
public:
    LayerRecharge() : FormPopup("layout/Layer_ReCharge.csb") {
        setTaps(layout, {{"btn_help", [] { Alert::showAddHelp(text(4306006)); }}});
        setTexts(layout, {{"txt_caption", text(4306002, ":")}});
        countdown(layout.find<Text>("txt_time"),
            {.end = reChargeProxy.getEventConsumeGoldEndTime(), .ended = [this] { remove(); }});
        // One chest and one row for each tier, in table order: showTier() finds both by the tier's
        // place, so the three sequences must stay in step.
        for (auto& tier : config::tempConsumption) {
            Node& chest = layout.find("chests").add(Layout::loadPart("layout/Layer_ReCharge.csb", "chest"));
            setTexts(chest, {{"txt_coin", number_format(tier.coin)}});
            chests.push_back(&chest);
            rows.push_back(&layout.find<ListView>("list").addRow<ClaimRow>());
            rows.back()->setName(fmt::format("tier_{}", tier.code));
        }
        keep(*this, [this] { show(); });
        // Heads are shown again after every answer: only who has spent since then has news.
        listen(this, notice::UPDATE_RECHARGE_STATE, [this, gold = ownGold()](const Value&) mutable {
            // The new stock is stored before the comparison, so one change asks once: from 500 to
            // 450 it asks, and the next notice finds 450 on both sides.
            if (const int64_t before = std::exchange(gold, ownGold()); before != gold) ask();
        });
        ask();
    }

private:
    static constexpr float STEP = 80;  // from chest to chest

    static int64_t ownGold() { return proxy::userProxy.stock(resource::gold); }

    static void ask() {
        submit({.message = "Get_ReCharge_Info", .success = [](const Value& reply) { reChargeProxy.setData(reply); }});
    }

    // Walks the tiers until the first one not reached; from there on rest is above 0 and the
    // position stands still. With tiers at 100 and 300 and 200 spent, the first adds a full 80,
    // the second has 100 of its 200 left and adds 40, so reached is 120 and the tip says 100. The
    // coins must rise from tier to tier, since their difference is the divisor.
    void show() {
        const int64_t spent = reChargeProxy.getEventTotalConsumeGold();
        int64_t before = 0, rest = 0;
        float reached = 0;  // along the strip
        size_t place = 0;
        for (auto& tier : config::tempConsumption) {
            if (rest == 0) {
                rest = std::max<int64_t>(0, tier.coin - spent);
                reached += STEP * (1 - float(rest) / float(tier.coin - before));
                before = tier.coin;
            }
            showTier(tier, place++);
        }
        Node& track = layout.find("track");
        // The fill is measured on the track's width, so that it ends where the head stands: 120 on
        // a track of 400 is 30 percent.
        layout.find<Bar>("bar").setPercent(100 * reached / track.size().width);
        track.find("head").setPosition({reached, track.size().height / 2});
        setTexts(layout, {{"txt_spent", number_format(spent)}, {"txt_tip", text(4306003, rest)}});
    }

    // The button's action holds the tier by reference, which therefore has to be an entry of the
    // table itself and not a copy.
    void showTier(const ConsumptionRow& tier, size_t place) {
        const auto state = reChargeProxy.getBoxState(tier.code);
        auto& chest = chests[place]->find<Image>("img_chest");
        chest.setPicture(state == ReChargeProxy::claimed ? "icon/huodongbaoxiangkai.png" : "icon/huodongbaoxiang.png");
        chests[place]->find("glow").setVisible(state == ReChargeProxy::claimable);
        chest.setTint(state == ReChargeProxy::ahead ? Color{130, 130, 130} : Color{});
        Items items;
        for (size_t i = 0; i < tier.content.size(); ++i) items.push_back(goodsItem(tier.content[i], tier.number[i]));
        rows[place]->show({.title = text(4306004, tier.coin),
            .progress = "",
            .rewards = items,
            .state = state == ReChargeProxy::claimable ? Claim::Ready
                     : state == ReChargeProxy::claimed ? Claim::Taken
                                                       : Claim::Open,
            .claim = [&tier] { claim(tier); },
            .go = [] { cls::SceneGoods.push(1, 2); },
            .goTitle = text(4306005)});
    }

    // The answer goes into setData() just as the one to ask() does, while the winnings shown are
    // put together from the tier's table entry.
    static void claim(const ConsumptionRow& tier) {
        submit({.message = "Get_ReCharge",
            .content = {{"code", tier.code}},
            .success = [](const Value& reply) { reChargeProxy.setData(reply); },
            .screen =
                [&tier](const Value&) {
                    Items gains;
                    for (size_t i = 0; i < tier.content.size(); ++i)
                        gains.push_back(goodsItem(tier.content[i], i < tier.number.size() ? tier.number[i] : 0));
                    showWinnings(gains);
                }});
    }

    std::vector<Node*> chests;
    std::vector<ClaimRow*> rows;
};

// The value matters less than its initialiser, which ties both openers to their classes at
// start-up; the second is tied only if the first gave true.
const bool opened = cls::SceneRecharge.opens<SceneRecharge>() && cls::LayerRecharge.opens<LayerRecharge>();
}  // namespace
