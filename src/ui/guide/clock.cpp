#include "ui/guide/clock.h"

#include "engine/timer.h"

static constexpr double TICK = 0.2;  // it goes on at the first one after the wait

static Timer waiting;

void GuideManager::setNextStep(double seconds, std::function<void()> then) {
    waiting.stop();
    if (then) waiting = after(nullptr, (std::floor(seconds / TICK) + 1) * TICK, std::move(then));
}

bool GuideManager::isGuideOver() { return !waiting.running(); }
