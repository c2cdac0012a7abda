// Speed as ratios measured side by side in one run, so that they hold on any machine.
#pragma once
#include <functional>

// A figure beyond its limit fails the run.
struct Measure {
    Measure(const char* name, double limit, std::function<double()> figure);
};

// How many times as long f takes as the other; they take turns, so that both meet the same machine.
double ratio(const std::function<void()>& f, const std::function<void()>& other);

double heldMegabytes();  // that the process takes

// A frame of the scene that `open` pushes, to a loop that draws the same pictures; `step` comes before each frame.
double frameToPictures(const std::function<void()>& open, const std::function<void()>& step = {});
