// The look of a button whose meaning changes: green, gold, blue or crimson. What each means stands in docs/style.md.
//   dye(layout.find<Button>("btn_ok"), price ? "gold" : "green");
#pragma once
#include "engine/button.h"

#include <string>

inline void dye(Button& button, std::string_view color) {
    const std::string look = "ui/kit/button_" + std::string(color);
    button.setPictures(look + ".png", look + "_down.png", "ui/kit/button_gray.png");
}
