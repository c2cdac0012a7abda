/*
 * Builds a popup round a single list, which derived screens fill with rows and surround with other
 * parts. Every head or foot takes its height from the list's own placement, so parts stack from
 * the edge inwards in the order in which they are added. addTabs() keeps the tabs and the fill
 * function, and fillTab() and tellNone() depend on them later. tellNone() and fit() look at the
 * rows, so they belong after the filling.
 */
#include "ui/popups/listpopup.h"

#include "engine/layout.h"
#include "engine/place.h"

ListPopup::ListPopup(const Words& title) : FormPopup("layout/Layer_List.csb"), list(layout.find<ListView>("list")) {
    setTexts(layout, {{"txt_title", title}});
}

void ListPopup::addHeading(const Words& words) {
    Node& heading = list.addRow(Layout::loadPart("layout/Layer_List.csb", "heading"));
    static_cast<Text&>(heading).setText(words.text);
}

Node& ListPopup::addAt(bool atFoot, std::unique_ptr<Node> node) {
    constexpr float GAP = 12;
    Placement room = *list.placement(), place = node->placement() ? *node->placement() : Placement{};
    // A pointer to member lets one body serve both ends. The layout must give the list a distance
    // at each end used, as it is dereferenced below.
    auto end = atFoot ? &Span::fromStart : &Span::fromEnd;
    // The part takes the list's old edge before that edge moves. If the list began at 100, a part
    // 40 high stands at 100 and the list then begins at 152.
    place.upright.*end = room.upright.*end;
    (room.upright.*end)->units += node->size().height + GAP;
    node->setPlacement(place);
    list.setPlacement(room);
    return layout.find("panel").add(std::move(node));
}
Node& ListPopup::addHead(std::unique_ptr<Node> node) { return addAt(false, std::move(node)); }
Node& ListPopup::addFoot(std::unique_ptr<Node> node) { return addAt(true, std::move(node)); }

void ListPopup::addNote(const std::string& words) {
    auto note = Layout::loadPart("layout/Layer_List.csb", "text");
    static_cast<Text&>(*note).setText(words);
    addHead(std::move(note));
}

Button& ListPopup::addButton(const Words& title, std::function<void()> tapped) {
    auto& button = static_cast<Button&>(addFoot(Layout::loadPart("layout/Layer_List.csb", "button")));
    button.setName("btn_ok");
    button.setTitle(title.text);
    button.onTap(std::move(tapped));
    return button;
}

void ListPopup::addTabs(const std::vector<Words>& titles, int chosen, std::function<void(int)> fillWith) {
    fill = std::move(fillWith);
    auto row = std::make_unique<Row>();
    row->setGap(8);
    for (auto& title : titles) {
        auto& button = static_cast<Button&>(row->add(Layout::loadPart("layout/Layer_List.csb", "tab")));
        button.setTitle(title.text);
        // Counted after the adding, so the first is tab_1.
        button.setName(fmt::format("tab_{}", row->children().size()));
        tabs.add(button);
    }
    addHead(std::move(row));
    tabs.onChoose = [this](int index) {
        list.clear();
        fill(index + 1);
        list.scrollTo(0);
    };
    // Comes last, when the buttons and onChoose are in place, so that the first choice can fill
    // the list. Callers count from 1 and Tabs from 0: a chosen 3 is index 2.
    tabs.choose(chosen - 1);
}
void ListPopup::fillTab() {
    list.refill([this] { fill(tabs.chosen() + 1); });
}

void ListPopup::tellNone() {
    if (list.rowCount()) return;
    addHeading(109241);
    // Below 0 there are no tabs. With tabs the height stays, as another tab may have more rows.
    if (tabs.chosen() < 0) fit();
}

void ListPopup::fit() {
    Node& panel = layout.find("panel");
    // The frame is what the panel holds besides the list. A panel of 800 with a list of 600 has
    // 200 of it: rows of 250 make the panel 450 high, and rows of 900 leave it at 800.
    const float rows = list.innerSize().height, frame = panel.size().height - list.size().height;
    Placement place = *panel.placement();
    place.upright.size = Length{std::min(rows + frame, panel.size().height)};
    panel.setPlacement(place);
}
