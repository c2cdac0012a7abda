/*
 * Plays the hero screens from end to end: taps go to a simulated client, its requests to a local
 * server, and the tests compare what is shown, what the proxies hold and what the server's player
 * owns. Changes to player touch the server side only, so they are made before login() or open(),
 * which load them into the client. The fixture also records hero requests, so a test can tell that
 * a tap sent nothing. Waits give replies and animations time to finish before the next look.
 */
#include "ui/doors/heroes.h"

#include "engine/bars.h"
#include "engine/button.h"
#include "engine/listview.h"
#include "model/goods.h"
#include "model/hero.h"
#include "tests/play.h"
#include "ui/bases.h"

using proxy::goodsProxy, proxy::heroProxy, proxy::userProxy;

constexpr int BUILDER = 70007, HEALER = 70019, SWORDS = 70025, CHARGER = 70013;  // the last isn't owned
constexpr int STATUE = 436000;                                                   // a building
constexpr int SMALL_BOOK = 200061, HUGE_BOOK = 200065, SKILL_BOOK = 201404;

// Shared set-up for the tests of this file: a listening transport, a base scene beneath the hero
// screens, and a short way to one hero's page.
class Heroes : public Play {
protected:
    Heroes() {
        // The former transport is copied into wire before the new one is assigned, so the wrapper
        // passes requests on instead of calling itself.
        Request::transport = [this, wire = Request::transport](auto& url, auto& body, auto answer) {
            // The name is everything after "method=", whose length is the 7 added here, so it has
            // to come last in the address.
            const std::string message = url.substr(url.rfind("method=") + 7);
            // Other traffic, such as the login, isn't recorded, so the size of sent counts hero
            // requests alone.
            if (message.starts_with("Hero_") || message.starts_with("CS_HERO_"))
                sent.emplace_back(message, Value::parse(body)["content"]);
            wire(url, body, answer);
        };
        client.show<SceneBase>();
    }

    // The page gets its hero through chosenHero and not as an argument, so that has to be set
    // before the push, and after the login has loaded the heroes.
    void open(int code) {
        login();
        heroProxy.chosenHero = code;
        cls::SceneNewHeroesShow.push();
        client.wait(0.5);
    }

    // Message names with their contents, oldest first.
    std::vector<std::pair<std::string, Value>> sent;
};

TEST_F(Heroes, TheListShowsWhoServesAndWhoCanBeWon) {
    // Ten shards are the price of a hero, so ten of these suffice and nine of the next don't.
    player.tools[201280] = 10;  // enough for the charger
    player.tools[201281] = 9;
    login();
    cls::SceneNewHeroes.push();
    client.wait(0.5);
    look("list");
    EXPECT_TRUE(client.sees(text(heroProxy.getHeroByCode(BUILDER)->row().name)));
    EXPECT_FALSE(heroProxy.getHeroByCode(CHARGER));
    ASSERT_FALSE(heroProxy.herosToGain.empty());

    client.tap("btn_sort");
    look("sorting");
    client.tap("sort_2");
    EXPECT_EQ(heroProxy.getHeros().front().row().type, 2);
    // The tap that closes the panel must not also reach the hero beneath it, or his page would
    // open.
    robot::tap({100, 200});  // beside the panel, on a hero: closes it and does nothing else
    client.wait();
    EXPECT_FALSE(robot::find("sort_2"));
    EXPECT_TRUE(cls::SceneNewHeroes.isRunning());

    robot::drag({500, 400}, {290, 400});  // to the next page, those of type 1
    client.wait(0.2);
    look("fighters");
    // The heroes to be won follow the page: only those of the type on show are listed.
    for (int code : heroProxy.herosToGain) EXPECT_EQ(config::tempHeroDetail[code].type, 1);
    ASSERT_TRUE(std::ranges::count(heroProxy.herosToGain, CHARGER));
    // With enough shards a tap wins the hero at once, without a page of his own in between.
    robot::tap(*robot::findLabelled(text(config::tempHeroDetail[CHARGER].name)));
    client.wait(1);
    look("welcome");
    EXPECT_TRUE(client.sees("A new hero!"));
    ASSERT_TRUE(heroProxy.getHeroByCode(CHARGER));
    // A hero won this way starts with the values of his table row, the same ones his page shows
    // beforehand.
    EXPECT_EQ(heroProxy.getHeroByCode(CHARGER)->ak, config::tempHeroDetail[CHARGER].wb) << "as his page has promised";
    EXPECT_EQ(goodsProxy.getGoodsNum(201280), 0);
    client.tap("btn_ok");
    EXPECT_FALSE(std::ranges::count(heroProxy.herosToGain, CHARGER));

    client.tap("tab_3");
    // This hero can't be paid for yet, so tapping him opens a page worked out from the table
    // alone, as there is no owned hero to read from.
    const HeroRow& wanted = config::tempHeroDetail[heroProxy.herosToGain.at(1)];
    robot::tap(*robot::findLabelled(text(wanted.name)));
    client.wait(0.5);
    look("wanted");
    EXPECT_TRUE(client.sees(text(wanted.name)));
    EXPECT_TRUE(client.sees(fmt::format("Power: {}", std::ceil(wanted.hb * wanted.powerrate))));
}

