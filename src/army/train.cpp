// Orders soldiers from a training hall, or traps from the trap workshop.
#include "army/soldiers.h"
#include "army/traintouch.h"
#include "engine/notice.h"
#include "engine/place.h"
#include "link/request.h"
#include "model/army.h"
#include "model/buff.h"
#include "model/building.h"
#include "model/global.h"
#include "model/gold.h"
#include "model/notices.h"
#include "model/system.h"
#include "model/user.h"
#include "rules/training.h"
#include "ui/cells/atonce.h"
#include "ui/cells/costs.h"
#include "ui/cells/count.h"
#include "ui/cells/countdown.h"
#include "ui/colors.h"
#include "ui/doors/army.h"
#include "ui/doors/popups.h"
#include "ui/effects/effects.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/speedup.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::buildingProxy, proxy::trainProxy, proxy::userProxy;

namespace {
training::Tents tents() { return buildingProxy.levelsOf(building::tent); }

// The position in this list is also the position in the strip. It is compared with the number of
// open tiers and used as an index into openArms, so the order of the table's rows matters.
std::vector<int> codesOf(int buildingCode) {
    std::vector<int> codes;
    for (auto& row : config::tempArms)
        if (row.buildingCode == buildingCode) codes.push_back(row.code);
    return codes;
}

// One screen for a hall, in one of three states: the chosen kind is locked, the hall is busy, or
// an order can be made. A choice in the strip sets the range of the count, and the count sets
// costs, time and gold, which the buttons then use.
class NodeTrain : public ScreenLayer {
public:
    // Members are set up in the order of their declaration: codes has to come before strip, which
    // is built from it.
    NodeTrain(int site, std::string message, std::function<void(const Value&)> ordered, int asked)
        : ScreenLayer("layout/Train.csb", text(rowOf(site).name)),
          site(site),
          codes(codesOf(hall(site).code)),
          message(std::move(message)),
          ordered(std::move(ordered)),
          count(layout.find("count").add<CountChooser>()),
          costs(layout.find("costs").add<CostRow>()),
          strip(layout.find("strip").add<NodeTrainTouch>(codes, openLevels(), [this] { select(); })) {
        // Set before strip.select() below, so that the first choice already has a handler for its
        // count.
        count.onChange = [this](int64_t) { showCosts(); };
        setTaps(layout, {{"btn_train", [this] { train(); }, "sound23"}, {"btn_trainNow", [this] { trainNow(); }},
                            {"btn_speedUp", [this] { speedUp(); }},
                            {"btn_help", [this] { cls::PopupAlert_ArmyInfo.show(arms().code, codes, true); }}});
        // Below its name it stands beside the figures. The higher the window, the larger it is: at first its upper
        // quarter is still beside them, then all of it below.
        auto& army = layout.find("img_army");
        const float room = layout.find("stage").size().height - army.position().y, below = room - 300;
        const float height = std::max(std::min(room - 96, 336.f), std::min(below / 0.75f, 440.f));
        // With a room of 800, below is 500 and height 440: a trap is drawn 440 high, a soldier
        // 500.
        army.setScale((makesTraps() ? height : std::max(height, below)) / army.size().height);
        if (makesTraps()) setTexts(layout, {{"txt_train", MAKE}, {"txt_trainNow", MAKE_NOW}});
        strip.setPlacement({{.size = Length{0, 1}}, {.size = Length{0, 1}}});
        strip.select(firstChoice(asked));
        keep(*this, [this] {
            if (codes.empty()) return close();  // nobody is trained there
            refresh();
            showCosts();
        });
    }
    void left() override { fire(notice::GO_BACK); }

private:
    enum Label { TRAIN = 102276, TRAIN_NOW = 102132, MAKE = 102277, MAKE_NOW = 102129 };

    // Looked up anew at each call, so the status is the present one even after a reply has changed
    // it. A site without a building gives an empty record instead of null. It is static so that
    // the reply to an order can use it without the screen.
    static const Building& hall(int site) {
        static const Building none{};
        auto* record = buildingProxy.getBuilding(site);
        return record ? *record : none;
    }
    bool makesTraps() const { return hall(site).code == building::trapWorkshop; }
    static const BuildingRow& rowOf(int site) { return config::tempBuilding[hall(site).code]; }
    int openLevels() const { return rowOf(site).openTiers(hall(site).level); }
    // Needs a kind to be selected, so codes must not be empty.
    const ArmsRow& arms() const { return config::tempArms[codes[size_t(strip.selected())]]; }

