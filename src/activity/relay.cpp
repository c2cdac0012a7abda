// Three days in a row on which the player buys gold, each with its reward, and a box for the whole run.
#include "activity/panel.h"
#include "activity/tasks.h"
#include "engine/bars.h"
#include "engine/listview.h"
#include "link/request.h"
#include "model/notices.h"
#include "tables/offers.h"
#include "tables/resources.h"
#include "ui/doors/events.h"
#include "ui/doors/shop.h"
#include "ui/effects/winnings.h"
#include "ui/format.h"
#include "ui/keep.h"

static void openShop() { cls::SceneShop.push(); }

namespace {
class Relay : public ActivityPanel {
public:
    explicit Relay(Activity& activity) : ActivityPanel(activity, "layout/Relay.csb", 122721) {
        setTaps(layout, {{"btn_box", [this] { openBox(); }}});
        coverUntilBegin();
        // Some may have been bought, or a new day has come.
        keep(*this, {resource::gold.changed, notice::LOGGED_IN_AGAIN}, [this] { load(); });
    }

    // The entry itself doesn't hold the states, so the server is asked and the number comes later;
    // `show` is copied to last until then. Only the days count, not the box.
    static void count(const Activity&, const ShowCount& show) {
        Request::send(INFO, {}, {.screen = [show](const Value& reply) {
            int ready = 0;
            for (Value day : reply["states"]) ready += day["state"].num() == Claim::Ready;
            show(ready);
        }});
    }

private:
    static constexpr const char* INFO = "CS_GET_CONTINUOUS_RECHARGE_INFO";
    // BOX is the box's row in the table and its place in "weekRecords", counted from 1; CLAIM_BOX
    // is the index by which the server knows it when it is claimed.
    static constexpr int DAYS = 3, BOX = 4, CLAIM_BOX = 6;

    void load() {
        Request::send(INFO, {}, {.screen = on(this, [this](const Value& reply) {
            info = reply;
            show();
        })});
    }

    // Runs after each reply, so the list is refilled rather than added to. Two days of three fill
    // the bar to about 67.
    void show() {
        const int64_t days = info["continueNum"].num();
        layout.find<Bar>("bar_days").setPercent(100 * float(days) / DAYS);
        setTexts(layout, {{"txt_days", shareText(days, DAYS)}});
        layout.find<ListView>("list").refill([this] {
            bool isAhead = false;  // days after today have no button yet
            for (int day = 1; day <= DAYS; ++day) {
                addDay(day, isAhead);
                // Set after the row is added, so today still has its button: if today is day 2,
                // days 1 and 2 can lead to the shop and day 3 can't.
                isAhead |= info["states"][day - 1]["isToday"].num() == 1;
            }
        });
    }

    void addDay(int day, bool isAhead) {
        auto& row = config::tempRechargeRelay[day];
        const Value record = info["states"][day - 1];
        // A state outside the known ones is drawn to the nearest, so the row always has one it can
        // show.
        const auto state = Claim::State(std::clamp<int64_t>(record["state"].num(), Claim::Open, Claim::Taken));
        // Today's gold is a running sum with a field of its own; the other days have theirs in a
        // list that counts from 0.
        const int64_t bought = record["isToday"].num() == 1 ? info["todayNum"].num() : info["okGolds"][day - 1].num();
        Claim claim{.title = text(122729, day, row.gold),
            .progress = state == Claim::Taken ? text(115835) : progressOf(bought, row.gold),
            .rewards = itemsOf(row.content),
            .state = state,
            .claim = [this, day] { send(day); }};
        // Without `go` the row of a day to come offers no way to the shop.
        if (!isAhead) claim.go = openShop, claim.goTitle = text(4307005);
        layout.find<ListView>("list").addRow<ClaimRow>(claim);
    }

    void openBox() {
        // Taken is asked first, because a full run stays full after the box has been claimed.
        const bool isTaken = info["weekRecords"][BOX - 1].num() == Claim::Taken,
                   isFull = info["continueNum"].num() >= DAYS;
        cls::PopupCommonReward.show(Claim{.title = text(102139),
            .rewards = itemsOf(config::tempRechargeRelay[BOX].content),
            .state = isTaken  ? Claim::Taken
                     : isFull ? Claim::Ready
                              : Claim::Open,
            .claim = on(this, [this] { send(CLAIM_BOX); }),
            .go = openShop,
            .goTitle = text(4307005)});
    }

    // The bag follows by itself: the server pushes it.
    void send(int index) {
        submit({.message = "CS_GET_CONTINUOUS_RECHARGE_REWARD",
            .content = {{"index", index}},
            .screen = on(this, [this](const Value& reply) {
                // The reply brings only the states and the box's records, so these two are
                // replaced and the days and sums of the last load stay. show() must come after it,
                // as it reads `info`.
                info = info.with("states", reply["states"]).with("weekRecords", reply["weekRecords"]);
                showWinnings(itemsOf(reply["rewards"]));
                show();
                countAnew();
            })});
    }

    // The last reply of the server, changed in part after a claim; the list, the bar and the box
    // all read from it.
    Value info;
};
const PanelFor<Relay> code(90029);
}  // namespace
