// The kinds of soldiers or traps that a building makes, side by side: a finger moves them, the one in the middle is
// chosen. It feels the finger wherever it reaches; the kinds stand at its foot.
#pragma once
#include "engine/scroll.h"

class NodeTrainTouch : public ScrollView {
public:
    // Calls onSelect at each choice; the first one is made by select().
    NodeTrainTouch(const std::vector<int>& codes, int open, std::function<void()> onSelect);

    void select(int index);
    int selected() const { return index; }
    void setSize(Size size) override;

protected:
    void letGo(Vec2 way, Vec2 speed) override;
    int itemAt(Vec2 point) const override;

private:
    void arrange();

    std::vector<Node*> items;
    const std::function<void()> onSelect;
    int index = 0;
};