    // The best that are open, or those that a mission asks for.
    int firstChoice(int asked) const {
        const int best = openLevels() - 1;
        if (!asked) return best;
        // 1 to 3 and everything from 10 on lead to position 0, 4 to 6 to position 3, 7 to 9 to
        // position 6, but never beyond the best open one. Asked for 5 with two tiers open, it
        // chooses position 1.
        return std::min(best, asked < 4 || asked >= 10 ? 0 : asked < 7 ? 3 : 6);
    }

    void select() {
        int64_t most = training::most(arms(), tents(), buffOf);
        // If the wall holds 100 and 120 traps stand there, the room is -20, and the clamp makes
        // that 0.
        if (isTrap(arms().code)) most = std::clamp<int64_t>(trapRoom(), 0, most);
        count.setRange({.most = most, .roundsUp = true});
        // Starts with the largest order possible.
        count.setCount(most);
        refresh();
    }

    // The wall holds only so many.
    static int64_t trapRoom() { return buildingProxy.getTrapCapacity() - proxy::armsProxy.getAvailableTrapsTotalNum(); }

    void refresh() {
        const ArmsRow& row = arms();
        showSoldier(layout.find("stage"), row.code);
        constexpr float MOST_HP = 32, MOST_RANGE = 10;
        progressTo(layout.find<Bar>("bar_hp"), 100 * float(row.hp) / MOST_HP, 20);
        progressTo(layout.find<Bar>("bar_range"), 100 * float(row.range) / MOST_RANGE, 20);
        setTexts(layout, {{"txt_description", row.des.id},
                             {"txt_owned", text(104907, number_format(proxy::armsProxy.getArmsHave(row.code)))}});

        const Building& at = hall(site);
        const bool isOpen = strip.selected() < openLevels(), isBusy = at.status == building::working;
        // Exactly one of the three panels is visible. The lock goes before the work, so a locked
        // kind shows its lock even while the hall is busy.
        layout.find("panel_lock").setVisible(!isOpen);
        layout.find("panel_busy").setVisible(isOpen && isBusy);
        layout.find("panel_train").setVisible(isOpen && !isBusy);
        if (!isOpen) showLock();
        else if (isBusy) showWork(at);
    }

    void showLock() {
        const auto& openings = rowOf(site).openArms;
        const size_t index = size_t(strip.selected());
        // A kind without an entry in the table is said to open at the top level.
        const int level = index < openings.size() ? openings[index].level : topLevel;
        setTexts(layout, {{"txt_lock", text(102119, text(rowOf(site).name), level)}});
    }

    void showWork(const Building& at) {
        const bool traps = makesTraps();
        // The workshop keeps its batch in other fields of the building than the halls do.
        const int code = traps ? at.productId : at.trainningCode, made = traps ? at.productNum : at.trainningNum;
        setTexts(layout, {{"txt_busy", batchOf(code, made)}});
        const TimeLeft left = buildingProxy.getTimeLeft(at);
        // The start is reckoned back from the end: at 1000 with 40 of 100 seconds left, it ends at
        // 1040 and began at 940, so the bar counts from there and not from the opening of the
        // screen.
        const int64_t end = proxy::now() + left.seconds;
        // What was made waits at the building.
        countdown(layout.find<Text>("text_left"), {.end = end,
                                                      .begin = end - left.total,
                                                      .bar = &layout.find<Bar>("bar_time"),
                                                      .write =
                                                          [this](int64_t seconds) {
                                                              // The price is written along with the clock, so it
                                                              // follows the time that is left.
                                                              setTexts(layout, {{"text_speedUpGold", price(seconds)}});
                                                              return clockText(seconds);
                                                          },
                                                      .ended = [this] { close(); }});
    }
    static std::string batchOf(int code, int64_t count) {
        return fmt::format("{} × {}", text(config::tempArms[code].name), number_format(count));
    }
    static std::string price(int64_t seconds) { return number_format(GoldProxy::calculateGold(seconds)); }

