// A wheel of choices that the finger turns up and down, or that is tapped; the one at its pointer is chosen.
#pragma once
#include "engine/node.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

class Selector : public Node {
public:
    struct Item {
        std::unique_ptr<Node> icon;
        std::string name;
    };
    // Choices count from 1.
    Selector(std::vector<Item> items, std::function<void(int index)> onSelect, int start = 1);
    int selected() const { return index; }

private:
    void turnTo(float degrees);
    size_t nearest() const;
    std::optional<size_t> touched(const Touch& touch) const;
    void turnToItem(size_t place);

    Node& wheel;
    std::function<void(int)> onSelect;
    int index;
};
