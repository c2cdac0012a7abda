// What the screens of the talents share.
#pragma once
#include "model/lordskill.h"
#include "tables/lord.h"
#include "ui/door.h"

namespace cls {
inline PopupDoor<int> PopupSkillUpgrade{"PopupSkillUpgrade"};  // a talent
}

const char* talentFrame(int code);  // by its tree