TEST_F(Heroes, BooksRaiseTheirLevel) {
    player.tools[SMALL_BOOK] = 2;
    player.tools[HUGE_BOOK] = 0;
    player.heros[SWORDS].level = 6;
    open(SWORDS);
    look("stats");
    // Read before any book is used, to compare with at the end.
    const int64_t power = userProxy.getPower();
    client.tap("tab_level");
    look("level");
    // Tapping a book he lacks opens the list of its sources and must not trouble the server.
    robot::tap(*client.find("books").child(HUGE_BOOK));  // he has none
    client.wait(0.3);
    EXPECT_TRUE(sent.empty());
    EXPECT_TRUE(client.sees("Where to find it"));
    EXPECT_TRUE(client.sees("Exploration"));
    tap("btn_close");
    robot::tap(*client.find("books").child(SMALL_BOOK));
    client.wait(2);
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0].first, "Hero_Level_Up");
    EXPECT_EQ(sent[0].second["num"].num(), 1);
    // One small book is worth 500 experience.
    EXPECT_EQ(heroProxy.getHeroByCode(SWORDS)->exp, 500);
    EXPECT_EQ(goodsProxy.getGoodsNum(SMALL_BOOK), 1);

    // No login follows, so the new book has to be given to both sides by hand: here to the
    // server's player, next to the client's goods.
    player.tools[HUGE_BOOK] = 1;
    goodsProxy.addGoods({{std::to_string(HUGE_BOOK), 1}});
    client.tap("btn_all");
    client.wait(2);
    look("level_raised");
    const Hero& hero = *heroProxy.getHeroByCode(SWORDS);
    EXPECT_GT(hero.level, 20);
    EXPECT_EQ(goodsProxy.getGoodsNum(HUGE_BOOK), 0);
    EXPECT_GT(userProxy.getPower(), power);
    EXPECT_TRUE(client.sees(fmt::format("Lv.{}", hero.level)));
    // The bar shows the share of the present level's need, not of all experience gathered so far.
    const float need = float(config::tempHeroExp[hero.level].exp[1]);
    EXPECT_NEAR(static_cast<Bar&>(client.find("bar_exp")).percent(), 100 * float(hero.exp) / need, 0.1);
}

TEST_F(Heroes, StarsLimitTheirLevels) {
    // The plain healer goes first, so that the loop always has him at just one star.
    player.heros.erase(HEALER);
    for (auto [star, highest] : {std::pair{1, 40}, {5, 120}}) {
        // The star is part of the code: one star is 70019, five are 70023.
        const int code = HEALER + star - 1;
        // One level below the limit, a few of the fifty books are enough; the others must not be
        // used up beyond it.
        player.heros[code] = {.level = highest - 1};
        player.tools[HUGE_BOOK] = 50;
        open(code);
        client.tap("tab_level");
        client.tap("btn_all");
        client.wait(1);
        EXPECT_EQ(heroProxy.getLevel(code), highest);
        EXPECT_GT(goodsProxy.getGoodsNum(HUGE_BOOK), 40) << "the rest is left over";
        // Only at five stars is the limit final. With fewer, one more try shows a message instead,
        // as another star would raise it.
        EXPECT_EQ(client.sees("Highest level reached"), star == 5);
        client.tap("btn_all");
        EXPECT_EQ(client.sees(text(-2710)), star < 5);
        // Without this the next round would own the same hero twice, under two codes.
        player.heros.erase(code);
    }
}

