#include "bench/bench.h"
#include "bench/game.h"
#include "engine/app.h"
#include "engine/robot.h"

#include <chrono>
#include <span>
#include <thread>

// From the city to each screen, as a player goes.
using Way = std::pair<const char*, const char*>;
static constexpr Way WAYS[] = {
    {"heroes", "tap btn_hero\nsleep 1"},
    {"a hero", "tap btn_hero\nsleep 0.5\nchoose Godwin\nsleep 1"},
    {"bag", "tap btn_bag\nsleep 0.6"},
    {"shop", "tap btn_bag\nsleep 0.3\ntap tab_shop\nsleep 0.6"},
    {"gold", "tap panel_gold\nsleep 0.6"},
    {"mail", "tap btn_mail\nsleep 0.6"},
    {"alliance", "tap btn_union\nsleep 0.6"},
    {"events", "tap common_activity\nsleep 0.6"},
    {"lord", "tap img_head\nsleep 0.6"},
    {"world", "tap btn_world\nwait btn_main\nsleep 1.5"},
    {"and back", "tap btn_main\nwait btn_world\nsleep 0.5"},
};

// What a player is to remember.
static constexpr Way MOMENTS[] = {
    {"a reward", "tap img_task\nsleep 3"},
    {"castle up",
        "go 1\nsleep 0.6\ntap site_1/panel\nsleep 0.6\nchoose Upgrade\nsleep 0.6\ntap btn_upgradeNow\nsleep 0.3\ntap "
        "btn_ok\nsleep 3"},
    {"ten guests", "open SceneNewPub\nsleep 0.6\ntap guests_0/btn_10\nsleep 5"},
};

constexpr double HALT = 50;  // milliseconds that a picture may take, that of a new screen, too

namespace {
struct Tour {
    double halt = 0;             // the longest
    double inCity = 0, end = 0;  // memory
};
}  // namespace

// The filling of pixels isn't measured: it is the graphics card's work.
static Tour touring(std::span<const Way> ways, int visits) {
    using Clock = std::chrono::steady_clock;
    const WholeGame game;
    double longest = 0;
    auto play = [&](const char* name, const char* script) {
        Drive drive(script);
        double halt = 0;
        bool isShown = true;
        for (Clock::time_point asked; !drive.ended();) {
            const auto begin = Clock::now();
            if (isShown) asked = begin;
            drive.advance(1 / 60.0);
            advanceFrame(1 / 60.0);
            isShown = drawFrame(false);
            halt = std::max(halt, std::chrono::duration<double, std::milli>(Clock::now() - asked).count());
            std::this_thread::sleep_until(begin + std::chrono::microseconds(16667));
        }
        if (!drive.error().empty()) throw std::runtime_error(drive.error());
        fmt::print("  {:<10} {:>6.1f} ms\n", name, halt);
        longest = std::max(longest, halt);
    };
    play("start", "wait btn_enter 60");
    play("city", "enter\nsleep 3");
    longest = 0;  // `start` measures these
    const double inCity = heldMegabytes();
    for (int visit = 1; visit <= visits; ++visit)
        for (auto [name, script] : ways) {
            play(name, script);
            director().popToRoot();
            play("  back", "sleep 0.3");
        }
    play("rest", "sleep 4");  // what is no longer seen goes
    return {longest, inCity, heldMegabytes()};
}

static Measure tour(
    "a tour of ten screens: the longest halt / what it may be", 1, [] { return touring(WAYS, 2).halt / HALT; });
static Measure moments("rewards, a new level, new heroes: the longest halt / what it may be", 1,
    [] { return touring(MOMENTS, 1).halt / HALT; });
static Measure memoryUse("memory in the city and after the tour / what it may be", 1, [] {
    const Tour tour = touring(WAYS, 1);
    fmt::print("  {:.0f} MB, {:.0f} MB\n", tour.inCity, tour.end);
    return std::max(tour.inCity / 150, tour.end / 200);
});
