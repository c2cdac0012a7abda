// One kind of soldiers or traps: what it is like, sending some away, raising some by a level.
#include "army/soldiers.h"

#include "engine/bars.h"
#include "link/request.h"
#include "model/army.h"
#include "model/building.h"
#include "model/gold.h"
#include "model/hospital.h"
#include "model/notices.h"
#include "model/system.h"
#include "model/user.h"
#include "tables/war.h"
#include "ui/cells/costs.h"
#include "ui/cells/count.h"
#include "ui/doors/army.h"
#include "ui/doors/popups.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/openers.h"
#include "ui/popups/alert.h"

using proxy::armsProxy, proxy::userProxy;

// Levels run in tens by the last digit: 1009 can still rise to 1010, while 1010 is the top. An
// upgrade goes to code + 1, which would leave the ten here.
static bool isTopLevel(int code) { return code % 10 == 0; }

// The layout must have all the names used below. Battle is held in tenths, so 45 is shown as 4.5.
void showSoldier(const Node& in, int code) {
    const ArmsRow& row = config::tempArms[code];
    in.find<Image>("img_army").setPicture(TrainProxy::getArmsImage(code).img);
    in.find<Image>("img_level").setPicture(fmt::format("ui/num_{}.png", row.level));
    setTexts(in, {{"txt_army", row.name.id}, {"txt_force", returnFormat2(row.battle / 10.0)},
                     {"txt_attack", number_format(row.attack)}, {"txt_hp", number_format(row.hp)},
                     {"txt_defense", number_format(row.defense)}, {"txt_range", number_format(row.range)},
                     {"txt_speed", number_format(row.speed)}, {"txt_load", number_format(row.heavy)}});
    // Figures at which a bar is full: an attack of 60 fills half of it, as do 15 hit points.
    constexpr float MOST = 120, MOST_HP = 30;
    in.find<Bar>("bar_attack").setPercent(100 * float(row.attack) / MOST);
    in.find<Bar>("bar_defense").setPercent(100 * float(row.defense) / MOST);
    in.find<Bar>("bar_hp").setPercent(100 * float(row.hp) / MOST_HP);
}

void loadArmy(std::function<void()> then) {
    Request::send("GET_ARMY_AND_CONSUME_INFORMATION", {{"netRefresh", 1}},
        {.success = [](const Value& reply) { armsProxy.setInformation(reply); }, .finished = std::move(then)});
}

// How many of those that he has now.
static void chooseOf(const Node& layout, CountChooser& count, int64_t owned, int64_t least = 1) {
    setTexts(layout, {{"txt_total", "/ " + number_format(owned)}});
    count.setRange({.least = least, .most = owned, .roundsUp = least == 0});
}

namespace {
// Leafs through a list of kinds with the arrows or a swipe. The list has at least one entry, on
// which shown() and the modulo in turn() rely.
class PopupAlert_ArmyInfo : public FormPopup {
public:
    PopupAlert_ArmyInfo(int code, const std::vector<int>& codes, bool fromTraining)
        : FormPopup("layout/Layer_ArmyDetail.csb"), codes(codes.empty() ? std::vector{code} : codes) {
        // this-> is needed: the parameter of the same name hides the member, and it is the one
        // that may be empty. A code that is not in the list shows the first kind.
        auto found = std::find(this->codes.begin(), this->codes.end(), code);
        index = found == this->codes.end() ? 0 : size_t(found - this->codes.begin());
        setTexts(layout, {{"txt_name", 102271}, {"txt_ownedLabel", 102133}, {"txt_upgrade", 172008}});
        setTaps(layout,
            {{"common_arrowleft", [this] { turn(-1); }}, {"common_arrowright", [this] { turn(1); }},
                {"btn_dismiss", [this] { cls::PopupAlert_ArmyFired.show(shown()); }},
                {"btn_upgrade", [this, fromTraining] { cls::PopupAlert_ArmyUpgrade.show(shown(), fromTraining); }}});
        layout.find("panel").onTouch({.pressed = [](const Touch&) { return true; },
            .released =
                [this](const Touch& touch) {
                    constexpr float SWIPE = 40;
                    const float way = touch.at.x - touch.start.x;
                    // A swipe of 60 to the right goes to the next kind and one to the left to the
                    // previous; exactly 40 does nothing yet.
                    if (std::abs(way) > SWIPE) turn(way > 0 ? 1 : -1);
                }});
        keep(*this, [this] { show(); });
    }

private:
    int shown() const { return codes[index]; }
    void turn(int way) {
        // The size is added first because the index is unsigned. From 0 of 3 one step back is 0 +
        // 3 - 1 = 2; without it the sum would wrap round to a huge number and the remainder could
        // be wrong.
        index = (index + codes.size() + size_t(way)) % codes.size();
        show();
    }
    void show() {
        showSoldier(layout, shown());
        const int64_t owned = armsProxy.getArmsHave(shown());
        setTexts(layout, {{"txt_owned", number_format(owned)}, {"txt_description", config::tempArms[shown()].des.id}});
        layout.find("btn_dismiss").setVisible(owned > 0);
        auto& upgrade = layout.find<Button>("btn_upgrade");
        // Only soldiers that he owns and that are below the top level can rise; traps can't.
        upgrade.setEnabled(owned > 0 && !isTopLevel(shown()) && !isTrap(shown()));
    }

