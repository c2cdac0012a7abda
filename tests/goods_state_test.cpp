/*
 * Checks how server data becomes the player's bag, rewards and box of equipment, mostly without
 * any screen. The tests feed values to the proxies as the server would send them, then read the
 * state back, often as one line of text that covers order, numbers and marks at once. Bag and box
 * are linked: materials and crystals that arrive through goodsProxy show up in equipProxy or make
 * it load again. The fake server is needed where the box is requested, and its list of messages
 * shows when a request was spared.
 */
#include "model/building.h"
#include "model/equip.h"
#include "model/reward.h"
#include "model/user.h"
#include "tests/fakeserver.h"

#include <gtest/gtest.h>

using namespace proxy;

struct GoodsState : testing::Test {
    // Writes each item as code:num, with "!" if it is marked as new, so one comparison covers
    // order, numbers and marks.
    static std::string list(const GoodsList& goods) {
        std::string all;
        for (auto& each : goods) all += fmt::format("{}:{}{} ", each.code, each.num, each.up ? "!" : "");
        return all;
    }

    FakeServer server;
};

TEST_F(GoodsState, TheBagIsReplaced) {
    // The list runs id, code, number. The unknown code 999999 and the lone 4 at the end are
    // dropped, the rest is sorted by code, and a first filling marks nothing as new.
    goodsProxy.setData(Value::list({1, 200310, 5, 2, 200300, 3, 3, 999999, 1, 4}));
    EXPECT_EQ(list(goodsProxy.getGoods()), "200300:3 200310:5 ");
    // What has grown or come is new, and stays so.
    goodsProxy.updateGoods(Value::list({2, 200300, 5, 1, 200310, 3, 5, 200320, 1}));
    // 200300 grew from 3 to 5 and 200320 came, so both are marked and stand in front; 200310 fell
    // from 5 to 3 and isn't.
    EXPECT_EQ(list(goodsProxy.getGoods()), "200300:5! 200320:1! 200310:3 ");
    // The same data can come as an object keyed by id. It replaces the whole bag, and 200300 keeps
    // its mark although it falls from 5 to 4.
    goodsProxy.updateGoods(Value::parse(R"({"2": {"id": 2, "code": 200300, "num": 4}})"));
    EXPECT_EQ(list(goodsProxy.getGoods()), "200300:4! ");
    goodsProxy.setData(Value::list({2, 200300, 4}));  // at midnight the game logs in again
    EXPECT_EQ(goodsProxy.getUpCount(GoodsTab::Resources), 1);
    EXPECT_EQ(goodsProxy.getUpCount(GoodsTab::War), 0);
    goodsProxy.clearGoodsUpTip();
    EXPECT_EQ(goodsProxy.getUpCount(), 0);
    // An empty update means no news, not an empty bag.
    goodsProxy.updateGoods({});
    EXPECT_EQ(goodsProxy.getGoodsNum(200300), 4);
}

TEST_F(GoodsState, ItemsComeAndGo) {
    // Numbers may come as text. Keys that are no items of the bag, such as gold, are passed over.
    goodsProxy.addGoods(Value::parse(R"({"200300": 2, "200301": "1", "gold": 50, "70101": 1})"));
    goodsProxy.addGoods({{"200300", 1}});
    EXPECT_EQ(list(goodsProxy.getGoods()), "200300:3! 200301:1! ");
    // First what goes, then what comes. Taking 9 of the single 200301 removes it instead of going
    // below zero, and 200302, which isn't held, is ignored.
    goodsProxy.refreshGoods({{"200300", 1}, {"200301", 9}, {"200302", 1}}, {{"200303", 1}});
    EXPECT_EQ(list(goodsProxy.getGoods()), "200300:2! 200303:1! ");

    // A whole bag tells everything; without it, what went and what came.
    const Value whole =
        Value::parse(R"({"tools": [1, 200300, 7], "useGoods": {"200300": 1}, "toolMap": {"200300": 1}})");
    applyReply(whole);
    applyGoods(whole);
    // The 7 from tools already includes what was used and gained, so useGoods and toolMap must not
    // be counted again, even when the reply is applied twice.
    EXPECT_EQ(goodsProxy.getGoodsNum(200300), 7);
    applyGoods(Value::parse(R"({"useGoods": {"200300": 1}, "openGoods": {"200301": 4}})"), "openGoods");
    applyGoods(Value::parse(R"({"useCode": 200300, "useNum": 2})"));
    // 7 - 1 - 2 = 4, while the 4 of 200301 come from the key named in the call.
    EXPECT_EQ(list(goodsProxy.getGoods()), "200300:4! 200301:4! ");
    goodsProxy.removeGoods(200300, 5);
    EXPECT_EQ(list(goodsProxy.getGoods()), "200301:4! ");
}

