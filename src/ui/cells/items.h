// What the player can get or hold, in cells: items, equipment, heroes, resources. A tap tells what it is.
//   showItems(layout.find("list_rewards"), itemsOf(row.rewards));
//   auto& cell = row.add<ItemCell>(goodsItem(200001, 5));
#pragma once
#include "model/reward.h"
#include "tables/amount.h"
#include "ui/form.h"

struct Item {
    std::string picture;
    int color = 1;  // of the frame: 1 to 7
    std::string count = {}, name = {};
    std::string kind = {};   // "food", "gold", …; of items none
    int64_t num = 0;         // of that
    std::string badge = {};  // of the set that a piece of equipment belongs to
    std::function<void()> details = {};
};
using Items = std::vector<Item>;

// A number of 0 isn't shown.
Item goodsItem(int code, int64_t num = 0);
Item equipItem(int code, int quality, int64_t num = 0);  // quality 0 to 5
Item heroItem(int code);
Item itemOf(std::string_view kind, int64_t num = 0);  // "food", "gold", "allihonor", …, or the code of an item
Item itemOf(const Reward& reward);

Items itemsOf(const std::vector<Reward>& rewards);
Items itemsOf(const std::vector<Amount>& amounts);
Items itemsIn(int chest);           // a chest or package, by its code
Items itemsOf(const Value& gains);  // {"200001": 5, "gold": 20}, or the texts of tables: "200001,5;gold,20"

// 96 wide; with its name below it 128.
class ItemCell : public FormNode {
public:
    explicit ItemCell(const Item& item = {}, bool isNamed = false);
    void show(const Item& item);
};

// In place of what the list, row or column has shown before.
void showItems(Node& in, const Items& items, bool areNamed = false);
void showItemRows(Node& column, const Items& items, size_t inRow);  // with their names
