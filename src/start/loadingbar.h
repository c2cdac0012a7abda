// The bar of the loading scene, with the little runner upon it and a line that says what goes on.
#pragma once
#include "engine/bars.h"
#include "engine/label.h"
#include "engine/timer.h"

class LoadingBar : public Owner {
public:
    explicit LoadingBar(Node& layout);

    float percent() const { return bar.percent(); }
    void show(float percent);
    void moveTo(float percent, int steps = 10);  // a step each 0.02 s
    void say(int textId);                        // 0: nothing
    void say(const std::string& words) { status.setText(words); }
    void setVisible(bool visible);

private:
    Node& track;
    Bar& bar;
    Text& label;
    Text& status;
    Node& runner;
    Timer movement;
};