TEST_F(GoodsState, MissingItemsAreOfferedIfTheyAreSold) {
    userProxy.setCastleLevel(3);
    goodsProxy.setData(Value::list({1, 200339, 2, 2, 200064, 1, 3, 200825, 6}));
    // Food items that aren't held are listed with 0, so they can be offered. The items for
    // experience list only what is held.
    EXPECT_EQ(list(goodsProxy.getResource(resource::food)), "200330:0 200331:0 200339:2 ");
    EXPECT_EQ(list(goodsProxy.getResourceExp()), "200064:1 ");
    EXPECT_EQ(goodsProxy.getAstrostone().size(), 9u);
    EXPECT_EQ(goodsProxy.getAstrostone()[0].num, 6);

    // The shop opens with the castle.
    size_t before = goodsProxy.getStore(GoodsTab::Resources).size();
    userProxy.setCastleLevel(30);
    EXPECT_GT(goodsProxy.getStore(GoodsTab::Resources).size(), before);
    EXPECT_EQ(goodsProxy.sortPrizes({200001, 200002}, {200003, 1}), (std::vector{200002, 200001, 200003}));
}

TEST_F(GoodsState, SpeedUpsFitTheJob) {
    buildingProxy.setBuilding({{"id", 1}, {"code", building::college}, {"location", 7}, {"status", building::idle}});
    goodsProxy.setData(Value::list({1, 200206, 1, 2, 200201, 3, 3, 200208, 1}));
    // Speed-ups are no use without a job: the building at 7 is idle, and there is none at 8.
    EXPECT_FALSE(goodsProxy.hasSpeedUps(7));
    EXPECT_FALSE(goodsProxy.hasSpeedUps(8));
    buildingProxy.setStatus(7, building::working);
    EXPECT_TRUE(goodsProxy.hasSpeedUps(7));
    // 200208 is held too, but it doesn't suit this job and is left out.
    EXPECT_EQ(list(goodsProxy.getSpeedUps("Building_College_Study_SpeedUp")), "200206:1 200201:3 ");
}

TEST_F(GoodsState, RewardsAreRead) {
    struct {
        const char* text;
        Reward::Kind kind;
        const char* key;
        int64_t num;
        int index, name;
    } cases[] = {
        {"200300,6", Reward::Item, "200300", 6, 0, config::tempGoods[200300].name},
        {"gold,50", Reward::Amount, "gold", 50, 0, 107518},
        {"tools,200300,2;5", Reward::Item, "200300", 2, 5, config::tempGoods[200300].name},
        {"res,food,500;", Reward::Amount, "food", 500, 0, 102211},
        {"military,ui/rank.png,30", Reward::Military, "ui/rank.png", 30, 0, 0},
    };
    for (auto& each : cases) {
        auto rewards = readRewards(std::string_view(each.text));
        ASSERT_EQ(rewards.size(), 1u) << each.text;
        EXPECT_EQ(rewards[0].kind, each.kind) << each.text;
        EXPECT_EQ(rewards[0].key, each.key);
        EXPECT_EQ(rewards[0].num, each.num) << each.text;
        EXPECT_EQ(rewards[0].index, each.index);
        EXPECT_EQ(rewards[0].name(), each.name) << each.text;
    }
    EXPECT_TRUE(readRewards(std::string_view("5;;")).empty());

    userProxy.setStock(resource::food, 10);
    // After a semicolon a whole reward can follow instead of an index, so 200300 adds up to 2 + 1
    // = 3. Food is added to the stock, 10 + 5 = 15.
    collectRewards(readRewards(Value::parse(R"(["res,food,5", "tools,200300,2;tools,200300,1", "res,ball,3"])")));
    EXPECT_EQ(userProxy.stock(resource::food), 15);
    EXPECT_EQ(userProxy.stock(resource::ball), 3);
    EXPECT_EQ(goodsProxy.getGoodsNum(200300), 3);
}

