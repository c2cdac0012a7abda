// The earlier list of heroes: one is chosen from a strip, and below it stand what he is, what he would be next, and
// what brings him there. The other edition shows the same in its own frame.
#include "earlier/heroes.h"
#include "engine/bars.h"
#include "engine/layout.h"
#include "engine/place.h"
#include "engine/press.h"
#include "engine/tableview.h"
#include "model/goods.h"
#include "model/guide.h"
#include "model/hero.h"
#include "model/notices.h"
#include "ui/cells/count.h"
#include "ui/cells/herocard.h"
#include "ui/cells/items.h"
#include "ui/doors/heroes.h"
#include "ui/doors/shop.h"
#include "ui/effects/effects.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/popups/dialog.h"
#include "ui/popups/tip.h"
#include "ui/screen.h"

using proxy::heroProxy, proxy::goodsProxy;

namespace {
// What differs between the two frames; one class serves both and asks isOther where they part.
struct Edition {
    const char* layout;
    float cell;  // how wide
    bool isOther;
};
// They live as long as the program, which Cell and SceneHeroes rely on: both keep a reference.
constexpr Edition FIRST{"layout/Layer_Heroes.csb", 152, false}, OTHER{"layout/Layer_Heroes_pp.csb", 174, true};

class Cell : public FormNode {
public:
    explicit Cell(const Edition& edition) : FormNode(edition.layout, "cell"), edition(edition) {}

    void show(const Hero& hero, bool isChosen, std::function<void()> choose, std::function<void()> fire) {
        // A cell can be shown again for another hero, so the last card goes first.
        find("card").removeChildren();
        auto& card = find("card").add<HeroCard>(hero.code, hero.level);
        if (edition.isOther)  // its frames tell the stars, not the colour
            card.find<Image>("img_frame").setPicture(fmt::format("common/common_itembg{}.png", hero.row().star));
        find("select").setVisible(isChosen);
        press(*this, {.slack = 20}, std::move(choose));
        setTaps(*this, {{"btn_fire", std::move(fire)}});
    }

private:
    const Edition& edition;
};

class SceneHeroes : public Screen {
public:
    explicit SceneHeroes(const Edition& edition = FIRST)
        : Screen(edition.layout, 102375, {.resources = !edition.isOther}),
          edition(edition),
          strip(layout.find<TableView>("strip")),
          count(layout.find("count").add<CountChooser>()) {
        strip.setCells([&edition] { return std::make_unique<Cell>(edition); },
            [this](Cell& cell, int index) {
                auto& heroes = heroProxy.getHeros();
                if (size_t(index) >= heroes.size()) return;  // he has just been dismissed
                const Hero& hero = heroes[size_t(index)];
                // The callbacks take the code, not the index or the reference: the list may have
                // changed by the time he is tapped.
                cell.show(
                    hero, hero.code == chosen, [this, code = hero.code] { choose(code); },
                    [this, code = hero.code] { dismissHero(code, on(this, [this] { choose(0); })); });
            });
        setTaps(layout, {{"btn_previous", [this] { scroll(1); }}, {"btn_next", [this] { scroll(-1); }},
                            {"btn_upgrade", [this] { raiseLevel(); }}, {"btn_awaken", [this] { raiseStar(); }}});
        count.onChange = [this](int64_t) { showButtons(); };
        // skillOf gives null where the layout lacks the icon, so the loop fits both editions.
        for (auto side : {"now", "next"})
            for (size_t skill = 0; skill < 3; ++skill)
                if (auto* icon = skillOf(layout.find(side), skill))
                    tellSkill(*icon, skill, side == std::string_view("next"));
        // The chosen hero stays if he is still there; otherwise 0 makes choose take the first.
        keep(*this, [this] { choose(hero() ? chosen : 0); });
    }

private:
    // By six levels a star; what no rule names goes on by levels.
    enum class Way { Level, Star, Done };
    // The same hero with one more star has the next code, as 206 follows 205. If the row there has
    // another name, or there is none, he has no next star and the result is null.
    static const HeroRow* nextStar(const Hero& hero) {
        const HeroRow* next = config::tempHeroDetail.find(hero.code + 1);
        return next && next->name == hero.row().name ? next : nullptr;
    }
    // With a next star, a hero of star 2 is at Star on level 12 and at Level on level 11. Without
    // one, levels go on to 50, and then he is Done.
    static Way wayOf(const Hero& hero) {
        constexpr int HIGHEST = 50, LEVELS_A_STAR = 6;
        const HeroRow* next = nextStar(hero);
        if (next) return hero.level == LEVELS_A_STAR * hero.row().star ? Way::Star : Way::Level;
        return hero.level == HIGHEST ? Way::Done : Way::Level;
    }
    // Looked up anew at each use, since a dismissal or starUp can take his code out of the list;
    // the callers have to expect null.
    const Hero* hero() const { return heroProxy.getHeroByCode(chosen); }

