/*
 * Plays the heroes' list and the tavern, each in two editions, then the tutorial that leads
 * through them and two popups about a single hero. A test gives the server's player his heroes and
 * books, logs in to bring them to the client, taps, and compares player with heroProxy and
 * goodsProxy. The waits between taps are part of the play: a screen needs time to show its change,
 * and a button tapped again in a hurry must not buy anything.
 */
#include "engine/scroll.h"
#include "model/goods.h"
#include "model/guide.h"
#include "model/hero.h"
#include "model/missions.h"
#include "tests/play.h"
#include "ui/bases.h"
#include "ui/doors/city.h"
#include "ui/doors/heroes.h"

using proxy::goodsProxy, proxy::heroProxy;

constexpr int BUILDER = 70007, SWORDS = 70025, SMALL_BOOK = 200061;

class EarlierHeroes : public Play {
protected:
    EarlierHeroes() { client.show<SceneBase>(); }
};

TEST_F(EarlierHeroes, TheListRaisesLevelsAndStars) {
    player.tools[SMALL_BOOK] = 3;
    player.heros = {{SWORDS, {.level = 5}}, {BUILDER, {.level = 6, .starstep = 4}}};
    player.tools[201279] = 4;
    login();
    cls::SceneHeroes.push();
    client.wait(0.3);
    look("list");
    EXPECT_TRUE(client.sees("Lv.6"));  // next
    tap("btn_upgrade");
    client.wait(1);
    look("read");
    EXPECT_EQ(heroProxy.getHeroByCode(SWORDS)->exp, 500);
    EXPECT_EQ(goodsProxy.getGoodsNum(SMALL_BOOK), 2);

    robot::tap(*robot::findLabelled(text(config::tempHeroDetail[BUILDER].name)));
    client.wait(0.3);
    look("star");
    // This hero is ready to gain a star, so the awakening is offered and the upgrade isn't; that
    // returns once he has risen.
    EXPECT_FALSE(shows("btn_upgrade"));
    tap("btn_awaken");
    client.wait(2);
    look("star_risen");
    client.wait(3);
    // A risen star makes him another hero by code, one higher than before: 70007 becomes 70008.
    EXPECT_TRUE(heroProxy.getHeroByCode(BUILDER + 1));
    EXPECT_TRUE(shows("btn_upgrade"));
}

TEST_F(EarlierHeroes, TheTavernHiresAndSendsAway) {
    constexpr int VISIT_THE_TAVERN = 5000013;
    player.heros = {{SWORDS, {}}};
    login();
    cls::ScenePub.push();
    client.wait(0.3);
    look("pub");
    const int offered = heroProxy.getOffers().at(0).code;
    tap("offer_1/btn_hire");
    client.wait(3);
    look("pub_hired");
    EXPECT_TRUE(heroProxy.getHeroByCode(offered));
    EXPECT_TRUE(player.heros.contains(offered));
    tap("offer_1/btn_hire");  // he has gone from the offers
    client.wait(3);
    EXPECT_EQ(player.heros.size(), 2u);

    // Asked of the server directly, so the login is needed to bring the post to the client.
    server.ask("CS_APPOINT_HERO", {{"type", 2}});
    login();
    EXPECT_EQ(proxy::dailyRewardProxy.getItemByCode(VISIT_THE_TAVERN), 1);
    ASSERT_EQ(heroProxy.getPosts().size(), 2u);
    tap("btn_fire");
    tap("btn_ok");
    client.wait(0.5);
    EXPECT_EQ(player.heros.size(), 1u);
    EXPECT_EQ(heroProxy.getHeros().size(), 1u);
    EXPECT_EQ(heroProxy.getPosts().size(), 1u) << "he has left his post";

    const int64_t gold = player.gold;
    const int times = heroProxy.getFreeTimes(1);
    // The button sits inside a scroll view, two parents up, and is brought into sight before it is
    // tapped.
    static_cast<ScrollView&>(*client.find("refresh_1").parent()->parent()).scrollTo(1);
    client.wait(0.3);
    tap("refresh_1/btn_refresh");
    client.wait(1);
    look("pub_others");
    EXPECT_EQ(heroProxy.getFreeTimes(1), times - 1);
    EXPECT_EQ(player.gold, gold);

    client.wait(1);
    // The first tap uses the last free draw. The second comes one frame later, when a draw would
    // cost gold, and must not be taken as a purchase.
    for (int i = 0; i < 2; ++i) tap("refresh_2/btn_refresh");
    EXPECT_EQ(heroProxy.getFreeTimes(2), 0);
    EXPECT_EQ(player.gold, gold) << "who taps twice in a hurry buys nothing";

    // Nothing is left of the third kind, so the 1 found after the login can only come from the new
    // day.
    ASSERT_EQ(heroProxy.getFreeTimes(3), 0);
    setWallTime(wallTime() + DAY);
    login();
    client.wait(3);
    EXPECT_EQ(heroProxy.getFreeTimes(3), 1) << "a day has passed";
    EXPECT_EQ(heroProxy.getFreeTimes(1), 3) << "also when some were left";
    EXPECT_FALSE(shows("refresh_3/price"));

    player.gold = 5000;
    // All 40 draws would cost 2000 and the purse holds 5000, so it is the daily limit that stops
    // them after 30 * 50 = 1500.
    for (int i = 0; i < 40; ++i) server.ask("Hero_Refresh", {{"type", 1}, {"isUsingGold", 1}});
    EXPECT_EQ(player.gold, 5000 - 30 * 50) << "30 draws a day";
}

