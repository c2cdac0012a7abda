/*
 * Checks the model behind heroes, goods, buffs and talents without any screen. A test brings state
 * in through a setter, a push or a prepared reply, then reads what the shared proxies derive from
 * it. The proxies are globals, so later steps of a test build on what earlier ones left, and their
 * order matters. FakeServer hands out the replies, can be told to fail, and keeps the requests for
 * inspection. Times come in as milliseconds, while the getters checked here return seconds.
 */
#include "model/goods.h"
#include "model/hero.h"
#include "model/lordskill.h"
#include "model/system.h"
#include "model/user.h"
#include "tables/bonuses.h"
#include "tables/city.h"
#include "tests/fakeserver.h"
#include "tests/now.h"

#include <gtest/gtest.h>

using namespace proxy;

struct HeroState : testing::Test {
    static void own(std::string_view heros) { heroProxy.setHeros(Value::parse(heros)); }
    // Each code is followed by a space, so the expected texts end with one too.
    static std::string codes(const std::vector<const Hero*>& heros) {
        std::string all;
        for (auto* hero : heros) all += std::to_string(hero->code) + " ";
        return all;
    }

    // A new fixture is built for each test, so each one starts with a server of its own.
    FakeServer server;
};

TEST_F(HeroState, HeroesStandByColourThenPower) {
    // Of colours 2, 4, 4 and 3, types 2, 1, 2 and 3; the last is in no table.
    own(R"([{"code": 70007, "force": 900}, {"code": "70013", "force": 5}, {"code": 70073, "force": 70, "status": 1},
            {"code": 70019, "status": 2}, {"code": 1}])");
    auto order = [] {
        std::string all;
        for (auto& hero : heroProxy.getHeros()) all += std::to_string(hero.code) + " ";
        return all;
    };
    // Colour outweighs power: 70007 has a force of 900 but the lowest colour, so he comes last.
    // Between the two of colour 4, force decides, 70 before 5. Code 1 is dropped because no row
    // describes it.
    EXPECT_EQ(order(), "70073 70013 70019 70007 ");
    // The chosen type moves to the front, and within each part the former order holds: 70073
    // before 70007, then 70013 before 70019.
    heroProxy.setFirstType(2);
    EXPECT_EQ(order(), "70073 70007 70013 70019 ");

    // A missing status counts as idle. Status 1 bars a hero from the idle list but not from
    // defending, while status 2 bars 70019 from both. The lists keep the order set by the first
    // type above.
    EXPECT_EQ(codes(heroProxy.getIdleHeros()), "70007 70013 ");
    EXPECT_EQ(codes(heroProxy.getDefendableHeros()), "70073 70007 70013 ");
    EXPECT_EQ(heroProxy.getDefender()->code, 70073);
    // Codes of one hero run on with his stars, so 70011 is 70007 + 4, and the lookup finds him at
    // whatever star he is owned.
    EXPECT_EQ(heroProxy.getHeroByName(70011)->code, 70007);  // the same hero with five stars
    EXPECT_FALSE(heroProxy.ownsHero(70025));
}

TEST_F(HeroState, HeroesLeaveAndComeHomeWithTheirMarch) {
    userProxy.uid = "7";
    own(R"([{"code": 70007}])");
    auto after = [](const char* uid, const char* state) {
        // The hero travels as JSON text inside the push, with his code as a string; both have to
        // be unpacked before he can be found.
        dispatchPush(12002, {{"uid", uid}, {"state", state}, {"hero", R"({"code":"70007"})"}});
        return heroProxy.getHeroByCode(70007)->status;
    };
    // A march of another player that names the same hero code must leave ours alone.
    EXPECT_EQ(after("8", "go"), Hero::idle);
    EXPECT_EQ(after("7", "go"), Hero::marching);
    // Turning back is not yet being home: the hero stays bound until the march has returned or is
    // deleted.
    EXPECT_EQ(after("7", "back"), Hero::marching);
    EXPECT_EQ(after("7", "returned"), Hero::idle);
    EXPECT_EQ(after("7", "mass"), Hero::marching);
    EXPECT_EQ(after("7", "del"), Hero::idle);
}

