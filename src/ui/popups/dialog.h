// What the counsellor says at the foot of the screen; a tap goes on.
#pragma once
#include "ui/bases.h"

#include <functional>

namespace Dialog {

struct Style {
    int avatar = 10003;      // who speaks, a picture's number
    double delay = 0;        // seconds until he does
    Node* parent = nullptr;  // the running scene unless given
};
// `closed` runs once, however it closes.
Popup& show(int textId, std::function<void()> closed = {}, const Style& style = {});
// The same, told by the dragon's daughter, who comes in from the side.
Popup& showLongnv(int textId, std::function<void()> closed = {}, Node* parent = nullptr);

}  // namespace Dialog
