// The lord's equipment, played against the local server.
#include "model/equip.h"

#include "city/jobs.h"
#include "model/buff.h"
#include "model/global.h"
#include "model/system.h"
#include "model/user.h"
#include "rules/forging.h"
#include "server/realm.h"
#include "tests/fakeserver.h"
#include "tests/play.h"
#include "ui/doors/equip.h"
#include "ui/doors/lord.h"
#include "ui/popups/alert.h"

using proxy::equipProxy, proxy::goodsProxy, proxy::userProxy, proxy::buildingProxy;

namespace {
// The first is the code of a piece, the second a building site, which the client's getBuilding and
// the server's at() both take.
constexpr int SHORT_SWORD = 500000, SMITHY = 18;

// The box of equipment is loaded before the scene is shown, so the tests can read pieces and
// crystals from the start. Most of them act through the client and then call expectSameBox() to
// compare the outcome with the server.
class Equipment : public Play {
protected:
    Equipment() {
        equipProxy.load();
        client.show<SceneBase>();
    }

    // Returns the first piece of that code as the client holds it, not a copy. A missing piece
    // throws, so the test ends there instead of following a null pointer.
    static const Equip& piece(int code) {
        for (auto* each : equipProxy.getEquips())
            if (each->code == code) return *each;
        throw std::runtime_error("no such piece");
    }
    // Takes a copy of the present counts, so that one call can be kept and compared with a later
    // one. Reading it with [] gives 0 for a material that isn't there, while at() throws.
    static std::map<int, int64_t> materials() {
        std::map<int, int64_t> counts;
        for (auto* list : {&EquipProxy::getMaterials, &EquipProxy::getSoulStones})
            for (auto& goods : list()) counts[goods.code] = goods.num;
        return counts;
    }
    // The server's own record of a building, for tests that must move its clock or its work
    // without the client knowing.
    server::Building& building(int site) { return *server.player().at(site); }
    // What the client holds is what the server holds.
    void expectSameBox() {
        auto& player = server.player();
        // Equal sizes here and at() below, which throws on an unknown id, together show that
        // neither side holds a piece the other lacks. The crystals further down are compared in
        // the same way.
        EXPECT_EQ(equipProxy.getEquips().size(), player.equips.size());
        for (auto* each : equipProxy.getEquips()) {
            EXPECT_EQ(each->state, player.equips.at(each->id).state);
            EXPECT_EQ(each->crystals, player.equips.at(each->id).crystals);
        }
        for (auto* each : equipProxy.getCrystalData()) EXPECT_EQ(each->state, player.crystals.at(each->id).state);
        EXPECT_EQ(equipProxy.getCrystalData().size(), player.crystals.size());
        for (auto& [code, num] : materials()) EXPECT_EQ(num, player.tools[code]) << code;
        // The client's power has to match what the server counts afresh, so a change of equipment
        // that forgets to update the power is found here.
        EXPECT_EQ(userProxy.getPower(), player.powers()["force"].num());
    }
};
}  // namespace

