// One research: what it brings, and what its next level takes or how long it still takes.
#include "building/college.h"
#include "building/panel.h"
#include "engine/layout.h"
#include "model/building.h"
#include "model/gold.h"
#include "model/study.h"
#include "model/user.h"
#include "rules/bonuses.h"
#include "rules/study.h"
#include "tables/war.h"
#include "ui/cells/atonce.h"
#include "ui/cells/costs.h"
#include "ui/colors.h"
#include "ui/doors/popups.h"
#include "ui/format.h"
#include "ui/keep.h"

using proxy::buildingProxy;
using proxy::studyProxy;
using proxy::userProxy;

// Shows one research in a popup and lets the player start it, speed it up or finish it at once for
// gold. Each refresh reads the level and the running study, then builds one of three bodies: the
// highest level reached, the study of this research, or the needs of its next level. The needs
// decide whether the buttons work and what gold would have to replace. Both ways of starting end
// in send, which locks the buttons until the answer is dealt with and then refreshes.
static std::string valueAt(const ResearchRow& row, int level) {
    if (row.buff.empty()) return "";
    return config::tempBuffList[row.buff.front().buff].written(bonuses::ofStudy(row.code, level).value, AS_NEEDED);
}

void showResearch(const Node& popup, int code) {
    auto& row = config::tempCollegeBuff[code];
    const int level = studyProxy.getSkillLevel(code);
    popup.find<Image>("head").setPicture("icon/" + row.icon + ".png");
    // Level 3 of 10 fills the bar to 30.
    popup.find<Bar>("loadingbar").setPercent(100 * float(level) / float(row.maxLv));
    setTexts(
        popup, {{"title", row.name.id}, {"description", row.description.id}, {"levelText", shareText(level, row.maxLv)},
                   {"beforeLevel", text(105455) + ": " + valueAt(row, level)},
                   {"nextLevel", level >= row.maxLv ? "" : text(105456) + ": " + valueAt(row, level + 1)}});
}

static constexpr std::string_view FILE_NAME = "layout/Layer_SkillInfo.csb";

static std::string nameOf(int code) { return text(config::tempCollegeBuff[code].name); }

static void showPrice(const Node& in, int64_t gold) {
    auto& label = in.find<Text>("needGold");
    label.setText(number_format(gold));
    // Red only when the price is above the stock; gold that just suffices stays white.
    label.setColor(gold > userProxy.stock(resource::gold) ? COLOR_LIGHT_RED : COLOR_WHITE);
}

namespace {
class LayerSkillInfo : public FormPopup {
public:
    explicit LayerSkillInfo(int code) : FormPopup(FILE_NAME), row(config::tempCollegeBuff[code]) {
        lack.info = 102314, lack.title = 121994;
        keep(*this, [this] { refresh(); });
    }

private:
    void refresh() {
        // Comes first, because the choice below and showNeeds both work with this level.
        level = studyProxy.getSkillLevel(row.code);
        const int studied = studyProxy.getSkillOnUpgrade().code;
        showResearch(layout, row.code);
        // The old part goes with its buttons and labels, so nodes found in it must not be kept
        // beyond a refresh.
        body.removeChildren();
        if (level >= row.maxLv) addPart("highest");
        else if (studied == row.code) showStudy();
        else showNeeds(studied);
    }

    Node& addPart(std::string_view name) { return body.add(Layout::loadPart(FILE_NAME, name)); }

    // --- While it is studied

    void showStudy() {
        Node& part = addPart("studying");
        Countdown time = studyTime();
        time.bar = &part.find<Bar>("loadingbarLevelUp");
        time.write = [&part](int64_t left) {
            // The price is worked out anew from the time left, so it follows the clock while the
            // popup is open.
            showPrice(part, GoldProxy::calculateGold(left));
            return clockText(left);
        };
        countdown(part.find<Text>("upgradeTime"), time);
        setTaps(part, {{"btn_speedUp", [this] { speedUp(); }},
                          {"btn_speedUp_usetools", [this] {
                               cls::PopupSpeedUpGoods.show(buildingProxy.getBuildingByCode(building::college)->id);
                               close();
                           }}});
    }

    void speedUp() {
        // The popup closes through this callback, not on the tap.
        speedUpStudy(on(this, [this] { close(); }));
    }

    // --- Before

