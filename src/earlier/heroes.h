// What the earlier hero screens share.
#pragma once
#include "engine/tableview.h"
#include "tables/war.h"

std::array<int, 3> statsAt(const HeroRow& hero, int level);      // attack, defence and health
void showStats(const Node& in, const HeroRow& hero, int level);  // "txt_attack", "txt_defence" and "txt_health"
int skillLevel(const HeroSkill& skill, int heroLevel);           // a step every third level from the one that opens it
void dismissHero(int code, std::function<void()> gone);          // once the player has agreed
void scrollHeroes(TableView& strip, size_t fit, float by);       // the player's own, unless so many fit into it