TEST_F(Equipment, IsForgedAndWorn) {
    const auto before = materials();
    // The power is noted before the forging, so the comparison at the end covers the whole way
    // from the order to wearing the piece.
    const int64_t steel = userProxy.stock(resource::steel), power = userProxy.getPower();
    cls::Layer_Equipment_Part.show(2);
    client.wait(0.3);
    tap(fmt::format("piece_{}", SHORT_SWORD));
    int sum = 0;  // of the chances
    for (int quality = 1; quality <= 6; ++quality)
        sum += std::stoi(client.find(fmt::format("txt_chance_{}", quality)).shownText());
    EXPECT_EQ(sum, 100);
    tap("btn_forge");
    EXPECT_FALSE(shows("Layer_Equipment_Forge"));
    EXPECT_EQ(userProxy.stock(resource::steel), steel - 9100);  // the smithy's level spares a part
    EXPECT_EQ(materials().at(201040), before.at(201040) - 4);
    expectSameBox();

    auto* smithy = buildingProxy.getBuilding(SMITHY);
    // 3600 * 91 / 100 is 3276 seconds: the smithy shortens the hour by nine hundredths.
    EXPECT_EQ(smithy->workEndTime - smithy->workBeginTime, 3600 * 91 / 100);
    jobs::askForHelp(SMITHY);
    // Asking for help must not count as being done; the job still has its time to run.
    EXPECT_FALSE(jobs::canFinish(*smithy));
    // Only the server's end is moved. The work then counts as done there, and the test need not
    // wait out the hour.
    building(SMITHY).job.end = server::now();
    const size_t pieces = equipProxy.getEquips().size();
    jobs::finish(SMITHY);
    client.wait(0.2);
    EXPECT_FALSE(shows("btn_wear"));  // the hammer falls
    robot::tap(Vec2{320, 480});
    client.wait(0.5);
    EXPECT_EQ(equipProxy.getEquips().size(), pieces + 1);
    // The id is kept because getWorn(1) will name the new sword after the next tap, and the old
    // one must still be found to see that its state is back to 0.
    const int64_t old = equipProxy.getWorn(1)->id;
    tap("btn_wear");
    EXPECT_FALSE(shows("Layer_Obtain"));
    EXPECT_EQ(equipProxy.getWorn(1)->code, SHORT_SWORD);
    EXPECT_EQ(equipProxy.getEquipById(old)->state, 0);
    // The power changes by the new piece's worth less the old one's. Forging itself must therefore
    // add none.
    EXPECT_EQ(userProxy.getPower() - power,
        equipProxy.getPower(*equipProxy.getWorn(1)) - equipProxy.getPower(*equipProxy.getEquipById(old)));
    expectSameBox();
}

TEST_F(Equipment, ForgingTakesAnEarlierPiece) {
    constexpr int ARMING_SWORD = 500001;
    // The first piece in the box is also the one the forge offers as choice_0, which is why this
    // id must be gone afterwards.
    const int64_t earlier = equipProxy.getEquips()[0]->id;
    global.view = RootView::City;
    client.show<SceneBase>();  // a page over it
    cls::Layer_Equipment_Forge.show(ARMING_SWORD);
    client.wait();
    // Until an earlier piece is laid into the slot the forge hides its button and shows a text
    // instead; the choice turns both round.
    EXPECT_FALSE(shows("btn_forge"));
    EXPECT_TRUE(client.sees(text(109251)));
    tap("slot_5");
    tap("choice_0");
    EXPECT_TRUE(shows("btn_forge"));
    EXPECT_FALSE(client.sees(text(109251)));
    tap("btn_forge");
    EXPECT_FALSE(equipProxy.getEquipById(earlier));
    EXPECT_EQ(global.forgeToShow, SMITHY);
    expectSameBox();
}

TEST_F(Equipment, UsedSteelLeavesTheBag) {
    constexpr int STEEL = 201208;
    // Gives the client a single steel item, so using it once must bring the count down to 0.
    goodsProxy.setData(Value::list({1, STEEL, 1}));
    FakeServer other;  // which tells of the steel alone
    // The reply has the new stock of steel but says nothing of the bag, so the client has to take
    // the used item away by itself. The 700 is the whole stock afterwards, not an addition.
    other.replies["Use_Goods"] = {{"steel", 700}};
    cls::Layer_Equipment_Steel.show();
    client.wait(0.3);
    tap("btn_use");
    EXPECT_EQ(userProxy.stock(resource::steel), 700);
    EXPECT_EQ(goodsProxy.getGoodsNum(STEEL), 0);
}

