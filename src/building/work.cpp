/*
 * Shows what building or raising something asks for and sends the order for it. A derived panel
 * fills a Work and passes it to show(), which lists the conditions, notes in lack what is missing
 * and sets the price for finishing at once. begin() then goes by these results: it points at a
 * busy builder, offers to prolong a hired one, offers to make up for what is lacking, or sends the
 * order. All orders leave through send(), which ends in the derived panel's begun() or done().
 */
#include "building/work.h"

#include "city/city.h"
#include "city/jobs.h"
#include "engine/place.h"
#include "link/channel.h"
#include "link/request.h"
#include "model/buff.h"
#include "model/gold.h"
#include "model/goods.h"
#include "model/system.h"
#include "model/user.h"
#include "model/worker.h"
#include "rules/day.h"
#include "tables/goods.h"
#include "ui/cells/costs.h"
#include "ui/cells/countdown.h"
#include "ui/colors.h"
#include "ui/doors/popups.h"
#include "ui/doors/shop.h"
#include "ui/dye.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/toast.h"

using proxy::buildingProxy;
using proxy::workerProxy;

static std::string nameOf(int code) { return text(config::tempBuilding[code].name); }

WorkPanel::WorkPanel(std::string_view file, const Words& title, const Names& names)
    : CityPanel(file, title),
      list(layout.find<ListView>(names.list)),
      build(layout.find<Button>(names.build)),
      now(layout.find<Button>(names.now)) {
    // A builder is free, or hired, or he has begun here though the answer was lost.
    keep(*this, [this] { refresh(); });
}

// The order matters: the rows and lack are rebuilt from nothing, and addItem() adds to lack, so
// the price can be reckoned only after it. Missing resources or items do not make the work
// impossible; begin() deals with them.
void WorkPanel::show(Work next) {
    work = std::move(next);
    list.clear();
    lack.resources = missingOf(work.costs);
    lack.items.clear();
    if (work.age) addAge();
    addBuilder();

    // Rests on the building, its status, the age and the levels needed. A busy builder is left
    // out, as begin() answers for him.
    isPossible = work.on.code && work.on.status != building::upgrading && !work.age;
    for (auto& need : work.needs) {
        // An entry without a positive level asks for nothing and gets no row.
        if (need.level <= 0) continue;
        addNeed(need);
        isPossible = isPossible && buildingProxy.getLevel(need.code) >= need.level;
    }
    if (work.item.count > 0) addItem();
    addCosts(list, work.costs);
    fitSheet(list);

    // Only the time beyond the free part is charged: of 1000 seconds with 300 free, 700 go into
    // the price.
    const auto paidTime = work.seconds - proxy::buffProxy.getBuildFreeTime();
    price = GoldProxy::calculateTotalGold(paidTime, lack.resources, lack.items);
    const bool isFree = price <= 0;
    dye(now, isFree ? "green" : "gold");
    const Length coin{isFree ? 0.f : 28};  // the word alone is in the middle
    layout.find("img_gold").setPlacement({{.size = coin}, {.size = Length{28}}});
    auto& label = layout.find<Text>("text_gold");
    label.setText(isFree ? text(115062) : number_format(price));
    // Red warns that the gold held is not enough, but the button is not switched off for it.
    label.setColor(price > proxy::userProxy.stock(resource::gold) ? COLOR_LIGHT_RED : COLOR_WHITE);
    enableButtons();
}

void WorkPanel::addAge() {
    auto& row = list.addRow<NeedRow>(Need{.icon = "icon/small_time_icon1.png", .text = text(work.age)});
    countdown(row.find<Text>("txt_amount"),
        {.end = proxy::userProxy.openNextRefreshTime, .ended = on(this, [this] { refresh(); })});
}

void WorkPanel::addBuilder() {
    // A row appears only if no builder is idle, and it names the one who is done soonest.
    auto* worker = workerProxy.hasIdleWorker() ? nullptr : workerProxy.getShortestWorker();
    if (!worker) return;
    Need need{
        .icon = "icon/small_time_icon1.png", .text = text(102273, nameOf(worker->buildingCode)), .button = 104903};
    auto* at = buildingProxy.getBuildingById(worker->buildingId);
    // The way to the speed-up is given just when the building is known and still has time to run.
    // Its id is copied, since the record may change before the tap.
    if (at && buildingProxy.getTimeLeft(*at).seconds > 0) need.go = [id = at->id] { cls::PopupSpeedUp.show(id); };
    auto& row = list.addRow<NeedRow>(need);
    row.find("mark").remove();
    countdown(row.find<Text>("txt_amount"), {.end = worker->workEndTime, .ended = on(this, [this] { refresh(); })});
    // Kept for begin(), which takes such a row as the sign that no builder is free.
    busyRow = row;
}

