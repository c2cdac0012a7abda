// The tutorial's pointer: the screen dims but for one place, a sword points at it, and nothing else can be touched.
#pragma once
#include "ui/bases.h"

#include <functional>

namespace Guide {

// A control, whose pointer goes where it goes, or a rectangle of the window.
struct Target {
    // Asked anew each frame, as a page that is filled again has another control there. None: it has gone.
    Target(std::function<Node*()> find) : find(std::move(find)) {}
    Target(Node& control) : find([control = Weak<Node>(control)] { return control.get(); }) {}
    Target(const Rect& rect) : rect(rect) {}

    std::function<Node*()> find;
    Rect rect;
};

struct Pointing {
    int dim = 125;                             // how dark the rest gets, of 255
    bool passesOn = false;                     // the control feels the touch, too
    bool isAdvice = false;                     // a touch beside it takes it away
    std::function<void()> entered, left = {};  // the finger that presses it
};

// `touched` runs once, when a finger has pressed and released it there. It does what the control would do: that doesn't
// feel the touch, unless it is passed on. The pointer goes with its control, and hides while a popup lies over that.
Popup& show(Target target, std::function<void()> touched, const Pointing& pointing = {});
std::unique_ptr<Node> createRect(const Rect& box);  // the frame with its sparks alone, to lie over a whole screen

const Popup* frontPopup();                // of the running screen; a pointer doesn't count
bool isWithinReach(const Node* control);  // no such popup lies over it

}  // namespace Guide
