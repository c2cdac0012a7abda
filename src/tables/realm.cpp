#include "tables/realm.h"

namespace config {
const Table<AllianceBuildingRow> tempAllianceBuilding("tempAllianceBuilding");
const Table<HonorCityRow> honorCities("honorCities");
}  // namespace config
