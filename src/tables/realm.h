// The tables of alliances, kingdoms and flags. An alliance knows its roles by number: 1 leader to 5 newcomer; the
// ranks R5 to R1 count the other way.
#pragma once
#include "tables/offers.h"

struct EmbassyRow {
    int level = 0;
    int num = 0;             // helps that a job can get
    int reinforcements = 0;  // soldiers that may help defend the castle
    int time = 0;            // seconds that a help takes off
    FIELDS(level, num, reinforcements, time)
};

struct AllianceScienceRow {
    int code = 0, floor = 0;
    int points = 0;  // alliance technology level that opens it
    int max_lv = 0;
    int donate = 0;             // stars a level
    List<BuffValue, ';'> buff;  // of levels 1, 2, …, as shown: 5 is 5 %, or five members or, with no buff, slots
    List<int, ','> dom;         // experience that fills a star on the way to levels 1, 2, …
    int time = 0;               // seconds that a level takes once its stars are full
    PictureName<"icon/{}.png"> icon;
    TextId name, description;
    TextForm<1> destip;
    FIELDS(code, floor, points, max_lv, donate, buff, dom, time, icon, name, description, destip)
};

struct AllianceBuildingRow {
    static constexpr int snowman = 21;
    int index = 0;  // 1 to 5 fortresses, 6 to 9 mines, 21 the snowman
    int code = 0;
    TextId name;
    int Persons = 0, totalforce = 0, skillnumber = 0;  // members, power and technology levels that it takes
    FIELDS(index, code, name, Persons, totalforce, skillnumber)
};

struct TreasureRow {
    int code = 0, type = 0;  // 1 common to 4 mysterious
    TextId name;
    int needtime = 0;  // seconds to dig
    List<PrizeAmount, ';'> reward;
    FIELDS(code, type, name, needtime, reward)
};

struct AllianceLanguageRow {
    int index = 0;
    TextId code;  // its name, and what an alliance stores; the last is any language
    FIELDS(index, code)
};

struct AllianceStageRow {  // a day of the alliances' ranked event
    int index = 0, code = 0;
    TextId name;
    List<Ref<"tempScore">, ','> quest;
    List<int, ','> scores;  // points that earn each of the rewards
    List<PrizeAmount, ';'> rewards;
    RankPrizes rankreward1;  // places 1 to 10
    int time = 0;
    FIELDS(index, code, name, quest, scores, rewards, rankreward1, time)
};

struct AllianceStageTotalRow {  // a single row: the prizes of the whole event
    int code = 0;
    TextId name;
    RankPrizes rankreward1;
    FIELDS(code, name, rankreward1)
};

struct ManagerButtonRow {  // of the alliance's management menu, in the order shown
    int slot = 0;
    PictureName<"icon/{}"> pic;
    TextId type;
    int role = 0;  // the lowest that has it
    FIELDS(slot, pic, type, role)
};

struct MemberButtonRow {  // what one may do with a member
    int id = 0;
    TextId code;
    PictureName<"icon/{}"> pic, pic2;  // pic2 while there is no market
    FIELDS(id, code, pic, pic2)
};

struct MemberButtonsRow {
    int roles = 0;  // the viewer's, then the member's, 6 who asks to join: 15 is the leader looking at a newcomer
    List<Ref<"memberBtnTypeConfig">, '|'> buttons;  // on places 1, 2, …; 0 leaves a place empty
    FIELDS(roles, buttons)
};

struct AllianceRightRow {
    int index = 0;
    TextId name;
    bool R5 = false, R4 = false, R3 = false, R2 = false, R1 = false;  // the ranks that have it
    FIELDS(index, name, R5, R4, R3, R2, R1)
};

struct AllianceSettingRow {
    int index = 0;
    TextId typeNum;
    FIELDS(index, typeNum)
};

struct CountryFlagRow {
    int code = 0;
    std::string enname;
    PictureName<"flag/{}.png"> flagpic;
    FIELDS(code, enname, flagpic)
};

struct HonorCityRow {
    int index = 0;
    int x = 0, y = 0;
    TextId name;
    std::string key;  // in the reward records
    FIELDS(index, x, y, name, key)
};

struct KingdomSlotRow {  // where a kingdom stands on a sheet of the kingdom map, in pixels
    int index = 0, x = 0, y = 0;
    FIELDS(index, x, y)
};

namespace config {
extern const Table<EmbassyRow> allianceHelpConfig;
extern const Table<AllianceScienceRow> tempAllianceScience;
extern const Table<AllianceBuildingRow> tempAllianceBuilding;
extern const Table<TreasureRow> tempAlliTreasure;
extern const Table<AllianceLanguageRow> tempAllianceLanguage;
extern const Table<AllianceStageRow> tempAlliLimitedComp;
extern const Table<AllianceStageTotalRow> tempAlliLimitedCompReward;
extern const Table<ManagerButtonRow> unionManagerConfig;
extern const Table<MemberButtonRow> memberBtnTypeConfig;
extern const Table<MemberButtonsRow> memberButtonConfig;
extern const Table<AllianceRightRow> allianceRights;
extern const Table<AllianceSettingRow> infoChangeConfig;
extern const Table<CountryFlagRow> tempCountryFlagList;
extern const Table<HonorCityRow> honorCities;
extern const Table<KingdomSlotRow> kingdomSlots;
}  // namespace config
