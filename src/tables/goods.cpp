/*
 * Defines the tables of items, recipes, equipment and barred words; including the header first
 * gives these const objects external linkage.
 */
#include "tables/goods.h"

namespace config {
const Table<GoodsRow> tempGoods("tempGoods");
const Table<ComposeRow> tempCompose("tempCompose");
const Table<EquipRow> DB_tempEquips("DB_tempEquips");
const Table<EquipSetRow> DB_tempEquipSets("DB_tempEquipSets");
const Table<MaterialTypeRow> DB_tempMaterialtype("DB_tempMaterialtype");
const Table<WarningRow> StaticData_warning("StaticData_warning");
}  // namespace config
