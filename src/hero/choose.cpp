// Chooses the hero who leads a march or a saved formation.
#include "engine/bars.h"
#include "engine/press.h"
#include "engine/tableview.h"
#include "hero/skills.h"
#include "ui/cells/herocard.h"
#include "ui/doors/heroes.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/toast.h"

using proxy::heroProxy;

namespace {
constexpr const char* LAYOUT = "layout/Layer_TroopInfo_chosehero.csb";

// Marching heroes are let in on request; those in other states than these two stay out.
std::vector<int> choices(bool withMarching) {
    std::vector<int> codes;
    for (auto& hero : heroProxy.getHeros())
        if (hero.status == Hero::idle || (withMarching && hero.status == Hero::marching)) codes.push_back(hero.code);
    return codes;
}

// A preset hero is taken even if he isn't in codes. Without him the first idle hero comes before
// marching ones, wherever they stand in the list; 0 means there is nobody.
int firstChoice(const std::vector<int>& codes, int preset) {
    if (auto* hero = preset ? heroProxy.getHeroByName(preset) : nullptr) return hero->code;
    const auto idle = heroProxy.getIdleHeros();
    return !idle.empty() ? idle.front()->code : codes.empty() ? 0 : codes.front();
}

class Cell : public FormNode {
public:
    Cell() : FormNode(LAYOUT, "cell") {}
    void show(int code, bool isChosen) {
        find("card").removeChildren();
        find("card").add<HeroCard>(code, heroProxy.getLevel(code));
        find("select").setVisible(isChosen);
    }
};

// code is the choice that the button, the cells and the skills read. The function given to keep()
// renews the list and mends the choice; then refresh() sizes and fills the table, and select()
// fills the details.
class PopupChoseHero : public FormPopup {
public:
    PopupChoseHero(const std::function<void(int)>& chosen, bool withMarching, int preset)
        : FormPopup(LAYOUT),
          codes(choices(withMarching)),
          code(firstChoice(codes, preset)),
          table(layout.find<TableView>("list")) {
        setTexts(
            layout, {{"txt_details", 102136}, {"txt_power", text(102163) + ":"}, {"txt_attack", text(4100003) + ":"},
                        {"txt_defence", text(115221) + ":"}, {"txt_health", text(109353) + ":"}});
        setTaps(layout, {{"btn_ok", [this, chosen] {
                              close();
                              chosen(code);
                          }}});
        // The lambda looks code up when it is called, so what it tells follows the choice.
        for (int skill = 0; skill < 3; ++skill)
            tellSkill(skillIcon(skill), skill, [this] { return heroProxy.getHeroByCode(code); });
        table.setCells([] { return std::make_unique<Cell>(); },
            [this](Cell& cell, int index) {
                const int shown = codes[size_t(index)];
                cell.show(shown, shown == code);
                press(cell, {.slack = 20}, [this, shown] { select(shown); });
            });
        // Nothing else calls refresh(), so the first filling comes from here as well.
        keep(*this, [this, withMarching] {
            // The cells index codes, so it has to be renewed before the table is reloaded.
            codes = choices(withMarching);
            // A choice stays as long as the hero is found, even if his status would now keep him
            // off the list. The preset isn't tried a second time.
            if (!heroProxy.getHeroByCode(code)) code = firstChoice(codes, 0);
            refresh();
        });
    }

    void entered() override {
        // With nobody to choose, a toast says so and the popup closes; refresh() hides the layout
        // in that case.
        if (code) return;
        Toast::show(text(-2711));
        close();
    }

private:
    void refresh() {
        constexpr float ROW = 168, REST = 510;  // what the popup needs beside the list
        // Four cards a row: nine heroes need ceil(9 / 4) = 3 rows, 504 high, unless the window
        // less REST is lower.
        const float rows = std::ceil(float(codes.size()) / 4);
        table.setSize({table.size().width, std::min(rows * ROW, director().window().height - REST)});
        table.reload(codes.size(), ROW);
        layout.setVisible(code);
        // Needed even for an unchanged choice, as the hero's own numbers may have changed.
        select(code);
    }

    Image& skillIcon(int skill) { return layout.find<Image>(fmt::format("skill_{}", skill + 1)); }

    void select(int chosen) {
        const Hero* hero = heroProxy.getHeroByCode(chosen);
        // A code without a hero changes nothing: choice and details stay as they were.
        if (!hero) return;
        code = chosen;
        // Comes after code is set, since the cells are marked by comparing with it.
        table.refill();
        Node& card = layout.find("details/card");
        card.removeChildren();
        card.add<HeroCard>(code, hero->level);
        setTexts(layout, {{"txt_force", number_format(hero->force)}, {"txt_ak", returnFormat2(hero->ak)},
                             {"txt_dp", returnFormat2(hero->dp)}, {"txt_hp", returnFormat2(hero->hp)}});
        // The bars measure him against the best for his own level and stars, not against the other
        // heroes: an ak of 150 where 200 is the best fills 75%.
        const auto most = HeroProxy::getBestStats(hero->level, hero->starstep, hero->row().star);
        layout.find<Bar>("bar_attack").setPercent(float(100 * hero->ak / most.ak));
        layout.find<Bar>("bar_defence").setPercent(float(100 * hero->dp / most.dp));
        layout.find<Bar>("bar_health").setPercent(float(100 * hero->hp / most.hp));
        for (int skill = 0; skill < 3; ++skill) showSkill(skillIcon(skill), *hero, skill);
    }

    std::vector<int> codes;
    int code;  // chosen, 0 when there is nobody
    TableView& table;
};
const bool opened = cls::PopupChoseHero.opens<PopupChoseHero>();
}  // namespace