    void showNeeds(int studied) {
        Node& part = addPart("needs");
        auto& list = part.find<ListView>("listView");
        const int next = level + 1;
        // Starts as true on each refresh, and the conditions below can only take it away.
        isPossible = true;
        isStudying = studied;
        // A running study is shown but isn't counted as a condition, so it blocks the normal start
        // and leaves the immediate one open.
        if (studied) addStudied(list, studied);
        const int college = study::collegeLevel(row.code, next);
        addCondition(list, {.icon = "icon/small_403000_icon1.png",
                               .text = levelText(text(102003), college),
                               .isMet = buildingProxy.getLevel(building::college) >= college});
        for (int needed : row.relationScience)
            addCondition(list, {.icon = "icon/small_book_icon1.png",
                                   .text = levelText(nameOf(needed), 1),
                                   .isMet = studyProxy.getSkillLevel(needed) > 0});
        // Missing resources don't touch isPossible either. They go into lack, because gold can
        // replace them.
        const Costs costs = studyProxy.getCosts(row.code);
        addCosts(list, costs, true);
        fitRows(list, 472);  // seven
        lack.resources = missingOf(costs);

        const int64_t seconds = studyProxy.getSeconds(row.code);
        setTexts(part, {{"needTime", clockText(seconds)}});
        // One price for the whole time and for the resources that are missing.
        const int64_t gold = GoldProxy::calculateTotalGold(seconds, lack.resources);
        showPrice(part, gold);
        setTaps(part, {
                          {"build", [this] { begin(); }},
                          {"buildNow",
                              [this, gold] {
                                  atOnce.tapped(text(row.name), 102102, gold, on(this, [this] { send(true, true); }));
                              }},
                      });
        // Has to follow the conditions, since only now is isPossible final and only now do the new
        // buttons exist.
        enableButtons();
    }

    void addStudied(ListView& list, int studied) {
        Need need{.icon = "icon/small_time_icon1.png", .text = text(102273, nameOf(studied)), .button = 104903};
        need.go = [this] { speedUp(); };
        auto& busy = list.addRow<NeedRow>(need);
        busy.find("mark").remove();
        countdown(busy.find<Text>("txt_amount"), studyTime());
    }

    void addCondition(ListView& list, const Need& need) {
        list.addRow<NeedRow>(need);
        // One unmet need is enough, and a later one that is met doesn't undo it.
        isPossible = isPossible && need.isMet;
    }

    // With nothing missing the study is sent without gold. Otherwise the popup for the lack comes
    // first, and its callback sends with usingGold set; the study takes its normal time both ways.
    void begin() {
        if (lack.resources.empty()) send(false, false);
        else cls::PopupLackResource.show(lack, on(this, [this] { send(false, true); }));
    }

    void send(bool isNow, bool usingGold) {
        // Stops a second order for as long as the first has no answer.
        if (isSending) return;
        isSending = true;
        enableButtons();
        // The flags travel as 0 or 1. After a normal start the popup closes; after an immediate
        // one it stays, and refresh shows the level reached.
        sendStudy({{"code", row.code}, {"isNow", int(isNow)}, {"usingGold", int(usingGold)}},
            {.screen = on(this, [this, isNow](const Value&) { isNow ? atOnce.rest() : close(); }),
                .finished = on(this, [this] {
                    // Must be cleared before the refresh, which builds new buttons and would
                    // otherwise disable them again.
                    isSending = false;
                    refresh();  // a refusal tells what the player really has
                })});
    }

    void enableButtons() {
        enable("build", isPossible && !isStudying);
        enable("buildNow", isPossible);  // also beside a study that runs
    }

    void enable(std::string_view name, bool can) {
        // Only the needs have these buttons. The answer may find another part in the body, so a
        // missing button is no error.
        auto* button = body.seek<Button>(name);
        if (!button) return;
        // While an order is under way the button takes no taps but keeps its brightness; it goes
        // dim only when the research can't be started that way.
        button->setEnabled(can && !isSending);
        button->setBright(can);
    }

    const ResearchRow& row;
    Node& body = layout.find("body");
    int level = 0;
    Lack lack;
    AtOnce atOnce;
    bool isPossible = false, isStudying = false, isSending = false;
};
const bool opened = cls::LayerSkillInfo.opens<LayerSkillInfo>();
}  // namespace
