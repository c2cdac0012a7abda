// The earlier tavern: three heroes for hire, those who serve the player, and three ways to see others. The other
// edition tells more of them at once.
#include "earlier/heroes.h"
#include "engine/layout.h"
#include "engine/listview.h"
#include "engine/place.h"
#include "engine/press.h"
#include "engine/tableview.h"
#include "link/settings.h"
#include "model/guide.h"
#include "model/hero.h"
#include "model/notices.h"
#include "model/user.h"
#include "ui/cells/countdown.h"
#include "ui/cells/herocard.h"
#include "ui/doors/heroes.h"
#include "ui/dye.h"
#include "ui/effects/effects.h"
#include "ui/effects/winnings.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/popups/dialog.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::heroProxy;

namespace {
constexpr const char* LAYOUT = "layout/Layer_Pub.csb";
constexpr int OFFERS = 3, KINDS = 3;
// Read with kind - 1, since kinds count from 1: kind 1 has three.
constexpr int FREE[] = {3, 1, 1};  // of each kind, before they have to come back

class Cell : public FormNode {
public:
    Cell() : FormNode(LAYOUT, "cell") {}
    void show(const Hero& hero, bool isTold, std::function<void()> fire) {
        find("card").removeChildren();
        find("card").add<HeroCard>(hero.code, hero.level);
        // Details open on a press where isTold is set; ScenePub sets it for the first edition
        // alone.
        if (isTold)
            press(*this, {.slack = 20},
                [code = hero.code, level = hero.level] { cls::PopupHeroDetails.show(code, level); });
        setTaps(*this, {{"btn_fire", std::move(fire)}});
    }
};

class ScenePub : public Screen {
public:
    // withMore stands for the other edition: it shows the stats of the offers and asks for no
    // resources, and it parts from the first again in ask and hire.
    explicit ScenePub(bool withMore = false)
        : Screen(LAYOUT, 102375, {.resources = !withMore}),
          isOtherEdition(withMore),
          strip(layout.find<TableView>("strip")) {
        setTexts(layout, {{"txt_heading", withMore ? 4100002 : 172007}});
        strip.setCells([] { return std::make_unique<Cell>(); },
            [this](Cell& cell, int index) {
                const Hero& hero = own[size_t(index)];
                cell.show(hero, !isOtherEdition, [code = hero.code] { dismissHero(code, {}); });
            });
        setTaps(layout, {{"btn_previous", [this] { scroll(1); }}, {"btn_next", [this] { scroll(-1); }}});
        for (int i = 0; i < OFFERS; ++i) {
            // The first edition does without the stats, so showOffers must not write them there.
            if (!withMore) offer(i).find("stats").remove();
            // Read when pressed: the offers change with a refresh, the index of the card does not.
            press(offer(i), [i] { cls::PopupHeroDetails.show(heroProxy.getOffers().at(size_t(i)).code, 1); });
            setTaps(offer(i), {{"btn_hire", [this, i] { ask(i); }, "sound36"}});
        }
        for (int kind = 1; kind <= KINDS; ++kind) {
            Node& panel = refreshPanel(kind);
            std::string info = text(172015 + kind - 1);
            if (!isOtherEdition && config::settings.PLATFORM == "3906") info = text(172019, info);
            // The texts of the kinds follow one another: kind 3 takes 172014 and 172017.
            setTexts(panel,
                {{"txt_content", 172012 + kind - 1}, {"txt_info", info}, {"txt_price", number_format(priceOf(kind))}});
            // Comes after setTexts, which still writes into it.
            if (isOtherEdition) panel.find("txt_content").remove();
            setTaps(panel, {{"btn_refresh", [this, kind] { askForOthers(kind); }}});
            showTimes(kind);
        }
        showOffers();
        keep(*this, [this] { showOwn(); });
    }

private:
    // Layout names count from 1 and offers from 0, so offer(0) is offer_1, while a kind goes in as
    // it is.
    Node& offer(int i) const { return layout.find(fmt::format("offer_{}", i + 1)); }
    Node& refreshPanel(int kind) const { return layout.find(fmt::format("refresh_{}", kind)); }

