// The VIP level: what it brings, what the next one would, and the packages that come with each.
#include "engine/action.h"
#include "engine/bars.h"
#include "engine/layout.h"
#include "engine/listview.h"
#include "engine/place.h"
#include "link/plugin.h"
#include "model/shop.h"
#include "model/user.h"
#include "tables/bonuses.h"
#include "tables/war.h"
#include "ui/cells/carousel.h"
#include "ui/cells/countdown.h"
#include "ui/cells/packages.h"
#include "ui/colors.h"
#include "ui/doors/shop.h"
#include "ui/dye.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/purchase.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::userProxy;

static constexpr auto FILE_NAME = "layout/Scene_VIP.csb";

static std::string written(int buff, double value) {  // "+4%", "10 min" or "+1"
    return (buff == buff::freeMinutes ? "" : "+") + config::tempBuffList[buff].written(value, AS_NEEDED);
}

namespace {
// The carousel's current page is the only record of the level looked at: page 0 compares level 1
// with 2. Turning redraws just the page's captions and packages, while refresh() also covers
// points and time.
class SceneVIP : public Screen {
public:
    SceneVIP()
        : Screen(FILE_NAME, "VIP", {.closesAll = true, .help = text(103031) + "\n\n" + text(103032)}),
          pages(layout.find("pages").add<Carousel>(size_t(last()), [](int page) { return comparison(page + 1); })) {
        pages.setEndless(false);
        pages.show(own() - 1);
        // Set after the first show(), so only later turns arrive here; the first page is drawn by
        // refresh().
        pages.onTurn = [this](int) { showPage(); };
        setTaps(layout, {{"btn_left", [this] { turn(-1); }}, {"btn_right", [this] { turn(1); }},
                            {"btn_time", [] { cls::SceneVipActivate.replace(); }},
                            {"btn_points", [] { cls::SceneVipIncrease.replace(); }}});
        keep(*this, [this] { refresh(); });
    }

private:
    // With ten levels this is 9, whose page compares 9 with 10.
    static int last() { return int(config::tempVIP.size()) - 1; }  // the highest level has nothing to be compared with
    // Kept within 1 and last() so that own() + 1 is still in the table: level 0 counts as 1, and
    // of ten levels the tenth counts as 9.
    static int own() { return std::clamp(userProxy.getVipLevel(), 1, last()); }
    int level() const { return pages.current() + 1; }

    // A turn past either end is dropped: of ten levels, one step on from 9 would be 10, which has
    // no page.
    void turn(int by) {
        if (int to = level() + by; to >= 1 && to <= last()) pages.turn(by);
    }

    static std::unique_ptr<Node> comparison(int level) {
        auto page = Layout::loadPart(FILE_NAME, "comparison");
        page->setPlacement({{.size = Length{0, 1}}, {.size = Length{0, 1}}});
        auto& list = page->find<ListView>("list");
        auto& now = config::tempVIP[level].buff;
        // Goes through the buffs of the higher level, so one that only the lower level had gets no
        // row. A buff missing from the lower level counts as 0 there and is written in red; the
        // arrow shows only where the two values differ.
        for (auto& next : config::tempVIP[level + 1].buff) {
            auto& icon = config::tempVIPIcon[next.buff];
            auto& row = list.addRow<FormNode>(FILE_NAME, "buff");
            auto before = std::ranges::find(now, next.buff, &BuffValue::buff);
            const bool isNew = before == now.end();
            const double value = isNew ? 0 : before->value;
            row.find<Image>("img_buff").setPicture("icon/" + icon.icon + ".png");
            setTexts(row, {{"txt_name", icon.name.id}, {"txt_now", written(next.buff, value)},
                              {"txt_next", written(next.buff, next.value)}});
            if (isNew) row.find<Text>("txt_now").setColor(COLOR_RED);
            row.find("img_up").setVisible(value != next.value);
        }
        return page;
    }

