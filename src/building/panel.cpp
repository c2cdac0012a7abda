/*
 * Gives panels over the city map their shared behaviour and builds the rows they list. The class
 * keeps taps on its sheet, fills in a building's texts and fits the sheet to its list, working on
 * whichever layout the subclass named. The free functions read the configuration tables and add
 * finished parts to the parent they are given. Level rows and gains share one table, in which row
 * 0 holds the column titles and row n the figures of level n.
 */
#include "building/panel.h"

#include "engine/layout.h"
#include "engine/notice.h"
#include "engine/place.h"
#include "model/building.h"
#include "model/notices.h"
#include "model/user.h"
#include "tables/resources.h"
#include "tables/war.h"
#include "ui/cells/costs.h"
#include "ui/colors.h"
#include "ui/format.h"

CityPanel::CityPanel(std::string_view file, const Words& title) : ScreenLayer(file, title, {.seesThrough = true}) {
    // A tap beside its sheet may close a panel, one on it never does.
    if (Node* sheet = layout.seek("sheet"))
        sheet->onTouch({.pressed = [sheet](const Touch& touch) { return sheet->covers(touch.at); }});
}

void CityPanel::left() { fire(notice::GO_BACK); }

void CityPanel::describe(const Building& of) {
    auto& row = config::tempBuilding[of.code];
    setTitle(text(row.name));
    setTexts(layout, {{"label_introduction", text(row.description)}, {"text_flagLv", levelText(of.level)}});
    // Not every layout has this text. Where it exists but no further arms follow this level, it is
    // removed.
    auto* next = layout.seek<Text>("buff_view");
    if (!next) return;
    if (auto* arms = row.nextArms(of.level))
        next->setText(text(102262, arms->level, text(config::tempArms[arms->arms].name)));
    else next->remove();
}

void CityPanel::fitSheet(ListView& list) {
    const Node& sheet = layout.find("sheet");
    // What the sheet needs besides its list is kept free. In a parent 1000 high, a sheet of 700
    // with a list of 500 uses 200 for the rest, so the list may grow to 800.
    fitRows(list, sheet.parent()->size().height - (sheet.size().height - list.size().height));
}

// The list must already have a placement. Rows of 300 under a limit of 800 give 300; rows of 900
// give 800.
void fitRows(ListView& list, float most) {
    Placement place = *list.placement();
    place.upright.size = Length{std::min(list.innerSize().height, most)};
    list.setPlacement(place);
}

static void addGain(Node& to, const std::string& what, const std::string& value) {
    setTexts(to.add(Layout::loadPart("layout/Upgrade.csb", "gain")), {{"txt_what", what}, {"txt_value", value}});
}

// The named part has to be a Text, since the cast isn't checked. Empty words add no line.
static void addWords(Node& to, std::string_view look, const std::string& words) {
    if (!words.empty()) static_cast<Text&>(to.add(Layout::loadPart("layout/Upgrade.csb", look))).setText(words);
}

// What a castle of that level lets its lord build.
static std::string openedBy(int castleLevel) {
    // Looks at what each building needs for its first level. Those open from castle level 1 are
    // left out, as no upgrade brings them.
    std::vector<std::string> names;
    for (auto& row : config::tempBuilding)
        for (auto& need : row.needs(1))
            if (need.code == building::castle && need.level == castleLevel && castleLevel > 1)
                names.push_back(text(row.name));
    return listText(names);
}

void addGains(Node& to, const BuildingRow& of, int level) {
    to.removeChildren();
    const auto& figures = of.information;
    // The next level's row must exist. With titles and 30 levels there are 31 rows, so level 30
    // stops here and leaves the parent empty.
    if (size_t(level) + 1 >= figures.size()) return;
    const auto &titles = figures[0], &now = figures[size_t(level)], &next = figures[size_t(level) + 1];
    // Resources the lord hasn't reached yet. This relies on COSTS listing them in the order they
    // open: with two open, the rest starts at the third.
    const auto closed = COSTS.subspan(resourcesAt(proxy::userProxy.getLevel()).size());
    for (size_t i = 1; i < std::min({titles.size(), now.size(), next.size()}); ++i) {
        if (std::ranges::count(closed, titles[i].text.id, &Resource::name)) continue;
        const std::string title = text(titles[i].text, titles[i].value), words = text(next[i].text, next[i].value);
        // 100 now and 120 next gives a gain of 20. Without a change, a column still gets a line if
        // its next value is 0 and its words aren't blank.
        const int more = next[i].value - now[i].value;
        if (more) addGain(to, title, signedText(more));
        else if (!next[i].value && words.find_first_not_of(' ') != words.npos) addGain(to, title, words);
    }
    const std::string opened = of.code == building::castle ? openedBy(level + 1) : "";
    if (!opened.empty()) addWords(to, "opened", text(109193) + ": " + opened);
    // Arms that come with the very next level aren't announced as later ones: at level 3, arms of
    // level 6 are named here but those of level 4 aren't. Without later arms, the tip fills in
    // when fewer than two lines stand.
    const auto* arms = of.nextArms(level);
    const std::string later = arms && arms->level > level + 1
                                  ? text(102262, arms->level, text(config::tempArms[arms->arms].name))
                              : to.children().size() < 2 ? text(of.tip)
                                                         : "";
    addWords(to, "later", later);
}

std::unique_ptr<Node> makeLevelRow(const BuildingRow& of, int level, bool isCurrent) {
    auto line = Layout::loadNode("layout/Node_MoreInfo_detail.csb");
    auto& figures = of.information[size_t(level)];
    auto& frame = line->find<Image>("frame");
    const Size size = line->size();
    // At least 1, so that a row without figures doesn't divide by zero.
    const float width = size.width / float(std::max<size_t>(1, figures.size()));
    float height = size.height, x = width / 2;
    std::vector<Text*> cells;
    for (auto& figure : figures) {
        auto& cell = frame.add<Text>(text(figure.text, figure.value), 20.f, level == 0 ? COLOR_WHITE : COLOR_INK);
        cell.setAlign(Align::Center);
        cell.setSize({width - 8, 0});
        cell.setAnchor({0.5f, 0.5f});
        // The tallest cell decides the row's height, which is why the cells are placed in a second
        // pass.
        height = std::max(height, cell.size().height + 16);
        cells.push_back(&cell);
    }
    line->setSize({size.width, height});
    // Uses x and then moves it one column on: columns 100 wide have their middles at 50, 150 and
    // 250.
    for (Text* cell : cells) cell->setPosition(std::exchange(x, x + width), height / 2);
    // The current level's look wins over the others; after that 0 is wood, 1 light, 2 dark, and so
    // on in turn.
    const char* look = isCurrent ? "selected" : level == 0 ? "wood" : level % 2 ? "light" : "dark";
    frame.setPicture(fmt::format("ui/kit/row_{}.png", look));
    return line;
}

void addCosts(ListView& to, const Costs& costs, bool tellHeld) {
    for (auto& each : COSTS)
        if (costs.*each.amount > 0) to.addRow<NeedRow>(resourceNeed(each.code, costs, tellHeld));
}
