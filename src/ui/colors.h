// The colours that code gives to texts, as far as layouts don't: on parchment, and on wood and over pictures.
#pragma once
#include "engine/geometry.h"

inline constexpr Color COLOR_INK{0x3B, 0x26, 0x16}, COLOR_SOFT{0x7A, 0x5C, 0x3E};
inline constexpr Color COLOR_GREEN{0x37, 0x65, 0x1F}, COLOR_RED{0xB5, 0x38, 0x2C};  // enough, too little

inline constexpr Color COLOR_WHITE{0xFF, 0xF4, 0xDC}, COLOR_GOLDEN{0xFF, 0xE0, 0x8A};
inline constexpr Color COLOR_LIGHT_GREEN{0x8C, 0xC6, 0x5A}, COLOR_LIGHT_RED{0xE0, 0x6A, 0x52};

// Names of things of that quality, 1 to 7, on parchment: gray, green, blue, purple, orange, crimson, gold.
inline Color qualityColor(int quality) {
    constexpr Color COLORS[] = {{0x6E, 0x66, 0x58}, {0x37, 0x65, 0x1F}, {0x2F, 0x5F, 0x9E}, {0x6B, 0x3D, 0x94},
        {0xA3, 0x5A, 0x10}, {0x9E, 0x2F, 0x2C}, {0x8F, 0x62, 0x12}};
    return COLORS[std::clamp(quality, 1, 7) - 1];
}