    static int64_t priceOf(int kind) {
        auto& user = proxy::userProxy;
        const int gold = HeroProxy::REFRESH_GOLD[kind - 1];
        // On this channel the price is scaled and rounded: 25 at 1.5 is 37.5 and becomes 38.
        return user.channelSid == 1002 ? std::llround(gold * user.channelGoodsMultiple) : gold;
    }

    void showOwn() {
        constexpr float WIDTH = 152;
        // A copy, which the cells index: an index fits it even if the proxy's list has changed
        // since the last reload.
        own = heroProxy.getHeros();
        strip.reload(own.size(), WIDTH);
    }

    void scroll(int way) {
        isOtherEdition ? scrollHeroes(strip, 3, float(way) * 174) : scrollHeroes(strip, 4, float(way) * 120);
    }

    void showOffers() {
        auto& offers = heroProxy.getOffers();
        for (int i = 0; i < OFFERS; ++i) {
            Node& card = offer(i);
            card.setVisible(size_t(i) < offers.size());
            // A card without an offer stays hidden and untouched, since there is no row to read
            // for it.
            if (!card.visible()) continue;
            const HeroRow& row = config::tempHeroDetail[offers[size_t(i)].code];
            card.find<Image>("img_ground").setPicture(fmt::format("ui/recruit_herobg{}.png", row.color));
            card.find<Image>("img_hero").setPicture("hero/" + row.pic + "_full.png");
            setTexts(card, {{"txt_name", int(row.name)}});
            Node& stars = card.find("stars");
            stars.removeChildren();
            for (int star = 1; star <= 5; ++star)
                stars.add<Image>(star <= row.star ? "ui/kit/star_on.png" : "ui/kit/star_off.png").setSize({26, 26});
            if (isOtherEdition) showStats(card, row, offers[size_t(i)].level);
            // An offer with its flag set is grey and its button is off; ask tests the flag too.
            grayOut(card, offers[size_t(i)].flag);
            card.find<Button>("btn_hire").setEnabled(!offers[size_t(i)].flag);
        }
    }

    // --- Hiring

    void ask(int i) {
        const HeroOffer& offered = heroProxy.getOffers().at(size_t(i));
        if (offered.flag) return;
        // For a hero who serves the player already, the first edition stops here with a notice.
        // The other asks, and once the player agrees, a hero who defends or marches still stops
        // the hiring with a notice of his own.
        if (const Hero* own = heroProxy.getHeroByName(offered.code)) {
            const int busy = own->status == Hero::defender ? 173022 : own->status == Hero::marching ? 173021 : 0;
            if (!isOtherEdition) return Alert::tell(text(172005));
            return void(Alert::ask({.words = text(172005), .button = text(172000), .then = on(this, [this, i, busy] {
                                        if (busy) Alert::tell(text(busy));
                                        else hire(i);
                                    })}));
        }
        hire(i);
    }

    // He comes forward, and then joins those below.
    void hire(int i) {
        const Size window = director().window();
        const Rect from = offer(i).find("img_ground").windowBox();
        // Both editions hand join to the flight of the card, so the request goes out when he has
        // arrived and not on the tap.
        const std::function<void()> join = on(this, [this, i] {
            heroProxy.hireHero(i, {.screen = on(this, [this](const Value& reply) {
                showOffers();
                showWinnings(itemsOf(reply["toolMap"]));  // of one who served the player already
            })});
        });
        if (isOtherEdition) {
            // The second fireworks of PopupHero begin at 2.4 seconds and last 1.9.
            constexpr double FIREWORKS = 4.3;
            Popup* shown = cls::PopupHero.show(heroProxy.getOffers().at(size_t(i)).code,
                Vec2{from.x + from.width / 2, from.y + from.height / 2}, join);
            // show can give null, and then there is nothing to close.
            if (shown) shown->run(sequence(delay(FIREWORKS), call([shown] { shown->close(); })));
            return;
        }
        auto& veil = showPopup<Popup>(Popup::Style{.closesOnTap = false, .tellsCity = false});
        veil.setKeyBack(false);
        const HeroOffer& offered = heroProxy.getOffers().at(size_t(i));
        // An offer of level 0 is drawn as level 1.
        auto& card = veil.add<HeroCard>(offered.code, std::max(offered.level, 1));
        card.setAnchor({0.5f, 0.5f});
        card.setPlacement({});
        card.setPosition(from.x + from.width / 2, from.y + from.height / 2);
        // The flight takes 0.5 + 0.1 + 1 + 0.3 = 1.9 seconds; its last step removes the veil and
        // then hires.
        card.run(sequence(together(scaleTo(0.5, 2), moveTo(0.5, {window.width / 2, window.height / 2})),
            scaleTo(0.1, 1.8f), delay(1),
            together(scaleTo(0.3, 0.1f), moveTo(0.3, {window.width / 2, window.height - 230})), call([&veil, join] {
                veil.remove();
                join();
            })));
    }

