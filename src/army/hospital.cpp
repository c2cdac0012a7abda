/*
 * Lets the player choose how many of each kind of wounded to heal, and sends them to treatment.
 * The choice lives in the counters of the rows: chosen() gathers it, and recount() derives from it
 * the costs, the missing resources, the time and the gold. refresh() rebuilds the rows when the
 * wounded have changed and ends with recount(), so that heal() finds `missing` up to date when it
 * decides whether to ask first. The screen at the end lends its layout to all this and closes
 * after the reply.
 */
#include "army/healing.h"
#include "link/request.h"
#include "model/buff.h"
#include "model/building.h"
#include "model/global.h"
#include "model/gold.h"
#include "model/system.h"
#include "model/user.h"
#include "rules/healing.h"
#include "ui/cells/costs.h"
#include "ui/cells/count.h"
#include "ui/colors.h"
#include "ui/doors/army.h"
#include "ui/doors/popups.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::healProxy, proxy::userProxy;

static Costs trainingOf(const ArmsRow& arms) { return {arms.food, arms.wood, arms.iron, arms.silver}; }

// How many can be paid for, at most `most`: the scarcest resource decides. With 1000 food and 90
// wood held, and 100 food and 20 wood for each, it is the lesser of 10 and 4. Resources that cost
// nothing are passed over, which also avoids dividing by zero.
static int64_t affordable(const Costs& held, const Costs& each, int64_t most) {
    for (auto& kind : COSTS)
        if (const int64_t cost = each.*kind.amount; cost > 0) most = std::min(most, held.*kind.amount / cost);
    return most;
}

Healing::Healing(Node& layout, Then then, bool fillsGaps)
    : layout(layout), then(std::move(then)), fillsGaps(fillsGaps), list(layout.find<ListView>("list_wounded")) {
    setTaps(layout, {{"btn_info", [] { Alert::tell(text(102316)); }},
                        {"btn_selectAll",
                            [this] {
                                // The same button clears a choice if there is one and otherwise
                                // selects.
                                if (hasChosen()) return clear();
                                selectAll();
                                // There are wounded, but the resources don't reach for a single
                                // one that selectAll() tried.
                                if (!rows.empty() && !hasChosen()) Toast::show(text(-2005));
                            }},
                        {"btn_healNow",
                            [this] {
                                if (hasChosen()) send(true, true);
                            }},
                        {"btn_heal", [this] { heal(); }}});
    for (auto& kind : COSTS)
        layout.find(fmt::format("panel_{}", kind.key)).setVisible(userProxy.getLevel() >= kind.castleLevel);
    keep(layout, [this] { refresh(); });
}

void Healing::refresh() {
    setTexts(layout,
        {{"txt_num", text(102144, number_format(healProxy.getTotalWoundedNum()), number_format(healProxy.getBeds()))}});
    layout.find("empty").setVisible(healProxy.wounded.empty());
    // Compares with the troops that the rows were made from; while they are equal, the counters
    // stay untouched.
    if (!std::ranges::equal(healProxy.wounded, rows, {}, {}, &Chosen::wounded)) fill();
    // Only a choice made by selectAll() is cut down to the resources. One that the player made
    // himself stays, and its shortage shows up in `missing`.
    if (hasSelected && !missingOf(healing::costs(chosen(), buffOf)).empty()) selectAll();  // the army has eaten
    recount();
}

void Healing::fill() {
    // This and chosen() read the old rows, so both come before the clear. Rows are also empty
    // after the last wounded has left, so the next ones are selected by themselves again.
    const bool isFirst = rows.empty();
    ArmsCounts before = chosen();
    rows.clear();
    list.refill([this] { addRows(); });
    // A kind that wasn't chosen before isn't in the map and gets 0.
    for (auto& [wounded, count] : rows) count->setCount(before[wounded.armsCode]);
    if (isFirst) selectAll();
}

void Healing::addRows() {
    for (auto& wounded : healProxy.wounded) {
        const int code = wounded.armsCode;
        auto& row = list.addRow<FormNode>("layout/Node_HealItem.csb");
        row.find<Image>("icon").setPicture(TrainProxy::getArmsImage(code).icon + "_icon1.png");
        setTexts(
            row, {{"text_name", config::tempArms[code].name.id}, {"text_total", "/ " + number_format(wounded.num)}});
        setTaps(row, {{"img_head", [code] { cls::PopupHealDismiss.show(code); }}});
        auto& count = row.find("count").add<CountChooser>();
        count.setRange({.least = 0, .most = wounded.num});
        // From the first change on, the choice is the player's own and refresh() no longer
        // replaces it.
        count.onChange = [this](int64_t) {
            hasSelected = false;
            recount();
        };
        rows.push_back({wounded, &count});
    }
}

bool Healing::hasChosen() const {
    return std::ranges::any_of(rows, [](auto& row) { return row.count->count() > 0; });
}

