// The colours that code gives to texts, as far as layouts don't: on parchment, and on wood and over pictures.
#pragma once
#include "engine/geometry.h"

inline constexpr Color COLOR_INK{0x3B, 0x26, 0x16}, COLOR_SOFT{0x7A, 0x5C, 0x3E};
inline constexpr Color COLOR_GREEN{0x37, 0x65, 0x1F}, COLOR_RED{0xB5, 0x38, 0x2C};  // enough, too little

inline constexpr Color COLOR_WHITE{0xFF, 0xF4, 0xDC}, COLOR_GOLDEN{0xFF, 0xE0, 0x8A};
inline constexpr Color COLOR_LIGHT_GREEN{0x8C, 0xC6, 0x5A}, COLOR_LIGHT_RED{0xE0, 0x6A, 0x52};
