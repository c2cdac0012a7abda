// A crystal grows by what it is fed: experience stones and other crystals.
#include "engine/bars.h"
#include "engine/tableview.h"
#include "equip/show.h"
#include "ui/cells/count.h"
#include "ui/doors/equip.h"
#include "ui/format.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::equipProxy, proxy::goodsProxy;

namespace {
// Feeds one crystal with stones and other crystals. refresh() shows the crystal and rebuilds
// `foods`; each row then writes its chosen amount straight into its Food, and the sum over all of
// them limits what any row may still add. feed() sends the choice, and once it succeeds the
// proxies are updated and everything is drawn again for the id that the reply names.
constexpr const char* LAYOUT = "layout/CrystalGrow.csb";

struct Food {
    int64_t id = 0;  // of a crystal; 0 for stones
    int code = 0;
    int64_t held = 0, chosen = 0;
    bool isSet = false;

    // At least 1, because fitting() divides by it.
    int64_t worth() const { return std::max<int64_t>(config::tempGoods[code].para.exp, 1); }
    // Rounds up, so that the last one may overshoot: 250 missing at a worth of 100 gives 3. The
    // result stays between 0 and what is held, also when exp is negative.
    int64_t fitting(int64_t exp) const { return std::clamp<int64_t>((exp + worth() - 1) / worth(), 0, held); }
};

class FoodRow : public FormNode {
public:
    FoodRow()
        : FormNode(LAYOUT, "food"), cell(find("item").add<ItemCell>()), count(find("count").add<CountChooser>()) {}

    // Of the experience `needed`, `left` tells what nothing is chosen for yet.
    void show(Food& food, int64_t needed, const std::function<int64_t()>& left) {
        auto& row = config::tempGoods[food.code];
        // A row is used again for other food. While the old callback is attached, setting the
        // range or the count could write into the Food shown before.
        count.onChange = nullptr;
        cell.show(food.id ? crystalItem(row) : goodsItem(food.code));
        setName(fmt::format("food_{}", food.id ? food.id : food.code));
        find("img_worn").setVisible(food.isSet);
        setTexts(*this, {{"txt_food", row.name.id}, {"txt_worth", text(107509) + " " + signedText(row.para.exp)}});
        auto tell = [this, &food, left](int64_t chosen) {
            // left() already counts what this row has chosen, so that is added back. With 1000
            // needed, 600 chosen elsewhere and 2 × 100 here, 200 is left and 400 is open to this
            // row: 4 pieces.
            const int64_t most = food.fitting(left() + food.chosen * food.worth());
            // Too many is set back to what fits, and this pass stores nothing.
            if (chosen > most) return count.setCount(most);
            food.chosen = chosen;
            setTexts(*this, {{"txt_count", shareText(chosen, food.held)}});
        };
        // The range looks at the whole need only; what the other rows take changes all the time
        // and is checked in `tell`.
        count.setRange({.least = 0, .most = food.fitting(needed), .canBeNone = true});
        count.setCount(food.chosen);
        count.onChange = tell;
        // The count was set without a callback, so the limit and the text are brought up to date
        // by hand.
        tell(food.chosen);
    }

private:
    ItemCell& cell;
    CountChooser& count;
};

class Layer_CrystalUpgrade : public ScreenLayer {
public:
    explicit Layer_CrystalUpgrade(int64_t id)
        : ScreenLayer(LAYOUT, 172008, {.closesAll = true}), id(id), list(layout.find<TableView>("list")) {
        list.setCells([] { return std::make_unique<FoodRow>(); },
            [this](FoodRow& row, int index) {
                // The need is fixed when the row is shown, while chosen() is summed again on each
                // call.
                const int64_t needed = toLastLevel();
                row.show(foods[size_t(index)], needed, [this, needed] { return needed - chosen(); });
            });
        setTaps(layout, {{"btn_feed", [this] { feed(); }, "sound23"}});
        refresh();
    }

private:
    void refresh() {
        const Crystal* crystal = equipProxy.getCrystalDataById(id);
        if (!crystal) return;
        auto& row = crystal->row();
        const bool isBest = !row.para.next;
        layout.find("item").removeChildren();
        layout.find("item").add<ItemCell>(crystalItem(row));
        setTexts(layout, {{"txt_name", row.name.id}, {"txt_exp", isBest ? "" : shareText(crystal->exp, row.para.need)},
                             {"txt_level", levelText(text(105455), row.para.quality + 1)},
                             {"txt_next", isBest ? "MAX" : levelText(text(102176), row.para.quality + 2)}});
        // The best crystal has no next level whose need could serve as divisor, so its bar is
        // simply full.
        layout.find<Bar>("bar_exp").setPercent(isBest ? 100 : 100 * float(crystal->exp) / float(row.para.need));
        showAttributes(layout.find("effects"), effectsOf(row));
        showAttributes(layout.find("next_effects"),
            isBest ? std::vector<Attribute>() : effectsOf(config::tempGoods[row.para.next]));
        layout.find<Button>("btn_feed").setEnabled(!isBest);
        layout.find<Button>("btn_feed").setBright(!isBest);
        findFood();
    }

