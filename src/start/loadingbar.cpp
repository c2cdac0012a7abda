/*
 * Shows progress on nodes found in a loading layout: show() sets bar, figure and runner from one
 * percentage, and moveTo() reaches a target by calling show() from a timer.
 */
#include "start/loadingbar.h"

#include "engine/action.h"
#include "tables/text.h"

LoadingBar::LoadingBar(Node& layout)
    : track(layout.find("track")),
      bar(layout.find<Bar>("progress")),
      label(layout.find<Text>("txt_percent")),
      status(layout.find<Text>("txt_progress")),
      runner(layout.find("runner")) {
    std::vector<std::string> steps;
    for (int i = 0; i <= 8; ++i) steps.push_back(fmt::format("loading/silhouette/000{}.png", i));
    runner.run(forever(frames(0.05, steps)));
}

void LoadingBar::show(float percent) {
    bar.setPercent(percent);
    label.setText(percentText(int(bar.percent())));
    runner.setPosition(track.size().width * bar.percent() / 100, runner.position().y);
}

void LoadingBar::moveTo(float to, int steps) {
    movement.stop();
    // Read after the old movement has stopped, so a new one goes on from what is shown: from 40 to
    // 100 in 5 steps gives 52, 64, 76, 88, 100.
    float from = bar.percent();
    auto step = [=, this, done = 0]() mutable { show(from + (to - from) * float(++done) / float(steps)); };
    movement = every(&track, 0.02, step, steps);
}

void LoadingBar::say(int textId) { status.setText(textId ? text(textId) : ""); }

void LoadingBar::setVisible(bool visible) {
    track.setVisible(visible);
    status.setVisible(visible);
}
