// The technology of the alliance: floors that open one after the other, and how far the members are with each.
#include "alliance/tech.h"

#include "engine/bars.h"
#include "engine/layout.h"
#include "engine/listview.h"
#include "engine/place.h"
#include "link/request.h"
#include "model/system.h"
#include "model/user.h"
#include "ui/cells/countdown.h"
#include "ui/colors.h"
#include "ui/doors/alliance.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::userProxy;

// Lists the alliance's technologies by floor and leads from a tapped one to its popup. The screen
// takes the floors from UnionTechProxy::getData() and adds a Floor for those it doesn't show yet;
// a Floor builds its rows when it is opened and drops them when it is closed. Rows and screen read
// the shared proxies anew when they are drawn, through the functions they hand to keep(). A tap
// has to pass the lock and the waiting time, and needs the donation offers in userProxy, before
// showTechnology() is called.
constexpr const char* LAYOUT = "layout/Layer_UnionTech.csb";

void showStars(Node& row, const AllianceScienceRow& science, const Technology& state) {
    // The row is filled anew at each call; without this a second call would add its stars to the
    // old ones.
    row.removeChildren();
    // Progress towards the next star counts as a star of its own: with donate 2 and exp 40 the sum
    // is 3, so stars 1 to 3 are full and the third one blinks.
    const int full = state.donate + (state.exp > 0);
    for (int i = 1; i <= science.donate; ++i) {
        Node& star = row.add(Layout::loadPart(LAYOUT, "star")).find("full");
        star.setVisible(i <= full);
        if (i == full && state.donate < science.donate) star.run(forever(sequence(fadeTo(0.5, 0), fadeTo(0.5, 255))));
    }
}

namespace {
class TechnologyRow : public FormNode {
public:
    explicit TechnologyRow(const AllianceScienceRow& science) : FormNode(LAYOUT, "technology"), science(science) {
        press(*this, {.slack = 20}, [this] { tap(); });
        keep(*this, [this] { show(); });
    }

private:
    bool isLocked() const { return userProxy.skillLevel < science.points; }

    void show() {
        const Technology state = UnionTechProxy::getTechnology(science.code);
        // While a technology rises, its level is already the one it is rising to, so one on its
        // way to max_lv must not count as being at the top yet.
        const bool rises = state.isRising(), isTop = !rises && state.level >= science.max_lv;
        auto& icon = find<Image>("img_icon");
        icon.setPicture(fmt::format("icon/{}.png", science.icon));
        icon.setGray(isLocked());
        setTexts(*this, {{"txt_name", science.name.id}, {"txt_level", levelText(state.reached())},
                            {"txt_next", levelText(state.level)}});
        for (auto* name : {"txt_name", "txt_level"}) find<Text>(name).setColor(isLocked() ? COLOR_SOFT : COLOR_INK);
        for (auto* name : {"next", "rising"}) find(name).setVisible(rises);
        find("txt_top").setVisible(isTop);
        Node& stars = find("stars");
        stars.setVisible(!rises && !isTop);
        showStars(stars, science, state);
        auto& time = find<Text>("txt_time");
        // The label is used again whenever show() runs, so an earlier countdown has to end here;
        // otherwise it could go on after the technology has stopped rising.
        stopCountdown(time);
        if (rises)
            countdown(time, {.end = state.levelUpEndTime,
                                .begin = state.levelUpStartTime,
                                .bar = &find<Bar>("bar_time"),
                                .ended = [] { stateChanged(); }});
    }

    void tap() {
        if (isLocked()) return Toast::show(text(115806));
        if (userProxy.mayDonateAt() > proxy::now()) return Toast::show(text(115832));
        // TechInfo reads its prices from guildCritDonation, so the popup opens at once if the
        // offers are there; if not, they are requested and applyReply takes them in.
        if (userProxy.guildCritDonation) return showTechnology(science);
        Alert::showLoading();
        Request::send("GET_PLAYER_INFO", {{"typeName", "guildCritDonation"}},
            {.success = applyReply, .screen = on(this, [this](const Value&) { showTechnology(science); })});
    }

    const AllianceScienceRow& science;
};

class Floor : public Column {
public:
    explicit Floor(UnionTechProxy::Floor technologies) : technologies(std::move(technologies)) {
        setGap(8);
        press(head, {.slack = 20}, [this] { toggle(); });
    }

    // Points and floor number are taken from the first technology and stand for the whole floor,
    // which therefore must not be empty. Floors before the last one read as open whatever the
    // player's skillLevel.
    void show(bool isLast) {
        const int points = technologies.front()->points;
        const bool isLocked = isLast && userProxy.skillLevel < points;
        setTexts(head, {{"txt_floor", fmt::format("{} {}", text(115159), technologies.front()->floor)},
                           {"txt_state", isLocked ? text(115162, userProxy.skillLevel, points) : text(105532)}});
        head.find("img_lock").setVisible(isLocked);
    }

    void toggle() {
        if (rows) {
            rows->remove();
        } else {
            auto& opened = add<Column>();
            opened.setGap(8);
            for (auto* science : technologies) opened.add<TechnologyRow>(*science);
            rows = &opened;
        }
        // Reads rows after the change: the weak reference is expected to be empty once the column
        // is removed, which turns the arrow back to 0.
        head.find("img_arrow").setRotation(rows ? 90 : 0);
    }

private:
    const UnionTechProxy::Floor technologies;
    FormNode& head = add<FormNode>(LAYOUT, "floor");
    Weak<Node> rows;
};

class SceneUnionTech : public Screen {
public:
    SceneUnionTech() : Screen(LAYOUT, 115159) {
        keep(*this, [this] { refresh(); });
        refresh();
        // Needs the rows that refresh() has just added, and at least one floor among them.
        static_cast<Floor*>(list.row(0))->toggle();
    }

private:
    void refresh() {
        setTexts(layout, {{"txt_honor", number_format(userProxy.guildHonor)}});
        const auto floors = UnionTechProxy::getData();
        // Adds just the floors that are new, so those already in the list stay opened or closed as
        // they were: with 2 rows and 3 floors, only index 2 is added.
        for (size_t i = size_t(list.rowCount()); i < floors.size(); ++i) list.addRow<Floor>(floors[i]);
        // Goes through the old floors too, since the one that was last before may not be last now.
        // The cast holds because Floor is the one kind of row added to this list.
        for (size_t i = 0; i < floors.size(); ++i) static_cast<Floor*>(list.row(int(i)))->show(i + 1 == floors.size());
    }

    ListView& list = layout.find<ListView>("list");
};
const bool opened = cls::SceneUnionTech.opens<SceneUnionTech>();
}  // namespace
