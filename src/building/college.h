// What the screens of the college share.
#pragma once
#include "ui/cells/countdown.h"
#include "ui/door.h"

namespace cls {
inline PopupDoor<int> LayerSkillInfo{"LayerSkillInfo"};  // a research
}

// Has a study end in time while the screen covers the city, whose own bar over the college sleeps.
void watchStudy(Node& screen);
Countdown studyTime();
void speedUpStudy(std::function<void()> done = {});  // for gold
void leadOut(Node& screen);                          // the tutorial points at the way back