TEST_F(Equipment, IsRefined) {
    // A reference to the client's own piece, so the checks below see its buffs change without
    // asking for it again.
    const Equip& sword = *equipProxy.getWorn(1);
    // The pair is copied out of the map. Thus before keeps the old value even when the sword takes
    // the new one.
    const auto [buff, before] = *sword.buffs.begin();
    const double total = proxy::buffProxy.getBuff(buff);
    cls::Layer_Equipment_Wash.show(sword.id);
    client.wait();
    tap("Layer_Equipment_Wash/btn_refine");
    EXPECT_TRUE(client.sees(text(109246)));  // nothing is chosen
    const int64_t gold = userProxy.stock(resource::gold);
    // These are the sums paid so far, not the single prices: two turns are free, the third costs
    // 100 and the fourth another 100. The second tap in each turn must cost nothing, as a choice
    // serves for one refining only.
    for (int64_t price : {0, 0, 100, 200}) {
        tap(fmt::format("buff_{}", buff));
        for (int time = 0; time < 2; ++time) tap("Layer_Equipment_Wash/btn_refine");  // once too often
        EXPECT_EQ(gold - userProxy.stock(resource::gold), price);
    }
    // A drawn value waits in refineBuffs and leaves the piece as it was. Only btn_keep moves it
    // over, and the lord's total then changes by the difference of the two.
    EXPECT_EQ(sword.buffs.at(buff), before);
    const double drawn = sword.refineBuffs.at(buff);
    tap("btn_keep");
    EXPECT_EQ(sword.buffs.at(buff), drawn);
    EXPECT_NEAR(proxy::buffProxy.getBuff(buff), total + drawn - before, 1e-9);
    expectSameBox();
    // Walks over a copy, because sword is the live piece and refining may change the map during
    // the loop.
    for (auto& [each, value] : std::map(sword.buffs)) {
        tap(fmt::format("buff_{}", each));
        tap("Layer_Equipment_Wash/btn_refine");
        EXPECT_EQ(sword.refineBuffs.size(), 1u) << "a turn forgets the one before it";
    }
}

TEST_F(Equipment, IsTakenApartWithItsCrystals) {
    const int64_t sword = equipProxy.getWorn(1)->id;
    // Takes two crystals of the same kind, so that one can replace the other in the same socket.
    // The ids are kept, not the pointers, since the storage is read anew several times below.
    const int64_t crystal = equipProxy.getCrystalData({67})[0]->id, other = equipProxy.getCrystalData({67})[1]->id;
    const int64_t power = userProxy.getPower();
    auto set = [&](int64_t id) {
        cls::Layer_Equipment_Detail.show(Value{{"id", sword}});
        client.wait(0.3);
        tap("socket_0");
        // The storage is replaced while the list of crystals is open. The popup must go on working
        // with the records that came in the meantime.
        equipProxy.setData(server.ask("CS_GET_PLAYER_ONE_INFO", {{"typeName", "storage"}})["storage"]);
        tap(fmt::format("crystal_{}", id));
        tap("btn_set");
        EXPECT_FALSE(shows("Layer_Crystal_Add"));
    };
    set(crystal);
    EXPECT_EQ(sent.back(), "CS_EQUIPMENT_INFO") << "other servers tell the piece only then";
    EXPECT_GT(userProxy.getPower(), power);
    expectSameBox();
    set(other);  // in its place
    // The crystal that had to make room is free again, which state 0 says.
    EXPECT_EQ(equipProxy.getCrystalDataById(crystal)->state, 0);
    set(other);  // that takes it out
    EXPECT_EQ(equipProxy.getCrystalDataById(other)->state, 0);
    // With the socket empty the power must be exactly what it was at the start, so that putting in
    // and taking out leave no remainder.
    EXPECT_EQ(userProxy.getPower(), power);
    set(other);
    expectSameBox();

    for (bool isWorn : {true, false}) {
        // On the second turn the popup opened at the end of the first is still there, and its
        // button takes the worn sword off.
        if (!isWorn) tap("btn_wear");
        cls::Layer_Equipment_Detail.show(Value{{"id", sword}});
        client.wait(0.3);
        client.tap("Layer_Equipment_Detail/btn_dismantle");
        tap("Layer_Equipment_Analysis/btn_dismantle");
        // A worn piece survives the attempt; the same piece, once taken off, is gone.
        EXPECT_EQ(equipProxy.getEquipById(sword) != nullptr, isWorn);
        while (shows("btn_close")) tap("btn_close");
        if (isWorn) {
            cls::Layer_Equipment_Detail.show(Value{{"id", sword}});
            client.wait(0.3);
        }
    }
    // The crystal that sat in the sword isn't lost with it but lies free in the box.
    EXPECT_EQ(equipProxy.getCrystalDataById(other)->state, 0);
    expectSameBox();
}

