// What the player chooses, pays and uses: counts, costs, speed-ups, skills, soldiers, rewards.
#include "../fakeserver.h"
#include "engine/bars.h"
#include "engine/edit.h"
#include "engine/listview.h"
#include "gallery.h"
#include "model/army.h"
#include "model/building.h"
#include "model/goods.h"
#include "model/hospital.h"
#include "model/lordskill.h"
#include "model/notices.h"
#include "model/system.h"
#include "model/user.h"
#include "tables/war.h"
#include "tests/now.h"
#include "ui/cells/costs.h"
#include "ui/cells/count.h"
#include "ui/colors.h"
#include "ui/doors/army.h"
#include "ui/doors/lord.h"
#include "ui/doors/popups.h"
#include "ui/doors/shop.h"
#include "ui/popups/alert.h"
#include "ui/warning.h"

using proxy::buildingProxy, proxy::goodsProxy, proxy::userProxy;

namespace {
// Fixture for popups where the player picks an amount, pays or collects. The tests put state
// straight into the proxies, open a popup through its door and tap nodes by name. Then they
// compare what was sent to the server, what the proxies hold, and what the callbacks wrote into
// happened.
class Use : public Gallery {
protected:
    Use() {
        Request::hooks.stored = stateChanged;
        proxy::systemProxy.start();
    }

    std::string read(std::string_view name) { return client.find(name).shownText(); }
    // A building that is busy for that time, of twice as much.
    void work(int code, int status, const char* begin, const char* end, int64_t seconds) {
        // NOW is in seconds and the building's times are in milliseconds, hence the factor 1000.
        // With 3600 the job began an hour ago and has an hour to go.
        buildingProxy.setBuilding({{"id", ID}, {"code", code}, {"level", 3}, {"location", 5}, {"status", status},
            {begin, (NOW - seconds) * 1000}, {end, (NOW + seconds) * 1000}});
    }
    void upgrade(int code, int64_t seconds) {
        work(code, building::upgrading, "beginUpgradeTime", "endUpgradeTime", seconds);
    }
    // What was sent, without its signature.
    std::string sent(std::string_view message, std::initializer_list<const char*> keys) {
        std::string values;
        // Each value is followed by a space, the last one too, so expected texts end in a space,
        // as in "200201 9 77 ".
        for (auto key : keys) values += server.last(message)[key].text() + " ";
        return values;
    }
    // Makes a callback that adds its word to happened. Nothing clears that text within a test, so
    // later expectations include the earlier calls, and a callback that ran twice or too early
    // would show. The lambda keeps only the pointer, so pass a literal.
    std::function<void()> note(const char* what) {
        return [this, what] { happened += std::string(what) + " "; };
    }

    static constexpr int64_t ID = 77;
    FakeServer server;
    std::string happened;
};
}  // namespace

TEST_F(Use, ACountIsSteppedSlidAndTyped) {
    auto& count = place<CountChooser>();
    std::vector<int64_t> heard;
    count.onChange = [&](int64_t number) { heard.push_back(number); };
    count.setRange({.most = 7, .roundsUp = true});
    client.wait();
    look("count");
    client.tap("btn_sub");
    client.tap("btn_add");
    EXPECT_EQ(count.count(), 2);
    auto& slider = count.find<Slider>("slider");
    struct Case {
        CountChooser::Range range;
        float percent;
        int64_t count;
    };
    // Half of 7 is 3.5, which gives 4 when the range rounds up and 3 when it doesn't. At 0 percent
    // the count stops at 1 unless none is allowed, yet a range with nothing in it gives 0 even
    // without that.
    const Case cases[] = {{{.most = 7, .roundsUp = true}, 50, 4}, {{.most = 7}, 50, 3}, {{.most = 7}, 0, 1},
        {{.most = 7, .canBeNone = true}, 0, 0}, {{.most = 7}, 100, 7}, {{.most = 0}, 50, 0}};
    for (auto& each : cases) {
        count.setRange(each.range);
        slider.onChange(each.percent);
        EXPECT_EQ(count.count(), each.count) << each.percent << " of " << each.range.most;
    }
    count.setRange({.most = 70});
    // Text that is no number falls back to 1, 25 is within the range and stays, and 99 is cut to
    // 70. The field has to be rewritten as well, so that it shows the real count.
    for (auto [typed, number] : {std::pair{"x", 1}, {"25", 25}, {"99", 70}}) {
        client.type("edit_count", typed);
        count.find<Edit>("edit_count").close();
        EXPECT_EQ(count.count(), number) << typed;
        EXPECT_EQ(read("edit_count"), std::to_string(number));
    }
    EXPECT_NEAR(slider.percent(), 100, 0.1);
    EXPECT_EQ(heard.back(), 70);
}

