/*
 * Builds the frame that all panels share, a head with picture, rules and times above a room for
 * the panel's own layout, and keeps the register that leads from an entry's code to its panel. A
 * claim row carries its order along: a tap sends the request, the reply brings the goods to the
 * player, and then the row is marked as taken and the badges count anew. Panels enter the register
 * through static objects in their own files, and a lookup takes the narrowest range that holds the
 * code.
 */
#include "activity/panel.h"

#include "activity/tasks.h"
#include "engine/layout.h"
#include "engine/listview.h"
#include "engine/notice.h"
#include "engine/place.h"
#include "model/notices.h"
#include "ui/cells/countdown.h"
#include "ui/effects/winnings.h"
#include "ui/format.h"
#include "ui/outside.h"
#include "ui/popups/alert.h"

static constexpr Placement WHOLE{{.size = Length{0, 1}}, {.size = Length{0, 1}}};

static Node& fillWith(Node& room, std::unique_ptr<Node> layout) {
    layout->setPlacement(WHOLE);
    return room.add(std::move(layout));
}

// The order of the members matters: `head` adds the frame to this node, and only then can `layout`
// find the "room" in it.
ActivityPanel::ActivityPanel(Activity& activity, std::string_view file, const Words& rules)
    : activity(activity),
      head(fillWith(*this, Layout::loadPart("layout/Activities.csb", "panel")).find("head")),
      layout(fillWith(find("room"), Layout::loadScene(file))) {
    setPlacement(WHOLE);
    updateImgFromCDN(head.find<Image>("img_head"), activity.iconbig);
    head.find("btn_help").setVisible(!rules.text.empty());
    setTaps(head, {{"btn_help", [rules = rules.text] { Alert::showAddHelp(rules); }}});
    showTimes(activity.beginTime, activity.endTime);
}

// An empty node above the layout catches the taps, and the faded layout shows that it is closed.
void ActivityPanel::coverUntilBegin() {
    if (activity.beginTime <= proxy::now()) return;
    Node& cover = find("room").add(std::make_unique<Node>(), 100);
    cover.setPlacement(WHOLE);
    press(cover, {.darkens = false, .sound = ""}, {});
    layout.setOpacity(150);
}

// With begin 100, next 150 and end 200, the countdown runs to 100 at time 50 and to 150 at time
// 120; without `next` it would run to 200. An end of 0 hides the times.
void ActivityPanel::showTimes(int64_t begin, int64_t end, int64_t next) {
    head.find("times").setVisible(end > 0);
    if (end <= 0) return;
    setTexts(head, {{"txt_dates", begin > 0 ? SystemProxy::formatDates(begin, end) : SystemProxy::formatDate2(end)}});
    const bool isAhead = begin > proxy::now();
    Countdown time{.end = isAhead ? begin : next ? next : end};
    if (isAhead) time.write = [](int64_t left) { return text(105855, clockText(left)); };
    // A time already past gets no callback, so a panel built after it doesn't report the turn once
    // more.
    if (time.end > proxy::now()) time.ended = activity.turned;
    countdown(head.find<Text>("txt_time"), std::move(time));
}

// The row is added empty first, because the claim's action needs its address. That action replaces
// any the caller set, and it copies the order, which is often a temporary.
ClaimRow& ActivityPanel::addClaim(Claim claim, const Order& order) {
    auto& row = layout.find<ListView>("list").addRow<ClaimRow>();
    if (claim.rewards.empty()) claim.rewards = itemsOf(order.reward);
    claim.claim = [order, &row] {
        submit({.message = order.message,
            .content = order.content,
            .success =
                [order](const Value& reply) {
                    // The goods are booked apart from the row, whose own part below is bound to
                    // it.
                    collectReward(order.reward, reply);
                    if (order.success) order.success();
                },
            .screen = on(&row, [order, &row](const Value&) {
                showWinnings(itemsOf(order.reward));
                row.showTaken();
                if (order.taken) order.taken();
                countAnew();
            })});
    };
    row.show(claim);
    return row;
}

void ActivityPanel::countAnew() { fire(notice::DISMISS_ACTIVITY); }

// Built at first use, since the panels' static objects in different files are constructed in no
// fixed order.
static auto& panels() {
    static std::vector<const PanelCodes*> all;
    return all;
}

// Only the address is kept, so these objects have to last as long as the program, as those at
// namespace scope do.
PanelCodes::PanelCodes(int first, int last, decltype(build) build, decltype(count) count)
    : build(build), count(count), first(first), last(last) {
    panels().push_back(this);
}

// Code 90029 lies both in 90000 to 99999 and in a range of its own, and the latter wins. Between
// ranges of equal width the one registered first stays.
const PanelCodes* PanelCodes::find(int code) {
    const PanelCodes* found = nullptr;
    for (auto* each : panels())
        if (each->first <= code && code <= each->last &&
            (!found || each->last - each->first < found->last - found->first))
            found = each;
    return found;
}
