/*
 * Keeps the running timers in one list and calls those that are due whenever advanceTimers passes
 * time on. The list owns the timers, while a Timer handle only watches one, so dropping a handle
 * doesn't stop it. Stopped or ownerless timers are removed after the pass. The same call moves the
 * run time, which the wall clock follows once it has been set.
 */
#include "engine/timer.h"

#include "engine/log.h"

#include <ctime>
#include <optional>
#include <vector>

struct Timer::State {
    Weak<Owner> owner;
    // Tells a timer that never had an owner from one whose owner is gone.
    bool appWide;
    double interval;
    int times;
    std::function<void(double)> f;
    double waited = 0;
    bool stopped = false;
};

static std::vector<std::shared_ptr<Timer::State>> timers;
static double runSeconds = 0;
static std::optional<int64_t> wallOffset;

void Timer::stop() {
    if (auto timer = state.lock()) timer->stopped = true;
}

bool Timer::running() const {
    auto timer = state.lock();
    return timer && !timer->stopped && (timer->appWide || timer->owner);
}

static Timer start(Owner* owner, double interval, int times, std::function<void(double)> f) {
    auto state = std::make_shared<Timer::State>(Timer::State{owner, !owner, interval, times, std::move(f)});
    timers.push_back(state);
    Timer timer;
    timer.state = state;
    return timer;
}

Timer after(Owner* owner, double seconds, std::function<void()> f) { return every(owner, seconds, std::move(f), 1); }

Timer every(Owner* owner, double seconds, std::function<void()> f, int times) {
    // An interval of 0 means each frame, so short waits are raised to stay clear of it.
    return start(owner, std::max(seconds, 1e-4), times, [f = std::move(f)](double) { f(); });
}

Timer eachFrame(Owner* owner, std::function<void(double)> f) { return start(owner, 0, -1, std::move(f)); }

static bool ended(const Timer::State& timer) { return timer.stopped || !(timer.appWide || timer.owner); }

static void call(Timer::State& timer, double dt) {
    // Marked before the call, so the last callback already sees its timer as not running.
    if (timer.times > 0 && --timer.times == 0) timer.stopped = true;
    guarded("a timer", [&] { timer.f(dt); });
}

void advanceTimers(double dt) {
    runSeconds += dt;
    // The count is fixed beforehand: timers that callbacks add wait for the next pass.
    for (size_t i = 0, count = timers.size(); i < count; ++i) {
        auto timer = timers[i];
        if (ended(*timer) || !(timer->appWide || timer->owner->awake())) continue;
        if (timer->interval == 0) {
            call(*timer, dt);
            continue;
        }
        // After a long frame a timer makes up for at most a second's worth of calls, not for minutes.
        timer->waited = std::min(timer->waited + dt, timer->interval + 1);
        // The tiny margin absorbs rounding in the sum. With interval 0.1, a dt of 0.25 makes two
        // calls and carries 0.05 over.
        while (timer->waited + 1e-9 >= timer->interval && !ended(*timer)) {
            timer->waited -= timer->interval;
            call(*timer, timer->interval);
        }
    }
    std::erase_if(timers, [](const auto& timer) { return ended(*timer); });
}

double runTime() { return runSeconds; }

static int64_t readClock(clockid_t clock) {
    timespec now{};
    clock_gettime(clock, &now);
    return int64_t{now.tv_sec} * 1000 + now.tv_nsec / 1'000'000;
}

int64_t wallTime() {
    if (wallOffset) return *wallOffset + int64_t(runSeconds * 1000);
    // Measured once, so later changes to the device's clock don't show.
    static const int64_t begun = readClock(CLOCK_REALTIME) - readClock(CLOCK_BOOTTIME);
    return begun + readClock(CLOCK_BOOTTIME);
}

void setWallTime(int64_t now) { wallOffset = now - int64_t(runSeconds * 1000); }