TEST_F(Equipment, FourPiecesBecomeOne) {
    auto& player = server.player();
    // A copy, as the original is used up and its quality is needed for the comparison.
    const Equip sword = *equipProxy.getWorn(1);
    const int64_t first = sword.id;
    // Three more pieces with the same code, level and quality are written on the server alone. The
    // client doesn't know them yet, so its first attempt has too few and ends in a message.
    for (int64_t id = 900; id < 903; ++id)
        player.equips[id] = {.id = id, .code = sword.code, .level = sword.level, .quality = sword.quality};
    const auto crystals = equipProxy.getCrystalData({67});
    // One crystal goes into the worn sword and one into the piece 900. That makes two among the
    // four pieces, though the result will carry a single one.
    for (auto [id, crystal] : {std::pair(first, crystals[0]), {900, crystals[1]}})
        server.ask("CS_EQUIPMENT_CRYSTAL_INLAY", {{"id", id}, {"pos", 1}, {"crystalId", crystal->id}});
    cls::Layer_Equipment_Integrate.show(first);
    client.wait();
    tap("btn_act");
    EXPECT_TRUE(client.sees(text(-7506)));
    director().running()->removeChildren();
    // Now the client learns of the three pieces, and the same button works.
    equipProxy.setData(server.ask("CS_GET_PLAYER_ONE_INFO", {{"typeName", "storage"}})["storage"]);
    const size_t pieces = equipProxy.getEquips().size();
    cls::Layer_Equipment_Integrate.show(first);
    client.wait();
    tap("btn_act");
    // Four pieces go and one comes, so the box shrinks by three.
    EXPECT_EQ(equipProxy.getEquips().size(), pieces - 3);
    const Equip* worn = equipProxy.getWorn(1);
    ASSERT_TRUE(worn);
    EXPECT_EQ(std::pair(worn->code, worn->quality), std::pair(sword.code, sword.quality + 1))
        << "in the place of the first";
    EXPECT_EQ(worn->crystals.size(), 1u);
    expectSameBox();
    // The popup closes by itself after a while; the test taps nothing for it.
    client.wait(1.5);
    EXPECT_FALSE(shows("Layer_Equipment_Integrate"));
}

TEST_F(Equipment, MaterialsRiseAndFall) {
    constexpr int PINE = 200967, FINE_PINE = 200968;
    // Eleven don't divide evenly: four pines make one fine pine, so two come out and three are
    // left. The second tap then finds too few.
    server.player().tools[PINE] = 11;
    goodsProxy.setData(server.player().toolList());
    cls::Layer_Equipment_Compose.show(PINE);
    client.wait();
    tap("btn_act");
    EXPECT_EQ(materials()[PINE], 3);
    EXPECT_EQ(materials()[FINE_PINE], 2);
    tap("btn_act");
    EXPECT_TRUE(client.sees(text(-7506)));
    tap("tab_dismantle");  // there is nothing below it
    EXPECT_TRUE(client.sees(text(-7524)));
    // Dismantling works downwards, so the finer kind has to be chosen first. Its two pieces give
    // back eight pines, and with the three left over there are eleven again.
    tap(fmt::format("material_{}/img_goods_bg", FINE_PINE));
    tap("tab_dismantle");
    tap("btn_act");
    EXPECT_EQ(materials()[PINE], 11);
    expectSameBox();
}

TEST_F(Equipment, CrystalsEat) {
    // Both are copies: the eater changes as it grows and the eaten one disappears, but their ids
    // and the old code are needed later.
    const Crystal eater = *equipProxy.getCrystalData()[0], eaten = *equipProxy.getCrystalData()[1];
    cls::Layer_CrystalUpgrade.show(eater.id);
    client.wait();
    EXPECT_FALSE(shows(fmt::format("food_{}", eater.id)));
    tap("food_201408/btn_add");
    tap(fmt::format("food_{}/btn_add", eaten.id));
    tap("btn_feed");
    // One piece of dust is worth 20 and the eaten crystal 50.
    EXPECT_EQ(equipProxy.getCrystalDataById(eater.id)->exp, 20 + 50);
    EXPECT_FALSE(equipProxy.getCrystalDataById(eaten.id));
    EXPECT_EQ(goodsProxy.getGoodsNum(201408), 11);
    client.type("food_201408/edit_count", "11");
    tap("btn_feed");
    const Crystal& grown = *equipProxy.getCrystalDataById(eater.id);
    EXPECT_EQ(grown.code, eater.code + 1);
    // The 70 from before and eleven dusts at 20 make 290. The rise to the next level takes 100 of
    // it, and 190 remain towards the 300 that the next one asks for.
    EXPECT_EQ(grown.exp, 70 + 11 * 20 - 100);
    EXPECT_TRUE(client.sees("190/300"));
    expectSameBox();

    constexpr int DUST = 201408, WORTH = 20;
    // Far more dust than the remaining levels can use. The login brings the new count to the
    // client.
    server.player().tools[DUST] = 90'000;
    login();
    cls::Layer_CrystalUpgrade.show(grown.id);
    client.wait();
    client.type("food_201408/edit_count", "90000");
    tap("btn_feed");
    const Crystal& best = *equipProxy.getCrystalDataById(eater.id);
    EXPECT_FALSE(best.row().para.next);
    // Feeding stops with the dust that fills the last level. What lies above it is therefore less
    // than the worth of one, and the rest of the dust stays in the bag.
    EXPECT_LT(best.exp, WORTH) << "the last level takes no more";
    EXPECT_GT(goodsProxy.getGoodsNum(DUST), 0);
}

