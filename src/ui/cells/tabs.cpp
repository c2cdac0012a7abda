/*
 * Switches between tabs and puts small marks on nodes. A tap on a button leads to choose(), which
 * restyles the titles, shows the chosen tab's page and hides the others, then builds that page if
 * it has none yet. onChoose runs last, when the page exists.
 */
#include "ui/cells/tabs.h"

#include "engine/place.h"
#include "ui/colors.h"

void Tabs::add(Button& button, Build page) {
    // Two lines stay within one that isn't chosen, which stands lower.
    button.title().setPlacement({{.size = Length{0, 0.9f}}, {.size = Length{0, 0.75f}, .shift = Length{3}}});
    int index = int(tabs.size());
    tabs.push_back({button, std::move(page)});
    // Captures the index, as push_back may move the Tab entries. It also holds this, so the Tabs
    // must neither move nor die while its buttons can be tapped.
    button.onTap([this, index] { choose(index); });
}

void Tabs::choose(int index) {
    if (index == current || index < 0 || index >= int(tabs.size())) return;
    current = index;
    std::vector<Text*> titles;
    for (auto& tab : tabs) {
        titles.push_back(&tab.button.title());
        bool isChosen = &tab == &tabs[size_t(index)];
        tab.button.setEnabled(!isChosen);
        tab.button.title().setColor(isChosen ? COLOR_INK : COLOR_WHITE);
        tab.button.title().setOutline(isChosen ? 0 : 1.5f);
        if (tab.page) tab.page->setVisible(isChosen);
    }
    evenOut(titles);
    if (auto& tab = tabs[size_t(index)]; tab.build && !tab.page) tab.page = &tab.build();
    if (onChoose) onChoose(index);
}

static void setMark(Node& node, const std::string& sign) {
    constexpr int TAG = -112;
    // Count and warning share this tag, so either replaces the other.
    if (Node* old = node.child(TAG)) old->remove();
    if (sign.empty()) return;
    auto number = std::make_unique<Text>(sign, 18.f);
    number->setStyle({.size = 18, .bold = true});
    number->setPlacement({});
    number->setAnchor({0.5f, 0.5f});
    auto badge = std::make_unique<Image>("ui/kit/badge.png");
    badge->setEdges({15, 15, 15, 15});
    // Grows with the text: 40 wide gives 56, 10 wide stays at 32.
    badge->setSize({std::max(32.f, number->size().width + 16), 32});
    badge->setPlacement({{.fromEnd = Length{-8}}, {.fromEnd = Length{-8}}});
    badge->add(std::move(number));
    node.add(std::move(badge), 1, TAG);
}

void setBadge(Node& node, int count) { setMark(node, count > 99 ? "99+" : count > 0 ? std::to_string(count) : ""); }
void setWarning(Node& node, bool isOn) { setMark(node, isOn ? "!" : ""); }
