// The player's heroes, and below them those whom he can still win.
#include "engine/bars.h"
#include "engine/layout.h"
#include "engine/listview.h"
#include "engine/place.h"
#include "engine/press.h"
#include "model/goods.h"
#include "model/hero.h"
#include "model/user.h"
#include "ui/cells/herocard.h"
#include "ui/cells/packages.h"
#include "ui/cells/tabs.h"
#include "ui/doors/heroes.h"
#include "ui/doors/shop.h"
#include "ui/effects/celebration.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/screen.h"

using proxy::heroProxy;

namespace {
constexpr const char* LAYOUT = "layout/Scene_NewHero_List.csb";

// Shards are goods, and the hero's row says which.
int64_t shardsOf(const HeroRow& hero) { return proxy::goodsProxy.getGoodsNum(hero.analysis.code); }
bool canCompose(const HeroRow& hero) { return shardsOf(hero) >= HeroProxy::SHARDS_OF_A_HERO; }

// fill() builds the list from heroProxy and the hero table: the player's own heroes through
// fillOwn(), then the others through fillOther(). types filters both parts; orders tells heroProxy
// which type goes first and sorts those still to win. A new choice of tab and a newly composed
// hero both lead to refresh().
class SceneNewHeroes : public Screen {
public:
    SceneNewHeroes() : Screen(LAYOUT, 108633), list(layout.find<ListView>("list")), sorting(layout.find("sorting")) {
        constexpr int BOOKS = 32;  // the packages for heroes
        showPackages(layout.find("packages"), packagesOf(BOOKS));
        for (int type = 0; type <= 3; ++type) {
            // Added from 0 to 3, so that the index of a tab is the type isShown() compares with; 0
            // lets all types through.
            types.add(layout.find<Button>(fmt::format("tab_{}", type)));
            orders.add(layout.find<Button>(fmt::format("sort_{}", type)));
        }
        // Chosen before the handlers are set, so nothing is refreshed yet. That is why heroProxy
        // has to be told the first type separately.
        types.choose(0);
        orders.choose(0);
        heroProxy.setFirstType(0);
        types.onChoose = [this](int) { refresh(); };
        orders.onChoose = [this](int type) {
            // Must come before refresh(), which reads the heroes from heroProxy.
            heroProxy.setFirstType(type);
            refresh();
        };
        setTaps(layout,
            {{"btn_recruit", [] { cls::SceneNewPub.push(); }}, {"btn_sort", [this] { sorting.setVisible(true); }},
                {"sorting", [this] { sorting.setVisible(false); }}});
        list.onTouch({.pressed = [](const Touch&) { return true; },
            .released =
                [this](const Touch& touch) {
                    constexpr float FAR = 200;
                    const float way = touch.at.x - touch.start.x;
                    // A swipe to the left moves on by one tab: from x = 500 to 250, way is -250,
                    // which is farther than FAR, so 1 is added. Shorter swipes change nothing.
                    if (std::abs(way) > FAR) types.choose(types.chosen() + (way < 0 ? 1 : -1));
                },
            .swallows = false,
            .watches = true});
        keep(*this, [this] { refresh(); });
    }

private:
    bool isShown(const HeroRow& hero) const { return types.chosen() == 0 || hero.type == types.chosen(); }

    void refresh() {
        list.refill([this] { fill(); });
    }

    void fill() {
        // addCard() captures row and count by reference, so it goes on with the same row from call
        // to call and begins a new one after four cards.
        Row* row = nullptr;
        int count = 0;
        auto addCard = [&](int code, int level) -> Node& {
            constexpr int ACROSS = 4;
            if (count++ % ACROSS == 0) row = &list.addRow<Row>();
            Node& card = row->add(Layout::loadPart(LAYOUT, "card"));
            card.find("hero").add<HeroCard>(code, level);
            return card;
        };
        for (auto& hero : heroProxy.getHeros())
            if (isShown(hero.row())) fillOwn(addCard(hero.code, hero.level), hero);

        const auto others = heroesToWin();
        // Built anew in the order of the cards and with the same filter, so it matches what the
        // list shows.
        heroProxy.herosToGain.clear();
        if (!others.empty()) list.addRow<FormNode>(LAYOUT, "header");
        // Makes the first card below the header begin a row. With five own heroes count would be
        // 5, and that card would land in the row above the header.
        count = 0;
        for (auto* hero : others) {
            heroProxy.herosToGain.push_back(hero->code);
            fillOther(addCard(hero->code, 0), *hero);
        }
    }