    // Also leaves missing and gold behind for train() and trainNow(), so it has to run after each
    // change of kind or count.
    void showCosts() {
        const ArmsRow& row = arms();
        const int64_t n = count.count();
        const Costs needed{row.food * n, row.wood * n, row.iron * n, row.silver * n};
        costs.show(needed);
        missing = missingOf(needed);

        const int64_t seconds = training::seconds(row, n, tents(), buffOf);
        gold = GoldProxy::calculateTotalGold(seconds, missing);
        setTexts(layout, {{"text_time", clockText(seconds)}, {"text_gold", number_format(gold)}});
        // Red only warns: the button stays usable when the gold is not enough.
        layout.find<Text>("text_gold").setColor(gold > userProxy.stock(resource::gold) ? COLOR_LIGHT_RED : COLOR_WHITE);
        enableButtons();
    }

    void train() {
        if (missing.empty()) return send(false, false);
        cls::PopupLackResource.show(
            Lack{missing, 102177, makesTraps() ? MAKE : TRAIN}, on(this, [this] { send(false, true); }));
    }

    // The price passed on is the one on the screen. It includes missing resources, so the order is
    // sent as using gold too.
    void trainNow() {
        atOnce.tapped(batchOf(arms().code, count.count()), makesTraps() ? MAKE_NOW : TRAIN_NOW, gold,
            on(this, [this] { send(true, true); }));
    }

    // Success works on copies of the site, code and count, so the reply can be booked without the
    // screen; what touches the screen goes through on(this, ...).
    void send(bool isNow, bool usingGold) {
        isSending = true;
        enableButtons();
        Request::send(message,
            {{"id", hall(site).id}, {"armyCode", arms().code}, {"num", count.count()}, {"isNow", int(isNow)},
                {"usingGold", int(usingGold)}},
            {.success =
                    [site = site, isNow, code = arms().code, num = count.count(), ordered = ordered](
                        const Value& reply) {
                        applyReply(reply);
                        if (ordered) ordered(reply);
                        // Read after applyReply(), which brings the hall's new status. Soldiers
                        // are welcomed only if they were ordered at once and the hall is no longer
                        // at work.
                        if (isNow && hall(site).status != building::working) welcome(site, code, num);
                    },
                .screen = on(this, [this](const Value&) { close(); }),
                .finished = on(this, [this] { sent(); })});
    }

    // Traps get the message alone, without the notice that training has finished.
    static void welcome(int site, int code, int64_t num) {
        Toast::show(text(102117, text(config::tempArms[code].name)));
        if (!isTrap(code)) fire(notice::FINISH_TRAIN, {{"location", site}, {"trainingNum", num}});
    }

    void speedUp() {
        const Building& at = hall(site);
        const TimeLeft left = buildingProxy.getTimeLeft(at);
        // The work may have ended since the button was drawn, and then there is nothing to buy.
        if (left.seconds <= 0) return;
        isSending = true;
        enableButtons();
        speedup::buy(at.id, left.speedUp, GoldProxy::calculateGold(left.seconds), {},
            {.screen = on(this, [this](const Value&) { close(); }), .finished = on(this, [this] { sent(); })});
    }

    // Runs when a request is finished, so the buttons come back if the screen stays open.
    void sent() {
        isSending = false;
        enableButtons();
    }

    void enableButtons() {
        const bool hasCount = count.count() > 0;
        for (auto [name, isPossible] :
            {std::pair{"btn_train", hasCount}, {"btn_trainNow", hasCount}, {"btn_speedUp", true}}) {
            auto& button = layout.find<Button>(name);
            // While a request is under way no button takes a tap, which prevents a second order.
            // They stay bright meanwhile; only a count of 0 dims the two that order.
            button.setEnabled(isPossible && !isSending);
            button.setBright(isPossible);
        }
    }

    const int site;
    const std::vector<int> codes;
    const std::string message;
    const std::function<void(const Value&)> ordered;
    CountChooser& count;
    CostRow& costs;
    NodeTrainTouch& strip;
    // What the present order lacks, by resource; empty if the stock is enough.
    std::map<int, int64_t> missing;
    int64_t gold = 0;  // for the order at once
    AtOnce atOnce;
    bool isSending = false;
};
const bool opened = cls::NodeTrain.opens<NodeTrain>();
}  // namespace
