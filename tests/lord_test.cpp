// The lord's own pages and those of others, played against the local server.

#include "ui/doors/lord.h"

#include "engine/button.h"
#include "engine/codec.h"
#include "engine/edit.h"
#include "engine/store.h"
#include "engine/timer.h"
#include "link/services.h"
#include "model/alliance.h"
#include "model/block.h"
#include "model/building.h"
#include "model/global.h"
#include "model/goods.h"
#include "model/lordskill.h"
#include "model/march.h"
#include "model/missions.h"
#include "model/user.h"
#include "server/lord/missions.h"
#include "tables/bonuses.h"
#include "tables/city.h"
#include "tests/play.h"
#include "ui/doors/shop.h"
#include "ui/openers.h"

using proxy::goodsProxy, proxy::lordSkillProxy, proxy::userProxy;

namespace {
// Marks the guide on the lord's page as already seen.
constexpr const char* SEEN = "has_clicked_head";

class Lord : public Play {
protected:
    // Without the mark the guide would lie over the page and take the taps of the tests.
    explicit Lord(const std::string& uid = "1000001") : Play(uid) {
        store::set(SEEN, true);
        userProxy.kingdom = global.toKingdomSid = 1;
    }

    // Replaces the whole bag on the server and hands the same to the client. Both sides have to
    // change together: LocalServer compares them after a reply only if they agreed before it, so a
    // bag set on one side alone would switch that check off.
    void hold(const std::map<int, int64_t>& tools) {
        player.tools = tools;
        goodsProxy.setData(player.toolList());
    }
    // The field is emptied first, so that what is typed is the whole name.
    void write(std::string_view name) {
        static_cast<Edit&>(client.find("edit_name")).setText("");
        client.type("edit_name", name);
    }
};
struct LordOfChapterOne : Lord {
    LordOfChapterOne() : Lord("77newfree") {}
};
}  // namespace

TEST_F(LordOfChapterOne, LearnsHisFirstTalents) {
    // The last of the six missions of the first chapter, 3000001 to 3000006.
    constexpr int CHAPTER_TASK = 3000006;
    // Has to happen before the page opens, since this test wants the guide that the fixture holds
    // back.
    store::erase(SEEN);
    cls::SceneHead.push();
    client.wait(0.5);
    tap("PopupDialog");
    tap("guide_frame");  // to his skills
    tap("guide_frame");  // the trees
    tap("guide_frame");  // a skill, which opens
    EXPECT_FALSE(shows("guide_frame"));
    EXPECT_TRUE(shows("btn_learnNow"));
    director().back();
    client.wait();

    // Talent 600100 is still closed, as nothing is learnt in 600000 before it.
    tap("600100");
    EXPECT_TRUE(client.sees(text(118007)));
    director().back();
    client.wait();
    tap("600000");
    // One button learns a single level, 0 to 1; btn_learn below spends the points that are left
    // and goes from 1 to 3 in one tap.
    tap("btn_learnNow");
    EXPECT_EQ(lordSkillProxy.getSkillLevel(600000), 1);
    EXPECT_TRUE(client.sees("2.0%"));
    tap("btn_learn");
    EXPECT_EQ(lordSkillProxy.getSkillLevel(600000), 3);
    EXPECT_EQ(lordSkillProxy.getPoints(), 0);
    EXPECT_EQ(server.player().missions.at(CHAPTER_TASK), server::DONE);
    // With the points at 0 a further level is refused, and the player is told why.
    tap("btn_learnNow");
    EXPECT_TRUE(client.sees(text(-7118)));
}

