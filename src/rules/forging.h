// What the blacksmith and the material workshop take for their work.
#pragma once
#include "tables/goods.h"

// What forging takes at that level of the blacksmith's.
namespace forge {
constexpr int64_t less(int64_t cost, int level) { return cost * (100 - std::max(level, 1)) / 100; }
inline int64_t steel(const EquipRow& piece, int level) { return less(piece.makecost, level); }
inline int64_t seconds(const EquipRow& piece, int level) { return less(piece.maketime, level); }
}  // namespace forge

// The material workshop makes one material after the other.
namespace workshop {
inline constexpr int FIRST = 200967, LINES = 12, QUALITIES = 6;  // codes of the lines follow each other
inline constexpr int SITE = 56, PLACES = 12;                     // of the queue, the one in production included
inline constexpr int64_t HOURS[] = {2, 8};                       // for the first and the second quality
constexpr int material(int line, int quality) { return FIRST + line * QUALITIES + quality; }
constexpr int64_t placePrice(int opened) { return 200 * (opened - 1); }  // of the next one, in gold
}  // namespace workshop
