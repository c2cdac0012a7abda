// The events that run or are near, one under the other; each leads to its own screen.
#include "engine/action.h"
#include "engine/listview.h"
#include "engine/timer.h"
#include "event/activity.h"
#include "event/contests.h"
#include "link/request.h"
#include "model/system.h"
#include "tables/offers.h"
#include "ui/cells/countdown.h"
#include "ui/doors/events.h"
#include "ui/doors/shop.h"
#include "ui/format.h"
#include "ui/outside.h"
#include "ui/screen.h"

using proxy::systemProxy;

namespace {
// The flag is captured as a copy, since both functions run after the replies, when this call is
// long over. The popup for a running stage is also bound to the scene that runs now.
void openContest(bool ofAlliances) {
    contestOf(ofAlliances)
        .open([ofAlliances] { cls::PopupEventPrepare.show(ofAlliances); },
            on(director().running(), [ofAlliances] { cls::PopupLimitedEvent.show(ofAlliances); }));
}

// Chooses the screen by the event's code. A code that is neither in the switch nor in the ranges
// below does nothing on a tap.
void openEvent(const EventEntry& event, const Value& all) {
    switch (event.code) {
        case 30000: return cls::SceneMonthlyPackage.push();
        case 40000: return cls::SceneDailyReward.push();
        case 40001: cls::Layer_New_archon.show(int(toNumber(event.des4))); return;
        case 40002: cls::LayerNewAlliance.show(int(toNumber(event.des4))); return;
        case 40003: cls::LayerNewCastle.show(); return;
        case 40004: cls::LayerNewFlower.show(int(toNumber(event.des4))); return;
        case 40005: cls::TrialLayer.show(); return;
        case 50000: return openContest(false);
        case 60000: return openContest(true);
        // This must come before the test for 90000 to 99999, which would otherwise send 90023 to
        // TrialLayer.
        case 90023: return cls::SceneRecharge.push();
        default: break;
    }
    if (event.code == 70000 || event.code == 80000 || (event.code >= 90000 && event.code < 100000))
        cls::TrialLayer.show(event.code, all);
}

class SceneDailyActivity : public Screen {
public:
    SceneDailyActivity() : Screen("layout/Layer_DailyActivity.csb", 133000), list(layout.find<ListView>("list")) {
        // The table's own rows are shown at once; the reply then fills the list anew with the
        // server's events among them.
        fill({});
        load();
    }

private:
    // Also runs on each renewal. The stages of the two contests are asked for apart from the list,
    // and their answers go to the shared contest states that showState() reads.
    void load() {
        for (bool ofAlliances : {false, true}) contestOf(ofAlliances).follow();
        Request::send(
            "CS_GET_ACTIVITY_INFO", {}, {.screen = on(this, [this](const Value& reply) { fill(reply["activity"]); })});
    }

    // An event has begun, ended or come to its next stage.
    void renew() {
        constexpr double LATER = 3;  // the server's clock may be a little behind
        // Several countdowns can end at the same moment, and each asks for a renewal. While the
        // timer runs further calls are dropped, so together they cause one load.
        if (!renewal.running()) renewal = after(this, LATER, [this] { load(); });
    }

    void fill(const Value& running) {
        std::vector<EventEntry> events;
        // Rows from the table get no times, so they stay in the list at any hour and show no
        // countdown.
        for (auto& row : config::tempEventCenter)
            events.push_back(
                {.code = row.code, .name = row.name, .des1 = row.des1, .des2 = row.des2, .icon = row.icon});
        const int64_t now = proxy::now();
        for (auto [key, entry] : running.members()) {
            const auto event = read<EventEntry>(entry);
            // An event is listed from its time of preparation until its end, both bounds left out.
            // One that begins at 1000 with 200 to prepare and ends at 5000 shows from 801 to 4999.
            // An event whose prepareTime is 0 is left out.
            if (event.prepareTime && event.beginTime - event.prepareTime < now && now < event.endTime)
                events.push_back(event);
        }
        // A stable sort keeps events of equal code in the order they were added: the table's
        // before the server's.
        std::ranges::stable_sort(events, {}, &EventEntry::code);
        list.refill([&] {
            for (auto& event : events) add(event, running);
        });
    }

    void add(const EventEntry& event, const Value& all) {
        Node& row = list.addRow<FormNode>("layout/Node_DailyActivity_Item.csb");
        row.setName(fmt::format("event_{}", event.code));
        updateImgFromCDN(row.find<Image>("img_icon"), "ui/" + event.icon + ".png");
        setTexts(row, {{"txt_name", event.name}, {"txt_about", event.des1 ? text(event.des1) : ""}});
        showState(row.find<Text>("txt_state"), event);
        // Both times must be set for the clock to show. When it runs out, the whole list is asked
        // for again.
        const bool isTimed = event.beginTime && event.endTime;
        row.find("time").setVisible(isTimed);
        row.find("img_hourglass").run(forever(rotateBy(5, 360)));
        if (isTimed) countdown(row.find<Text>("txt_time"), {.end = event.endTime, .asks = [this] { renew(); }});
        // The event and the reply are captured as copies: `events` is local to fill() and gone by
        // the time of a tap.
        press(row, {.scale = 0.97f, .slack = 20, .within = Weak<Node>(&list)}, [event, all] { openEvent(event, all); });
    }

    // A contest with des2 follows its own state, whatever the entry's times say. Other events
    // count down to their beginning if it is still ahead, and else show des2 or nothing.
    void showState(Text& label, const EventEntry& event) {
        // The pointer may be kept by the countdown, because contestOf() returns objects that last
        // as long as the program.
        const Contest* contest = nullptr;
        for (bool ofAlliances : {false, true})
            if (event.code == contestOf(ofAlliances).code) contest = &contestOf(ofAlliances);
        if (contest && event.des2)
            countdown(label, {.end = contest->state.getEventEndTime(),
                                 .write = [contest](int64_t) { return contest->timeLeft(); },
                                 .asks = [this] { renew(); }});
        else if (event.beginTime > proxy::now())
            countdown(label,
                {.end = event.beginTime, .write = [](int64_t) { return text(133003); }, .asks = [this] { renew(); }});
        else label.setText(event.des2 ? text(event.des2) : "");
    }

    ListView& list;
    Timer renewal;
};
const bool opened = cls::SceneDailyActivity.opens<SceneDailyActivity>();
}  // namespace