TEST_F(HeroState, SkillsOpenWithTheLevelAndCountAtTheirBuildings) {
    // Skill 1 works in the hospital, skills 2 and 3, too.
    auto skills = [](int level) {
        // A skill's level is stored under the skill's own code beside the hero's fields; here only
        // the first skill has one, level 6.
        heroProxy.setHeros(Value::list({{{"code", 70019}, {"level", level}, {"hp", 1000}, {"6203021", {{"lv", 6}}}}}));
        return heroes::skillsAt(411000, heroProxy.statsOf(70019));
    };
    // The second skill opens at exactly level 60; the third is there by level 100.
    EXPECT_EQ(skills(59).size(), 1u);
    EXPECT_EQ(skills(60).size(), 2u);
    auto all = skills(100);
    ASSERT_EQ(all.size(), 3u);
    EXPECT_EQ(all[0].buffCode, 8016);
    // Level 6 lies five steps above the first: 0.5 + 5 × 0.02 = 0.6, times 1000 of hp over 10000,
    // makes 0.06.
    EXPECT_DOUBLE_EQ(all[0].buffValue, (0.5 + 5 * 0.02) * 1000 / 10000);
    EXPECT_DOUBLE_EQ(all[1].buffValue, 200);  // beds are counted whole
    EXPECT_EQ(all[2].skillNum, 3);
    EXPECT_TRUE(heroes::skillsAt(411000, heroProxy.statsOf(70007)).empty());
}

TEST_F(HeroState, PostsGiveTheirOwnBuff) {
    own(R"([{"code": 70019, "level": 9, "dp": 300, "hp": 1000}, {"code": 70007, "level": 9, "dp": 500, "hp": 10}])");
    // Two separate tables describe a post: this one gives the building of each hero, the next one
    // his place within it. A hero in neither has place 0.
    heroProxy.setHeroAppoint({{"70019", 403000}});
    heroProxy.setAppointData({{"70019", {{"idx", 2}}}});
    EXPECT_EQ(heroProxy.getHeroesAt(403000), std::vector{70019});
    EXPECT_EQ(heroProxy.getPlaceAtPost(70019), 2);
    EXPECT_EQ(heroProxy.getPlaceAtPost(70007), 0);
    EXPECT_EQ(heroProxy.getPostAttribute(403000, 70019).buff, 122978);

    // No skill counts in the college: the post's buff stands alone.
    EXPECT_EQ(heroes::buffsAt(403000, heroProxy.statsOf(70019)), (Buffs{{8054, 0.03}}));
    EXPECT_EQ(heroProxy.getPostBonus(403000).buff, 8054);
    EXPECT_DOUBLE_EQ(heroProxy.getPostBonus(403000).value, 0.03);
    // A building where nobody serves yields buff code 0, not an error.
    EXPECT_EQ(heroProxy.getPostBonus(436000).buff, 0);

    // Only 70007 is left to choose, as 70019 already serves in another building.
    EXPECT_EQ(heroProxy.getCandidates(411000), std::vector{70007});
    // The appointments still name 70019. They have to be matched by hero and not by exact code, or
    // gaining a star would empty his post.
    heroProxy.setHeros(Value::list({{{"code", 70020}}, {{"code", 70007}}}));
    EXPECT_EQ(heroProxy.getHeroesAt(403000), std::vector{70020}) << "a new star keeps the post";
    EXPECT_EQ(heroProxy.getPlaceAtPost(70020), 2);
    heroProxy.setHeroAppoint({});
    EXPECT_EQ(heroProxy.getCandidates(411000), (std::vector{70007, 70020}));
}

TEST_F(HeroState, TheBestHeroForAMarch) {
    // With no heroes at all the answer is code 0.
    EXPECT_EQ(heroProxy.recommendHero(0), 0);
    // The first two gather equally well.
    own(R"([{"code": 70007, "level": 3, "dp": 200, "force": 5}, {"code": 70067, "level": 7, "ak": 200, "force": 9},
            {"code": 70013, "level": 9, "ak": 900, "force": 7}, {"code": 70001, "level": 50, "status": 2}])");
    // 70001 has by far the highest level, but his status of 2 keeps him out of all three answers.
    EXPECT_EQ(heroProxy.recommendHero(0), 70013);
    // The tie in gathering goes to 70067, who leads 70007 both in level, 7 to 3, and in force, 9
    // to 5.
    EXPECT_EQ(heroProxy.recommendHero(1), 70067);
    EXPECT_EQ(heroProxy.recommendHero(2), 70067);
}

TEST_F(HeroState, SkillEffectsAreWritten) {
    EXPECT_EQ(HeroProxy::getSkillEffect(70007, 0, 3).name, 122978);
    EXPECT_EQ(HeroProxy::getSkillEffect(70007, 0, 3).value, "+0.22%");
    EXPECT_EQ(HeroProxy::getSkillEffect(70019, 1, 2).value, "+20.80%");
    // A skill with two effects writes both, joined by a comma.
    EXPECT_EQ(HeroProxy::getSkillEffect(70001, 2, 1).value, "+15.00%, +0.20%");
    auto most = HeroProxy::getBestStats(11, 2, 1);
    // The 11 passed in brings ten gains of 4: 100 + 40 + 20 = 160.
    EXPECT_DOUBLE_EQ(most.ak, 100 + 10 * 4 + 2 * 10);
}

