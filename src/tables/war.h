// Troops and traps, monsters, exploration, heroes with their posts, and buffs.
#pragma once
#include "tables/amount.h"
#include "tables/costs.h"

using ArmsCounts = std::map<int, int64_t>;  // soldiers and traps, by code
constexpr bool isTrap(int armsCode) { return armsCode / 100000 == 416; }

struct ArmsRow : Costs {  // a soldier or trap; code + 1 is the next rank of the kind
    int code = 0;
    Ref<"tempBuilding"> buildingCode;
    int level = 0;
    int armytype = 0;  // 1 to 8, two for each kind of soldier; 0 for traps
    TextId name, des;
    int attack = 0, defense = 0, hp = 0, range = 0, speed = 0, heavy = 0;
    int battle = 0;   // power of ten
    int consume = 0;  // food an hour for a hundred of them, as the server counts it
    int trainingTime = 0;
    FIELDS(code, buildingCode, level, armytype, name, des, attack, defense, hp, range, speed, heavy, battle, consume,
        food, wood, iron, silver, trainingTime)
};

struct MonsterRow {
    int code = 0, level = 0;
    TextId name, description;
    int type = 0;                        // its look
    List<Ref<"tempGoods">, ';'> screen;  // goods it may leave
    List<Amount, ';'> firstkill;         // for the first victory; without one the level is open to all
    int battle = 0, exp = 0;             // power in tenths and experience, as the server counts them
    FIELDS(code, level, name, description, type, screen, firstkill, battle, exp)
};

struct ExploreRow {
    int level = 0, time = 0;             // the last row is of the alliance's snowman
    int battle = 0;                      // of its guards, as in tempMonster
    List<Ref<"tempGoods">, ';'> screen;  // goods that may be found
    List<Amount, ';'> reward2, reward3;  // of the snowman
    FIELDS(level, time, battle, screen, reward2, reward3)
};

struct NameplateRow {
    int code = 0;
    PictureName<"world/{}.png"> pic;
    FIELDS(code, pic)
};

struct HowToPlayRow {
    int index = 0;
    TextId title;
    PictureName<"{}"> pic;
    List<TextId, ','> content;
    FIELDS(index, title, pic, content)
};

struct HeroSkill {
    TextId skill;  // its name, and its code in a hero's record
    PictureName<"icon/{}.jpg"> skillicon;
    List<Ref<"tempBuffList">, ','> buff;
    List<double, ','> add, UpgradeValue;                  // of each buff: at skill level 1, and for each further level
    List<List<Ref<"tempBuilding">, ','>, ';'> condition;  // of each buff: the buildings where it counts
    TextId buffdes;
    int lv = 0;  // hero level that opens it, 0 for never

    size_t count() const { return std::min({buff.size(), add.size(), UpgradeValue.size()}); }
    auto tie() { return std::tie(skill, skillicon, buff, add, UpgradeValue, condition, buffdes, lv); }
};

struct HeroRow {  // a hero at one number of stars; all his rows share the name
    int code = 0;
    TextId name;
    int star = 0, color = 0;
    int type = 0;  // 1 attack, 2 defence, 3 health
    PictureName<"hero/{}.png"> pic;
    double powerrate = 0;           // power of a point of the main attribute
    Amount analysis;                // shards
    List<int, ','> org;             // where the shards come from
    double wb = 0, wk = 0, wg = 0;  // attack: at level 1, for each level, for each star step
    double db = 0, dk = 0, dg = 0;  // defence
    double hb = 0, hk = 0, hg = 0;  // health
    int baseatt = 0, basedef = 0, basehp = 0;
    Ref<"tempHeroLevelup"> attup, defup, hpup;  // how they grow with the level
    std::array<HeroSkill, 3> skills;

    template <class F>
    decltype(auto) fields(F&& f) {
        return std::apply(
            f, std::tuple_cat(std::tie(code, name, star, color, type, pic, powerrate, analysis, org, wb, wk, wg, db, dk,
                                  dg, hb, hk, hg, baseatt, attup, basedef, defup, basehp, hpup),
                   skills[0].tie(), skills[1].tie(), skills[2].tie()));
    }
    static constexpr auto fieldNames() {
        constexpr std::string_view names =
            "code, name, star, color, type, pic, powerrate, analysis, org, wb, wk, wg, db, dk, dg, hb, hk, hg,"
            "baseatt, attup, basedef, defup, basehp, hpup,"
            "skill1, skillicon1, buff1, add1, UpgradeValue1, condition1, buffdes1, lv1,"
            "skill2, skillicon2, buff2, add2, UpgradeValue2, condition2, buffdes2, lv2,"
            "skill3, skillicon3, buff3, add3, UpgradeValue3, condition3, buffdes3, lv3";
        return splitNames<countNames(names)>(names);
    }
};

struct HeroExpRow {  // experience that leads from this level to the next
    int lv = 0;
    List<int, ','> exp;  // of heroes: for the colours 2 to 5; of skills: four times the same
    FIELDS(lv, exp)
};

struct HeroLevelupRow {
    int code = 0;
    List<int, ','> lv;  // percent of the base value at levels 1 to 50
    FIELDS(code, lv)
};

struct HeroPowerRow {
    int index = 0, lv = 0;
    int star1 = 0, star2 = 0, star3 = 0, star4 = 0, star5 = 0, star6 = 0;
    FIELDS(index, lv, star1, star2, star3, star4, star5, star6)
};

struct HeroStarRow {
    int Star = 0, lvlimit = 0;
    List<int, ','> Goods;
    FIELDS(Star, lvlimit, Goods)
};

struct AppointRow {  // the two hero posts of a building
    Ref<"tempBuilding"> code;
    TextId name;
    PictureName<"icon/{}.png"> icon;
    int type = 0;  // what counts of the hero: 1 defence, 2 health
    Ref<"tempBuffList"> buffCode;
    double buffRate = 0;
    int lock1 = 0, lock2 = 0;  // building levels that open the posts
    TextId introduce, statues;
    FIELDS(code, name, icon, type, buffCode, buffRate, lock1, lock2, introduce, statues)
};

struct BuffRow {
    int code = 0;
    TextId name;
    int category = 0;  // group on the lord's page, which lists it if show is set
    bool show = false;
    enum { Number, Share, Hours };
    int type = 0;    // of the value: a share of 1, say 0.2, is shown as 20%
    int Sign = 0;    // 2: shown with a minus
    int screen = 0;  // scout reports list 1 and 4 from watchtower level 24, 2 from 28, 0 never
    FIELDS(code, name, category, show, type, Sign, screen)

    std::string written(
        double value, int decimals = 2) const;  // 12.50%, 7,000, 1.5 or 10 min; the decimals are those of shares
    std::string gain(double value) const;       // +12.50%
};

namespace config {
extern const Table<ArmsRow> tempArms;
extern const Table<MonsterRow> tempMonster;
extern const Table<ExploreRow> tempExplore;
extern const Table<NameplateRow> tempNameplate;
extern const Table<HowToPlayRow> tempHowToPlay;
extern const Table<HeroRow> tempHeroDetail;
extern const Table<HeroExpRow> tempHeroExp, tempHeroSkillExp;
extern const Table<HeroLevelupRow> tempHeroLevelup;
extern const Table<HeroPowerRow> tempHeroPower;
extern const Table<HeroStarRow> tempHeroStar;
extern const Table<AppointRow> tempAppoint;
extern const Table<BuffRow> tempBuffList;
}  // namespace config