    void findFood() {
        constexpr int FIRST_STONE = 201408, LAST_STONE = 201413;
        constexpr float HEIGHT = 164;
        // Starting anew also sets all chosen amounts back to 0, as what is held may have changed.
        foods.clear();
        for (auto& goods : goodsProxy.getGoods())
            if (goods.code >= FIRST_STONE && goods.code <= LAST_STONE)
                foods.push_back({.code = goods.code, .held = goods.num});
        // The crystal can't eat itself. Those set in a piece are offered too, but marked.
        for (auto* crystal : equipProxy.getCrystalData())
            if (crystal->id != id)
                foods.push_back(
                    {.id = crystal->id, .code = crystal->code, .held = crystal->num, .isSet = crystal->state == 1});
        // The rows refer to elements of `foods`, which have just been replaced, so they must be
        // bound again at once.
        list.reload(foods.size(), HEIGHT);
        list.refill();
    }

    // The needs of all levels still to climb, less what is already gained: needs of 100 and 200
    // with 30 gained give 270. At the last level nothing is added, so the result is zero or below
    // and no food fits.
    int64_t toLastLevel() const {
        const Crystal* crystal = equipProxy.getCrystalDataById(id);
        if (!crystal) return 0;
        int64_t exp = -crystal->exp;
        for (auto* row = &crystal->row(); row->para.next; row = &config::tempGoods[row->para.next])
            exp += row->para.need;
        return exp;
    }
    int64_t chosen() const {
        int64_t exp = 0;
        for (auto& food : foods) exp += food.chosen * food.worth();
        return exp;
    }

    void feed() {
        std::map<int64_t, int64_t> crystals;
        std::map<int, int64_t> stones;
        std::vector<Value::Member> eaten, used;
        // The members hold only views of their keys. A deque doesn't move its strings as it grows;
        // a vector would, and the views would dangle.
        std::deque<std::string> keys;
        for (auto& food : foods) {
            if (!food.chosen) continue;
            auto& key = keys.emplace_back(std::to_string(food.id ? food.id : food.code));
            (food.id ? eaten : used).emplace_back(key, food.chosen);
            // Crystals note how many are eaten, stones how many remain: 3 of 10 gives 3 for a
            // crystal and 7 for a stone. That is what deleteCrystal() and setCounts() take below.
            if (food.id) crystals[food.id] = food.chosen;
            else stones[food.code] = food.held - food.chosen;
        }
        if (eaten.empty() && used.empty()) return Toast::show(text(122710));
        submit({.message = "CS_EQUIPMENT_CRYSTAL_UPGRADE",
            .content = {{"id", id}, {"crystals", Value::map(eaten)}, {"stones", Value::map(used)}},
            .success =
                [=, id = id](const Value& reply) {
                    // Works on copies made when the request was sent, `id` among them, so it
                    // doesn't reach into the layer.
                    for (auto& [crystal, num] : crystals) equipProxy.deleteCrystal(crystal, num);
                    goodsProxy.setCounts(stones);
                    equipProxy.updateCrystal(id, reply["crystal"]);
                },
            .screen = on(this, [this](const Value& reply) {
                // The grown crystal may bear another id, so the layer follows it before drawing
                // again.
                id = reply["crystal"]["id"].num();
                refresh();
            })});
    }

    int64_t id;
    TableView& list;
    std::vector<Food> foods;
};
const bool opened = cls::Layer_CrystalUpgrade.opens<Layer_CrystalUpgrade>();
}  // namespace
