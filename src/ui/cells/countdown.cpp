/*
 * Runs a countdown as a child node of its label, so that it is found again by tag and goes when
 * the label does. Each change of the server's time redraws text and bar, until the end is reached
 * and one callback is run.
 */
#include "ui/cells/countdown.h"

#include "engine/notice.h"
#include "model/notices.h"

namespace {
class Clock : public Node {
public:
    static constexpr int TAG = -111;

    Clock(Text& label, Countdown time) : label(label), time(std::move(time)), bar(this->time.bar) {
        // Chosen once, at the start: if the end had already passed, `ended` is called instead of
        // `asks`.
        const bool asks = this->time.asks && this->time.end >= proxy::now();
        listen(this, notice::SERVER_TIME_CHANGED, [this, asks](const Value&) {
            show();
            // `asks` adds one second: with an end at 100 it fires from 101, while `ended` fires
            // from 100.
            if (proxy::now() < this->time.end + asks) return;
            remove();
            if (auto& f = asks ? this->time.asks : this->time.ended) f();
        });
        show();
    }
    void entered() override { show(); }

private:
    int64_t secondsLeft() const { return std::max<int64_t>(time.end - proxy::now(), 0); }

    void show() {
        label.setText(time.write(secondsLeft()));
        if (!bar || !time.begin) return;
        const float share = 100 * float(secondsLeft()) / float(time.end - time.begin);
        bar->setPercent(time.empties ? share : 100 - share);
    }

    Text& label;
    Countdown time;
    Weak<Bar> bar;
};
}  // namespace

void countdown(Text& label, Countdown time) {
    stopCountdown(label);
    label.add(std::make_unique<Clock>(label, std::move(time)), 0, Clock::TAG);
}

void stopCountdown(Text& label) {
    if (Node* clock = label.child(Clock::TAG)) clock->remove();
}