// A weapon and a helmet, a material in two qualities, soul stones of the first part, two kinds of crystals.
constexpr const char* BOX = R"([
    {"type": 16, "id": 1, "code": 500001, "level": 10, "quality": 3, "refineBuffs": {"8033": 0.1}},
    {"type": 16, "id": 2, "code": 500001, "level": 10, "quality": 1}, {"type": 16, "id": 3, "code": 500000, "level": 5},
    {"type": 7, "code": 200968, "num": 2}, {"type": 7, "code": 200967, "num": 2}, {"type": 7, "code": 200969, "num": 0},
    {"type": 17, "code": 201040, "num": 9}, {"type": 21, "id": 8, "code": 201082, "num": 4, "exp": 10},
    {"type": 21, "id": 9, "code": 201100, "num": 1, "state": 1}, {"type": 7, "code": 1, "num": 5}])";

TEST_F(GoodsState, TheBoxOfEquipmentIsAskedForOnce) {
    int ready = 0;
    // A failed request must not call back or count as loaded, otherwise the next load would not
    // ask again.
    server.status = 500;
    equipProxy.load([&] { ++ready; });
    EXPECT_EQ(ready, 0);
    server.status = 200;
    server.replies["CS_GET_PLAYER_ONE_INFO"] = Value{{"tools", Value::list({})}, {"storage", Value::parse(BOX)}};
    // The first round asks the server and the second is answered from what is there. With the
    // failed try that makes two requests for two callbacks.
    for (int time = 0; time < 2; ++time) equipProxy.load([&] { ++ready; });
    EXPECT_EQ(ready, 2);
    goodsProxy.updateGoods(Value::list({1, 200300, 7}));  // where the storage alone counts the materials
    EXPECT_EQ(server.sent.size(), 2u);
    EXPECT_EQ(server.last("CS_GET_PLAYER_ONE_INFO")["typeName"].text(), "storage");

    goodsProxy.addGoods({{"200967", 1}});
    EXPECT_EQ(list(EquipProxy::getMaterials()), "200967:3! 200968:2 ");
    // Now the bag lists a material itself. From then on a bag without materials means that they
    // are gone, while the update before left the box's count alone.
    goodsProxy.updateGoods(Value::list({1, 200967, 3, 2, 200300, 7}));
    goodsProxy.updateGoods(Value::list({2, 200300, 7}));
    EXPECT_EQ(list(EquipProxy::getMaterials()), "") << "the last are used up";
    goodsProxy.addGoods({{"201082", 1}});  // a crystal: the server has to make it one of its own
    equipProxy.load();
    EXPECT_EQ(server.sent.size(), 3u);
}

TEST_F(GoodsState, EquipmentIsSortedAndChanged) {
    equipProxy.setData(Value::parse(BOX));
    equipProxy.insertEquip({{"id", 4}, {"code", 1}});
    std::string order;
    for (auto* equip : equipProxy.getEquips()) order += std::to_string(equip->id) + " ";
    // By code first, then by quality from low to high. The inserted piece has an unknown code and
    // doesn't appear.
    EXPECT_EQ(order, "3 2 1 ");
    EXPECT_TRUE(equipProxy.getEquips(600000).empty());

    // Quality isn't in the reply and stays 3, but the missing refineBuffs are emptied.
    applyReply(Value::parse(R"({"equip": {"id": 1, "state": 1, "buffs": {"8033": 0.1}, "crystals": {"0": 9}}})"));
    auto* worn = equipProxy.getEquipById(1);
    EXPECT_EQ(worn->state, 1);
    EXPECT_EQ(worn->quality, 3);
    EXPECT_TRUE(worn->refineBuffs.empty());
    EXPECT_EQ(worn->crystals.at(0), 9);
    equipProxy.deleteEquipById(1);
    EXPECT_FALSE(equipProxy.getEquipById(1));
}