// All that its six missions ask for is in his reach.
TEST_F(LordOfChapterOne, CanFinishIt) {
    // Feedback 1000 means that the server agreed. The clock then moves on by an hour, so that what
    // one message began, such as an upgrade, is over when the next one completes it.
    auto ask = [&](std::string_view message, const Value& content) {
        EXPECT_EQ(server.ask(message, content)["feedback"].num(), 1000) << message << " " << content.json();
        setWallTime(wallTime() + 3'600'000);
    };
    // The building stands already, so its id is looked up once and serves both messages.
    auto raise = [&](int site) {
        const Value id{{"id", server.player().at(site)->id}};
        ask("Building_Upgrade", id);
        ask("Building_Upgrade_Complete", id);
    };
    // Here the id exists only after Building_Build has put something on the site, so it is looked
    // up between the two.
    auto build = [&](int code, int site) {
        ask("Building_Build", {{"code", code}, {"location", site}});
        ask("Building_Complete", {{"id", server.player().at(site)->id}});
    };
    constexpr int CASTLE = 1, WALL = 2, STABLE = 5, FARM = 20;
    raise(CASTLE);
    raise(WALL);
    build(building::stable, STABLE);
    build(building::farm, FARM);
    raise(FARM);
    const int stable = server.player().at(STABLE)->id;
    const int riders = config::tempBuilding[building::stable].defaultArms(1);
    // Each batch has to be completed before the next can be asked for in the same stable.
    for (int batch : {10, 10}) {
        ask("Building_Training", {{"id", stable}, {"armyCode", riders}, {"num", batch}});
        ask("Building_Training_Complete", {{"id", stable}});
    }
    ask("LordSkill_LevelUp", {{"code", 610000}, {"full", true}});
    // Claiming the reward of chapter 108957 must move the lord on to 108958.
    ask("CS_GET_GUILD_REWARD", {{"capital", 108957}});
    EXPECT_EQ(server::chapterInfo(server.player())["code"].num(), 108958);
}

TEST_F(Lord, OpensTheWayToTheNextTalentsAndForgetsThem) {
    constexpr int RESET = 200040;
    hold({{RESET, 1}});
    // The assignment sets the gold on the server and passes the same amount to the client, which
    // keeps the two in step.
    userProxy.setStock(resource::gold, server.player().gold = 1500);
    cls::SceneLordSkill.push(1);
    client.wait(0.5);
    // A talent that can't be learnt yet has a grey icon.
    auto isOpen = [&](std::string_view talent) { return !client.find(talent).find("icon").gray(); };
    EXPECT_FALSE(static_cast<Button&>(client.find("btn_resetByGold")).enabled()) << "there is nothing to forget";
    // The numbers are the gold left after each round: the first reset uses up the item and costs
    // none, the second takes 1500-500 = 1000. Each round begins by checking that the reset before
    // it has closed 600100 again.
    for (int64_t gold : {1500, 500}) {  // first with the item
        EXPECT_FALSE(isOpen("600100"));
        tap("600000");
        tap("btn_learn");
        EXPECT_FALSE(shows("PopupSkillUpgrade"));
        client.wait(0.5);
        EXPECT_TRUE(isOpen("600100"));
        tap("btn_resetByGold");
        tap("btn_ok");
        EXPECT_EQ(lordSkillProxy.getSkillLevel(600000), 0);
        EXPECT_EQ(userProxy.stock(resource::gold), gold);
        client.wait(0.5);
    }
}

TEST_F(Lord, CastsHisTalents) {
    auto& player = server.player();
    const int64_t food = userProxy.stock(resource::food);
    // Learnt on the server directly, and cast by messages sent by hand, so no page or button takes
    // part.
    for (int code : {601000, 610700, 620700}) player.talents[code] = 1;
    player.wounded = {};
    auto cast = [&](int code) { return server.ask("Use_Active_Skill", {{"skillCode", code}})["feedback"].num(); };
    const double attack = player.buff(buff::troopAttack);
    EXPECT_EQ(cast(601000), 1000);
    // Compared with a tolerance, as the bonus is a sum of doubles.
    EXPECT_NEAR(player.buff(buff::troopAttack), attack + 0.2, 1e-9);
    EXPECT_NE(cast(601000), 1000) << "it has to rest first";
    EXPECT_NE(cast(612000), 1000) << "he hasn't learnt it";
    EXPECT_EQ(cast(610700), 1000);
    EXPECT_GT(player.food, food);
}