void Healing::clear() {
    for (auto& row : rows) row.count->setCount(0);
}

// As far as the player's resources go, the weakest first.
void Healing::selectAll() {
    Costs left = userProxy.getStocks();
    for (auto& kind : COSTS) left.*kind.amount *= 2;  // healing costs half of the training
    bool isShort = false;
    for (auto& [wounded, count] : rows) {
        const Costs each = trainingOf(config::tempArms[wounded.armsCode]);
        // Say 300 food is held, which counts as 600, and each soldier's training costs 10. A first
        // kind of 50 takes 500, and of a second kind of 40 only 10 are healed. Later kinds then
        // get 0, unless fillsGaps lets them try with what is left.
        const int64_t healed = isShort ? 0 : affordable(left, each, wounded.num);
        isShort |= !fillsGaps && healed < wounded.num;
        for (auto& kind : COSTS) left.*kind.amount -= healed * each.*kind.amount;
        count->setCount(healed);
    }
    // Set after the loop, because onChange of the counters resets it.
    hasSelected = true;
}

ArmsCounts Healing::chosen() const {
    ArmsCounts chosen;
    for (auto& [wounded, count] : rows)
        if (count->count() > 0) chosen[wounded.armsCode] = count->count();
    return chosen;
}

// New players are healed at once, though gold costs them as much as others; no bonus makes that cheaper.
static bool isAided() {
    const int level = userProxy.getLevel();
    return level >= global.aidMinLevel && level <= global.aidMaxLevel;
}

void Healing::recount() {
    const Costs costs = healing::costs(chosen(), buffOf), held = userProxy.getStocks();
    for (auto& kind : COSTS) showCost(fmt::format("txt_{}", kind.key), costs.*kind.amount, held.*kind.amount);
    // showTime() reckons the gold from `missing`, so this has to be set before it is called.
    missing = missingOf(costs);
    showTime(healing::seconds(chosen(), isAided() ? Buff(Buffs{}) : buffOf));
}

void Healing::showCost(std::string_view name, int64_t cost, int64_t held) {
    auto& label = layout.find<Text>(name);
    label.setText(UserProxy::formatResource(cost) + "/" + UserProxy::formatResource(held));
    label.setColor(cost > held ? COLOR_RED : COLOR_INK);
}

void Healing::showTime(int64_t time) {
    constexpr int AID_SECONDS = 3;
    const int64_t gold = hasChosen() ? GoldProxy::calculateTotalGold(time, missing) : 0;
    setTexts(layout,
        {{"txt_time", clockText(isAided() && hasChosen() ? AID_SECONDS : time)}, {"text_gold", number_format(gold)}});
    layout.find<Text>("text_gold").setColor(gold > userProxy.stock(resource::gold) ? COLOR_LIGHT_RED : COLOR_WHITE);
    for (auto name : {"btn_heal", "btn_healNow"}) layout.find<Button>(name).setBright(hasChosen());
}

void Healing::heal() {
    if (!hasChosen()) return;
    // With enough resources the treatment starts without a question. Otherwise the popup shows
    // what is missing, and going on from there sends the request with usingGold.
    if (missing.empty()) return send(false, false);
    cls::PopupLackResource.show(Lack{missing, 102315, 102147}, on(this, [this] { send(false, true); }));
}

void Healing::send(bool isNow, bool usingGold) {
    Value soldiers = Value::map({});
    for (auto& [code, count] : chosen()) soldiers = soldiers.with(std::to_string(code), count);
    Alert::showLoading();
    Request::send("Building_Firstaid_Treat",
        {{"soldiers", soldiers}, {"isNow", int(isNow)}, {"usingGold", int(usingGold)}},
        {.success =
                [isNow, begun = then.begun](const Value& reply) {
                    // This handler holds copies of isNow and `begun` and not the object itself, so
                    // it doesn't depend on the screen still being there.
                    applyReply(reply);
                    healProxy.setData(reply);
                    // Healing at once leaves nobody in treatment, so the hospitals are idle. Only
                    // a treatment that takes time makes them work and calls `begun`, which may be
                    // empty.
                    HealProxy::setHospitals(isNow ? building::idle : building::working);
                    if (!isNow && begun) begun();
                },
            .screen = on(this, [this](const Value&) { then.leave(); })});
}

namespace {
class SceneHospital : public Screen {
public:
    explicit SceneHospital(std::function<void()> begun)
        : Screen("layout/Scene_Hospital.csb", text(config::tempBuilding[building::hospital].name)),
          healing(layout, {std::move(begun), [this] {
                               // By the time of the reply another screen may be on top, and pop()
                               // would close that one instead.
                               if (director().running() == this) director().pop();
                           }}) {}

private:
    Healing healing;
};
const bool opened = cls::SceneHospital.opens<SceneHospital>();
}  // namespace