TEST_F(HeroState, ReportsHeroesThatCanRise) {
    own(R"([{"code": 70007}, {"code": 70005}])");
    EXPECT_EQ(heroProxy.countReadyHeroes(), 0);
    // Four shards raise the first; the second has all stars; of the third ten are enough to gain him.
    goodsProxy.setData(Value::list({1, 201279, 4, 2, 201278, 999, 3, 201280, 10, 4, 201281, 9}));
    EXPECT_EQ(heroProxy.countReadyHeroes(), 2);
}

TEST_F(HeroState, RepliesAreStoredWithoutTheirScreen) {
    goodsProxy.setData(Value::list({1, 200061, 5}));
    server.replies["Hero_Level_Up"] =
        Value::parse(R"({"heros": [{"code": 70007, "level": 2}], "useGoods": {"200061": 2}, "heroForce": 77})");
    heroProxy.levelUp(70007, 200061, 2);
    EXPECT_EQ(server.last("Hero_Level_Up")["toolCode"].num(), 200061);
    // One reply feeds three proxies: the hero's level, the goods, where 5 - 2 leaves 3, and the
    // power of the user.
    EXPECT_EQ(heroProxy.getLevel(70007), 2);
    EXPECT_EQ(goodsProxy.getGoodsNum(200061), 3);
    EXPECT_EQ(userProxy.heroPower, 77);

    server.status = 500;
    bool ended = false, shown = false;
    // On failure the caller still hears that the request has ended, but no screen is shown and no
    // books are taken.
    heroProxy.levelUp(70007, 200061, 3, {.screen = [&](auto&) { shown = true; }, .finished = [&] { ended = true; }});
    EXPECT_TRUE(ended && !shown);
    EXPECT_EQ(goodsProxy.getGoodsNum(200061), 3);
}

TEST_F(HeroState, TheTavernOffersHeroes) {
    heroProxy.setRefreshInfo(
        Value::parse(R"({"codeList": [{"code": 70005}, {"code": 70009}, {"code": 70075}], "times1": 1, "times2": 3})"));
    EXPECT_EQ(heroProxy.getBestOffer()->code, 70075) << "as many stars, of a better quality";

    server.replies["Hero_Refresh"] = Value::parse(
        R"({"code": [{"code": 70013, "flag": 0}], "times": 0, "nextRefreshTime": 1700000060000, "gold": 12})");
    heroProxy.refreshHeros(1);
    EXPECT_EQ(server.last("Hero_Refresh")["isUsingGold"].num(), 0);
    EXPECT_EQ(heroProxy.getOffers().size(), 1u);
    // 1700000060000 ms are 1700000060 s, a minute after NOW.
    EXPECT_EQ(heroProxy.getRefreshTime(1), NOW + 60);
    EXPECT_EQ(heroProxy.getFreeTimes(2), 3);
    EXPECT_EQ(userProxy.stock(resource::gold), 12);
    // The reply above left no free turn, so this one is paid with gold. The three turns of the
    // other kind are counted apart.
    heroProxy.refreshHeros(1);
    EXPECT_EQ(server.last("Hero_Refresh")["isUsingGold"].num(), 1);

    server.replies["Hero_Hire"] = Value::parse(
        R"({"codeList": [{"code": 70013, "flag": 1}], "heros": [{"code": 70013}], "toolMap": {"200300": 1}})");
    heroProxy.hireHero(0);
    EXPECT_TRUE(heroProxy.getOffers()[0].flag);
    EXPECT_TRUE(heroProxy.getHeroByCode(70013));
    EXPECT_EQ(goodsProxy.getGoodsNum(200300), 1);
}