    void refresh() {
        auto& points = config::tempVIPPoint;
        // Both days stop at the last one in the table: with seven days, day 3 shows the points for
        // 3 and 4, and day 9 shows those of day 7 twice.
        const int day = std::max(1, userProxy.continuousLogin), days = int(points.size());
        const int from = config::tempVIP[own()].lvexp, to = config::tempVIP[own() + 1].lvexp;
        setTexts(layout, {{"txt_level", fmt::format("VIP{}", userProxy.getVipLevel())},
                             {"txt_login", text(103044, points[std::min(days, day)].vippoint,
                                               points[std::min(days, day + 1)].vippoint)},
                             {"txt_points", shareText(userProxy.getVipPoints(), to)}});
        // The bar covers only the stretch between two levels, unlike the text, which sets all
        // points against the next threshold. From 100 to 300, 150 points fill 25 percent, while
        // the text has 150 and 300.
        layout.find<Bar>("bar_points").setPercent(100 * float(userProxy.getVipPoints() - from) / float(to - from));
        // Off at the highest level, which is the one above last().
        layout.find<Button>("btn_points").setEnabled(userProxy.getVipLevel() <= last());
        showTime();
        showPage();
    }

    void showTime() {
        auto& label = layout.find<Text>("txt_time");
        Node& glass = layout.find("img_time");
        const bool isActive = userProxy.vipIsActive();
        glass.setGray(!isActive);
        // The glass is touched only when the state changes, so that an update in between does not
        // throw a running turn back to 0.
        if (std::exchange(isTurning, isActive) != isActive) {
            glass.stopActions();
            glass.setRotation(0);
            if (isActive) glass.run(forever(rotateBy(5, 360)));
        }
        auto write = [](int64_t left) { return left > 0 ? clockText(left) : text(103011); };
        countdown(label, {.end = userProxy.getVipEndTime(), .write = write});
    }

    void showPage() {
        setTexts(layout, {{"txt_now", fmt::format("VIP{}", level())}, {"txt_next", fmt::format("VIP{}", level() + 1)}});
        layout.find("btn_left").setVisible(level() > 1);
        layout.find("btn_right").setVisible(level() < last());
        const std::vector<Value> levels = userProxy.getVipPayItemList();
        layout.find("packages").setVisible(!levels.empty());
        // The list starts with level 1. A level beyond its end gets an empty Value instead of an
        // entry from outside the list.
        const Value packages = size_t(level()) <= levels.size() ? levels[size_t(level()) - 1] : Value();
        const bool isReached = level() <= userProxy.getVipLevel();
        const bool isForSale = isReached && proxy::shopProxy.sellsVipPackage(packages);
        const int64_t gifts = packages["freeTimes"].num();
        showPackage("paid", int(packages["payCode"].num()), isForSale, isReached ? 123399 : 123401);
        // While the paid package of this level is still for sale, the free one stays tappable but
        // only tells the player so. Its new mark therefore waits until the paid one is no longer
        // on sale.
        showPackage("free", int(packages["freeCode"].num()), gifts > 0, isReached ? 123399 : 123401, isForSale);
        layout.find("free/img_new").setVisible(gifts > 0 && !isForSale);
        layout.find("paid/img_new").setVisible(false);
    }

    // Fills one of the two cards and hides it if the code is not in the table. The text given by
    // otherwise replaces the price when the button is off.
    void showPackage(const std::string& place, int code, bool isOpen, int otherwise, bool needsOther = false) {
        Node& card = layout.find(place);
        const PackageRow* row = config::tempPackage.find(code);
        card.setVisible(row);
        if (!row) return;
        card.find<Image>("img_chest").setPicture("EquipmentPackage/" + row->chest_show);
        // An order still on its way closes a package that would be open, and replaces the caption
        // too. This has to be settled before the button and its text are set below.
        if (isOpen && isAwaited(*row)) isOpen = false, otherwise = ON_ITS_WAY;
        auto& button = card.find<Button>("btn_buy");
        button.setEnabled(isOpen);
        dye(button, row->cny ? "gold" : "green");
        setTexts(card, {{"txt_name", row->name.id},
                           {"txt_value", row->tovalue ? text(6515005) + " ￥" + plugin::shownPrice(row->tovalue) : ""},
                           {"btn_buy", isOpen ? priceOf(*row) : text(otherwise)}});
        setTaps(card, {{"btn_buy",
                           [row, needsOther] {
                               if (needsOther) Toast::show(text(-9018));
                               else buyPackage(*row);
                           }},
                          {"img_chest", [code] { cls::LayerPackage.show(code, true); }}});
    }

    Carousel& pages;
    // The state the glass was last set for, so that showTime() can tell a change from a mere
    // update.
    bool isTurning = false;
};
const bool opened = cls::SceneVIP.opens<SceneVIP>();
}  // namespace