TEST_F(Use, CostsAndNeeds) {
    userProxy.setStock(resource::food, 1000);
    userProxy.setStock(resource::wood, 500);
    const Costs costs{.food = 1000, .wood = 740, .silver = 1};
    auto& row = place<CostRow>();
    row.show(costs);
    // Food is just enough, 1000 of 1000, and keeps the ink colour; wood is short, 500 of 740, and
    // turns red. Iron isn't among the costs and gets no cell.
    EXPECT_EQ(row.find<Text>("food/txt_cost").color(), COLOR_INK);
    EXPECT_EQ(row.find<Text>("wood/txt_cost").color(), COLOR_RED);
    EXPECT_FALSE(row.seek("iron"));
    // Only what is short is listed, by resource code: 740 - 500 = 240 of wood, and the 1 silver.
    // Food is met exactly, so it is left out rather than listed with 0.
    EXPECT_EQ(missingOf(costs), (std::map<int, int64_t>{{300001, 240}, {300004, 1}}));

    place<NeedRow>(resourceNeed(300002, costs));
    auto& wood = place<NeedRow>(resourceNeed(300001, costs));
    place<NeedRow>(Need{
        .icon = "goods/item009.png", .text = "Plan of the wall", .amount = "2/5", .button = 102153, .go = note("go")});
    client.wait();
    look("needs");
    EXPECT_TRUE(wood.find("btn_go").visible());
    // The wood row has a btn_go as well, so the search starts from the last row, whose need
    // carries the callback.
    robot::tap(page.column.children().back()->find("btn_go"));
    EXPECT_EQ(happened, "go ");
}

TEST_F(Use, WhatIsMissingIsPaidInGold) {
    auto open = [&](const Lack& lack) {
        cls::PopupLackResource.show(lack, note("buy"));
        client.wait();
        return read("text_cost");
    };
    Lack lack{.resources = {{300001, 240}, {300004, 1}}, .info = 102312, .title = 4000188};
    EXPECT_EQ(open(lack), "2");
    look("lack");
    client.tap("btn_close");
    EXPECT_EQ(happened, "");
    // One more wood takes the price from 2 to 3 gold, so 240 lies right at a step.
    lack.resources[300001] = 241;
    EXPECT_EQ(open(lack), "3");
    client.tap("btn_trade");
    EXPECT_EQ(happened, "buy ");
    EXPECT_FALSE(robot::find("btn_trade"));
    userProxy.channelSid = 1002;
    // The channel's multiple doubles the price of the same lack, from 3 to 6.
    userProxy.channelGoodsMultiple = 2;
    EXPECT_EQ(open(lack), "6");
    // The last popup is still open, and its text_cost would be found by the check on the reward
    // popup below.
    page.clearAllPanel();

    cls::PopupRewardGoods.show(Value{{"200001", 5}, {"200300", 2}});
    client.wait();
    look("reward_goods");
    EXPECT_FALSE(robot::find("text_cost"));
    client.tap("btn_trade");
}

