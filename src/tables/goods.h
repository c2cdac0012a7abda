// Items, recipes, the lord's equipment, and the words that no one may write.
#pragma once
#include "tables/amount.h"

#include <array>

struct GoodsPara {  // what one item gives; materials, soul stones and crystals use all fields of their kind
    struct Effects {
        std::array<BuffValue, 3> each;  // buff 0: no further one
        FIELDS(each[0].buff, each[0].value, each[1].buff, each[1].value, each[2].buff, each[2].value)
        static constexpr char separator = '|';
    };
    int amount = 0;  // seconds, resources, experience, …; else the kind of material or crystal
    int quality = 0;
    Ref<"tempGoods"> next, lower;  // the item of the next quality, and of the one below
    int need = 0;                  // materials for one of the next quality; a crystal's experience to it
    int exp = 0;                   // for the crystal that it is fed to
    Effects effects;
    int power = 0;
    FIELDS(amount, quality, next, lower, need, exp, effects, power)
    static constexpr char separator = ',';
};

struct GoodsRow {
    int code = 0;
    TextId name, description;
    PictureName<"goods/{}.png"> icon;
    int color = 0;            // 1 to 5; a crystal's level
    int type = 0;             // 7 material, 17 and 18 soul stone, 19 and 21 crystal
    int page = 0, page2 = 0;  // tab of the shop and of the bag: 1 resources, 2 war, 3 buff, 4 others; 0 none
    int order_num = 0, store_order = 0;
    int lv_limit = 0, lv = 0;  // castle level from which the shop sells it, and other lists offer it
    int price = 0;             // gold; 0 not sold
    int alliance_order = 0, alliance_price = 0;
    std::string useType;
    GoodsPara para;
    List<GoodsAmount<';'>, '|'> para1;  // of a chest or gift
    bool use = false, useall = false;
    Ref<"tempGoods"> compose_code;  // the item made of it
    std::string saleRewards;        // not empty: it can be sold
    FIELDS(code, name, description, icon, color, type, page, page2, order_num, store_order, lv_limit, lv, price,
        alliance_order, alliance_price, useType, para, para1, use, useall, compose_code, saleRewards)

    bool isShield() const { return useType == "8117"; }  // brings peace
    bool isForForge() const { return type == 7 || type == 17 || type == 18; }
};

struct ComposeRow {
    Ref<"tempGoods"> code;
    List<Ref<"tempGoods">, ','> material;
    List<int, ','> num;  // of each material
    FIELDS(code, material, num)
};

struct EquipRow {
    struct Material {
        Ref<"DB_tempMaterialtype"> type;
        int count = 0;
        FIELDS(type, count)
        static constexpr char separator = ',';
    };
    struct Range {
        Ref<"tempBuffList"> buff;
        double low = 0, high = 0;
        FIELDS(buff, low, high)
        static constexpr char separator = ',';
    };
    int code = 0;
    TextId name;
    Ref<"DB_tempEquipSets"> setcode;  // 0 for a plain piece
    int equiptype = 0;                // 1 weapon, 2 helmet, 3 armour, 4 shield, 5 boots, 6 leggings
    int level = 0;
    List<List<int, ','>, '|'> crystalType;  // by socket, the kinds of crystals that fit
    List<Material, '|'> makematerials;
    List<int, ','> makeEquip;              // levels of the piece that forging takes; empty for none
    int makecost = 0, maketime = 0;        // steel, seconds
    List<List<Range, '|'>, ';'> bufflist;  // this and the next lists: by quality 0 to 5
    List<int, ','> refine, refinecost, power;
    int fusenum = 0;                                     // materials that it yields when taken apart
    PictureName<"equipments/{}", "equipcombin/{}"> pic;  // the second for a piece of a set
    FIELDS(code, name, setcode, equiptype, level, crystalType, makematerials, makeEquip, makecost, maketime, bufflist,
        refine, refinecost, power, fusenum, pic)
};

struct EquipSetRow {
    using Bonuses = List<BuffValue, '|'>;  // for two, four and six pieces
    TextId setcode;                        // its name
    int level = 0;
    PictureName<"equipcombin/{}.png"> pic;
    TextId effectsdes;
    Bonuses bufflist1, bufflist2, bufflist3, bufflist4, bufflist5, bufflist6;
    FIELDS(setcode, level, pic, effectsdes, bufflist1, bufflist2, bufflist3, bufflist4, bufflist5, bufflist6)

    const Bonuses& bonuses(int quality) const {  // 0 to 5
        return *std::array{&bufflist1, &bufflist2, &bufflist3, &bufflist4, &bufflist5, &bufflist6}.at(quality);
    }
};

struct MaterialTypeRow {
    int type = 0;
    TextId code;  // its name
    FIELDS(type, code)
};

struct WarningRow {
    int index = 0;
    std::string word;
    FIELDS(index, word)
};

namespace config {
extern const Table<GoodsRow> tempGoods;
extern const Table<ComposeRow> tempCompose;
extern const Table<EquipRow> DB_tempEquips;
extern const Table<EquipSetRow> DB_tempEquipSets;
extern const Table<MaterialTypeRow> DB_tempMaterialtype;
extern const Table<WarningRow> StaticData_warning;
}  // namespace config
