// The player's heroes one by one: what they are, and what raises their level, stars and skills.
#include "engine/bars.h"
#include "engine/particles.h"
#include "hero/books.h"
#include "hero/shards.h"
#include "hero/sheet.h"
#include "hero/skills.h"
#include "hero/sources.h"
#include "model/goods.h"
#include "ui/cells/carousel.h"
#include "ui/cells/items.h"
#include "ui/cells/tabs.h"
#include "ui/doors/heroes.h"
#include "ui/effects/effects.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/screen.h"

using proxy::heroProxy;

namespace {
// As they were when the screen opened: a star changes the code, but not who he is.
std::vector<int> codesOfAll() {
    std::vector<int> codes;
    for (auto& hero : heroProxy.getHeros()) codes.push_back(hero.code);
    return codes;
}

// Lights the first `lit` of five stars and darkens the rest: 3 lights star_1 to star_3 and leaves
// two off. Each picture is set anew, so a row that showed more stars before is put right too.
void showStars(const Node& in, int lit) {
    for (int star = 1; star <= 5; ++star)
        in.find<Image>(fmt::format("star_{}", star))
            .setPicture(star <= lit ? "ui/kit/star_on.png" : "ui/kit/star_off.png");
}

// The carousel says who is shown, and `hero()` turns that into the player's present hero whenever
// something needs him. Turning a card goes through `showHero()`, which also resets the books,
// while other updates go through `refresh()` and leave the books alone.
class SceneNewHeroesShow : public Screen {
public:
    SceneNewHeroesShow()
        : Screen("layout/Scene_NewHero_Recruit.csb", 102375, {.help = 123031}),
          codes(codesOfAll()),
          cards(addPortraits(layout, codes)),
          books(layout.find("page_level/study").add<Books>(Books::Hero, [this](const Value& books, bool areAll) {
              read(books, areAll);
          })) {
        // Tab and page share the ending of their names, so tab_star opens page_star. A new tab
        // needs both nodes in the layout.
        for (auto page : {"stats", "level", "star", "skills"})
            tabs.add(layout.find<Button>(fmt::format("tab_{}", page)), [this, page]() -> Node& {
                Node& shown = layout.find(fmt::format("page_{}", page));
                shown.setVisible(true);
                return shown;
            });
        tabs.choose(0);
        // The handlers ask for `hero()` when tapped, not when they are wired, so they act on the
        // card then in view and on his present state.
        setTaps(layout,
            {{"btn_exchange", [this] { exchangeShards(*hero()); }},
                {"btn_sources", [this] { showShardSources(hero()->row(), [this] { exchangeShards(*hero(), true); }); }},
                {"btn_star", [this] { raiseStar(); }}, {"btn_share", [this] { shareHero(hero()->code); }}});
        for (int skill = 0; skill < 3; ++skill) {
            for (auto page : {"page_stats", "page_skills"})
                tellSkill(
                    layout.find<Image>(fmt::format("{}/skill_{}", page, skill + 1)), skill, [this] { return hero(); });
            // Skills are counted from 0 in the code and from 1 in the layout: skill 2 belongs to
            // btn_skill_3.
            layout.find<Button>(fmt::format("btn_skill_{}", skill + 1)).onTap([this, skill] {
                raiseSkill(*hero(), skill, on(this, [this] { refresh(); }));
            });
        }
        cards.onTurn = [this](int) { showHero(); };
        showHero();
        keep(*this, [this] { refresh(); });
    }

private:
    // Looks the hero up afresh each time, because his code may have changed with a star since
    // `codes` was filled. Don't keep the pointer across a request. It is null when the player has
    // no heroes, so callers that may run then have to check.
    const Hero* hero() const {
        return codes.empty() ? nullptr : heroProxy.getHeroByName(codes[size_t(cards.current())]);
    }

    // The experience table has one column for each colour, beginning with colour 2: colour 2 reads
    // column 0 and colour 4 reads column 2. A colour below 2 wraps round to a huge index, and `at`
    // throws for it as for one beyond the last column.
    Books::Progress progress() const {
        if (!hero()) return {};
        const size_t color = size_t(hero()->row().color - 2);
        return {hero()->level, hero()->exp, config::tempHeroExp[hero()->level].exp.at(color)};
    }

    void showHero() {
        books.show(progress());
        refresh();
    }

