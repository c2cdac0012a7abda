/*
 * Defines the dragon tables; the header's extern declarations give these const objects external
 * linkage, which they would otherwise lack.
 */
#include "tables/dragon.h"

namespace config {
const Table<DragonRow> tempDragonBase("tempDragonBase");
const Table<DragonLevelRow> tempDragonBaseDetails("tempDragonBaseDetails");
const Table<DragonSkillRow> tempDragonSkill("tempDragonSkill");
const Table<DragonSkillExpRow> tempDragonSkillExp("tempDragonSkillExp");
const Table<DragonTalentRow> tempDragonTalent("tempDragonTalent");
}  // namespace config
