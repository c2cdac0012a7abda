// Timers on the main loop, and the two clocks. Tests turn both by hand.
#pragma once
#include "engine/owner.h"

#include <cstdint>
#include <functional>
#include <memory>

class Timer {
public:
    void stop();
    bool running() const;

    struct State;
    std::weak_ptr<State> state;
};

// They end with their owner and wait while it sleeps; an owner of nullptr makes them app-wide.
Timer after(Owner* owner, double seconds, std::function<void()> f);
Timer every(Owner* owner, double seconds, std::function<void()> f, int times = -1);  // first after one interval
Timer eachFrame(Owner* owner, std::function<void(double dt)> f);

void advanceTimers(double dt);

double runTime();               // seconds the client has run
int64_t wallTime();             // milliseconds since 1970; no leap when the device's clock is set
void setWallTime(int64_t now);  // from then on it goes with the run time
