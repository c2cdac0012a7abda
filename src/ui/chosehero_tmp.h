#pragma once
#include "ui/cls.h"
namespace cls {
// What gets the hero who is to lead; whether those on a march can be chosen, too; the one chosen so far.
inline PopupDoor<std::function<void(int)>, bool, int> PopupChoseHero{"PopupChoseHero"};
}