TEST_F(Heroes, TheirSkillsOpenAndRise) {
    // One level short of the second skill.
    player.heros[HEALER] = {.level = 59};
    player.tools[SKILL_BOOK] = 2;
    open(HEALER);
    client.tap("tab_skills");
    look("skills_closed");
    EXPECT_FALSE(robot::find("btn_skill_2"));
    EXPECT_TRUE(client.sees("Opens at hero level 60"));

    // Leaves the old page first, since it was built for level 59.
    director().back();
    player.heros[HEALER].level = 60;
    open(HEALER);
    client.tap("tab_skills");
    EXPECT_FALSE(robot::find("btn_skill_3"));
    client.tap("btn_skill_2");
    client.wait(0.5);
    look("skill");
    client.tap("btn_all");
    client.wait(3);
    look("skill_raised");
    // Skills are counted from 0 here but from 1 in the names of the buttons, so this is the
    // second.
    const int level = heroProxy.getHeroByCode(HEALER)->skills[1].lv;
    // Both books go in a single request, not one after the other.
    EXPECT_EQ(sent.back().second["useGoods"].json(), R"({"201404":2})");
    EXPECT_GT(level, 1);
    EXPECT_EQ(goodsProxy.getGoodsNum(SKILL_BOOK), 0);
    const size_t before = sent.size();
    client.tap("btn_all");  // nothing is left to read
    EXPECT_EQ(sent.size(), before);
    client.tap("btn_close");
    EXPECT_TRUE(client.sees(fmt::format("Lv.{}", level)));

    // On the server a hero's skills are keyed by skill code, which the table row supplies for his
    // second skill.
    player.heros[HEALER].skills[config::tempHeroDetail[HEALER].skills[1].skill] = heroes::highestSkill();
    player.tools[SKILL_BOOK] = 51;
    open(HEALER);
    client.tap("tab_skills");
    client.tap("btn_skill_2");
    client.wait(2);
    look("skill_highest");
    EXPECT_TRUE(client.sees("Highest level reached"));
    // At the highest level the books stay untouched, and the player isn't told that he lacks any.
    client.tap("btn_all");
    EXPECT_FALSE(client.sees(text(-7506))) << "he has enough";
    EXPECT_EQ(goodsProxy.getGoodsNum(SKILL_BOOK), 51);
}

TEST_F(Heroes, ShardsRaiseTheirStars) {
    // On the last step before the next star, which takes four shards: one is here, three are
    // missing.
    player.heros[BUILDER].starstep = 4;
    player.heros[BUILDER].status = 0;
    player.tools[201279] = 1;
    player.tools[201272] = 9;  // universal ones of his colour
    // Appointed on the server before the login, so that the client already knows of the post when
    // the star changes the hero's code.
    server.ask("CS_APPOINT_HERO", {{"buildcode", STATUE}, {"idx", 1}, {"type", 1}, {"herocode", BUILDER}});
    open(BUILDER);
    client.tap("tab_star");
    look("star");
    // A copy, as the owned hero disappears under this code further down.
    const Hero hero = *heroProxy.getHeroByCode(BUILDER);
    EXPECT_EQ(hero.force, std::llround(hero.stats().main() * hero.row().powerrate)) << "each step counts";
    client.tap("btn_exchange");
    client.wait(0.3);
    // Sets the amount to just what is missing, 3 of the 9 universal shards, which leaves 6.
    client.tap("btn_step");
    look("exchange");
    EXPECT_TRUE(client.sees("For the next step: 3"));
    client.tap("btn_ok");
    client.wait(0.3);
    EXPECT_EQ(goodsProxy.getGoodsNum(201272), 6);
    client.tap("btn_star");
    client.wait(0.5);
    look("star_raised");
    // A new star means a new code: the old one must vanish and not stay beside the new one.
    EXPECT_FALSE(heroProxy.getHeroByCode(BUILDER));
    ASSERT_TRUE(heroProxy.getHeroByCode(BUILDER + 1));
    EXPECT_EQ(heroProxy.getHeroesAt(STATUE), std::vector{BUILDER + 1}) << "he keeps his post";
    EXPECT_TRUE(client.sees("0/8"));
    // Eight shards are needed now and none are left. The request still goes out, and it names the
    // new code, which shows that the page has moved on to the raised hero.
    client.tap("btn_star");  // refused
    EXPECT_EQ(goodsProxy.getGoodsNum(201279), 0);
    EXPECT_EQ(sent.back().second["code"].num(), BUILDER + 1);
}

