#include "tables/city.h"

namespace config {
const Table<BuildingRow> tempBuilding("tempBuilding");
const Table<BuildingCurveRow> tempBuildingLevelUp("tempBuildingLevelUp");
const Table<SiteGroupRow> tempUnlockPosition("tempUnlockPosition");
const Table<SiteRow> pitConfig("pitConfig");
const Table<RingButtonRow> buttonListConfig("buttonListConfig");
const Table<SoldierPathRow> soldierMoveConfig("soldierMoveConfig");
const Table<SquareRow> squareConfig("squareConfig");
const Table<ResearchRow> tempCollegeBuff("tempCollegeBuff");
const Table<CityBuffRow> tempCityBuff("tempCityBuff");
const Table<WishRow> tempWish("tempWish");
const Table<CastleSkinRow> castleSkins("castleSkins");
const Table<GoldToTimeRow> tempGoldToTime("tempGoldToTime");
const Table<ResourceRow> tempResource("tempResource");
const Table<LoadingTipRow> tempLoadingTips("tempLoadingTips");
const Table<AssetRow> assets("assets"), assets2("assets2");
const Table<LanguageRow> tempLanguageList("tempLanguageList");
}  // namespace config
