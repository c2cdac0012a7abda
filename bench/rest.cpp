#include "bench/bench.h"
#include "bench/game.h"
#include "engine/app.h"
#include "engine/robot.h"

#include <SDL.h>
#include <ctime>

// The share of a core that the game takes in a window when nothing happens, after these steps.
static double resting(const char* script, void (*prepare)(SDL_Window*) = nullptr) {
    constexpr double SETTLING = 3, MEASURED = 4;  // seconds
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    const WholeGame game("bench");
    Drive drive(script);
    runMainLoop(true, [&](double dt) { return drive.advance(dt), !drive.ended(); });
    if (!drive.error().empty()) throw std::runtime_error(drive.error());
    if (prepare) prepare(SDL_GetWindowFromID(1));
    const auto run = [](double seconds) { runMainLoop(true, [&](double dt) { return (seconds -= dt) > 0; }); };
    run(SETTLING);
    const auto begin = std::clock();
    run(MEASURED);
    return double(std::clock() - begin) / CLOCKS_PER_SEC / MEASURED;
}

static Measure hidden("share of a core, hidden", 0.03, [] { return resting("enter\nwait btn_bag", SDL_HideWindow); });
static Measure menu("share of a core, in a menu at rest", 0.05, [] { return resting("enter\nopen SceneSetting"); });