TEST_F(Equipment, TheWorkshopMakesOneAfterTheOther) {
    constexpr int PLACES = 3;
    userProxy.setStock(resource::gold, server.player().gold);
    const int64_t gold = userProxy.stock(resource::gold);
    cls::Layer_Workshop.show();
    client.wait(0.3);
    for (int place = 1; place < PLACES; ++place) {
        tap("place_5/img_lock");  // any lock opens the next place
        tap("btn_ok");
    }
    // One place is open from the start; the second is free and the third costs 200.
    EXPECT_EQ(gold - userProxy.stock(resource::gold), 0 + 200);
    // Drags from the middle of a named node to the middle of the anvil. The offset makes the drop
    // miss it, and then nothing may enter the queue.
    auto drag = [&](const char* name, Vec2 off = {}) {
        auto middle = [&](const char* of) {
            const Rect box = client.find(of).windowBox();
            return Vec2{box.x + box.width / 2, box.y + box.height / 2};
        };
        robot::drag(middle(name), middle("anvil") + off);
        client.wait(0.3);
    };
    drag("material_0", {0, 400});  // beside it
    // A reference into the client's own record, so the sizes checked below follow each change
    // without another lookup.
    auto& queue = buildingProxy.getBuilding(workshop::SITE)->materialIds;
    EXPECT_TRUE(queue.empty());
    for (auto* line : {"material_0", "material_1"}) drag(line);
    tap("tab_fine");
    drag("material_2");
    drag("material_3");  // one too many
    EXPECT_TRUE(client.sees(text(109249)));
    ASSERT_EQ(queue.size(), 3u);
    // The line picked gives the first number and the tab the second: material_2 from the fine tab
    // is (2, 1), while material_0 from the first tab was (0, 0).
    EXPECT_EQ(queue[2].code, workshop::material(2, 1));
    // Places count from 0, so this removes the second of the three. The first, on which the work
    // has begun, remains.
    tap("place_1/btn_remove");
    ASSERT_EQ(queue.size(), 2u);
    tap("btn_hurry");
    tap("btn_speedUp");
    // 200 went into the places before, so only a sum below that shows that hurrying was paid for
    // too.
    EXPECT_LT(userProxy.stock(resource::gold), gold - 200);
    ASSERT_EQ(queue.size(), 1u);

    // The second ends by itself; the queue is asked for.
    auto& work = building(workshop::SITE).workshop;
    // The start is moved back by the whole time needed, so the work is just done. The server
    // counts in milliseconds and the client in seconds, hence the division in the next line.
    work.startProduceTime -= work.materialIds[0].needTime;
    buildingProxy.getBuilding(workshop::SITE)->startProduceTime = work.startProduceTime / 1000;
    proxy::systemProxy.setServerTime(wallTime() / 1000 + 10);  // it isn't asked for twice in five seconds
    jobs::finishInTime(workshop::SITE);
    auto& record = *buildingProxy.getBuilding(workshop::SITE);
    EXPECT_TRUE(record.materialIds.empty());
    // The hurried one and the one that ended by itself both wait here. They reach the bag only
    // with jobs::finish().
    EXPECT_EQ(record.finishIds.size(), 2u);
    const auto before = materials();
    jobs::finish(workshop::SITE);
    EXPECT_EQ(materials()[workshop::material(0, 0)], before.at(workshop::material(0, 0)) + 1);
    EXPECT_EQ(jobs::kindOf(record), jobs::Kind::None);
    expectSameBox();
}