TEST_F(Use, GoldFinishesAJob) {
    Value told;
    listen(&page, notice::SPEED_UP, [&](const Value& news) { told = news; });
    // No building has been set up under this id yet, so there is no job to pay for. This has to
    // come before upgrade().
    cls::PopupSpeedUp.show(ID);
    client.wait();
    EXPECT_FALSE(robot::find("btn_speedUp"));
    robot::tap({20, 20});
    client.wait();

    upgrade(building::wall, 3600);
    // The experience before the job ends: the notice has to report this 40 as preExp beside the
    // new 90.
    userProxy.updateExp(40, 1);
    cls::PopupSpeedUp.show(ID, note("done"));
    client.wait();
    look("speedup");
    EXPECT_EQ(read("text_timer"), text(108659) + "01:00:00");
    // A refusal leaves the popup open and calls nobody back: happened holds a single "done "
    // later, from the second try.
    server.replies["Building_Upgrade_SpeedUp"] = {{"feedback", -1}};
    client.tap("btn_speedUp");
    client.wait(0.1);
    EXPECT_TRUE(robot::find("btn_speedUp"));

    // The price is read off the screen and compared with the one sent, so the player pays what was
    // shown.
    const int64_t cost = toNumber(read("text_gold"));
    server.replies["Building_Upgrade_SpeedUp"] = {
        {"building", Value{{"id", ID}, {"code", int(building::wall)}, {"level", 4}, {"location", 5}, {"status", 0}}},
        {"gold", 12}, {"exp", 90}, {"level", 1}, {"force", 200}};
    client.tap("btn_speedUp");
    client.wait(0.1);
    EXPECT_EQ(sent("Building_Upgrade_SpeedUp", {"id", "cost"}), fmt::format("77 {} ", cost));
    EXPECT_FALSE(robot::find("btn_speedUp"));
    EXPECT_EQ(happened, "done ");
    EXPECT_EQ(userProxy.stock(resource::gold), 12);
    EXPECT_EQ(buildingProxy.getBuildingById(ID)->level, 4);
    EXPECT_EQ(told["message"].text(), "Building_Upgrade_Complete");
    // The old values have to be noted before the reply is applied, otherwise preExp would be 90
    // and preForce 200.
    EXPECT_EQ(told["info"].json(), R"({"exp":90,"preExp":40,"force":200,"preForce":0})");

    // Time runs out by itself.
    work(building::barracks, building::working, "trainningBeginTime", "trainningEndTime", 2);
    cls::PopupSpeedUp.show(ID);
    client.wait(1.5);
    // Half a second of the job is left, and that still costs 1 gold. One second later the popup
    // has closed without a tap.
    EXPECT_EQ(read("text_gold"), "1");
    client.wait(1);
    EXPECT_FALSE(robot::find("btn_speedUp"));
}

TEST_F(Use, ItemsShortenAJob) {
    constexpr int HOURS8 = 200202, HOUR = 200200, MINUTES5 = 200201, HOUR_OF_HEALING = 200216;
    // The stacks differ in size, so the number held tells which one is chosen: 1 for eight hours,
    // 3 for an hour, 10 for five minutes, 5 for healing.
    goodsProxy.addGoods({{std::to_string(HOURS8), 1}, {std::to_string(HOUR), 3}, {std::to_string(MINUTES5), 10},
        {std::to_string(HOUR_OF_HEALING), 5}});
    // Opens the popup for a job with that much time left and returns the chosen stack and the
    // suggested count as "held:count", or an empty text if no cell is chosen.
    auto open = [&](int code, int64_t seconds) {
        page.clearAllPanel();
        code == building::castle ? upgrade(code, seconds)
                                 : work(code, building::working, "trainningBeginTime", "trainningEndTime", seconds);
        cls::PopupSpeedUpGoods.show(ID, note("done"));
        client.wait();
        for (auto& cell : page.find<ListView>("listView").content().children())
            if (cell->find("chosen").visible()) return cell->find<Text>("txt_num").text() + ":" + read("edit_count");
        return std::string();
    };
    // By the number held: how many of them suit the time.
    EXPECT_EQ(open(building::barracks, 7200), "3:2");
    look("speedup_goods");
    // 1200 seconds are exactly four items of 300, so the five-minute stack wins over a single
    // hour, which would waste 40 minutes.
    EXPECT_EQ(open(building::barracks, 1200), "10:4");
    // Ten hours are more than any one stack covers, be it 8 hours, 3 hours or 50 minutes. The
    // choice then falls on the five-minute items, all ten of them.
    EXPECT_EQ(open(building::barracks, 36000), "10:10");
    auto& list = page.find<ListView>("listView");
    EXPECT_TRUE(list.windowBox().contains(list.row(list.rowCount() - 1)->windowBox().center())) << "it is in sight";
    // The count goes to the nearest whole item: 500 / 300 is 1.67 and gives 2, 1000 / 300 is 3.33
    // and gives 3, and 400 / 300 is 1.33 and gives 1.
    EXPECT_EQ(open(building::barracks, 500), "10:2");
    EXPECT_EQ(open(building::barracks, 1000), "10:3");
    EXPECT_EQ(open(building::castle, 400), "10:1");
    // This is what the one chosen item takes off, 300 seconds. The 100 seconds that remain of the
    // job would read 00:01:40.
    EXPECT_EQ(read("txt_left"), "00:05:00");

    // More than is left is asked about first.
    open(building::barracks, 1000);
    client.type("edit_count", "0");
    client.tap("btn_use");
    EXPECT_TRUE(server.sent.empty());
    // Nine items make 2700 seconds against the 1000 that are left, so nothing may be sent before
    // btn_ok.
    client.type("edit_count", "9");
    client.tap("btn_use");
    EXPECT_TRUE(server.sent.empty() && client.sees(text(103930)));
    // The bag comes back as id, code and number in a row. Only the hours are left in it, so the
    // open list shrinks to one row.
    server.replies["Use_Goods"] = {{"tools", Value::list({1, HOUR, 3})}};
    client.tap("btn_ok");
    client.wait(0.1);
    EXPECT_EQ(sent("Use_Goods", {"code", "num", "id"}), "200201 9 77 ");
    EXPECT_EQ(happened, "done ");
    EXPECT_EQ(page.find<ListView>("listView").rowCount(), 1);

    // A bag without speed-ups closes the popup. One hour is again more than the time left, so
    // btn_ok is needed here too.
    server.replies["Use_Goods"] = {{"tools", Value::list({1, 200300, 3})}};
    client.type("edit_count", "1");
    client.tap("btn_use");
    client.tap("btn_ok");
    client.wait(0.1);
    EXPECT_FALSE(robot::find("listView"));
}