    const std::vector<int> codes;
    size_t index = 0;
};

class PopupAlert_ArmyFired : public FormPopup {
public:
    explicit PopupAlert_ArmyFired(int code)
        : FormPopup("layout/Layer_solid_fire.csb"), count(layout.find("count").add<CountChooser>()) {
        setTexts(layout, {{"txt_name", 172003}, {"txt_use", 102135}, {"txt_info", 109046}});
        keep(*this, [this, code] { chooseOf(layout, count, armsProxy.getArmsHave(code)); });
        setTaps(layout, {{"btn_use", [this, code] {
                              // With nothing chosen the tap does nothing, not even ask.
                              if (count.count())
                                  Alert::ask({.words = text(109047),
                                      .button = text(102135),
                                      .isGrave = true,
                                      .then = on(this, [this, code] { dismiss(code); })});
                          }}});
    }

private:
    // Sends the chosen count after the player has confirmed. The booking of the reply captures
    // nothing of the popup; only closing it does.
    void dismiss(int code) {
        Alert::showLoading();
        Request::send("CS_FIRE_SOLDIER", {{"code", code}, {"num", count.count()}, {"type", int(isTrap(code))}},
            {.success =
                    [](const Value& reply) {
                        // applyReply() gets totals rather than gains here: with 1000 in stock and
                        // 200 coming back it is given 1200. Resources that the reply doesn't name
                        // are left as they are.
                        Value totals = reply;  // of the resources it tells what comes back of their cost
                        for (auto& each : COSTS)
                            if (Value gain = reply[each.key])
                                totals = totals.with(each.key, userProxy.stock(each) + gain.num());
                        applyReply(totals);
                        fire(notice::REFRESH_TROOPS_DETAILS);
                    },
                .screen = on(this, [this](const Value&) { close(); })});
    }

    CountChooser& count;
};

// Asks the server for the cost of raising one soldier and stays hidden until that is there. A
// refusal is shown and closes the popup, as without the cost nothing could be filled in.
class PopupAlert_ArmyUpgrade : public FormPopup {
public:
    PopupAlert_ArmyUpgrade(int code, bool fromTraining)
        : FormPopup("layout/Layer_solid_up.csb"),
          code(code),
          fromTraining(fromTraining),
          count(layout.find("count").add<CountChooser>()),
          costs(layout.find("costs").add<CostRow>()) {
        setTaps(layout, {{"btn_help", [] { Alert::showAddHelp(text(109079)); }}});
        layout.setVisible(false);
        Alert::showLoading();
        Request::send("CS_UPGRADE_ARMY_NEED_RES", {{"code", code}},
            {.screen = on(this, [this](const Value& reply) { show(reply); }),
                .failure = on(this, [this](const Value& reply) {
                    Request::showRefusal(reply);
                    close();
                })});
    }

private:
    // The reply holds the resources and time for one soldier; they are multiplied by the count at
    // each change.
    void show(const Value& each) {
        layout.setVisible(true);
        setTexts(layout, {{"now_level", 102127}, {"txt_use", 172008}});
        showSoldier(layout.find("Panel_left"), code);
        // There is no next level to compare with, and returning here leaves btn_now and btn_use
        // without a tap.
        if (isTopLevel(code)) {
            layout.find("Panel_right").remove();
            layout.find("Panel_NeedRes").remove();
            return;
        }
        showSoldier(layout.find("Panel_right"), code + 1);
        // Set before the range is, so that a change of the count caused by the range is shown as
        // well.
        count.onChange = [this, each](int64_t count) {
            // Read afresh from the cost of one each time, since the next line multiplies in place:
            // 50 food for each of 200 makes 10,000. A kept copy would grow with every change.
            Costs needed = read<Costs>(each);
            eachField(needed, [count](auto, int64_t& amount) { amount *= count; });
            costs.show(needed);
            // Kept for btn_use, which decides by it whether resources are short.
            missing = missingOf(needed);
            // At 3 seconds each, 200 soldiers take 600. The gold covers this time as well as the
            // missing resources.
            const int64_t seconds = each["time"].num() * count;
            setTexts(layout, {{"txt_time", clockText(seconds)},
                                 {"text_gold", number_format(GoldProxy::calculateTotalGold(seconds, missing))}});
        };
        keep(*this, [this] { chooseOf(layout, count, armsProxy.getArmsHave(code)); });
        setTaps(layout, {
                            {"btn_now", [this] { send(true, true); }},
                            {"btn_use",
                                [this] {
                                    // If nothing is missing the order goes out without gold.
                                    // Otherwise the popup shows what is short, and its callback
                                    // orders with gold.
                                    if (missing.empty()) return send(false, false);
                                    cls::PopupLackResource.show(
                                        Lack{missing, 102177, 102276}, on(this, [this] { send(false, true); }));
                                }},
                        });
    }

