/*
 * Defines the city's tables and works out what a building costs, takes and gives at a level. Costs
 * and times scale a level 1 value by a percentage curve. Curves and per-level lists are read
 * through at(), which answers a level outside the list with a blank entry instead of failing.
 */
#include "tables/city.h"

#include "tables/resources.h"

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

const std::array<const Resource*, 5> WishRow::KINDS = {
    &resource::food, &resource::wood, &resource::iron, &resource::silver, &resource::steel};

template <class List>
static const typename List::value_type& at(const List& list, int place) {  // counted from 1
    // Static because callers get a reference, which must outlive the call.
    static const typename List::value_type none{};
    return place >= 1 && place <= int(list.size()) ? list[size_t(place) - 1] : none;
}

static int percent(int curve, int level) {
    // Without a curve the result is 0, and so is the cost or time. Levels above 30 count as 30.
    return curve ? at(config::tempBuildingLevelUp[curve].lv, std::min(level, topLevel)) : 0;
}

Costs BuildingRow::costs(int level) const {
    // Adding 99 rounds up: 150 at 145 percent is 21750, which gives 218, not 217.
    auto cost = [&](int64_t first, int curve) { return (first * percent(curve, level) + 99) / 100; };
    return {cost(food, foodtypeid), cost(wood, woodtypeid), cost(iron, irontypeid), cost(silver, silvertypeid)};
}

double BuildingRow::seconds(int level) const { return double(time) * percent(timetype, level) / 100; }

const List<BuildingRow::Need, ';'>& BuildingRow::needs(int level) const { return at(building, level); }

BuildingRow::Item BuildingRow::itemToLeave(int level) const { return at(item, level); }

int BuildingRow::figure(int level, int cell) const {
    // Titles fill the first row, so level 1 reads row 2; the guard keeps level 0 off the titles.
    return level < 1 ? 0 : at(at(information, level + 1), cell).value;
}

int BuildingRow::codeFigure(int level, int place) const { return at(at(codeinfo, level), place); }

const BuildingRow::Opening* BuildingRow::nextArms(int level) const {
    // Needs openArms sorted by rising level. With openings at 1, 4 and 7, level 5 stops at index
    // 2, which is also the number already open.
    auto next = std::find_if(openArms.begin(), openArms.end(), [&](auto& each) { return each.level > level; });
    return next == openArms.end() ? nullptr : &*next;
}

int BuildingRow::openTiers(int level) const {
    auto* next = nextArms(level);
    return int(next ? next - openArms.data() : openArms.size());
}

// At least 1, so a level below the first opening still gets the first troops.
int BuildingRow::defaultArms(int level) const { return at(openArms, std::max(1, openTiers(level))).arms; }

const List<Ref<"buttonListConfig">, ','>& BuildingRow::buttons(int status) const {
    static const List<Ref<"buttonListConfig">, ','> none;
    for (auto& menu : buildingStatus)
        if (menu.status == status) return menu.buttons;
    return none;
}