TEST_F(Equipment, SetsBringAGiftAndBonuses) {
    EXPECT_EQ(userProxy.equipSetEveryDayGift, 1);
    cls::Layer_Equipment_Part.show(1, 10);
    client.wait(0.3);
    const auto before = materials();
    tap("btn_gift");
    // Which material comes isn't fixed here, so the test asks only that the counts differ and that
    // the server agrees.
    EXPECT_NE(materials(), before);
    EXPECT_TRUE(client.sees(text(109505)));
    expectSameBox();

    // Two pieces of a set and quality wake its first bonus.
    auto& player = server.player();
    const double beds = player.buff(8015);
    // Written to the server as worn pieces of quality 5 with neighbouring codes. The server's
    // bonus has to follow at once, and the client's after the storage is read again.
    for (int64_t i = 0; i < 2; ++i)
        player.equips[800 + i] = {.id = 800 + i, .code = 500102 + int(i), .level = 10, .quality = 5, .state = 1};
    EXPECT_EQ(player.buff(8015), beds + 7000);
    equipProxy.setData(server.ask("CS_GET_PLAYER_ONE_INFO", {{"typeName", "storage"}})["storage"]);
    // The client works out the sets by itself from the pieces it holds, and must find one set with
    // two pieces.
    const auto sets = EquipProxy::getSetEffects(equipProxy.getEquips());
    ASSERT_EQ(sets.size(), 1u);
    EXPECT_EQ(sets[0].num, 2);
}

TEST_F(Equipment, AMissionMayBringAPiece) {
    constexpr int FORGE_ONE = 2205101, DONE = -1;
    // Marks the mission as done without playing it, so the reward can be asked for. Since the test
    // asks the server directly, it also has to put the gifts into the client's box itself.
    server.player().missions[FORGE_ONE] = DONE;
    const size_t pieces = equipProxy.getEquips().size();
    for (Value gift : server.ask("Mission_Complete", {{"missionCode", FORGE_ONE}})["addGifts"])
        equipProxy.insertEquip(gift);
    EXPECT_EQ(equipProxy.getEquips().size(), pieces + 1);
    expectSameBox();
}

TEST_F(Equipment, TheLordsSlotsLeadToWhatFits) {
    director().running()->add(cls::NodeLordEquip.make());
    client.wait();
    tap("part_7");
    EXPECT_TRUE(client.sees(text(4300034)));
    tap("part_1");
    const int64_t spare = piece(SHORT_SWORD).id, power = userProxy.getPower();
    // A positive loss means the spare is the weaker one, and the row then shows it with a minus: a
    // loss of 30 reads (-30). A gain would carry a plus.
    const int64_t loss = equipProxy.getPower(*equipProxy.getWorn(1)) - equipProxy.getPower(piece(SHORT_SWORD));
    EXPECT_EQ(read(fmt::format("piece_{}/txt_change", spare)), fmt::format("({:+})", -loss));
    tap(fmt::format("piece_{}/btn_on", spare));
    EXPECT_EQ(userProxy.getPower(), power - loss);
    EXPECT_EQ(equipProxy.getWorn(1)->id, spare);
    tap("part_1");
    tap("btn_off");
    EXPECT_FALSE(equipProxy.getWorn(1));
    expectSameBox();
    tap("btn_effects");
    EXPECT_TRUE(client.sees(text(109174)));
    tap("btn_close");

    auto& lords = server::realm().lords;
    // Looks for another lord who isn't played by the client and has reached level 5. The realm
    // must hold one, as the result is used without a check.
    auto other =
        std::ranges::find_if(lords, [](auto& lord) { return !lord.second.isPlayer && lord.second.level >= 5; });
    const Value others = server.ask("Lord_Info", {{"otherUid", other->first}})["equips"];
    director().running()->removeChildren();
    // Given another lord's pieces, the same node shows those instead of the player's own. Their
    // details open, but there is no button to wear them.
    director().running()->add(cls::NodeLordEquip.make(others));
    client.wait();
    tap("part_1");
    EXPECT_TRUE(shows("Layer_Equipment_Detail"));
    EXPECT_FALSE(shows("btn_wear"));
}