TEST_F(HeroState, BuffsAreWrittenWithTheirSign) {
    // Whole-number buffs are cut, not rounded, so 2.9 gives 2. Yet 0.29 * 100 is slightly below 29
    // in floating point and must still give 29, so the cut needs a small tolerance.
    std::tuple<int, double, const char*> cases[] = {{8001, 0.125, "+12.50%"}, {8215, 1.5, "+1.5"}, {8003, 2.9, "+2"},
        {8003, 0.29 * 100, "+29"}, {8003, 7000, "+7,000"}, {8050, 0.1, "-10.00%"}, {8106, 5, "-5"},
        {8134, 16, "+16 min"}};
    for (auto [code, value, text] : cases) EXPECT_EQ(BuffProxy::getBuffName(code, value).value, text) << code;
    EXPECT_EQ(BuffProxy::getBuffName(8001, 1).name, 121001);
    EXPECT_EQ(buffProxy.getBuildFreeTime(), 300);
    buffProxy.setData({{"8134", 10}});
    // Ten minutes are 600 seconds: the buff takes the place of the basic 300 and isn't added to
    // it.
    EXPECT_EQ(buffProxy.getBuildFreeTime(), 600);
}

TEST_F(HeroState, ALeadersOpenSkillsHelpHisTroops) {
    HeroStats hero{.code = 70014, .level = 59, .attack = 1000, .skills = {6, 11, 1}};
    // At level 59 only the first skill counts, although the second already has level 11.
    EXPECT_EQ(heroes::leading(hero), (Buffs{{buff::cavalryAttack, 0.06}}));
    hero.level = 60;
    // Level 11 is ten steps up: 0.375 + 0.15 = 0.525, and an attack of 1000 over 10000 makes it
    // 0.0525.
    EXPECT_DOUBLE_EQ(heroes::leading(hero).of(buff::marchSpeed), (0.375 + 10 * 0.015) / 10);
}

TEST_F(HeroState, TotalsAreAskedForWhenABonusEnds) {
    userProxy.updateVipEndTime((NOW + 100) * 1000);
    applyReply({{"usingGoods", {{"200409", (NOW + 40) * 1000 + 500}}}});
    server.replies["User_Refresh_Buff"] = Value::parse(R"({"totalBuff": {"8041": 1}, "usingGoods": {}})");
    // Moves both clocks together and returns how many requests that alone has caused; the earlier
    // ones are cleared first.
    auto asked = [&](int64_t seconds) {
        server.sent.clear();
        server.serverTime = (NOW + seconds) * 1000;
        systemProxy.setServerTime(NOW + seconds);
        return server.sent.size();
    };
    EXPECT_EQ(asked(40), 0u);  // half a second too early
    EXPECT_EQ(asked(41), 1u);
    EXPECT_EQ(buffProxy.getBuff(8041), 1);
    // The reply's empty list replaces the running bonuses; otherwise the ended one would be asked
    // about again at 42.
    EXPECT_TRUE(userProxy.cityBuff.empty());
    EXPECT_EQ(asked(42), 0u);
    // The VIP time ended at 100, long passed by this jump, and still causes just one request.
    EXPECT_EQ(asked(500), 1u);  // after a sleep
    EXPECT_EQ(asked(501), 0u);
}

TEST_F(HeroState, TheCastleAllowsBoosts) {
    EXPECT_TRUE(CityBuffProxy::getData().empty());
    userProxy.setCastleLevel(4);
    auto boosts = CityBuffProxy::getData();
    ASSERT_EQ(boosts.size(), 5u);
    EXPECT_EQ(boosts[0]->code, 10014);
}

TEST_F(HeroState, TalentsGrowInThreeTrees) {
    applyReply(Value::parse(R"({"lordSkill": {"600000": 2, "600100": 1, "620700": 1}, "skillPoint": 3,
                                "lordActiveSkill": {"620700": {"cdTime": 1700000009999}}})"));
    // Levels are summed, not talents: 2 + 1 in the combat tree.
    EXPECT_EQ(lordSkillProxy.getCount(TalentTree::Combat), 3);
    EXPECT_EQ(lordSkillProxy.getCount(TalentTree::Support), 1);
    // 9.999 seconds are rounded up to 10, so a skill is never shown as ready too early.
    EXPECT_EQ(lordSkillProxy.getActiveSkill(620700).cdTime, NOW + 10);
    EXPECT_EQ(lordSkillProxy.getActiveSkill(601000).cdTime, 0);
}

TEST_F(HeroState, EveryLevelOfTheLordBringsItsPoints) {
    userProxy.updateExp(0, 9);
    lordSkillProxy.setPoints(3);
    dispatchPush(18002, {{"level", 11}});  // two at once
    // Levels 10 and 11 bring 7 points together, on top of the 3 unspent ones.
    EXPECT_EQ(lordSkillProxy.getPoints(), 3 + 3 + 4);
    // The same level pushed again brings nothing, since points are given for the difference to the
    // known level.
    dispatchPush(18002, {{"level", 11}});
    EXPECT_EQ(lordSkillProxy.getPoints(), 10);
}