TEST_F(Use, APackageBringsWhatIsChosen) {
    constexpr int PACKAGE = 30148;
    auto open = [&](int chosen) {
        cls::PopupSelectPackage.show(PACKAGE, chosen, [this](int index) { happened += std::to_string(index) + " "; });
        client.wait();
    };
    // With 0 handed in, btn_choose reports the first entry, 1. The tap near the corner in between
    // doesn't close the popup.
    open(0);
    look("select_package");
    robot::tap({20, 20});
    client.wait();
    client.tap("btn_choose");
    open(3);
    // Rows count from 0 and the reported index from 1, so this row reports 2 and replaces the 3
    // that was handed in.
    robot::tap(*page.find<ListView>("list").row(1));
    client.wait();
    client.tap("btn_choose");
    open(3);
    client.tap("close_btn");
    EXPECT_EQ(happened, "1 2 ");
}

TEST_F(Use, ALevelBringsItsReward) {
    goodsProxy.addGoods({{"200300", 1}});
    server.replies["Lord_Level_Up"] = {{"feedback", -1}};
    // Levels 3 and 4 both have a reward waiting. The popup shows the first in the list, 3, and not
    // the level just reached.
    dispatchPush(18002, {{"level", 4}, {"levelReward", Value::list({3, 4})}});
    client.wait(0.1);
    look("levelup");
    EXPECT_EQ(read("txt_level"), "Level 3");
    EXPECT_TRUE(client.sees("+75"));
    // Level 3 has left the list although nothing has been sent yet: the request goes out when the
    // popup closes. A refusal then has to put it back, in front of 4.
    EXPECT_EQ(userProxy.levelReward, std::vector{4});
    client.tap("btn_share");
    EXPECT_NE(clipboard().find("Thornvale"), std::string::npos);
    EXPECT_TRUE(server.sent.empty());
    // Refused: it can be collected another time.
    robot::tap({20, 20});
    client.wait(0.1);
    EXPECT_FALSE(robot::find("txt_level"));
    EXPECT_EQ(userProxy.levelReward, (std::vector{3, 4}));

    server.replies["Lord_Level_Up"] = {{"levelReward", Value::list({4})}, {"addGoods", Value{{"200300", 1}}}};
    cls::PopupLevelUp.show();
    client.wait();
    // From here on this number hides the helper sent().
    const size_t sent = server.sent.size();
    // Going back has to collect just as the tap beside the popup does, with exactly one request.
    // The bag then holds 1 + 1 = 2.
    director().back();
    client.wait(0.1);
    EXPECT_EQ(server.sent.size(), sent + 1);
    EXPECT_EQ(userProxy.levelReward, std::vector{4});
    EXPECT_EQ(goodsProxy.getGoodsNum(200300), 2);
    EXPECT_FALSE(robot::find("txt_level"));
    client.wait(3);

    server.replies["User_comment"] = {{"gold", 70}};
    cls::PopupLike.show();
    client.wait();
    client.tap("btn_like");
    look("comment");
    EXPECT_TRUE(robot::find("btn_comment"));
    EXPECT_EQ(userProxy.stock(resource::gold), 70);
}