TEST_F(Lord, HearsOfHisPowerAndFame) {
    const int64_t kills = userProxy.kills, power = userProxy.getPower();
    // Changed on the server behind the client's back; the client has to learn of it along with its
    // next message, whatever that is about.
    player.count("killingNum", 40);
    player.count("scoutNum", 1);
    player.army[42300001] += 1000;
    Request::send("Mail_Open");  // whatever he does next
    EXPECT_EQ(userProxy.kills, kills + 40);
    EXPECT_EQ(userProxy.scoutCount, 38);
    EXPECT_GT(userProxy.getPower(), power);
    // The whole gain in power must come from the troops, measured from 6705.
    EXPECT_EQ(userProxy.getPower() - power, userProxy.troopPower - 6705);
    // A fresh login brings the total again, which must replace the 40 and not add to them.
    login();
    EXPECT_EQ(userProxy.kills, kills + 40);
}

TEST_F(Lord, TakesAnotherName) {
    // One item and gold for exactly one more: enough for two new names, the first paid with the
    // item and the second with gold.
    hold({{200021, 1}});
    userProxy.setStock(resource::gold, server.player().gold = config::tempGoods[200021].price);
    cls::SceneHead.push();
    client.wait(0.5);
    // The page and the popup each have a btn_rename: this tap opens the popup, those inside it
    // send the name.
    tap("btn_rename");
    struct {
        const char* name;
        int answer;
    } cases[] = {{"Al", 105223}, {"Leonor", 105251}};
    // A refused name leaves the popup open and the item unspent, or the first good name below
    // couldn't be paid with it.
    for (auto& each : cases) {
        write(each.name);
        tap("btn_rename");
        EXPECT_TRUE(client.sees(text(each.answer))) << each.name;
        EXPECT_TRUE(shows("PopupRename"));
    }
    for (auto [name, button] : {std::pair{"Åsa Öberg", "btn_rename"}, {"Wat", "btn_renameByGold"}}) {
        write(name);
        tap(button);
        EXPECT_FALSE(shows("PopupRename"));
        EXPECT_EQ(userProxy.name, name);
        EXPECT_TRUE(client.sees(name));
        // Opens the popup again for the next name.
        tap("btn_rename");
    }
    EXPECT_EQ(userProxy.stock(resource::gold), 0);
}

TEST_F(Lord, TakesAnotherFace) {
    userProxy.image = 10009;
    // With an empty bag gold is the only way to pay, and the 300 are just enough.
    hold({});
    userProxy.setStock(resource::gold, server.player().gold = 300);
    cls::SceneHead.push();
    client.wait(0.5);
    tap("img_face");
    // No change is offered while the face on show is the one he has.
    EXPECT_FALSE(shows("btn_changeByGold"));
    tap("right");
    tap("btn_changeByGold");
    // The face to the right of 10009 is 10005, so the order isn't that of plain counting.
    EXPECT_EQ(userProxy.image, 10005);
    EXPECT_EQ(userProxy.stock(resource::gold), 0);
    EXPECT_FALSE(shows("PopupChangeHead"));
}

TEST_F(Lord, EatsForEnergy) {
    cls::SceneHead.push();
    client.wait(0.5);
    const Rect bar = client.find("img_energy").windowBox();
    const Vec2 finger{bar.x + bar.width / 2, bar.y + bar.height / 2};
    const std::string rule = text(103704, 1, userProxy.getEnergyInterval());
    // The rule is shown only while the finger rests on the bar, hence press and release apart
    // instead of a tap.
    director().press(0, finger);
    client.wait(0.1);
    EXPECT_TRUE(client.sees(rule));
    director().release(0, finger);
    client.wait();
    EXPECT_FALSE(client.sees(rule));

    hold({{200380, 1}});
    userProxy.setStock(resource::gold, server.player().gold = 30);
    // 485 leaves room for one helping of 10, giving 495. A second would make 505, but the bar ends
    // at 500, which is why the game asks before it takes the gold.
    userProxy.updateEnergy(server.player().energy = 485);
    cls::SceneEnergy.show();
    client.wait(0.5);
    tap("btn_use");
    EXPECT_EQ(userProxy.getEnergy(), 495);
    tap("goods_200380/btn_buy");  // it is now to be bought, and some of it would be lost
    EXPECT_TRUE(client.sees(text(109277)));
    tap("btn_ok");
    EXPECT_EQ(userProxy.getEnergy(), 500);
    EXPECT_EQ(userProxy.stock(resource::gold), 0);
}