    void send(bool isNow, bool usingGold) {
        if (!count.count()) return;
        Alert::showLoading();
        Request::send("CS_UPGRADE_ARMY",
            {{"code", code}, {"num", count.count()}, {"isNow", int(isNow)}, {"usingGold", int(usingGold)}},
            {.success =
                    [](const Value& reply) {
                        applyReply(reply);
                        fire(notice::REFRESH_TROOPS_DETAILS, {{"buildingInfo", reply["buildingInfo"]}});
                    },
                .screen = on(this, [this](const Value& reply) {
                    // Must be asked before close(), while the popup still has its parent. If
                    // something else is in front, the player is not taken to the city.
                    const bool isInFront = parent() == director().running();
                    close();
                    // The city shows the hall that is at it.
                    if (!fromTraining && isInFront)
                        openCity({.site = int(reply["buildingInfo"]["location"].num(noSite))});
                })});
    }

    const int code;
    const bool fromTraining;
    CountChooser& count;
    CostRow& costs;
    std::map<int, int64_t> missing;
};

// Sends wounded soldiers away. Unlike the popup for healthy ones it allows a count of 0, and then
// disables the button.
class PopupHealDismiss : public FormPopup {
public:
    explicit PopupHealDismiss(int code)
        : FormPopup("layout/Layer_HealDismiss.csb"), code(code), count(layout.find("count").add<CountChooser>()) {
        setTexts(layout, {{"text_info", text(102377, text(config::tempArms[code].name))}, {"btn_dismiss", 102135}});
        count.onChange = [this](int64_t count) { layout.find<Button>("btn_dismiss").setEnabled(count > 0); };
        count.setRange({.least = 0, .most = 0});
        keep(*this, [this] {
            // Stays 0 if none of this kind are wounded any more, which leaves nothing to choose.
            int64_t wounded = 0;
            for (auto& troops : proxy::healProxy.wounded)
                if (troops.armsCode == this->code) wounded = troops.num;
            chooseOf(layout, count, wounded, 0);
        });
        setTaps(layout,
            {{"btn_dismiss", [this] {
                  Alert::ask({.words = text(102376), .button = text(102135), .isGrave = true, .then = on(this, [this] {
                                  dismiss();
                              })});
              }}});
    }

private:
    // Closes without waiting for the answer. The count is already in the message by then, and
    // applyReply needs nothing of the popup.
    void dismiss() {
        Request::send("Building_Firstaid_Fire", {{"code", code}, {"num", count.count()}}, {.success = applyReply});
        close();
    }

    const int code;
    CountChooser& count;
};

// The chain stops at the first that gives false, and those after it would then not be registered.
const bool opened =
    cls::PopupAlert_ArmyInfo.opens<PopupAlert_ArmyInfo>() && cls::PopupAlert_ArmyFired.opens<PopupAlert_ArmyFired>() &&
    cls::PopupAlert_ArmyUpgrade.opens<PopupAlert_ArmyUpgrade>() && cls::PopupHealDismiss.opens<PopupHealDismiss>();
}  // namespace
