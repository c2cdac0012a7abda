// Buttons of which one is chosen, each with a page that is built when it is first looked at and then kept.
//   tabs.add(layout.find<Button>("btn_army"), [this]() -> Node& { return panel.add<ArmyPage>(); });
//   tabs.choose(0);
// The chosen one shows its button's third picture: <Button style="tab"/>.
#pragma once
#include "engine/button.h"

#include <functional>
#include <vector>

class Tabs {
public:
    using Build = std::function<Node&()>;
    void add(Button& button, Build page = {});

    int chosen() const { return current; }  // -1 at first
    void choose(int index);
    std::function<void(int index)> onChoose;  // after each change; for tabs that fill one page in different ways

private:
    struct Tab {
        Button& button;
        Build build;
        Node* page = nullptr;
    };
    std::vector<Tab> tabs;
    int current = -1;
};

// A red mark in the upper right corner: how many things wait there. 0 takes it away.
void setBadge(Node& node, int count);
void setWarning(Node& node, bool isOn);  // the same with "!"
