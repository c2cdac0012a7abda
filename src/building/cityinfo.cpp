// What the city yields an hour, in all and by building, and the hero who defends it.
#include "engine/bars.h"
#include "engine/layout.h"
#include "engine/listview.h"
#include "engine/timeline.h"
#include "model/army.h"
#include "model/buff.h"
#include "model/hero.h"
#include "model/resource.h"
#include "model/user.h"
#include "tables/bonuses.h"
#include "ui/cells/herocard.h"
#include "ui/colors.h"
#include "ui/doors/city.h"
#include "ui/format.h"
#include "ui/guide/pointer.h"
#include "ui/keep.h"
#include "ui/openers.h"
#include "ui/popups/alert.h"
#include "ui/popups/dialog.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

#include <cmath>

using proxy::heroProxy, proxy::resourceProxy, proxy::userProxy;

namespace {
// Shows what the city yields an hour, with the heroes who can defend it, and splits the income of
// one kind of building into its sources and its single buildings. A tap on an open resource pushes
// the second screen with a building code, which producedBy turns back into a resource. Both
// screens read resourceProxy and refill their lists whole from the callback given to keep.
// Fractional amounts go through hourly and so are rounded down, 28.9 to 28, while the small
// addition saves a product that falls just short of a whole number.
int64_t whole(double value) { return int64_t(std::floor(value + 1e-6)); }  // 0.29 * 100 is a little less than 29

std::string hourly(double amount) { return text(105594, whole(amount)); }

std::string cityTitle() { return levelText(text(102281), userProxy.getLevel()); }

// Food stands in when no resource belongs to the building, so the caller gets a valid reference
// for whatever code it was opened with.
const Resource& producedBy(int building) {
    auto* produce = findGain(&Resource::building, building);
    return produce ? *produce : resource::food;
}

void showOutput(Node& row, const Resource& of) {
    row.find<Image>("icon_tubiao").setPicture(of.picture);
    setTexts(row, {{"text_chanliang", text(102134, text(of.name))}});
}

class SceneCityInfo : public Screen {
public:
    SceneCityInfo() : Screen("layout/CityInfo.csb", cityTitle()) {
        // Without a hero to choose, the block goes for good, which is why showHeroes seeks its
        // list and accepts that there is none.
        if (heroProxy.getDefendableHeros().empty()) layout.find("bgr_haveHeros").remove();
        keep(*this, [this] {
            showHeroes();
            yields.refill([this] {
                for (auto& each : COSTS) addYield(each);
            });
        });
    }

private:
    void addYield(const Resource& of) {
        Node& row = yields.addRow<FormNode>("layout/CityInfo.csb", "mode");
        showOutput(row, of);
        // Only the farm's row keeps the upkeep, the total that the troops consume; the minus sign
        // is put in front by hand.
        if (of.building != building::farm) row.find("upkeep").remove();
        else setTexts(row, {{"txt_upkeep", "-" + hourly(double(proxy::armsProxy.getTotalConsumeRate()))}});
        // With a castleLevel of 10, a city at level 10 gets the amount and the way to the details,
        // and one at level 9 falls through to the locked row.
        if (userProxy.getLevel() >= of.castleLevel) {
            setTexts(row, {{"text_shuzi", hourly(double(resourceProxy.getBuildingTotalBonus(of.building)))}});
            return press(row, [&of] { cls::SceneCityIncome.push(of.building); });
        }
        const std::string closed = text(102299, of.castleLevel);
        // Overwrites the title that showOutput has set with the bare name, so this has to come
        // after it.
        setTexts(row, {{"text_chanliang", of.name}, {"text_shuzi", closed}});
        row.find<Text>("text_shuzi").setColor(COLOR_SOFT);
        row.find<Image>("arrow").setPicture("ui/kit/lock.png");
        press(row, [closed] { Toast::show(closed); });
    }

    void showHeroes() {
        auto* heroes = layout.seek<ListView>("list_heroes");
        if (!heroes) return;
        // An empty list means the first showing. Only then is the defender scrolled to, so a later
        // refresh doesn't move the list away from where the player left it.
        const bool isNew = heroes->rowCount() == 0;
        int defender = -1;
        heroes->refill([&] {
            for (auto* hero : heroProxy.getDefendableHeros()) {
                const bool defends = hero->status == Hero::defender;
                // Read before the row is added, the count is the index that this hero will get:
                // with two rows there, the third hero has index 2.
                if (defends) defender = heroes->rowCount();
                Node& cell = heroes->addRow<FormNode>("layout/CityInfo.csb", "hero");
                cell.find("card").add<HeroCard>(hero->code, hero->level).find("level").setVisible(false);
                cell.find("mark").setVisible(defends);
                press(cell, [this, code = hero->code] { setDefender(code); });
            }
        });
        if (isNew) heroes->showRow(defender);
    }

