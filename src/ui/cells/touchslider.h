// Cards of which the middle one can be tapped; a finger that draws them aside brings the next one.
#pragma once
#include "engine/node.h"

#include <functional>
#include <string>
#include <vector>

class TouchSlider : public Node {
public:
    struct Card {
        std::string title, picture;
    };
    TouchSlider(const std::vector<Card>& cards, std::function<void(int index)> onTap);  // counted from 1

    void leftMove() { turnTo(index - 1); }
    void rightMove() { turnTo(index + 1); }

private:
    void turnTo(int next);
    void place(double seconds);

    std::vector<Node*> cards;
    int index = 0;
    bool hasTurned = false;  // under this finger
};
