// What the three skills of a hero do, counted from 0, and the books that raise them.
#pragma once
#include "engine/image.h"
#include "model/hero.h"

bool isOpen(const Hero& hero, int skill);
std::string whatOpens(const Hero& hero, int skill);    // empty once it is open
std::string skillName(const Hero& hero, int skill);    // with its level, if it can rise
std::string skillEffect(const Hero& hero, int skill);  // two lines: what it does, and out of which attribute

void showSkill(Image& icon, const Hero& hero, int skill);  // gray until it opens
// Tells it over the picture, as long as a finger rests there. `whose` may change, and give null.
void tellSkill(Image& icon, int skill, std::function<const Hero*()> whose);

void raiseSkill(const Hero& hero, int skill, std::function<void()> raised);  // opens the popup