TEST_F(Heroes, TheExchangeAmongTheirSourcesStaysOpen) {
    constexpr int SHARD = 201281, UNIVERSAL = 201273;
    player.tools[SHARD] = 0;
    player.tools[UNIVERSAL] = 9;
    open(HEALER);
    client.tap("tab_star");
    tap("btn_sources");
    // Rows count from 0, so this is the third source.
    robot::tap(static_cast<ListView&>(client.find("list")).row(2)->find("btn_go"));  // universal ones
    client.wait(0.5);
    // Two quick taps exchange one shard, not two: 9 becomes 8, then 7. The wait at the end lets
    // the button work again.
    for (int left : {8, 7}) {
        tap("btn_ok");
        tap("btn_ok");  // in a hurry
        EXPECT_EQ(read("from/txt_num"), std::to_string(left));
        EXPECT_EQ(player.tools[UNIVERSAL], left);
        client.wait(1);
    }
}

TEST_F(Heroes, WithAllStarsTheyTakeNoMoreShards) {
    constexpr int FIVE_STARS = HEALER + 4, UNIVERSAL = 201273;
    player.heros.erase(HEALER);
    player.heros[FIVE_STARS] = {.level = 100};
    player.tools[UNIVERSAL] = 3;
    open(FIVE_STARS);
    client.tap("tab_star");
    look("five_stars");
    EXPECT_TRUE(client.sees(text(-2708)));
    tap("btn_sources");
    robot::tap(static_cast<ListView&>(client.find("list")).row(2)->find("btn_go"));  // universal ones
    client.wait(0.5);
    tap("btn_ok");
    // The exchange can still be opened from the sources, but it gives nothing to a hero who has no
    // use for shards.
    EXPECT_EQ(player.tools[UNIVERSAL], 3);
    EXPECT_FALSE(shows("steps"));
}

TEST_F(Heroes, HoldPostsInTheCity) {
    constexpr int OUTPUT = 8135;
    login();
    // The value without anyone at the statue, needed again once the post is cleared.
    const double before = proxy::buffProxy.getBuff(OUTPUT);
    cls::SceneHeroesWork.push();
    client.wait(0.4);
    look("posts");
    // The scholars are at work, so the college takes nobody.
    auto tapPost = [&](int building, std::string_view control) {
        // The row is looked up anew on each call, so no reference outlives a list that has been
        // rebuilt.
        Node& panel = *static_cast<ListView&>(client.find("list")).row(building);
        robot::tap(panel.find("post_1").find(control));
        client.wait(0.4);
    };
    tapPost(0, "btn_add");
    EXPECT_TRUE(client.sees("This building is at work"));
    tapPost(1, "btn_add");
    look("appoint");
    // The first candidate is the one the dialog has already picked, so btn_ok alone appoints him.
    const int best = heroProxy.getCandidates(STATUE).front();
    tap("btn_ok");
    look("appointed");
    EXPECT_EQ(heroProxy.getHeroesAt(STATUE), std::vector{best});
    EXPECT_GT(proxy::buffProxy.getBuff(OUTPUT), before);
    // The client works out its total by itself and must arrive at the server's.
    EXPECT_DOUBLE_EQ(proxy::buffProxy.getBuff(OUTPUT), player.buff(OUTPUT));

    tapPost(1, "card");
    // Whoever holds the post is no longer a candidate, so this is another hero.
    const int other = heroProxy.getCandidates(STATUE).front();
    robot::tap(*robot::findLabelled(text(config::tempHeroDetail[other].name)));
    client.wait(0.3);
    look("replace");
    tap("btn_ok");
    EXPECT_EQ(heroProxy.getHeroesAt(STATUE), std::vector{other});
    tapPost(1, "btn_clear");
    EXPECT_TRUE(heroProxy.getHeroesAt(STATUE).empty());
    EXPECT_DOUBLE_EQ(proxy::buffProxy.getBuff(OUTPUT), before);

    tap("btn_all");
    look("all");
    EXPECT_EQ(heroProxy.getPosts().size(), player.heros.size());
    login();
    EXPECT_EQ(heroProxy.getPosts().size(), player.heros.size());  // and they stay

    // The others keep their posts from btn_all, so the one at the statue leaves a gap that nobody
    // idle can fill.
    player.heros.erase(heroProxy.getHeroesAt(STATUE).front());
    login();
    EXPECT_TRUE(heroProxy.getHeroesAt(STATUE).empty()) << "who is gone holds no post";
    client.wait();
    tapPost(1, "btn_add");
    look("nobody_free");
    tap("btn_ok");
    EXPECT_TRUE(heroProxy.getHeroesAt(STATUE).empty()) << "nobody leaves another post unasked";
}

