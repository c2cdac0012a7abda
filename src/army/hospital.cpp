#include "army/healing.h"
#include "link/request.h"
#include "model/buff.h"
#include "model/building.h"
#include "model/global.h"
#include "model/gold.h"
#include "model/notices.h"
#include "model/system.h"
#include "model/user.h"
#include "tables/war.h"
#include "ui/cells/costs.h"
#include "ui/cells/count.h"
#include "ui/cls.h"
#include "ui/colors.h"
#include "ui/format.h"
#include "ui/popups/alert.h"
#include "ui/screen.h"

using proxy::buffProxy, proxy::healProxy, proxy::userProxy;

static int64_t affordable(const Costs& held, const ArmsRow& arms, int64_t most) {
    for (auto [amount, cost] :
         {std::pair{held.food, arms.food}, {held.wood, arms.wood}, {held.iron, arms.iron}, {held.silver, arms.silver}})
        if (cost > 0) most = std::min(most, amount / cost);
    return most;
}

Healing::Healing(Node& layout, Then then, bool fillsGaps)
    : layout(layout), then(std::move(then)), fillsGaps(fillsGaps), list(layout.find<ListView>("list_wounded")) {
    setTaps(layout, {{"btn_info", [] { Alert::show(text(102316)); }},
                     {"btn_selectAll", [this] { selectAll(); }},
                     {"btn_healNow",
                      [this] {
                          if (hasChosen()) send(true, true);
                      }},
                     {"btn_heal", [this] { heal(); }}});
    constexpr int IRON_LEVEL = 10, SILVER_LEVEL = 15;  // of the castle, from which the player has some
    layout.find("panel_iron").setVisible(userProxy.getLevel() >= IRON_LEVEL);
    layout.find("panel_silver").setVisible(userProxy.getLevel() >= SILVER_LEVEL);
    fill();
}

void Healing::fill() {
    list.clear();
    rows.clear();
    setTexts(
        layout,
        {{"txt_num", text(102144, number_format(healProxy.getTotalWoundedNum()), number_format(healProxy.getBeds()))}});
    layout.find("empty").setVisible(healProxy.wounded.empty());
    for (auto& wounded : healProxy.wounded) {
        const int code = wounded.armsCode;
        auto& row = list.addRow<FormNode>("layout/Node_HealItem.csb");
        row.find<Image>("icon").setPicture(TrainProxy::getArmsImage(code).icon + "_icon1.png");
        setTexts(row,
                 {{"text_name", config::tempArms[code].name.id}, {"text_total", fmt::format("/ {}", wounded.num)}});
        setTaps(row, {{"img_head", [this, code] { cls::PopupHealDismiss.show(code, on(this, [this] { fill(); })); }}});
        auto& count = row.find("count").add<CountChooser>();
        count.setRange({.least = 0, .most = wounded.num});
        count.setCount(0);
        count.onChange = [this](int64_t) { recount(); };
        rows.push_back({wounded, &count});
    }
    selectAll();
    recount();
}

bool Healing::hasChosen() const {
    return std::ranges::any_of(rows, [](auto& row) { return row.count->count() > 0; });
}

// As far as the player's resources go, the weakest first; once more: none.
void Healing::selectAll() {
    // Healing costs half of the training.
    Costs left{2 * userProxy.getFood(), 2 * userProxy.getWood(), 2 * userProxy.getIron(), 2 * userProxy.getSilver()};
    const bool clears = hasChosen();
    bool isShort = false;
    for (auto& [wounded, count] : rows) {
        const ArmsRow& arms = config::tempArms[wounded.armsCode];
        const int64_t healed = clears || isShort ? 0 : affordable(left, arms, wounded.num);
        isShort |= !fillsGaps && healed < wounded.num;
        left.food -= healed * arms.food, left.wood -= healed * arms.wood;
        left.iron -= healed * arms.iron, left.silver -= healed * arms.silver;
        count->setCount(healed);
    }
}

