#include "tables/war.h"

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