    // Redraws the whole page for a code, or for the first hero on 0. The strip is reloaded before
    // the early return, so it empties too when no hero is left.
    void choose(int code) {
        auto& heroes = heroProxy.getHeros();
        chosen = code ? code : heroes.empty() ? 0 : heroes.front().code;
        strip.reload(heroes.size(), edition.cell);
        layout.find("page").setVisible(hero());
        if (!hero()) return;
        const Way way = wayOf(*hero());
        const HeroRow* next = nextStar(*hero());
        describe(layout.find("now"), hero()->row(), hero()->level);
        layout.find("next").setVisible(way != Way::Done);
        layout.find("img_to").setVisible(way != Way::Done);
        // A level more keeps his row; a star more takes the next row at the same level. wayOf
        // gives Star only when nextStar has found a row, so next can be followed there. On Done
        // neither runs and the side stays hidden.
        if (way == Way::Level) describe(layout.find("next"), hero()->row(), hero()->level + 1);
        if (way == Way::Star) describe(layout.find("next"), *next, hero()->level);
        layout.find("to_level").setVisible(way == Way::Level);
        layout.find("to_star").setVisible(way == Way::Star);
        showBooks();
        showExperience();
        const HeroRow& row = hero()->row();
        showItems(layout.find("material"), {goodsItem(row.analysis.code, goodsProxy.getGoodsNum(row.analysis.code))});
        setTexts(layout,
            {{"txt_material", shareText(goodsProxy.getGoodsNum(row.analysis.code), HeroProxy::getStarShards(row))}});
        showButtons();
    }

    // The other edition has no picture and no skills of what he would be next.
    static Image* skillOf(const Node& side, size_t skill) {
        return side.seek<Image>(fmt::format("skill_{}", skill + 1));
    }

    // Card and icons are looked for with seek, so what a layout lacks is passed over; the texts of
    // the figures differ by edition and are written without such a test.
    void describe(Node& side, const HeroRow& row, int level) const {
        if (Node* card = side.seek("card")) {
            card->removeChildren();
            card->add<HeroCard>(row.code, level);
        }
        edition.isOther ? showFigures(side, row, level) : showStats(side, row, level);
        for (size_t skill = 0; skill < 3; ++skill) {
            auto* icon = skillOf(side, skill);
            if (!icon) continue;
            icon->setPicture("icon/" + row.skills[skill].skillicon + ".jpg");
            icon->setGray(skillLevel(row.skills[skill], level) == 0);
        }
    }

    static void showFigures(Node& side, const HeroRow& row, int level) {
        const auto [attack, defence, health] = statsAt(row, level);
        setTexts(side, {{"txt_attack", number_format(attack)}, {"txt_defence", number_format(defence)},
                           {"txt_health", number_format(health)}, {"figures/txt_level", std::to_string(level)}});
        for (int star = 1; star <= 5; ++star)
            side.find<Image>(fmt::format("star_{}", star))
                .setPicture(star <= row.star ? "ui/kit/star_on.png" : "ui/kit/star_off.png");
    }