    void refresh() {
        // Everything below dereferences `hero()`, so an empty list must leave here.
        if (!hero()) return layout.setVisible(false);
        const HeroRow& row = hero()->row();
        const auto learned = progress();
        showAttributes(layout, *hero());
        setTexts(
            layout, {{"page_stats/txt_level", levelText(learned.level)}, {"page_stats/txt_exp", learned.written()}});
        layout.find<Bar>("page_stats/bar_exp").setPercent(learned.percent());
        showStars(layout.find("stars"), row.star);
        refreshStar(row);
        for (int skill = 0; skill < 3; ++skill) refreshSkill(skill);
    }

    // A `need` of 0 means that there is no further star to pay for. The steps and both buttons are
    // then hidden, a text takes the place of the count, and the bar stands full. The same test
    // keeps the bar from dividing by zero. With 10 shards of 40 it stands at 25.
    void refreshStar(const HeroRow& row) {
        const int need = HeroProxy::getStarShards(row);
        const int64_t shards = proxy::goodsProxy.getGoodsNum(row.analysis.code);
        showStars(layout.find("page_star"), row.star);
        layout.find("steps").setVisible(need > 0);
        for (int step = 1; step <= 5; ++step)
            layout.find(fmt::format("step_{}", step)).setVisible(step <= hero()->starstep);
        setTexts(layout,
            {{"txt_star", text(122980, row.star)}, {"txt_step", hero()->starstep ? text(122981, hero()->starstep) : ""},
                {"txt_shards", need ? fmt::format("{}: {}/{}", text(122451), shards, need) : text(-2708)}});
        layout.find<Bar>("bar_shards").setPercent(need ? 100 * float(shards) / float(need) : 100);
        showItems(layout.find("shard"), {goodsItem(row.analysis.code)});
        showItems(layout.find("universal"), {universalShards(row)});
        for (auto button : {"btn_exchange", "btn_star"}) layout.find(button).setVisible(need > 0);
        setBadge(layout.find("tab_star"), HeroProxy::isStarReady(row));
    }

    void refreshSkill(int skill) {
        const std::string number = std::to_string(skill + 1);
        const bool opened = isOpen(*hero(), skill);
        showSkill(layout.find<Image>("page_skills/skill_" + number), *hero(), skill);
        setTexts(layout,
            {{"txt_skill_" + number, skillName(*hero(), skill)}, {"txt_effect_" + number, skillEffect(*hero(), skill)},
                {"txt_locked_" + number, whatOpens(*hero(), skill)}});
        // The first skill never gets a button here; the other two get one once they are open.
        layout.find("btn_skill_" + number).setVisible(skill > 0 && opened);
    }

    // `offered` maps book codes to how many are to be read. With `areAll` the whole map goes out
    // in one request; otherwise only its first member is sent, so it must not be empty. The books
    // grow and the page is redrawn only in the reply's callback, where `progress()` reads the hero
    // again.
    void read(const Value& offered, bool areAll) {
        Request::Callbacks then{.screen = on(this, [this](const Value&) {
            books.growTo(progress());
            refresh();
            celebrate();
        })};
        // `then` is moved into whichever call is made, so this branch has to return before the
        // other one uses it.
        if (areAll) return heroProxy.levelUpOnce(hero()->code, offered, std::move(then));
        const auto [book, num] = *offered.members().begin();
        heroProxy.levelUp(hero()->code, int(toNumber(book)), int(num.num()), std::move(then));
    }

    // The request carries the code he has now. The callback keeps no code or pointer, because
    // `refresh()` finds him again under the one he has afterwards.
    void raiseStar() {
        heroProxy.starUp(hero()->code, {.screen = on(this, [this](const Value&) {
            refresh();
            celebrate();
        })});
    }

    // Each call adds its own sparks, which burn for 1.2 seconds, fade for 0.4 and then remove
    // themselves, so repeated upgrades don't pile up nodes.
    void celebrate() {
        auto& sparks = layout.find("sparks").add<Particles>("particle/LeveUp_2.plist");
        sparks.run(sequence(delay(1.2), fadeOut(0.4), removeSelf()));
    }

    // Declared before `cards`, because members are initialised in this order and the carousel is
    // built from it. Its order must not change afterwards: the carousel's index is used to look
    // into it.
    const std::vector<int> codes;
    Carousel& cards;
    Books& books;
    Tabs tabs;
};
const bool opened = cls::SceneNewHeroesShow.opens<SceneNewHeroesShow>();
}  // namespace
