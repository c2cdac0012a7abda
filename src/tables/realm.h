// Alliances and the kingdom.
#pragma once
#include "tables/table.h"

struct AllianceBuildingRow {  // 1 to 5 fortresses, 6 to 9 mines, 21 the snowman
    static constexpr int snowman = 21;
    int index = 0, code = 0;
    TextId name;
    int Persons = 0, totalforce = 0, skillnumber = 0;  // members, power and technologies that it needs
    FIELDS(index, code, name, Persons, totalforce, skillnumber)
};

struct HonorCityRow {
    int index = 0;
    int x = 0, y = 0;
    TextId name;
    std::string key;  // in the records of its rewards
    FIELDS(index, x, y, name, key)
};

namespace config {
extern const Table<AllianceBuildingRow> tempAllianceBuilding;
extern const Table<HonorCityRow> honorCities;
}  // namespace config