void WorkPanel::addNeed(const BuildingRow::Need& need) {
    list.addRow<NeedRow>(Need{.icon = fmt::format("icon/small_{}_icon1.png", need.code),
        .text = levelText(nameOf(need.code), need.level),
        .isMet = buildingProxy.getLevel(need.code) >= need.level,
        .button = 103658,
        .go = [this, need] { goTo(need); }});
}

void WorkPanel::addItem() {
    auto [code, count] = work.item;
    const int64_t held = proxy::goodsProxy.getGoodsNum(code);
    // Just the shortage is noted: with 5 asked for and 3 held, lack gets 2.
    if (held < count) lack.items[code] = count - held;
    auto& item = config::tempGoods[code];
    list.addRow<NeedRow>(Need{.icon = "goods/" + item.icon + ".png",
        .text = text(item.name),
        .isMet = held >= count,
        .amount = shareText(held, count),
        .button = 102153,
        .go = [] { cls::SceneGoods.push(1, 2); }});
}

void WorkPanel::enableButtons() {
    for (Button* button : {&build, &now}) {
        // While an order is under way the buttons are off but stay bright, so they do not seem
        // forbidden.
        button->setEnabled(isPossible && !isSending);
        button->setBright(isPossible);
    }
}

void WorkPanel::begin() {
    if (busyRow) {
        // The builder's row is the first one here. Only a row for the age could stand before it,
        // and with that one the buttons are off.
        list.showRow(0);
        busyRow->run(blink(2, 3));
    } else if (offerHire()) {
    } else if (!lack.resources.empty() || !lack.items.empty()) {
        // Agreeing there sends the order with gold allowed, as part of the costs is not in stock.
        cls::PopupLackResource.show(lack, on(this, [this] { send(false, true); }));
    } else {
        send(false, false);
    }
}

// The only free builder is the hired one, and he leaves before he would be done.
bool WorkPanel::offerHire() const {
    // Two days, the unit in which the hire is prolonged.
    constexpr int64_t TERM = 2 * day::SECONDS;
    auto *hired = workerProxy.getGoldWorker(), *own = workerProxy.getNormalWorker();
    const int64_t now = proxy::now(), seconds = work.seconds;
    // Asks only if both builders exist, the hired one is idle and the player's own is at work.
    if (!hired || !own || hired->workEndTime > now || own->workEndTime <= now) return false;
    const int64_t left = hired->exceedTime - now;
    // A hire that has run out, or that lasts as long as the work, needs no offer.
    if (left <= 0 || left >= seconds) return false;
    // Rounded up to whole terms. For work of 5 days with 1 day of hire left, 4 are missing: 2
    // terms, 4 days in the question and a price of 500.
    const int64_t terms = (seconds - left + TERM - 1) / TERM;
    submit({.question = text(102297, 2 * terms) + "\n" + text(102501) + clockText(left) + "\n" +
                        text(102502, nameOf(work.on.code) + " " + clockText(seconds)),
        .button = text(102174),
        .price = 250 * terms,
        .message = "User_Buy_Worker",
        .content = {{"num", terms}}});
    // Tells begin() that the question has been put, so the order for the building is not sent in
    // this round.
    return true;
}

void WorkPanel::send(bool atOnce, bool usingGold) {
    // A copy, because the reply may come when the panel is gone or show() has replaced work.
    const Building before = work.on;
    const bool isNew = before.level == 0;
    Value content{{"isNow", int(atOnce)}, {"usingGold", int(usingGold)}};
    // Something new has no id yet and is named by code and site; a standing building is named by
    // its id.
    content =
        isNew ? content.with("code", before.code).with("location", before.location) : content.with("id", before.id);
    isSending = true;
    enableButtons();
    Request::send(isNew ? "Building_Build" : "Building_Upgrade", content,
        {.success =
                [before, atOnce, power = proxy::userProxy.getPower()](const Value& reply) {
                    // The power was read when the order went out, so jobs::rise() gets the value
                    // from before the reply, and it gets the reply not yet applied.
                    if (atOnce) return jobs::rise(before, reply, power);
                    applyReply(reply);
                    if (City* city = City::live()) city->refreshBuilding(before.location);
                },
            .screen = on(this, [this, atOnce](const Value&) { atOnce ? done() : begun(); }),
            .error =
                [](int) {
                    // It may have been done all the same.
                    Toast::show(text(101202));
                    Request::loginAgain();
                },
            .finished = on(this, [this] {
                // Cleared first, because enableButtons() reads it.
                isSending = false;
                enableButtons();
            })});
}
