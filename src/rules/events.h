// The rules of events.
#pragma once
#include "engine/value.h"

#include <array>

struct OperateTaskRow;

constexpr int SEVEN_DAYS = 1'000'001;  // the entry of a new lord's quests, which the client adds itself

constexpr int OPENING_TIME = 72 * 3600;  // seconds from a lord's first login in which his opening tasks count

// Task events that are always there. A task is finished once its target is reached; sharing it earns the reward.
constexpr bool isLasting(int activity) { return activity >= 900'000 && activity <= 901'000; }

Value rewardOf(const OperateTaskRow& task);  // counts by "200001", by "500002|2" for equipment of quality 2

// What tasks of events ask for: their completeType.
enum class Goal {
    Raise = 1,
    GatherFood = 41,
    GatherWood = 42,
    GatherIron = 43,
    Help = 44,
    Wish = 45,
    Donate = 46,
    Members = 47,
    Infantry = 49,
    Cavalry = 50,
    Archers = 51,
    Engines = 52,
    Monster = 54,  // of one level
    Traps = 58,
    Monsters = 65,
    Share = 70,
    Castle = 73,
    Power = 74,
    Recruit = 79,
    Appoint = 80,
    Heroes = 81
};

namespace treasure {  // twelve prizes in a ring
constexpr int KEY = 201556;
constexpr std::array KEYS{1, 2, 4, 8, 18, 28, 48, 68, 98, 138, 188, 258};
constexpr int keysFor(size_t won) { return won < KEYS.size() ? KEYS[won] : 0; }
}  // namespace treasure

// What the games cost in gold.
namespace reels {
inline constexpr int64_t PRICE = 50;              // of a spin
inline constexpr int GIFTS[] = {200308, 200338};  // come with each
}  // namespace reels
namespace cup {
inline constexpr int KICKS = 10;  // of a series
inline constexpr int64_t KICK = 30, SERIES = 270;
}  // namespace cup