TEST_F(EarlierHeroes, TheOtherEditionTellsMoreOfThem) {
    player.heros = {{SWORDS, {.level = 5}}};
    login();
    cls::ScenePub_pp.push();
    client.wait(0.3);
    look("pub_pp");
    EXPECT_TRUE(client.sees("Three heroes are waiting"));
    EXPECT_TRUE(client.sees("Defence "));
    const int offered = heroProxy.getOffers().at(0).code;
    tap("offer_1/btn_hire");
    look("pub_pp_hired");
    client.wait(2);
    EXPECT_TRUE(heroProxy.getHeroByCode(offered));

    const int second = heroProxy.getOffers().at(1).code, shard = config::tempHeroDetail[second].analysis.code;
    // The player already has the second hero, so hiring him again has to give shards instead.
    player.heros[second] = {};
    login();
    const int64_t held = goodsProxy.getGoodsNum(shard);
    client.wait(5);  // the fireworks are over
    tap("offer_2/btn_hire");
    tap("btn_ok");
    client.wait(2);
    EXPECT_EQ(goodsProxy.getGoodsNum(shard), held + HeroProxy::SHARDS_LEFT) << "one like him serves already";

    cls::SceneHeroes_pp.push();
    client.wait(0.3);
    look("list_pp");
    for (int label = 4100003; label <= 4100007; ++label) EXPECT_TRUE(client.sees(text(label)));
    EXPECT_EQ(client.find("next/txt_level").shownText(), "6");
    tap("btn_upgrade");  // without a book it leads nowhere
    EXPECT_TRUE(cls::SceneHeroes_pp.isRunning());
}

TEST_F(EarlierHeroes, TheTutorialLeadsThroughThem) {
    player.heros = {{SWORDS, {}}};
    player.tools[SMALL_BOOK] = 3;
    login();
    proxy::guideProxy.setFlag(0);
    config::settings.remote_guide_hero = true;
    cls::SceneMain.push();
    auto listen = [&](int words) {
        client.waitFor([&] { return client.sees(text(words)); });
        client.wait(0.4);
        // A tap in the middle of the 640 by 960 screen sends the words on; the pauses let them
        // settle first and go afterwards.
        robot::tap({320, 480});
        client.wait(0.5);
    };
    auto follow = [&](std::string_view control) {
        client.waitFor([] { return robot::find("guide_frame") != nullptr; });
        const Vec2 at = client.find("guide_frame").windowBox().center();
        // The tap goes where the frame points, not to the control by its name, so a frame around
        // the wrong place fails the test.
        EXPECT_TRUE(client.find(control).covers(at)) << control;
        robot::tap(at);
        client.wait(3);
    };
    proxy::guideProxy.setStep(Guide::HIRE_HERO_1);
    cls::ScenePub.push();
    listen(3090511);
    look("guided");
    follow("offer_1/btn_hire");
    EXPECT_EQ(player.heros.size(), 2u);
    listen(3090611);
    follow("refresh_2/btn_refresh");
    listen(3090711);
    // An index from 0, while the offers on the screen are numbered from 1. It is taken after the
    // refresh, which brings other offers.
    const auto best = heroProxy.getBestOffer() - heroProxy.getOffers().data();
    follow(fmt::format("offer_{}/btn_hire", best + 1));
    follow("bar/btn_back");
    EXPECT_FALSE(cls::ScenePub.isRunning());
    EXPECT_EQ(proxy::guideProxy.getStep(), Guide::SET_DEFENDER);

    proxy::guideProxy.setStep(Guide::UPGRADEHERO);
    // Cleared first, so that the true expected below has to come from this upgrade.
    heroProxy.isFirstLvUp = false;
    cls::SceneHeroes.push();
    listen(3091311);
    follow("strip");
    follow("books");
    follow("btn_upgrade");
    EXPECT_TRUE(heroProxy.isFirstLvUp);
    EXPECT_EQ(player.tools[SMALL_BOOK], 2);
    listen(3091411);
    follow("bar/btn_back");
    EXPECT_FALSE(cls::SceneHeroes.isRunning());
}

TEST_F(EarlierHeroes, AreToldOfAndRevealed) {
    cls::PopupHeroDetails.show(70001, 4, 4);
    client.wait(0.3);
    look("details");
    EXPECT_TRUE(client.sees("Lv.4"));
    director().back();
    bool isShown = false;
    cls::PopupHero.show(70001, Vec2{100, 100}, [&] { isShown = true; });
    client.wait(1);
    // Going back must not cut the reveal short: after about 1.5 seconds the callback hasn't run
    // yet, after 2 it has.
    director().back();  // not on his way
    client.wait(0.5);
    look("revealed");
    EXPECT_FALSE(isShown);
    client.wait(0.5);
    EXPECT_TRUE(isShown);
}
