/*
 * Thirty-five effects are handed over in one list, the ten numbered above 25 first; later calls
 * return at once.
 */
#include "ui/effects/sounds.h"

#include "engine/sound.h"

void preloadGameEffect() {
    static bool done = false;
    if (std::exchange(done, true)) return;
    std::vector<std::string> names;
    for (int number : {53, 40, 27, 28, 29, 30, 32, 33, 34, 35}) names.push_back("sound" + std::to_string(number));
    for (int number = 1; number <= 25; ++number) names.push_back("sound" + std::to_string(number));
    Audio::preloadEffects(std::move(names));
}
