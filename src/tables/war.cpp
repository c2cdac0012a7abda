/*
 * Defines the tables of war and writes the values of buffs. written() goes by the type of the
 * buff, apart from one code that is told in minutes; gain() puts a sign before its result.
 */
#include "tables/war.h"

#include "tables/bonuses.h"
#include "tables/text.h"

namespace config {
const Table<ArmsRow> tempArms("tempArms");
const Table<MonsterRow> tempMonster("tempMonster");
const Table<ExploreRow> tempExplore("tempExplore");
const Table<NameplateRow> tempNameplate("tempNameplate");
const Table<HowToPlayRow> tempHowToPlay("tempHowToPlay");
const Table<HeroRow> tempHeroDetail("tempHeroDetail");
const Table<HeroExpRow> tempHeroExp("tempHeroExp"), tempHeroSkillExp("tempHeroSkillExp");
const Table<HeroLevelupRow> tempHeroLevelup("tempHeroLevelup");
const Table<HeroPowerRow> tempHeroPower("tempHeroPower");
const Table<HeroStarRow> tempHeroStar("tempHeroStar");
const Table<AppointRow> tempAppoint("tempAppoint");
const Table<BuffRow> tempBuffList("tempBuffList");
}  // namespace config

std::string BuffRow::written(double value, int decimals) const {
    // A share of 0.125 becomes 12.50%. This comes first, so the code below matters only for other
    // types.
    if (type == Share) return percentText(value * 100, decimals);
    if (code == buff::freeMinutes) return text(105590, returnFormat2(value));
    return type == Hours ? returnFormat2(value) : number_format(int64_t(std::floor(value + 1e-6)));  // 28.999… is 29
}

// The sign follows the row and not the value.
std::string BuffRow::gain(double value) const { return (Sign == 2 ? "-" : "+") + written(value); }