TEST_F(Heroes, OneTurnsFromHeroToHero) {
    open(HEALER);
    const auto& heroes = heroProxy.getHeros();
    // The place has to be found in the list the page itself turns through.
    const auto at = size_t(std::ranges::find(heroes, HEALER, &Hero::code) - heroes.begin());
    client.tap("tab_star");
    // A full round wraps past the end: of four heroes, starting at index 2, it shows 3, 0, 1 and 2
    // again. The chosen tab stays open throughout.
    for (size_t turns = 1; turns <= heroes.size(); ++turns) {
        client.tap("btn_next");
        client.wait(0.6);
        const Hero& next = heroes[(at + turns) % heroes.size()];
        EXPECT_TRUE(client.sees(text(next.row().name)));
        EXPECT_TRUE(robot::find("btn_star"));
    }
}

TEST_F(Heroes, GuestsOfTheTavernBringHeroesAndPresents) {
    constexpr int NOBLE_TOKEN = 201271;
    player.tools[NOBLE_TOKEN] = 10;
    player.tools[200063] = 0;
    login();
    cls::SceneNewPub.push();
    client.wait(0.5);
    look("tavern");
    client.tap("guests_0/btn_1");  // the first is free
    client.wait(0.2);
    look("guest_comes");
    client.wait(1.5);
    look("guest");
    // One of five free turns has been used.
    EXPECT_EQ(userProxy.heroRecruitInfo.freeTimes, 4);
    EXPECT_FALSE(sent.back().second["index"]);
    while (director().running()->seek("btn_ok")) tap("btn_ok");
    EXPECT_TRUE(client.sees("Time left: 00:"));

    // Ten guests cost ten tokens, which is all there are.
    client.tap("guests_1/btn_10");
    client.wait(1);
    look("guests_come");
    // Each hero is presented, one after another.
    for (int i = 0; i < 60 && !director().running()->find<Button>("btn_again").enabled(); ++i) {
        // Waits at most 60 times for the button that ends the show, closing each hero's card on
        // the way, since the cards hold it up.
        if (shows("LayerNewHeroheroshow/btn_ok")) look("guest_hero"), client.tap("LayerNewHeroheroshow/btn_ok");
        client.wait(0.5);
    }
    look("guests");
    EXPECT_EQ(goodsProxy.getGoodsNum(NOBLE_TOKEN), 0);
    // What the client has reckoned is what the server knows.
    std::map<int, int64_t> held;
    for (auto& [code, num] : player.tools)
        if (num > 0) held[code] = goodsProxy.getGoodsNum(code);
    // Amounts of 0 were left out of held, so they must leave here too, or the maps would differ by
    // empty entries.
    std::erase_if(player.tools, [](auto& each) { return each.second == 0; });
    EXPECT_EQ(held, player.tools);
    EXPECT_EQ(heroProxy.getHeros().size(), player.heros.size());
}