TEST_F(Use, TalentsAreCast) {
    constexpr int LEARNT = 601000, COOLING = 610700;
    using proxy::lordSkillProxy;
    lordSkillProxy.setData({{std::to_string(LEARNT), 1}, {std::to_string(COOLING), 1}});
    // cdTime is the moment the cooling ends, in milliseconds, here three seconds away.
    lordSkillProxy.setActiveSkillData({{std::to_string(COOLING), Value{{"cdTime", (NOW + 3) * 1000}}}});
    // The place is the position in lv_skill: 0 is the learnt talent, 1 one that isn't learnt, 2
    // the one that is cooling.
    auto open = [&](size_t place) {
        page.clearAllPanel();
        cls::PopupActiveSkill.show();
        client.wait(0.5);
        robot::tap(*client.find("lv_skill").children()[place]);
        client.wait();
    };
    open(2);
    look("skill_cooling");
    EXPECT_EQ(read("txt_time"), text(105459, "00:00:03"));
    client.tap("btn_ok");
    EXPECT_TRUE(server.sent.empty());
    // The popup stays open while the time runs out. After that the button has to be there, with no
    // 00:00:00 left standing.
    client.wait(3.5);
    EXPECT_TRUE(client.find("btn_ok").shownInTree() && !client.sees(text(105459, "00:00:00")));
    open(1);
    look("skill_unlearnt");
    EXPECT_EQ(read("txt_ok"), text(118006));
    open(0);
    look("skills");
    EXPECT_TRUE(client.sees("20%"));
    client.tap("btn_ok");
    EXPECT_EQ(server.last("Use_Active_Skill")["skillCode"].num(), LEARNT);
    EXPECT_FALSE(robot::find("lv_skill"));
}

TEST_F(Use, AFormationGetsAName) {
    cls::PopupChangeArmyMarName.show([this](const std::string& name) { happened += name; }, "First");
    client.wait();
    client.find("edit_name");
    look("march_name");
    auto& edit = static_cast<Edit&>(client.find("edit_name"));
    edit.setText("");
    // An empty name takes btn_ok away, so it can't be confirmed.
    edit.ended();
    EXPECT_FALSE(robot::find("btn_ok"));
    EXPECT_TRUE(client.sees(text(105223)));
    // The name is cut to its first 11 characters, with no space left at the end.
    client.type("edit_name", "Vanguard of the north");
    edit.close();
    client.wait();
    client.tap("btn_ok");
    EXPECT_EQ(happened, "Vanguard of");
}