TEST_F(Lord, MeetsOthers) {
    struct {
        // The last uid is the lord's own, which must lead to his own page and not to that of a
        // stranger.
        const char* uid;
        std::string_view screen;
    } cases[] = {{"1000208", "SceneUserInfo"}, {"1000500", "SceneOtherUserInfo"}, {"1000001", "SceneHead"}};
    for (auto& each : cases) {
        openNetLord(each.uid);
        client.wait(0.5);
        EXPECT_EQ(director().running()->name(), each.screen);
        // Back to the root each time, so that the next page is not judged by the one before.
        director().popToRoot();
    }
    openNetLord("1000500");
    client.wait(0.5);
    EXPECT_TRUE(client.sees("(OWL)Leonor"));
    tap("btn_invite");
    EXPECT_TRUE(client.sees(text(115306)));
    tap("btn_info");
    EXPECT_TRUE(client.sees(text(105016)));

    // The same line blocks and unblocks: blocking asks for a confirmation first, the way back does
    // not.
    for (bool isBlocked : {true, false}) {
        cls::PopupLordPanel.show(Value{{"uid", "1000500"}, {"name", "Leonor"}});
        client.wait(0.5);
        tap("txt_block");
        if (isBlocked) tap("btn_ok");
        EXPECT_EQ(proxy::blockProxy.isBlocked("1000500"), isBlocked);
        EXPECT_FALSE(shows("PopupLordPanel"));
    }
}

// The push of the new level may come before the reply that brings the experience.
TEST_F(Lord, GainsExperienceOnce) {
    constexpr int CHEST = 2;
    auto& player = server.player();
    // Fills four quests far beyond need, so that the chest can be claimed.
    for (auto quest : {server::Quest::Food, server::Quest::Wood, server::Quest::Iron, server::Quest::Collect})
        server::countQuest(player, quest, 1'000'000);
    player.level = 1, player.exp = 290;
    // The client takes over the level and experience set above, and pushes from before are
    // dropped, so that those seen later come from the claim.
    userProxy.setData(server.ask("User_Login"));
    server.pushes.clear();
    // Hands over the pushes made while answering before the reply itself. The list is emptied by
    // the exchange before the first is dispatched, so a request sent from within a push can't
    // deliver them twice.
    Request::transport = [this](const std::string& url, const std::string& body, const Request::Answer& reply) {
        const Value answer = server.answer(url.substr(url.rfind("method=") + 7), Value::parse(body));
        for (auto& [command, pushed] : std::exchange(server.pushes, {})) dispatchPush(command, pushed);
        reply(200, answer.json());
    };
    cls::RewardBox.show(CHEST);
    client.wait(0.5);
    client.tap("btn_claim");
    EXPECT_GT(userProxy.getUserLevel(), 1);
    EXPECT_EQ(userProxy.getUserLevel(), player.level);
    // If the client added the gain from the reply to what the push had already brought, it would
    // now have more than the server.
    EXPECT_EQ(userProxy.getExp(), player.exp);
}

TEST_F(Lord, CatchesSoManyGoblinsADay) {
    // Counts the calls that are granted until the first refusal; 200 only keeps the test from
    // running on without end.
    auto come = [&] {
        int count = 0;
        while (count < 200 && server.ask("UPDATE_GOBLIN_POINTS")["feedback"].num() == 1000) ++count;
        return count;
    };
    for (int day = 0; day < 2; ++day) {
        EXPECT_EQ(come(), 80);
        const Value last = server.ask("User_Login")["player"]["goblin"];
        EXPECT_TRUE(last["wave"].num() == 8 && last["waveTimes"].num() == 80) << "so the client asks no more";
        setWallTime(wallTime() + DAY);
    }
    // The loop has moved the clock to a third day, on which nothing was asked for yet, so the
    // count starts at 0.
    EXPECT_EQ(server.ask("User_Login")["player"]["goblin"]["waveTimes"].num(), 0);
}
