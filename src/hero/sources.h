// Where heroes get what they lack, and the way there.
#pragma once
#include "model/hero.h"

void showBookSources();                     // books that raise their level
void showSkillBookSources();                // and their skills
void showShardSources(const HeroRow& hero,  // as their rows name them
    std::function<void()> exchange = {});   // universal shards become his; none until he is won