TEST_F(Use, SoldiersComeAndGo) {
    constexpr int MILITIA = 42300001;
    proxy::armsProxy.updateArmy({{std::to_string(MILITIA), 20}});
    userProxy.setStock(resource::food, 1000);
    cls::PopupAlert_ArmyInfo.show(MILITIA, std::vector{MILITIA, MILITIA + 1, MILITIA + 9}, true);
    client.wait();
    look("army_info");
    EXPECT_TRUE(robot::find("btn_dismiss"));
    // Going left from the first of the three kinds wraps round to the last, MILITIA + 9. No
    // soldiers of that kind were added, so there is nothing to dismiss. One step right wraps back.
    client.tap("common_arrowleft");
    EXPECT_EQ(read("txt_army"), text(config::tempArms[MILITIA + 9].name));
    EXPECT_FALSE(robot::find("btn_dismiss"));
    client.tap("common_arrowright");

    // The two fields are read differently: army is the new total, 20 - 7 = 13, while food is a
    // refund added to the stock, 1000 + 50 = 1050.
    server.replies["CS_FIRE_SOLDIER"] = {{"army", Value{{std::to_string(MILITIA), 13}}}, {"food", 50}};
    client.tap("btn_dismiss");
    look("army_fire");
    client.type("edit_count", "7");
    client.tap("btn_use");
    client.tap("btn_ok");
    client.wait(0.1);
    EXPECT_EQ(sent("CS_FIRE_SOLDIER", {"code", "num", "type"}), "42300001 7 0 ");
    EXPECT_EQ(userProxy.stock(resource::food), 1050);
    EXPECT_EQ(read("txt_owned"), "13");

    // This is the need of one soldier. With 1050 food in stock, six would take 1200 and bring up
    // the lack, while five take 1000 and go through.
    server.replies["CS_UPGRADE_ARMY_NEED_RES"] = {{"food", 200}, {"wood", 0}, {"time", 60}};
    client.tap("btn_upgrade");
    client.wait(0.1);
    look("army_upgrade");
    client.type("edit_count", "6");
    client.tap("btn_use");
    look("army_lack");
    client.tap("btn_close");
    EXPECT_FALSE(server.last("CS_UPGRADE_ARMY"));
    client.type("edit_count", "5");
    client.tap("btn_use");
    client.wait(0.1);
    EXPECT_EQ(sent("CS_UPGRADE_ARMY", {"code", "num", "isNow", "usingGold"}), "42300001 5 0 0 ");
}

TEST_F(Use, WoundedAreSentAway) {
    constexpr int MILITIA = 42300001;
    proxy::healProxy.setWounded({{std::to_string(MILITIA), 7}});
    cls::PopupHealDismiss.show(MILITIA);
    client.wait();
    look("heal_dismiss");
    // Nobody is chosen at first, so the button doesn't lead on to btn_ok.
    client.tap("btn_dismiss");
    EXPECT_FALSE(robot::find("btn_ok"));
    // Half of 7 is 3.5 and is rounded up here, so 4 are sent away and 3 stay.
    static_cast<Slider&>(client.find("slider")).onChange(50);
    server.replies["Building_Firstaid_Fire"] = {{"wounded", Value{{std::to_string(MILITIA), 3}}}};
    client.tap("btn_dismiss");
    client.tap("btn_ok");
    client.wait(0.1);
    EXPECT_EQ(server.last("Building_Firstaid_Fire")["num"].num(), 4);
    EXPECT_EQ(proxy::healProxy.getTotalWoundedNum(), 3);
}

TEST(Warning, BannedWordsAreFoundAndMasked) {
    struct Case {
        const char *text, *masked, *banned;
    };
    // The space before a banned word is masked and reported with it: " cheap gold" becomes 11
    // stars, while the comma stays. The finds are joined with no separator of their own.
    // Characters are counted, not bytes, so two Chinese characters give two stars. A word that
    // lacks its last letter is left alone.
    const Case cases[] = {{"", "", ""}, {"Buy cheap gold, bastard!", "Buy***********,********!", " cheap gold bastard"},
        {"\u4f60\u597d\u5916\u6302\u5417", "\u4f60\u597d**\u5417", "\u5916\u6302"}, {"cheapgol", "cheapgol", ""}};
    for (auto& each : cases) {
        EXPECT_EQ(warningStrGsub(each.text), each.masked);
        EXPECT_EQ(warningStrGsubIS(each.text), each.banned);
    }
}

