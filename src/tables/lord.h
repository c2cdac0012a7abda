// What a lord is led by and grows by: missions, daily quests, achievements, levels, talents, ranks; and the numbers of
// the messages to the server.
#pragma once
#include "tables/amount.h"
#include "tables/costs.h"

#include <array>

struct ProtocolRow {
    std::string name;
    int messageId = 0;
    FIELDS(name, messageId)
};

// What missions ask for, by their kind in the table. Those of the first lines are read off the player; the others are
// deeds that count one by one, from his first day on.
enum class Deed {
    // clang-format off
    Visit = 0, Raise = 1, Harvest = 2, Build = 3, Clear = 4, RaiseTo3 = 5, Research = 21, RaiseTo4 = 22,
    StrongMonster = 23, Outside = 58, Talents = 60, Alliance = 61,
    Gather = 6, Train = 7, Raid = 9, Scout = 10, Monsters = 11, Monster = 12, Ruins = 16, Donate = 46, Forge = 62,
    Wish = 63, World = 64, Activity = 65,
    // Other words for Monsters and Build.
    Hunt = 13, Rebuild = 17, Found = 49, Extend = 51,
    // No mission asks for these. The subject of soldiers and traps is their level.
    Heal = 101, Help = 102, Soldier = 1000, Trap, Kill, Break, Grow, Recruit, BuyGold,
    // Nor for these, which are read off the player, too. Rank is that of his best soldiers.
    Power = 2000, Heroes, Army, Rank
    // clang-format on
};

struct TaskRow : Costs {  // a mission; completeType, the kind of its goal, tells where "go" leads
    struct Gift {
        Ref<"DB_tempEquips"> code;
        int quality = 0;  // from 1
        FIELDS(code, quality)
        static constexpr char separator = ',';
    };
    int code = 0;
    int order = 0;     // 1 on the main line
    TextForm<1> name;  // with para2
    TextId target;
    int para2 = 0;  // the number to reach
    int completeType = 0, completeValue1 = 0, completeValue2 = 0;
    Deed deed() const { return Deed(completeType); }
    Ref<"tempBuilding", "pitConfig"> go;
    int lv = 0;
    Ref<"taskConfig"> lastCode, nextCode;  // neighbours in its chain
    PictureName<"icon/{}.png"> icon1, icon2;
    int exp = 0;
    std::string rewardshow;   // which of them the main line shows
    List<Gift, ';'> rewards;  // equipment
    FIELDS(code, order, name, target, para2, completeType, completeValue1, completeValue2, go, lv, lastCode, nextCode,
        icon1, icon2, exp, gold, food, wood, rewardshow, rewards)
};

struct DailyQuestRow {
    int code = 0;
    TextId name, desc;
    TextForm<2> target;  // with para1 and para2
    PictureName<"icon/{}.png", "goods/{}.png"> icon;
    int lv = 0;                // castle level from which it is open
    int para1 = 0, para2 = 0;  // the whole amount, and that of one step; para2 0: para1 or 1 makes a step
    int phase = 0, point = 0;  // steps, points for each
    int go = 0;
    FIELDS(code, name, desc, target, icon, lv, para1, para2, phase, point, go)
};

struct DailyQuestRewardRow {
    using Gifts = List<PrizeAmount, ';'>;
    int lv = 0;  // of the castle
    Gifts re1, re2, re3, re4, re5, re6, re7, re8, re9;
    FIELDS(lv, re1, re2, re3, re4, re5, re6, re7, re8, re9)

    const Gifts& box(int number) const {  // 1 to 9
        return *std::array{&re1, &re2, &re3, &re4, &re5, &re6, &re7, &re8, &re9}.at(number - 1);
    }
};

struct AchievementRow {
    struct Goal {
        TextForm<1> text;
        int value = 0;
        FIELDS(text, value)
        static constexpr char separator = ',';
    };
    int code = 0;
    TextId type;                  // its title
    int level = 0;                // castle level from which it is listed
    List<int, ','> reward;        // gold of each grade
    List<Goal, ';'> description;  // of each grade
    FIELDS(code, type, level, reward, description)
};

struct LordExpRow {
    int lv = 0;
    int exp = 0;                     // to the next level; 0 at the last
    int power = 0, skillpoints = 0;  // of all levels up to this one
    List<Amount, ';'> reward;
    FIELDS(lv, exp, power, skillpoints, reward)
};

struct LordScienceRow {  // a talent
    struct Need {
        Ref<"tempLordScience"> code;
        int level = 0;
        FIELDS(code, level)
        static constexpr char separator = ';';
    };
    int code = 0;  // its second digit is the tree: 0 combat, 1 develop, 2 support
    TextId name;
    TextForm<2> description;  // with the parts of skill
    PictureName<"icon/{}.png"> icon;
    Ref<"tempBuffList"> buff;
    int bufftype = 0;  // 1: base and add are hundredths of a percent
    int base = 0, add = 0, max_lv = 0;
    List<Need, '|'> condition_skill;  // one of them is enough
    List<Ref<"tempLordScience">, ','> nextskill;
    List<std::string, '|'> skill;  // of an active one
    int cdTime = 0;                // milliseconds; 0 for one that isn't active
    FIELDS(code, name, description, icon, buff, bufftype, base, add, max_lv, condition_skill, nextskill, skill, cdTime)

    template <class LevelOf>
    bool opens(LevelOf levelOf) const {  // to who has learnt that much
        return condition_skill.empty() ||
               std::ranges::any_of(condition_skill, [&](auto& need) { return levelOf(need.code) >= need.level; });
    }
};

struct ActiveSkillRow {
    int index = 0;
    Ref<"tempLordScience"> code;
    FIELDS(index, code)
};

struct MilitaryRankRow {
    struct Band {  // of scores, both ends included
        int low = 0, high = 0;
        FIELDS(low, high)
        static constexpr char separator = ',';
    };
    struct Gift {
        std::string kind;  // "tools"
        Ref<"tempGoods"> code;
        int count = 0;
        FIELDS(kind, code, count)
        static constexpr char separator = ',';
    };
    int code = 0;
    TextId name;
    Band ranknum;
    List<Gift, ';'> rewards;
    FIELDS(code, name, ranknum, rewards)
};

struct NotificationRow {
    int code = 0;
    TextId title, content;
    FIELDS(code, title, content)
};

namespace config {
extern const Table<ProtocolRow> Protocols;
extern const Table<TaskRow> taskConfig;
extern const Table<DailyQuestRow> tempDailyQuest;
extern const Table<DailyQuestRewardRow> tempDailyQuestReward;
extern const Table<AchievementRow> tempAchievement;
extern const Table<LordExpRow> tempLordExp;
extern const Table<LordScienceRow> tempLordScience;
extern const Table<ActiveSkillRow> activeSkills;
extern const Table<MilitaryRankRow> tempMilitaryRank;
extern const Table<NotificationRow> tempNotification;
}  // namespace config

const MilitaryRankRow* findMilitaryRankData(int64_t score);  // null outside all bands