    // --- Others

    void showTimes(int kind) {
        Node& panel = refreshPanel(kind);
        auto& label = panel.find<Text>("txt_times");
        // showTimes runs again for the same label, so the countdown from last time must stop
        // before the label gets a new text or a new countdown.
        stopCountdown(label);
        const int times = heroProxy.getFreeTimes(kind);
        panel.find("price").setVisible(times == 0);
        if (isOtherEdition) setTexts(panel, {{"btn_refresh", times ? 4200003 : 104932}});
        // A free time left makes the button green and hides the price; with none it is gold.
        dye(panel.find<Button>("btn_refresh"), times ? "green" : "gold");
        const std::string left = shareText(times, FREE[kind - 1]);
        // With all free times there, nothing is awaited: kind 1 returns here at 3, while at 2 it
        // goes on to count down.
        if (times >= FREE[kind - 1]) return label.setText(left);
        // The clock itself is seen at 0 times; above that the label keeps the share while the
        // countdown runs on to its end.
        countdown(label, {.end = heroProxy.getRefreshTime(kind),
                             .write = [times, left](int64_t wait) { return times > 0 ? left : clockText(wait); },
                             .ended =
                                 [this, kind, times] {
                                     heroProxy.refreshTimes({.screen = on(this, [this, kind, times](const Value&) {
                                         // Drawn again only if the number has changed; otherwise a
                                         // countdown whose end is already past could ask over and
                                         // over.
                                         if (heroProxy.getFreeTimes(kind) != times) showTimes(kind);
                                     })});
                                 }});
    }

    void askForOthers(int kind) {
        // A five-star hero not yet hired would be lost with the new offers, hence the question;
        // one with his flag set does not count.
        const bool losesOne = std::ranges::any_of(heroProxy.getOffers(),
            [](const HeroOffer& offered) { return !offered.flag && config::tempHeroDetail[offered.code].star == 5; });
        if (losesOne)
            Alert::ask({.words = text(173016), .button = text(104932), .isGrave = true, .then = on(this, [this, kind] {
                            seeOthers(kind);
                        })});
        else seeOthers(kind);
    }

    void seeOthers(int kind) {
        Alert::showLoading();
        heroProxy.refreshHeros(kind, {.screen = on(this, [this, kind](const Value&) {
            rest(refreshPanel(kind).find<Button>("btn_refresh"));
            // The cards narrow to nothing in 0.2 seconds and widen again; the run below changes
            // times and offers at 0.2, when the cards are at their narrowest.
            for (int i = 0; i < OFFERS; ++i)
                offer(i).run(
                    sequence(eased(ease::backIn, scaleTo(0.2, 0, 1)), eased(ease::backOut, scaleTo(0.2, 1, 1))));
            run(sequence(delay(0.2), call([this, kind] {
                showTimes(kind);
                showOffers();
            })));
        })});
    }

    const bool isOtherEdition;
    TableView& strip;
    std::vector<Hero> own;
};

struct ScenePub_pp : ScenePub {
    ScenePub_pp() : ScenePub(true) {}
};
const bool opened = cls::ScenePub.opens<ScenePub>() && cls::ScenePub_pp.opens<ScenePub_pp>();
}  // namespace