    // The icon is bound once, while the hero and his way are worked out on each press, so the tip
    // follows whoever is chosen then.
    void tellSkill(Image& icon, size_t skill, bool isNext) {
        auto hide = [this](const Touch&) {
            if (tip) tip->remove();
        };
        icon.onTouch({.pressed =
                          [this, &icon, skill, isNext](const Touch& touch) {
                              if (!icon.covers(touch.at) || !hero()) return false;
                              // For a next star the tip reads the next row at the level he has;
                              // for a next level, his own row at one more. At level 9, with a
                              // level to come, a skill with lv 7 tells 1 under "now" and 2 under
                              // "next".
                              const bool isStar = isNext && wayOf(*hero()) == Way::Star;
                              const HeroSkill& row = (isStar ? *nextStar(*hero()) : hero()->row()).skills[skill];
                              const int level = skillLevel(row, hero()->level + (isNext && !isStar));
                              tip = add(
                                  std::make_unique<Tooltip>(fmt::format("{}\n{}: {}", levelText(text(row.skill), level),
                                      text(config::tempBuffList[row.buff[0]].name), percentText(row.add[0] * level))),
                                  TOAST_Z);
                              const Rect at = icon.windowBox();
                              // Keeps the tip inside the window: if it is 300 wide in a window of
                              // 640, its middle stays between 150 and 490.
                              const float half = tip->size().width / 2, width = director().window().width;
                              tip->setPosition(std::clamp(at.x + at.width / 2, half, width - half),
                                  at.y + at.height + 10 + tip->size().height / 2);
                              return true;
                          },
            .released = hide,
            .cancelled = hide});
    }

    // --- Books

    void showBooks() {
        constexpr size_t SHOWN = 4;
        GoodsList books = goodsProxy.getResourceExp();
        books.resize(std::min(books.size(), SHOWN));
        // The book chosen before stays chosen if it is among those shown; else the first takes its
        // place, or 0 if there are none.
        if (std::ranges::none_of(books, [this](auto& each) { return each.code == book; }))
            book = books.empty() ? 0 : books.front().code;
        Node& row = layout.find("books");
        row.removeChildren();
        for (auto& each : books) {
            Item item = goodsItem(each.code, each.num);
            item.details = [this, code = each.code] {
                book = code;
                showBooks();
            };
            auto& cell = row.add<ItemCell>(item);
            if (each.code == book) cell.add<Image>("ui/kit/select.png").setPlacement({});
        }
        count.setRange({.least = book ? 1 : 0, .most = goodsProxy.getGoodsNum(book), .canBeNone = true});
        showButtons();
    }

    // The list begins with colour 2: colour 4 reads entry 2.
    int64_t need() const { return config::tempHeroExp[hero()->level].exp.at(size_t(hero()->row().color) - 2); }
    // A need of 0 leaves the bar empty instead of dividing by it.
    float filled() const { return need() ? 100 * float(hero()->exp) / float(need()) : 0; }

    void showExperience() {
        setTexts(layout, {{"txt_exp", shareText(hero()->exp, need())}});
        layout.find<Bar>("bar_exp").setPercent(filled());
    }

    // The same conditions stand in raiseLevel and raiseStar, which turn to openShop when they
    // fail; change them together.
    void showButtons() {
        if (!hero()) return;
        const HeroRow& row = hero()->row();
        layout.find<Button>("btn_upgrade").setGray(!book || count.count() == 0);
        layout.find<Button>("btn_awaken").setGray(!HeroProxy::isStarReady(row));
    }

    // The other edition's buttons only work with what they need.
    void openShop() {
        if (!edition.isOther) cls::SceneGoods.replace(1);
    }

    void raiseLevel() {
        if (!book || count.count() == 0) return openShop();
        // What the chosen books give together: 3 of 500 make 1500. If that and his present exp fit
        // into roomOfStar they are read at once; otherwise the player is asked first.
        const int64_t gained = config::tempGoods[book].para.amount * count.count();
        if (roomOfStar() >= gained + hero()->exp) return read();
        Alert::ask({.words = text(173020), .button = text(102137), .then = on(this, [this] { read(); })});
    }

    // The experience that all levels of his star take.
    int64_t roomOfStar() const {
        // Star 2 spans levels 7 to 12 and star 5 levels 25 to 30; from star 6 on it is 31 to 50.
        const int star = hero()->row().star, first = star < 6 ? star * 6 - 5 : 31, last = star < 6 ? star * 6 : 50;
        int64_t sum = 0;
        for (int level = first; level <= last; ++level)
            sum += config::tempHeroExp[level].exp.at(size_t(hero()->row().color) - 2);
        return sum;
    }