TEST_F(Use, ItemsAreUsedAndBought) {
    constexpr int WAGON = 200300, MILITIA = 42300001;
    goodsProxy.addGoods({{std::to_string(WAGON), 5}});
    auto used = [this](const Value& reply) { happened += reply["useNum"].text() + " "; };
    const int each = config::tempGoods[WAGON].para.amount;
    // The last argument is the amount needed, here worth two and a half items, so the count opens
    // at 3.
    cls::GoodsUseItem.show(WAGON, 5, used, each * 5 / 2);
    client.wait();
    look("use_item");
    EXPECT_EQ(read("edit_count"), "3");
    // One reply changes three places: the bag goes from 5 to 2, wood to 4000 and the militia to 7.
    // The callback gets the reply as well and reads useNum from it.
    server.replies["Use_Goods"] = {
        {"useCode", WAGON}, {"useNum", 3}, {"wood", 4000}, {"armyCode", MILITIA}, {"armyNum", 7}};
    client.tap("btn_use");
    client.wait(0.5);
    EXPECT_EQ(sent("Use_Goods", {"id", "code", "num"}), "0 200300 3 ");
    EXPECT_EQ(goodsProxy.getGoodsNum(WAGON), 2);
    EXPECT_EQ(userProxy.stock(resource::wood), 4000);
    EXPECT_EQ(proxy::armsProxy.getArmsHave(MILITIA), 7);
    EXPECT_EQ(happened, "3 ");
    EXPECT_TRUE(client.sees(" × 3"));

    // With a single item there is no count to choose. The callback gets a useNum of 1 within the
    // tap, without a wait in between.
    cls::GoodsUseItem.show(201208, 1, used);
    client.wait();
    EXPECT_FALSE(robot::find("edit_count"));
    client.tap("btn_use");
    EXPECT_EQ(happened, "3 1 ");

    cls::GoodsBuyItem.show(200201, 3, [this](int64_t num) { happened += "bought " + std::to_string(num); });
    client.wait();
    // The count starts at 1, so one step makes it 2, and the price shown is for both.
    client.tap("btn_add");
    look("buy_item");
    EXPECT_EQ(read("txt_price"), std::to_string(2 * config::tempGoods[200201].price));
    server.replies["Purchase_Goods"] = {{"gold", 5}, {"addGoods", Value{{"200201", 2}}}};
    client.tap("btn_use");
    client.wait(0.1);
    EXPECT_EQ(happened, "3 1 bought 2");
    EXPECT_EQ(goodsProxy.getGoodsNum(200201), 2);
}

TEST_F(Use, ItemsAreUsedAndBoughtInTheWordsOfWhoeverOpens) {
    constexpr int WAGON = 200300;
    goodsProxy.addGoods({{std::to_string(WAGON), 5}});
    auto chosen = [this](const Value& reply) { happened += reply["useNum"].text() + " "; };
    const int each = config::tempGoods[WAGON].para.amount;
    server.replies["Use_Goods"] = {{"useCode", WAGON}, {"useNum", 2}};
    // The need is worth exactly two items, so 2 are used without touching the count. The offer
    // brings its own title, while the item's name still appears.
    cls::PopupUseItem.show(WAGON, 5, chosen, each * 2, ItemOffer{.title = "Fill the barns"});
    client.wait();
    EXPECT_TRUE(client.sees("Fill the barns"));
    EXPECT_TRUE(client.sees(text(104955, text(config::tempGoods[WAGON].name))));
    client.tap("btn_use");
    client.wait(0.5);
    EXPECT_EQ(sent("Use_Goods", {"id", "code", "num"}), "0 200300 2 ");
    EXPECT_EQ(goodsProxy.getGoodsNum(WAGON), 3);
    EXPECT_EQ(happened, "2 ");

    server.sent.clear();
    // With code 0 there is no item, and the popup only asks for an amount. It hands the 4 to the
    // callback as useNum and sends nothing, which is why the list of messages was cleared before.
    cls::PopupUseItem.show(0, 9, chosen, 4, ItemOffer{.info = "How many towers?"});
    client.wait();
    look("choose_amount");
    EXPECT_TRUE(client.sees("How many towers?"));
    client.tap("btn_use");
    EXPECT_EQ(happened, "2 4 ");
    EXPECT_TRUE(server.sent.empty());

    const int price = config::tempGoods[200201].price;
    userProxy.setStock(resource::gold, price * 3 + 1);
    // Runs the same purchase through either popup. The name given serves for look() and for
    // finding the popup's node, so it must match the node's name.
    auto buys = [&](const char* popup, const char* num, const std::function<void()>& open) {
        open();
        client.wait();
        look(popup);
        client.tap("btn_add");
        EXPECT_EQ(read("txt_price"), std::to_string(2 * price)) << popup;
        client.tap("btn_use");
        client.wait(0.1);
        EXPECT_EQ(sent("Purchase_Goods", {"code", "num"}), num) << popup;
        EXPECT_FALSE(robot::find(popup));
    };
    buys("PopupUseItem", "200201 2 ", [&] { cls::PopupUseItem.show(200201, 3, chosen, 0, ItemOffer{.isSale = true}); });
    buys("PopupBuyItem", "200201 2 ", [] { cls::PopupBuyItem.show(200201); });
}