TEST_F(GoodsState, CrystalsAreFedAndRise) {
    equipProxy.setData(Value::parse(BOX));
    EXPECT_EQ(equipProxy.getCrystalData().size(), 2u);
    ASSERT_EQ(equipProxy.getCrystalData({67, 70}).size(), 1u);
    EXPECT_EQ(equipProxy.getCrystalData({67, 70})[0]->id, 9);
    // Takes one of the four. The update that follows has no num, so the 3 that are left stay.
    equipProxy.deleteCrystal(8, 1);
    equipProxy.updateCrystal(8, {{"id", 8}, {"code", 201082}, {"exp", 60}});
    EXPECT_EQ(equipProxy.getCrystalDataById(8)->exp, 60);
    EXPECT_EQ(equipProxy.getCrystalDataById(8)->num, 3);
    equipProxy.updateCrystal(8, {{"id", 10}, {"code", 201083}});  // one of them becomes another
    EXPECT_EQ(equipProxy.getCrystalDataById(8)->num, 2);
    EXPECT_EQ(equipProxy.getCrystalDataById(10)->num, 1);
    // Taking the last two removes the entry itself.
    equipProxy.deleteCrystal(8, 2);
    EXPECT_FALSE(equipProxy.getCrystalDataById(8));
}

TEST_F(GoodsState, ForgingTakesOneStackOfEachMaterial) {
    equipProxy.setData(Value::parse(BOX));
    // Builds a piece that needs so many of one material and 9 soul stones, which the box just has.
    // The levels, if given, are those of the equipment it is made from.
    auto can = [](int count, std::vector<int> levels = {}) {
        EquipRow piece;
        piece.makematerials.push_back({22, count});
        piece.makematerials.push_back({47, 9});
        piece.makeEquip.assign(levels.begin(), levels.end());
        return equipProxy.canForge(piece);
    };
    EXPECT_TRUE(can(2));
    EXPECT_FALSE(can(3));  // two of one quality, two of the other
    // One fitting level is enough: the box has weapons of level 10 and nothing of 15.
    EXPECT_TRUE(can(2, {10, 15}));
    EXPECT_FALSE(can(2, {15}));
    // Without a number the whole stack goes. The other quality is then set to 1, which is less
    // than the 2 needed.
    goodsProxy.removeGoods(200967);
    goodsProxy.setCounts({{200968, 1}});
    EXPECT_FALSE(can(2));
    EXPECT_FALSE(equipProxy.canForge({}));
}

TEST_F(GoodsState, PiecesAreFoundByBand) {
    // A level is taken down to the start of its band: 12 to 10 and 44 to 40, while 5 is a start
    // itself. Level 3 lies below the first band and finds nothing.
    std::tuple<int, int> bands[] = {{12, 10}, {44, 40}, {5, 5}};
    for (auto [level, of] : bands) {
        auto rows = EquipProxy::getPieces(1, level);
        ASSERT_FALSE(rows.empty());
        for (auto* row : rows) EXPECT_EQ(row->level, of);
    }
    EXPECT_TRUE(EquipProxy::getPieces(1, 3).empty());
    EXPECT_EQ(EquipProxy::getPiecesOfSets(1).size(), 7u);
    EXPECT_EQ(EquipProxy::getSet(109174).size(), 6u);

    // Quality 5 has values for this piece and 6 has none, which gives an empty list. The
    // percentages come from the equipment table and change with it.
    auto buffs = EquipProxy::getEquipBuff(config::DB_tempEquips[500000], 5);
    ASSERT_EQ(buffs.size(), 2u);
    EXPECT_EQ(buffs[0].value, "+4.48%");
    EXPECT_EQ(buffs[1].value, "+2.24%");
    EXPECT_TRUE(EquipProxy::getEquipBuff(config::DB_tempEquips[500000], 6).empty());
}