    void read() {
        // Taken before the request, as the reply finds the hero with his new level.
        const int before = hero()->level;
        heroProxy.levelUp(chosen, book, int(count.count()), {.screen = on(this, [this, before](const Value&) {
            if (!hero()) return;
            const int level = hero()->level;
            choose(chosen);
            fillUp(level > before);
            if (level > before) burst();
        })});
    }

    // The bar goes on from where it was; a new level begins it anew.
    void fillUp(bool wraps) {
        auto& bar = layout.find<Bar>("bar_exp");
        const float to = filled();
        if (!wraps) return progressTo(bar, to, 25);
        bar.setPercent(0);
        progressTo(bar, to, 50);
    }

    void raiseStar() {
        if (!HeroProxy::isStarReady(hero()->row())) return openShop();
        heroProxy.starUp(chosen, {.screen = on(this, [this](const Value&) {
            // A hero who gains a star goes on under the next code, so the chosen one is no longer
            // found and chosen + 1 is shown. After a smaller step he is still there and the page
            // is drawn again for the same code.
            const bool isRisen = !hero();  // not every step is a star
            choose(isRisen ? chosen + 1 : chosen);
            if (isRisen && hero()) showStar();
        })});
    }

    // --- Moments

    class Veil : public Popup {
    public:
        // Neither a tap nor the back key closes it; it removes itself after the given seconds,
        // which must cover the whole movement of what it carries.
        explicit Veil(double seconds) : Popup({.closesOnTap = false, .tellsCity = false}) {
            setKeyBack(false);
            run(sequence(delay(seconds), removeSelf()));
        }
    };

    // 0.1 to grow, 1 to stand and 0.2 to fade fill the 1.3 seconds of the veil.
    static void burst() {
        const Size window = director().window();
        auto& burst = showPopup<Veil>(1.3).add<Image>("ui/yxsj_donghua.png");
        burst.setPosition(window.width / 2, window.height / 2);
        burst.setScale(0);
        burst.run(sequence(scaleTo(0.1, 1), delay(1), fadeOut(0.2)));
    }

    // Called after choose, so chosen and the card under "now" are already those of the new star.
    void showStar() {
        const Size window = director().window();
        const Rect from = layout.find("now/card").windowBox();
        auto& card = showPopup<Veil>(3.4).add<HeroCard>(chosen, hero()->level);
        // The star just won starts unseen and fades in once the card has grown, from 0.5 to 2.3
        // seconds.
        auto& star = card.find<Image>(fmt::format("star_{}", hero()->row().star));
        star.setOpacity(0);
        star.run(sequence(delay(0.5), fadeIn(1.8)));
        card.setAnchor({0.5f, 0.5f});
        card.setPlacement({});
        card.setPosition(from.x + from.width / 2, from.y + from.height / 2);
        // The steps take 0.5 + 0.1 + 2.5 + 0.3 seconds, the 3.4 of the veil.
        card.run(
            sequence(together(scaleTo(0.5, 2), moveTo(0.5, {window.width / 2, window.height / 2})), scaleTo(0.1, 1.8f),
                delay(2.5), together(scaleTo(0.3, 0.1f), moveTo(0.3, {window.width / 2, window.height - 230}))));
    }

    // --- The strip

    void scroll(int way) { scrollHeroes(strip, edition.isOther ? 3 : 4, float(way) * edition.cell); }

    const Edition& edition;
    TableView& strip;
    CountChooser& count;
    int chosen = 0, book = 0;  // their codes
    // Empty again once the tip is gone, so hide can run when there is none.
    Weak<Node> tip;
};

struct SceneHeroes_pp : SceneHeroes {
    SceneHeroes_pp() : SceneHeroes(OTHER) {}
};
const bool opened = cls::SceneHeroes.opens<SceneHeroes>() && cls::SceneHeroes_pp.opens<SceneHeroes_pp>();
}  // namespace