void Healing::recount() {
    Costs full;
    int64_t training = 0;  // seconds
    for (auto& [wounded, count] : rows) {
        const ArmsRow& arms = config::tempArms[wounded.armsCode];
        const int64_t n = count->count();
        full.food += arms.food * n, full.wood += arms.wood * n;
        full.iron += arms.iron * n, full.silver += arms.silver * n;
        training += arms.trainingTime * n;
    }
    auto half = [share = 1 - buffProxy.getBuff(buff::healingCost)](int64_t cost) {
        return int64_t(std::ceil(double(cost) / 2 * share));
    };
    const Costs costs{half(full.food), half(full.wood), half(full.iron), half(full.silver)};
    missing = missingOf(costs);
    showCost("txt_food", costs.food, userProxy.getFood());
    showCost("txt_wood", costs.wood, userProxy.getWood());
    showCost("txt_iron", costs.iron, userProxy.getIron());
    showCost("txt_silver", costs.silver, userProxy.getSilver());
    showTime(double(training) / 10);
}

void Healing::showCost(std::string_view name, int64_t cost, int64_t held) {
    auto& label = layout.find<Text>(name);
    label.setText(UserProxy::formatResource(cost) + "/" + UserProxy::formatResource(held));
    label.setColor(cost > held ? COLOR_RED : COLOR_INK);
}

void Healing::showTime(double seconds) {
    // New players are healed at once, though gold costs them as much as others.
    constexpr int AID_SECONDS = 3;
    const int level = userProxy.getLevel();
    const bool isAided = level >= global.aidMinLevel && level <= global.aidMaxLevel;
    if (!isAided) seconds /= 1 + buffProxy.getBuff(buff::healingSpeed) + buffProxy.getBuff(buff::heroHealing);
    const auto time = int64_t(std::ceil(seconds));
    const int64_t gold = hasChosen() ? GoldProxy::calculateTotalGold(time, missing) : 0;
    setTexts(layout, {{"txt_time", SystemProxy::format(isAided && hasChosen() ? AID_SECONDS : time)},
                      {"text_gold", number_format(gold)}});
    layout.find<Text>("text_gold").setColor(gold > userProxy.getGold() ? COLOR_LIGHT_RED : COLOR_WHITE);
    for (auto name : {"btn_heal", "btn_healNow"}) layout.find<Button>(name).setBright(hasChosen());
}

void Healing::heal() {
    if (!hasChosen()) return;
    if (missing.empty()) return send(false, false);
    cls::PopupLackResource.show(Lack{missing, 102315, 102147}, on(this, [this] { send(false, true); }));
}

void Healing::send(bool isNow, bool usingGold) {
    Value soldiers = Value::map({});
    for (auto& [wounded, count] : rows)
        if (count->count() > 0) soldiers = soldiers.with(std::to_string(wounded.armsCode), count->count());
    Alert::showLoading();
    Request::send("Building_Firstaid_Treat",
                  {{"soldiers", soldiers}, {"isNow", int(isNow)}, {"usingGold", int(usingGold)}},
                  {.success =
                       [isNow, then = isNow ? then.done : then.begun](const Value& reply) {
                           applyReply(reply, {"stocks", "army", "force"});
                           healProxy.setData(reply);
                           HealProxy::setHospitals(isNow ? building::idle : building::working);
                           if (then) then();
                       },
                   .screen = on(this, [this](const Value&) {
                       fill();
                       then.leave();
                   })});
}

namespace {
class SceneHospital : public Screen {
public:
    SceneHospital(std::function<void()> begun, std::function<void()> done)
        : Screen("layout/Scene_Hospital.csb", text(config::tempBuilding[building::hospital].name)),
          healing(layout, {std::move(begun), std::move(done), [this] {
                               if (director().running() == this) director().pop();
                           }}) {}

    void entered() override { healing.recount(); }  // resources may have come in meanwhile

private:
    Healing healing;
};
const bool opened = cls::SceneHospital.opens<SceneHospital>();
}  // namespace
