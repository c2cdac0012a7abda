/*
 * Lets the player pick a hero for a building's post and compares him with the one who holds it.
 * The list has the free candidates first, then heroes who hold posts. choose() is where the choice
 * changes; it refills the list and the details, and describe() fills both sides of the comparison.
 * The button reports the choice after it has asked the popup to close.
 */
#include "hero/appoint.h"

#include "engine/layout.h"
#include "engine/press.h"
#include "engine/tableview.h"
#include "hero/skills.h"
#include "ui/cells/herocard.h"
#include "ui/colors.h"
#include "ui/format.h"

using proxy::heroProxy;

namespace {
constexpr const char* LAYOUT = "layout/Layer_NewHero_Appoint.csb";

class Cell : public FormNode {
public:
    Cell() : FormNode(LAYOUT, "cell") {}
    void show(int code, const char* mark, bool isChosen) {
        find("card").removeChildren();
        find("card").add<HeroCard>(code, heroProxy.getLevel(code));
        find<Image>("img_mark").setPicture(mark);
        find("select").setVisible(isChosen);
    }
};

class LayerNewHeroAppoint : public FormPopup {
public:
    LayerNewHeroAppoint(int building, int holder, std::function<void(int)> taken)
        : FormPopup(LAYOUT),
          building(building),
          holder(holder),
          codes(heroProxy.getCandidates(building)),
          free(codes.size()),
          list(layout.find<TableView>("list")) {
        // free already holds the number of candidates, so what is added here lies from that index
        // on and gets the flag. Posts whose hero isn't found are left out.
        for (auto& [code, post] : heroProxy.getPosts())
            if (heroProxy.getHeroByCode(code)) codes.push_back(code);
        for (int skill = 0; skill < 3; ++skill)
            tellSkill(skillIcon(skill), skill, [this] { return heroProxy.getHeroByCode(chosen); });
        setTaps(layout, {{"btn_ok", [this, taken = std::move(taken)] {
                              close();
                              // With 0, nobody is chosen and the caller isn't told anything.
                              if (chosen) taken(chosen);
                          }}});
        setTexts(layout, {{"before/txt_side", 122695}});
        if (holder) describe(layout.find("before"), holder);
        else layout.find("before").remove();
        constexpr float ROW = 172, REST = 600;  // what the popup needs beside the list
        // Four cards a row: nine heroes make 3 rows, 516 high, if the window leaves that much. An
        // empty list keeps the height of one row.
        const float rows = std::ceil(float(codes.size()) / 4);
        list.setSize({list.size().width, std::min(std::max(rows, 1.f) * ROW, director().window().height - REST)});
        list.setCells([] { return std::make_unique<Cell>(); },
            [this](Cell& cell, int index) {
                const int code = codes[size_t(index)];
                // The flag is tested first, so without free candidates the first cell gets no
                // star.
                const char* mark = size_t(index) >= free ? "ui/kit/icon_flag.png"
                                   : index == 0          ? "ui/kit/star_on.png"
                                                         : "";
                cell.show(code, mark, code == chosen);
                press(cell, {.slack = 20}, [this, code] { choose(code); });
            });
        list.reload(codes.size(), ROW);
        // The holder, else the first candidate, else nobody. It follows setCells() and reload()
        // because choose() refills the list.
        choose(holder ? holder : free ? codes.front() : 0);
    }

private:
    Image& skillIcon(int skill) { return layout.find<Image>(fmt::format("skill_{}", skill + 1)); }

    void choose(int code) {
        chosen = code;
        // Must follow the new value of chosen, with which the cells compare their codes.
        list.refill();
        const Hero* hero = heroProxy.getHeroByCode(code);
        // The holder is on the other side already, so choosing him shows no second one.
        layout.find("after").setVisible(hero && code != holder);
        layout.find("skills").setVisible(hero);
        layout.find("txt_none").setVisible(!hero);
        if (!hero) return;
        describe(layout.find("after"), code);
        for (int skill = 0; skill < 3; ++skill) showSkill(skillIcon(skill), *hero, skill);
    }

    // Against the one who holds the post now: what is less is red.
    void describe(Node& side, int code) {
        // Runs again for a new choice, so the card of the last one has to go.
        side.find("card").removeChildren();
        side.find("card").add<HeroCard>(code, heroProxy.getLevel(code));
        const auto [name, value] = heroProxy.getPostAttribute(building, code);
        const auto [buff, bonus] = heroes::postBuff(building, heroProxy.statsOf(code));
        const BuffText written = BuffProxy::getBuffName(buff, bonus);
        setTexts(side, {{"txt_value", text(name) + returnFormat2(value)}, {"txt_buff", text(written.name)},
                           {"txt_bonus", written.value}});
        // Without a holder, or for the holder himself, there is nothing to compare: arrow and
        // colours stay untouched.
        if (!holder || code == holder) return;
        // The post's value decides the colour of both lines. An equal value gets the upward arrow
        // and green.
        const bool isLess = value < heroProxy.getPostAttribute(building, holder).value;
        side.find<Image>("img_arrow").setPicture(isLess ? "ui/kit/arrow_down.png" : "ui/kit/arrow_up.png");
        for (auto words : {"txt_value", "txt_bonus"}) side.find<Text>(words).setColor(isLess ? COLOR_RED : COLOR_GREEN);
    }

    const int building, holder;
    std::vector<int> codes;  // the best first, then those who hold a post
    const size_t free;
    int chosen = 0;
    TableView& list;
};
}  // namespace

void chooseForPost(int building, int holder, std::function<void(int)> chosen) {
    showPopup<LayerNewHeroAppoint>(building, holder, std::move(chosen));
}
