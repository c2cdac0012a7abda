// Dragons: their kinds, levels, skills and talents. No feature has them yet.
#pragma once
#include "tables/table.h"

// Its parts are split by ';' because lists of it split entries by '|': "7;20|8;5" holds two, 7
// with 20 and 8 with 5.
struct DragonCount {
    int code = 0, count = 0;
    FIELDS(code, count)
    static constexpr char separator = ';';
};
struct DragonGrowth {  // of an attribute
    int attribute = 0;
    double value = 0;
    FIELDS(attribute, value)
    static constexpr char separator = ';';
};
// Three parts in this order: "1;2;0.5" is kind 1, attribute 2, value 0.5. Effects and their
// descriptions share this shape, so attribute has to be read according to the list it came from.
struct DragonBoost {
    int kind = 0, attribute = 0;  // or a text that tells of it
    double value = 0;
    FIELDS(kind, attribute, value)
    static constexpr char separator = ';';
};

// Dragons and skills refer to each other. That works in any order of declaration because a Ref
// names its table by a string, not by the object.
struct DragonRow {
    int id = 0;
    TextId name, desc, get_desc, egg_name;
    int egg_id = 0;
    List<DragonCount, '|'> egg_piece_id;
    // Plain strings, without the path pattern that a PictureName carries in its type.
    std::string egg_icon, head_icon, talk_icon, march_pic, model, texture, spine_name, package_name;
    // Don't multiply by it unchecked: the default 0 would shrink the model to nothing.
    double modelScale = 0;  // 0: as it is
    int attFrame = 0, moveFrame = 0;
    int hatch_time = 0;                                 // seconds
    List<int, '|'> communicate_time, communicate_cond;  // for each level of its trust
    List<int, '|'> gift;                                // items that it likes
    DragonCount hold_crit;
    int nickname_cost = 0, order = 0;
    List<DragonCount, '|'> reputation_condition;
    int resource_type = 0;
    List<Ref<"tempDragonSkill">, '|'> skill;
    List<int, '|'> skill_slot_quality, skill_unlock_lv;
    int talentskill_init = 0;
    std::string function_on;
    FIELDS(id, name, desc, get_desc, egg_name, egg_id, egg_piece_id, egg_icon, head_icon, talk_icon, march_pic, model,
        texture, spine_name, package_name, modelScale, attFrame, moveFrame, hatch_time, communicate_time,
        communicate_cond, gift, hold_crit, nickname_cost, order, reputation_condition, resource_type, skill,
        skill_slot_quality, skill_unlock_lv, talentskill_init, function_on)
};

// One row stands for one kind at one level, so base_id and level together tell which it is; id is
// the row's own number.
struct DragonLevelRow {  // of one kind
    int id = 0;
    Ref<"tempDragonBase"> base_id;
    int level = 0;
    // Despite its name this leads to another row of this same table, not to an item. The item is
    // in level_item.
    Ref<"tempDragonBaseDetails"> nextLevelItemId;
    int attack = 0, att_distance = 0, att_interval = 0, crit_rate = 0, crit_damage = 0, first_target = 0;
    int exp = 0, exp_once = 0, exp_gold = 0;  // exp leads to the next level
    DragonCount exp_resource, level_item;
    int friendship = 0, friendship_decrease_time = 0;
    List<int, '|'> communicate_cooltime, communicate_friendship;
    FIELDS(id, base_id, level, nextLevelItemId, attack, att_distance, att_interval, crit_rate, crit_damage,
        first_target, exp, exp_once, exp_gold, exp_resource, level_item, friendship, friendship_decrease_time,
        communicate_cooltime, communicate_friendship)
};

// Holds the links to dragons in both directions: born_dragon is a single one, skill_learn_object a
// list.
struct DragonSkillRow {
    int id = 0;
    TextId name, desc, desc_long;
    std::string icon;
    Ref<"tempDragonBase"> born_dragon;
    List<Ref<"tempDragonBase">, '|'> skill_learn_object;
    int type = 0, quality = 0;
    bool is_special = false, isShowInList = false;
    int init_lv = 0, maxlv = 0, unlock_lv = 0, init_exp = 0, learn_gold = 0;
    List<DragonGrowth, '|'> base;
    List<double, '|'> base_add;  // for each level
    int base_target = 0, desc_num = 0, desc_num_add = 0;
    // Another skill of this table; boost_level and the two boost lists below belong with it.
    Ref<"tempDragonSkill"> boost_condition;
    int boost_level = 0;
    List<DragonBoost, '|'> boost_effect, boost_effect_desc;
    int cd_times = 0, continued_time = 0, get_staff = 0;
    std::string function_on;
    FIELDS(id, name, desc, desc_long, icon, born_dragon, skill_learn_object, type, quality, is_special, isShowInList,
        init_lv, maxlv, unlock_lv, init_exp, learn_gold, base, base_add, base_target, desc_num, desc_num_add,
        boost_condition, boost_level, boost_effect, boost_effect_desc, cd_times, continued_time, get_staff, function_on)
};

// The experience depends on level and quality together, so a search by level alone can hit the row
// of another quality.
struct DragonSkillExpRow {
    int id = 0, level = 0, quality = 0, exp = 0;
    FIELDS(id, level, quality, exp)
};

struct DragonPlace {  // in the tree of talents
    int row = 0, column = 0;
    FIELDS(row, column)
    static constexpr char separator = ';';
    // Compares row and column, so a place listed in one talent's relation can be matched with
    // another talent's position.
    bool operator==(const DragonPlace&) const = default;
};

struct DragonTalentRow {
    int code = 0;
    TextId name, description;
    std::string icon;
    int type = 0, maxlv = 0;
    // Check the size before indexing: a single entry serves all levels, otherwise level 3 takes
    // index 2.
    List<double, ','> buffvalue;  // for all levels, or for each
    int cdtime = 0;               // seconds
    // A bare number, not a Ref, so the type ties it to no table.
    int buffid = 0;
    TextId buffdes;
    DragonPlace position;
    // Links are stored as places, not codes, and only on the talent they start from. To find what
    // a talent needs, search the others for its position.
    List<DragonPlace, '|'> relation;  // where it leads
    FIELDS(code, name, description, icon, type, maxlv, buffvalue, cdtime, buffid, buffdes, position, relation)
};

namespace config {
extern const Table<DragonRow> tempDragonBase;
extern const Table<DragonLevelRow> tempDragonBaseDetails;
extern const Table<DragonSkillRow> tempDragonSkill;
extern const Table<DragonSkillExpRow> tempDragonSkillExp;
extern const Table<DragonTalentRow> tempDragonTalent;
}  // namespace config
