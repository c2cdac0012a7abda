#include "bench/bench.h"
#include "bench/game.h"
#include "engine/app.h"
#include "engine/robot.h"

#include <chrono>

// From the start of the game to the first picture of the city, with the local server. The clock of the game is turned
// by hand, so that what it waits for on purpose costs nothing.
static double starting() {
    using Clock = std::chrono::steady_clock;
    const auto begin = Clock::now();
    auto seconds = [&] { return std::chrono::duration<double>(Clock::now() - begin).count(); };
    auto reach = [&](const char* stage, const std::function<bool()>& reached) {
        while (!reached() && seconds() < 30) advanceFrame(1 / 60.0);
        fmt::print("  {:<30} {:.2f} s\n", stage, seconds());
    };
    const WholeGame game;
    reach("the loading scene", [] { return director().running(); });
    reach("pictures loaded, servers known", [] { return robot::find("btn_enter"); });
    robot::tap(*robot::find("btn_enter"));
    reach("the city", [] { return robot::find("btn_bag"); });
    while (!drawFrame()) advanceFrame(1 / 60.0);
    const double result = seconds();
    fmt::print("  {:<30} {:.2f} s\n", "its first picture", result);
    return result;
}

static Measure start("seconds to the city", 2, starting);
