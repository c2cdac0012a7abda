// The tutorial's pointer: the screen dims but for one place, a sword points at it, and nothing else can be touched.
#pragma once
#include "model/guide.h"
#include "ui/bases.h"

#include <functional>
#include <optional>

namespace Guide {

// A control, whose pointer goes where it goes, or a rectangle of the window.
struct Target {
    Target(Node& control)
        : box([control = Weak<Node>(control)] {
              return control ? std::optional(control->windowBox()) : std::nullopt;
          }) {}
    Target(const Rect& rect) : box([rect] { return rect; }) {}
    std::function<std::optional<Rect>()> box;  // none: it has gone
};

struct Pointing {
    int dim = 125;                             // how dark the rest gets, of 255
    bool passesOn = false;                     // the control feels the touch, too
    std::function<void()> entered, left = {};  // the finger that presses it
    Node* parent = nullptr;                    // the running scene unless given
};

// `touched` runs once, when a finger has pressed and released it there. It does what the control would do: that doesn't
// feel the touch, unless it is passed on.
Popup& show(const Target& target, std::function<void()> touched, const Pointing& pointing = {});
// Without a pointer the player can't be led on: he is sent home, to begin there.
void checkException();
std::unique_ptr<Node> createRect(const Target& target);  // the frame with its sparks alone, to lie over a whole screen

}  // namespace Guide
