// The tables of the home city: buildings and what each level costs and gives, sites, ring buttons, research.
#pragma once
#include "tables/amount.h"
#include "tables/costs.h"

constexpr int topLevel = 30;  // of every building

struct CityPoint {  // in pixels of the city map, without the margin below it
    int x = 0, y = 0;
    FIELDS(x, y)
    static constexpr char separator = ',';
};

struct BuildingRow : Costs {  // costs and seconds are those of level 1
    struct Need {
        Ref<"tempBuilding"> code;
        int level = 0;
        FIELDS(code, level)
        static constexpr char separator = ',';
    };
    using Item = GoodsAmount<';'>;
    struct Figure {  // a cell of the level table: its value, or its text where it has none
        TextForm<1> text;
        int value = 0;
        FIELDS(text, value)
        static constexpr char separator = ',';
    };
    struct Detail {
        PictureName<"icon/{}.png"> icon;
        TextId label;
        int value = 0;
        FIELDS(icon, label, value)
        static constexpr char separator = ',';
    };
    struct Opening {  // from this level on the building trains these troops
        int level = 0;
        Ref<"tempArms"> arms;
        FIELDS(level, arms)
        static constexpr char separator = ';';
    };
    struct Menu {
        int status = 0;
        List<Ref<"buttonListConfig">, ','> buttons;
        FIELDS(status, buttons)
        static constexpr char separator = ';';
    };

    int code = 0;
    TextId name, description, destip, tip;  // the last two stand on the build and the upgrade panel
    PictureName<"city/building/{}.png"> pic;
    int num = 0;                          // most of them in one city
    List<List<Need, ';'>, '|'> building;  // to reach levels 1, 2, …
    List<Item, '|'> item;                 // to leave levels 1, 2, …
    Ref<"tempBuildingLevelUp"> foodtypeid, woodtypeid, irontypeid, silvertypeid, timetype;
    int time = 0;
    List<List<Figure, ';'>, '|'> information;  // titles, then levels 1, 2, …
    List<List<int, ';'>, '|'> codeinfo;
    List<List<Detail, ';'>, '|'> currentInfo;
    List<Opening, '|'> openArms;
    List<Menu, '|'> buildingStatus;
    FIELDS(code, name, description, destip, tip, pic, num, building, item, food, wood, iron, silver, foodtypeid,
        woodtypeid, irontypeid, silvertypeid, time, timetype, information, codeinfo, currentInfo, openArms,
        buildingStatus)

    // For reaching a level, before any reduction.
    Costs costs(int level) const;
    double seconds(int level) const;
    const List<Need, ';'>& needs(int level) const;

    Item itemToLeave(int level) const;
    int figure(int level, int cell) const;  // of the level table; cell 1 is the level itself
    int codeFigure(int level, int place = 1) const;
    int openTiers(int level) const;
    int defaultArms(int level) const;          // the best troops trained at the level; 0: none
    const Opening* nextArms(int level) const;  // those that open next
    const List<Ref<"buttonListConfig">, ','>& buttons(int status) const;
};

struct BuildingCurveRow {
    int typeid_ = 0;
    List<int, '|'> lv;  // percent of the value of level 1
    FIELDS(typeid_, lv)
};

struct SiteGroupRow : Costs {
    int code = 0, lv = 0;  // castle level from which the sites can be cleared
    List<Ref<"pitConfig">, ','> location;
    CityPoint coordinate;
    FIELDS(code, lv, food, wood, iron, silver, location, coordinate)
};

struct SiteRow {
    int location = 0, code = 0;
    Ref<"tempBuilding"> buildingId;
    int zorder = 0;
    CityPoint coordinate;
    FIELDS(location, code, buildingId, zorder, coordinate)
};

struct RingButtonRow {
    int id = 0;
    TextId code;
    PictureName<"icon/{}"> pic, pic2;
    FIELDS(id, code, pic, pic2)
};

struct SoldierPathRow {
    struct Step {
        int d = 0, x = 0, y = 0;  // facing on the way to the next point
        FIELDS(d, x, y)
        static constexpr char separator = ',';
    };
    Ref<"pitConfig"> location;
    List<Step, '|'> path;
    FIELDS(location, path)
};

struct SquareRow {
    int index = 0, x = 0, y = 0;
    FIELDS(index, x, y)
};

struct ResearchRow {
    struct Place {  // in the tree: rows from the top, columns in half widths of a node
        int row = 0, column = 0;
        FIELDS(row, column)
        static constexpr char separator = ';';
    };
    int code = 0;
    TextId name, description, type;
    PictureName<"icon/{}.png"> icon;
    int maxLv = 0;
    Place position;
    List<Place, '|'> relation;                                 // researches that need this one
    List<Ref<"tempCollegeBuff">, ','> relationScience;         // researches that this one needs
    List<int, ','> collegeLv, food, wood, iron, silver, time;  // of levels 1, 2, …
    List<BuffValue, ';'> buff;
    FIELDS(code, name, description, type, icon, maxLv, position, relation, relationScience, collegeLv, food, wood, iron,
        silver, time, buff)
};

struct CityBuffRow {
    int code = 0;
    TextId name, description;
    int lv = 0;  // 99: never listed
    List<Ref<"tempGoods">, ','> items;
    FIELDS(code, name, description, lv, items)
};

struct WishRow : Costs {  // what a wish brings, and how many are free
    static const std::array<const struct Resource*, 5> KINDS;
    int lv = 0, free = 0;
    FIELDS(lv, food, wood, iron, silver, steel, free)
};

struct CastleSkinRow {
    Ref<"tempGoods"> code;
    bool display = false;
    std::string city, world;
    PictureName<"cityskins/{}"> pic1new;
    FIELDS(code, display, city, world, pic1new)
};

struct GoldToTimeRow {
    int timeLeft = 0, goldToTime = 0, goldNeed = 0;
    FIELDS(timeLeft, goldToTime, goldNeed)
};

struct ResourceRow {
    int code = 0;
    TextId name;
    int num = 0;  // bought with one gold
    FIELDS(code, name, num)
};

struct LoadingTipRow {
    int index = 0;
    TextId tips;
    FIELDS(index, tips)
};

struct AssetRow {
    std::string texture, frames;
    FIELDS(texture, frames)
};

struct LanguageRow {
    int index = 0;
    TextId code;
    std::string config;
    PictureName<"flag/{}"> flag;
    std::string language, language_code;
    FIELDS(index, code, config, flag, language, language_code)
};

namespace config {
extern const Table<BuildingRow> tempBuilding;
extern const Table<BuildingCurveRow> tempBuildingLevelUp;
extern const Table<SiteGroupRow> tempUnlockPosition;
extern const Table<SiteRow> pitConfig;
extern const Table<RingButtonRow> buttonListConfig;
extern const Table<SoldierPathRow> soldierMoveConfig;
extern const Table<SquareRow> squareConfig;
extern const Table<ResearchRow> tempCollegeBuff;
extern const Table<CityBuffRow> tempCityBuff;
extern const Table<WishRow> tempWish;
extern const Table<CastleSkinRow> castleSkins;
extern const Table<GoldToTimeRow> tempGoldToTime;
extern const Table<ResourceRow> tempResource;
extern const Table<LoadingTipRow> tempLoadingTips;
extern const Table<AssetRow> assets, assets2;  // textures loaded before the city and the world open
extern const Table<LanguageRow> tempLanguageList;
}  // namespace config
