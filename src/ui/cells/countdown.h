// Time that runs out, on a text and a bar. It goes by the server's clock, is right at once when a covered screen comes
// back, and ends with its text.
//   countdown(label, {.end = worker.endTime, .begin = worker.startTime, .bar = &bar, .ended = [this] { refresh(); }});
#pragma once
#include "engine/bars.h"
#include "engine/label.h"
#include "model/system.h"
#include "ui/format.h"

struct Countdown {
    int64_t end = 0, begin = 0;  // in seconds of the server's time
    Bar* bar = nullptr;          // fills from begin to end
    std::function<std::string(int64_t left)> write = clockText;
    std::function<void()> ended = {};  // once; a second after the start if time was up by then
    std::function<void()> asks = {};   // the server: a second after the end, never if time was up before the start
    bool empties = false;              // the bar, which shows what is left instead
};

void countdown(Text& label, Countdown time);  // in place of the one before
void stopCountdown(Text& label);              // the text stays as it is