TEST_F(Equipment, WhatOthersShowIsOnlyLookedAt) {
    const size_t pieces = equipProxy.getEquips().size();
    // Records from other players may hold nonsense: a quality far out of range or below zero, a
    // buff named x, a text where a map belongs. The popup has to open all the same.
    for (auto* record :
        {R"({"code": 500104, "quality": 77, "id": 1, "buffs": {"8033": 0.1, "x": 5}, "crystals": {"0": 1}})",
            R"({"code": 500000, "quality": -3, "buffs": "none"})"}) {
        cls::Layer_Equipment_Detail.show(Value::parse(record), true);
        client.wait(0.3);
        EXPECT_FALSE(shows("btn_wear"));
        EXPECT_TRUE(shows("btn_forge"));
        tap("btn_close");
    }
    // Looking at a foreign piece must not put it into the player's own box.
    EXPECT_EQ(equipProxy.getEquips().size(), pieces);

    for (auto* door : {&cls::Layer_Equipment_Wash, &cls::Layer_Equipment_Analysis, &cls::Layer_Equipment_Integrate,
             &cls::Layer_CrystalUpgrade}) {
        // These doors may open or stay shut for an id that no longer exists; the test asks only
        // that they survive it. The popup is removed only if it is really on the screen.
        Popup* gone = door->show(12345);  // meanwhile it was taken apart
        client.wait(0.1);
        if (shows(door->name)) gone->remove();
    }
    cls::Layer_Equipment_Detail.show(Value{{"id", 12345}});
    client.wait();
    EXPECT_FALSE(shows("Layer_Equipment_Detail"));
}

TEST_F(Equipment, WhatIsNoMaterialIsNotCombined) {
    cls::Layer_Equipment_Compose.show(200001);
    client.wait(0.3);
    EXPECT_FALSE(shows("tab_combine"));
}

TEST_F(Equipment, SourcesAreToldOfWhateverLacks) {
    // Each case names what is lacking, the text that must be seen and the number of ways offered
    // to get it. For example, material 22 lists four sources but 36 only one.
    struct {
        EquipSource what;
        int material, words, count;
    } cases[] = {{EquipSource::SoulStones, 47, 109205, 2}, {EquipSource::Materials, 22, 109170, 4},
        {EquipSource::Materials, 36, 122945, 1}, {EquipSource::Materials, 40, 122948, 1},
        {EquipSource::Steel, 0, 185005, 4}, {EquipSource::Equipment, 0, 122252, 2}};
    for (auto& each : cases) {
        cls::Layer_Equipment_Get.show(int(each.what), each.material);
        client.wait();
        EXPECT_TRUE(client.sees(text(each.words)));
        EXPECT_EQ(client.find("sources").children().size(), size_t(each.count));
        tap("btn_close");
    }
}

TEST_F(Equipment, IsShownToTheAlliance) {
    // Without an alliance there is nobody to show the piece to, so a message comes and the popup
    // stays for the second attempt.
    userProxy.guildId = 0;
    cls::Layer_Obtain.show(server::toValue(*equipProxy.getWorn(1)));
    client.wait(2);
    tap("btn_share");
    EXPECT_TRUE(client.sees(text(-2231)));

    userProxy.guildId = 11;
    FakeServer field;  // where lines go out as requests
    // The field's sid, the kingdom the player is in and the view are all set to the battlefield,
    // so that the line goes out as Send_BattleField_Chat.
    userProxy.setBattleField({{"status", 1}, {"fieldSid", 9}});
    global.toKingdomSid = 9;
    global.view = RootView::BattleField;
    tap("btn_share");
    const std::string line = field.last("Send_BattleField_Chat")["content"].text();
    ASSERT_TRUE(line.starts_with("equipSend|"));
    // "equipSend|" has ten characters; what follows them is the piece as JSON.
    EXPECT_EQ(Value::parse(line.substr(10))["code"].num(), equipProxy.getWorn(1)->code);
    EXPECT_FALSE(shows("Layer_Obtain"));
}