    void setDefender(int code) {
        Alert::showLoading();
        // The list is drawn again from the answer, so the mark follows the state that heroProxy
        // then holds and isn't moved ahead of it.
        heroProxy.setDefender(code, {.screen = on(this, [this](const Value&) {
            showHeroes();
            Toast::show(text(172026));
        })});
    }

    ListView& yields = layout.find<ListView>("list");
};

class SceneCityIncome : public Screen {
public:
    explicit SceneCityIncome(int building) : Screen("layout/CityIncome.csb", cityTitle()), of(producedBy(building)) {
        keep(*this, [this] {
            list.refill([this] {
                addSummary();
                auto buildings = proxy::buildingProxy.getBuildingByCodeList(of.building);
                // The highest level comes first, and buildings of equal level keep the order in
                // which the proxy gave them.
                std::ranges::stable_sort(buildings, std::greater(), &Building::level);
                for (auto* each : buildings) addBuilding(*each);
            });
        });
    }

private:
    static double buff(int code) { return proxy::buffProxy.getBuff(code); }

    void addSummary() {
        const double base = double(resourceProxy.getIncome(of.building));
        const double boosted = double(resourceProxy.getBuildingIncomeSpeedUp(of.building));
        // The bonus is the share on the base plus the speed-up, which is already an amount. A base
        // of 1000, a buff of 0.25 and a speed-up of 100 make 350.
        const double bonus = base * resourceProxy.getIncomeBuff(of.building) + boosted;
        Node& summary = list.addRow<FormNode>("layout/CityIncome.csb", "summary");
        showOutput(summary, of);
        setTexts(summary, {{"text_chanliangshijian", hourly(double(resourceProxy.getBuildingTotalBonus(of.building)))},
                              {"text_jibenchanliangshijian", hourly(base)}, {"text_jiachengshijian", hourly(bonus)}});
        // The order matters: the place in this array gives the number in the names of the layout's
        // nodes, from _1 to _4.
        const std::pair<int, double> parts[] = {{102189, base * buff(buff::resourceOutput)},
            {102175, base * resourceProxy.getScienceIncomeBuff(of.building)},
            {102109, base * resourceProxy.getLordSkillIncomeBuff(of.building)}, {102300, boosted}};
        int number = 0;
        for (auto [name, value] : parts) {
            const std::string end = "_" + std::to_string(++number);
            setTexts(summary, {{"mingcheng" + end, name}, {"shijian" + end, hourly(value)}});
            // The part's share of the bonus, in whole percent: 100 of 350 gives 28. Without a
            // bonus the bar is empty, and nothing is divided by zero.
            summary.find<Bar>("jiacheng" + end).setPercent(bonus > 0 ? float(whole(100 * value / bonus)) : 0);
        }
    }

    void addBuilding(const Building& record) {
        Node& row = list.addRow<FormNode>("layout/CityIncome.csb", "building");
        row.find<Image>("icon_tupian").setPicture(fmt::format("icon/small_{}_icon1.png", of.building));
        const int64_t base = ResourceProxy::getOneBuildingBasicIncome(record);
        int64_t extra = std::llround(double(base) * resourceProxy.getIncomeBuff(of.building));
        if (proxy::buildingProxy.isSpeedState(record.location)) {
            // The speed-up doubles base and buff together, and the base is shown apart. With a
            // base of 100 and 25 from buffs, extra becomes 100 + 2 * 25 = 150, and 250 in all is
            // twice 125.
            extra = base + 2 * extra;
            row.find("boost").add(Layout::loadNode("city/speedup.csb")).timeline().play("0", {.loop = true});
        }
        // The hourly wording stands once, behind the last number: with the base if there is no
        // extra, otherwise with the extra.
        setTexts(row, {{"text_dengji", levelText(record.level)},
                          {"text_shijian", extra ? number_format(base) : text(105594, base)},
                          {"text_shijian_buff", extra ? "+" + text(105594, extra) : ""}});
        press(row, [site = record.location] { openCity({.site = site}); });
    }

    // Set before the callback is given to keep, since addSummary and addBuilding both take the
    // building code from it.
    const Resource& of;
    ListView& list = layout.find<ListView>("list");
};
const bool opened = cls::SceneCityInfo.opens<SceneCityInfo>() && cls::SceneCityIncome.opens<SceneCityIncome>();
}  // namespace
