// The tutorial's one timer: a step waits for a camera or a banner, then goes on.
#pragma once
#include <functional>

namespace GuideManager {
// Drops what has waited till now, and waits for nothing without `then`. Write that as on(this, …): screens come and go.
void setNextStep(double seconds = 0, std::function<void()> then = {});
bool isGuideOver();  // nothing waits
}  // namespace GuideManager