    // Those who can come at once stand first.
    std::vector<const HeroRow*> heroesToWin() const {
        std::vector<const HeroRow*> heroes;
        // Just the rows with one star are taken, and of those the heroes he doesn't own. The
        // pointers lead into the table itself, so they can be returned.
        for (auto& row : config::tempHeroDetail)
            if (row.star == 1 && isShown(row) && !heroProxy.ownsHero(row.code)) heroes.push_back(&row);
        std::ranges::stable_sort(heroes, {}, [this](const HeroRow* hero) {
            // false sorts before true, so enough shards count first and the chosen type second;
            // the minus puts higher colours in front. One who can come but is of another type,
            // (false, true, -3), stands before (true, false, -5).
            return std::tuple(!canCompose(*hero), hero->type != orders.chosen(), -hero->color);
        });
        return heroes;
    }

    void fillOwn(Node& card, const Hero& hero) {
        // The card is loaded with the parts for both kinds of heroes; these are for those still to
        // win.
        for (auto part : {"shards", "btn_get"}) card.find(part).remove();
        const bool canRise = hero.status == Hero::idle && HeroProxy::isStarReady(hero.row());
        // canRise already asks for an idle hero, so it can't compete with the two marks before it.
        const char* mark = hero.status == Hero::defender   ? "ui/zhufang.png"
                           : hero.status == Hero::marching ? "ui/chuzheng.png"
                           : canRise                       ? "ui/kit/round_wood.png"
                                                           : "";
        card.find<Image>("img_mark").setPicture(mark);
        card.find("rise").setVisible(canRise);
        // Copies the code, so the tap doesn't depend on the Hero reference.
        press(card, {.slack = 20}, [code = hero.code] {
            heroProxy.chosenHero = code;
            cls::SceneNewHeroesShow.push();
        });
    }

    void fillOther(Node& card, const HeroRow& hero) {
        const int64_t shards = shardsOf(hero);
        for (auto part : {"hero/level", "rise"}) card.find(part).setVisible(false);
        card.find("hero/img_hero").setTint({100, 100, 100, 255});
        card.find<Image>("img_mark").setPicture(canCompose(hero) ? "ui/kit/plus.png" : "");
        card.find<Bar>("bar_shards").setPercent(100 * float(shards) / HeroProxy::SHARDS_OF_A_HERO);
        setTexts(card, {{"txt_shards", shareText(shards, HeroProxy::SHARDS_OF_A_HERO)}});
        // With enough shards a tap on the card itself composes the hero, so the button is left to
        // those who lack them and have another way.
        const auto get = canCompose(hero) ? nullptr : shortWayTo(hero.code);
        card.find("btn_get").setVisible(get != nullptr);
        if (get) card.find<Button>("btn_get").onTap(get);
        // hero is a row of the table and not a local, so the reference outlasts this call.
        press(card, {.slack = 20}, [this, &hero] {
            if (canCompose(hero)) return compose(hero.code);
            heroProxy.chosenHero = hero.code;
            cls::SceneNewHeroesShowWill.push();
        });
    }

    // Two come without shards, too: with a package, and to VIPs.
    static std::function<void()> shortWayTo(int code) {
        static constexpr int CHARGER = 70013, KING = 70001, FIRST_PACKAGE = 30046;
        // Once getFirstEventPackage() says yes, this way is closed and he is treated like the
        // rest.
        if (code == CHARGER && !proxy::userProxy.getFirstEventPackage())
            return [] { cls::LayerPackage.show(FIRST_PACKAGE); };
        if (code == KING) return [] { cls::SceneVIP.push(); };
        // Empty, by which fillOther() knows to hide the button.
        return nullptr;
    }

    void compose(int code) {
        heroProxy.compose(code, {.screen = on(this, [this, code](const Value&) {
            // The hero may have changed from one part of the list to the other, so both are built
            // anew before the celebration starts.
            refresh();
            celebrate([code] { return cls::LayerNewHeroheroshow.show(code); }, false);
        })});
    }

    ListView& list;
    Node& sorting;
    Tabs types, orders;
};
const bool opened = cls::SceneNewHeroes.opens<SceneNewHeroes>();
}  // namespace
