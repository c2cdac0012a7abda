/*
 * Defines the tables of alliances, kingdoms and flags, which other files can link to because
 * realm.h declares these constants extern.
 */
#include "tables/realm.h"

namespace config {
const Table<EmbassyRow> allianceHelpConfig("allianceHelpConfig");
const Table<AllianceScienceRow> tempAllianceScience("tempAllianceScience");
const Table<AllianceBuildingRow> tempAllianceBuilding("tempAllianceBuilding");
const Table<TreasureRow> tempAlliTreasure("tempAlliTreasure");
const Table<AllianceLanguageRow> tempAllianceLanguage("tempAllianceLanguage");
const Table<AllianceStageRow> tempAlliLimitedComp("tempAlliLimitedComp");
const Table<AllianceStageTotalRow> tempAlliLimitedCompReward("tempAlliLimitedCompReward");
const Table<ManagerButtonRow> unionManagerConfig("unionManagerConfig");
const Table<MemberButtonRow> memberBtnTypeConfig("memberBtnTypeConfig");
// In a cell such as "3|0|5" the 0 stays in the list and passes the check, so 5 keeps place 3; a
// cell that is just "0" gives an empty list.
const Table<MemberButtonsRow> memberButtonConfig("memberButtonConfig");
const Table<AllianceRightRow> allianceRights("allianceRights");
const Table<AllianceSettingRow> infoChangeConfig("infoChangeConfig");
const Table<CountryFlagRow> tempCountryFlagList("tempCountryFlagList");
const Table<HonorCityRow> honorCities("honorCities");
const Table<KingdomSlotRow> kingdomSlots("kingdomSlots");
}  // namespace config
