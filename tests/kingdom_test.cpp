// The wars for the palace and the honor cities, and what their victors may do.
#include "ui/doors/kingdom.h"

#include "engine/button.h"
#include "model/global.h"
#include "model/goods.h"
#include "model/location.h"
#include "model/mail.h"
#include "model/palace.h"
#include "server/alliance/rallies.h"
#include "server/army/host.h"
#include "server/kingdom/court.h"
#include "server/kingdom/kingdoms.h"
#include "server/kingdom/strongholds.h"
#include "server/mail/mail.h"
#include "server/world/marches.h"
#include "tests/marches.h"
#include "ui/doors/alliance.h"
#include "ui/doors/mail.h"
#include "ui/doors/world.h"
#include "ui/format.h"
#include "ui/openers.h"
#include "world/menu.h"

using proxy::palaceProxy, proxy::spaProxy, proxy::userProxy;

// Soldiers to send, by code, written as an order carries them. 9,000 and 6,000 make the 15,000
// that the garrison page has to show in the first test, so a change here needs one there, too.
constexpr const char* ARMY = R"({"42300003":9000,"42500003":6000})";

// Common ground of these tests: a lord with a strong hero and soldiers to spare, and helpers that
// play as he would or let time go by. Server and client each keep their own copy of him, so a test
// that changes one by hand has to see to the other.
class Kingdom : public Marches {
protected:
    // Position and army are given to the server's player and to the client's proxies alike, so
    // that both agree before the client runs on. Of the 20,000 of each kind ARMY takes 9,000 and
    // 6,000; 11,000 and 14,000 stay at home.
    Kingdom() {
        server::Player& player = server.player();
        player.x = userProxy.x = 585, player.y = userProxy.y = 610;
        player.army[42300003] = 20000, player.army[42500003] = 20000;
        player.heros[70019].level = 60;
        proxy::armsProxy.setData(server::toValue(player.army), {});
        client.wait(1.5);
    }

    // The client's clock goes slowly; the server's lords hear of what has passed.
    void pass(int64_t time) {
        // The wall clock counts milliseconds, the client's server time seconds, hence the
        // division. The clock is moved first because the next line reads it; the wait then lets
        // the client act on what has fallen due.
        setWallTime(wallTime() + time);
        proxy::systemProxy.setServerTime(wallTime() / 1000);
        client.wait(1.5);
    }
    MapObject at(int x, int y) { return server::objectOf(*server::strongholdAt(x, y)); }
    // Sends ARMY and lets the rest of its way pass. March times are in seconds: with an endTime 40
    // seconds ahead, 41 go by, so that the arrival surely lies in the past. The place has to fall
    // at the first attack, for the march must then be occupying it. A failed ASSERT ends this
    // helper, not the test that called it.
    void conquer(const MapObject& place, int type) {
        send(order(type, place, ARMY));
        ASSERT_EQ(march().state, "go");
        pass((march().endTime - wallTime() / SECOND + 1) * SECOND);
        ASSERT_EQ(march().state, "occupy");
    }
    void tap(std::string_view name) {
        client.tap(name);
        client.wait(0.5);
    }
    std::string read(std::string_view name) { return client.find(name).shownText(); }
    // Takes a picture only if the environment variable PICTURES names a folder, so no test may
    // depend on it.
    static void look(const std::string& picture) {
        if (const char* folder = std::getenv("PICTURES")) takeShot(std::string(folder) + "/" + picture + ".png");
    }
};

TEST_F(Kingdom, CrownsWhoHoldsThePalaceToTheEnd) {
    EXPECT_TRUE(palaceProxy.isPeace());
    const std::string before = server::kingUid();
    pass(6 * MINUTE);
    ASSERT_TRUE(palaceProxy.isEmpty());
    // The server keeps this time in milliseconds, the client in seconds; one second is allowed for
    // rounding.
    EXPECT_NEAR(palaceProxy.getData()->stateEndTime, server::strongholdAt(599, 599)->until / SECOND, 1)
        << "also when it has opened while the device slept";
    conquer(at(599, 599), March::palace);
    EXPECT_TRUE(palaceProxy.isSelf());
    look("held");
    cls::LayerPalanceSolidDetail.show(at(599, 599));
    client.wait(0.5);
    EXPECT_TRUE(client.sees("15,000/"));
    look("garrison");
    client.find("LayerPalanceSolidDetail").remove();

    // The others attack; with too few soldiers he would lose it.
    for (int i = 0; i < 30 && !palaceProxy.isPeace(); ++i) pass(10 * MINUTE);
    // The loop gives the war 30 times ten minutes at most, five hours. Without peace by then the
    // test stops here.
    ASSERT_TRUE(palaceProxy.isPeace());
    EXPECT_EQ(server::kingUid(), UserProxy::uid);
    EXPECT_NE(before, UserProxy::uid);
    look("settled");
    waitFor("home");
    EXPECT_GT(server.player().army[42300003], 10000) << "who survives comes home";
}

TEST_F(Kingdom, AKingRules) {
    server::crown(UserProxy::uid);
    cls::ScenePalaceRank.push();
    client.wait(0.5);
    EXPECT_EQ(read("txt_king"), userProxy.name);

    tap("post_1");
    tap("btn_appoint");
    client.wait(0.5);
    look("candidates");
    tap("lord_1000207/btn_lord");
    EXPECT_FALSE(cls::SceneAppointSearch.isRunning());
    cls::ScenePalaceRank.push();
    client.wait(0.5);
    EXPECT_EQ(read("post_1/txt_name"), "Rowan");
    tap("post_1");
    look("dismiss");
    tap("btn_dismiss");
    tap("btn_ok");
    EXPECT_EQ(read("post_1/txt_name"), "");

    tap("tab_management");
    look("management");
    tap("do_tax");
    look("tax");
    const int64_t food = server.player().food;
    tap("btn_share");
    EXPECT_GE(server.player().food, food);
    EXPECT_EQ(read("txt_food"), "0") << "it has been given out";
    tap("btn_plus");
    EXPECT_TRUE(client.sees("9%"));
    EXPECT_EQ(server.ask("CS_KING_GET_TAX")["revenue"]["tomorrow_rate"].num(), 9);
    tap("btn_back");
    tap("do_flag");
    look("flags");
    tap("flag_AL");
    tap("btn_ok");
    EXPECT_NE(userProxy.userflag, "AL") << "the kingdom's, not his own";
    tap("btn_back");

    tap("btn_gifts");
    tap("btn_award");
    tap("lord_1000207/btn_lord");
    look("gift");
    tap("gift_200823");
    tap("btn_back");
    EXPECT_TRUE(client.sees("2/3"));
    // Asks the server directly, past the page, so that a refusal shows its code; 1000 means that
    // the gift was given.
    auto award = [&](const std::string& uid) {
        return server.ask("CS_OFFICIAL_AWARD", {{"toUid", uid}, {"code", 200823}})["feedback"].num();
    };
    // Lord 1000207 got his gift on the page above. The king himself is answered with the same
    // code, though this test has given him nothing.
    constexpr int HAD_HIS = 110153;
    EXPECT_EQ(award("1000207"), HAD_HIS);
    EXPECT_EQ(award(UserProxy::uid), HAD_HIS);
    server::crown(UserProxy::uid);
    EXPECT_EQ(award("1000207"), HAD_HIS) << "the next war brings him no others";
    // A new crowning alone did not help above; after seven days it does. He is crowned once more
    // because others may have taken the throne meanwhile, and whoever is not king is refused.
    pass(7 * DAY);
    server::crown(UserProxy::uid);
    EXPECT_EQ(award("1000207"), 1000);
}

TEST_F(Kingdom, CountsTheReignsThatItHasForgotten) {
    // The first reign added here counts as the 3rd, so the last of the 25 is the 27th: 3 + 25 - 1.
    // That number must appear even if the page lists fewer kings.
    constexpr int FIRST = 3, LATER = 25;
    // Two lords take turns, so that each crowning brings another king than the one before.
    for (int reign = 0; reign < LATER; ++reign) server::crown(reign % 2 ? "1000207" : "1000311");
    cls::ScenePalaceRank.push();
    client.wait(0.5);
    tap("tab_kings");
    EXPECT_TRUE(client.sees(text(110132, FIRST + LATER - 1)));
}

TEST_F(Kingdom, OnlyTheKingRules) {
    cls::ScenePalaceRank.push();
    client.wait(0.5);
    tap("tab_management");
    EXPECT_TRUE(client.sees(text(-2226)));
    EXPECT_TRUE(robot::find("post_1"));
    tap("post_3");
    EXPECT_FALSE(robot::find("btn_appoint") || robot::find("btn_mail"));
    // These go past the page, which offers no buttons for them, so the server has to refuse by
    // itself. They carry no content, so the rank must be looked at before anything in it is
    // missed.
    for (auto* message : {"CS_OFFICIAL_APPOINT", "CS_OFFICIAL_AWARD", "CS_KING_GET_TAX", "CS_OFFICIAL_RENAME"})
        EXPECT_EQ(server.ask(message)["feedback"].num(), -2226) << message;
}

TEST_F(Kingdom, AnAllianceHandsOutWhatItsHonorCityBrings) {
    server::Player& player = server.player();
    player.x = userProxy.x = 610, player.y = userProxy.y = 880;
    server::allianceOf(player.uid)->members[player.uid].role = userProxy.guildRole = 2;
    // Twenty earlier governors of whom nothing but a time is known. With his own victory they make
    // the 21 that the governors' tab has to count further down.
    server::strongholds().at(tileKey(600, 900)).more.set("satraps", Value::list(std::vector<Value>(20, {{"time", 0}})));
    pass(6 * MINUTE);
    ASSERT_EQ(spaProxy.getCity(600, 900)->state, 1);
    conquer(at(600, 900), March::honorCity);
    EXPECT_EQ(spaProxy.getCity(600, 900)->occupyId, UserProxy::uid);
    cls::LayerHonorCityRole.show();
    client.wait(0.5);
    EXPECT_TRUE(client.sees("City guard (600:900)"));
    look("fights");
    tap("btn_close");
    for (int i = 0; i < 40 && spaProxy.getCity(600, 900)->state == 1; ++i) pass(10 * MINUTE);
    ASSERT_EQ(spaProxy.getCity(600, 900)->occupyId, UserProxy::uid);
    // Gives the server a moment to send the prizes, which are then read from mail 0: new mails go
    // to the front.
    pass(2 * SECOND);
    const Value prize = player.more["mails"][0]["gift"];
    EXPECT_EQ(prize["200302"].num(), 5) << prize.json();

    cls::LayerUnionHonorCity.show();
    client.wait(0.5);
    look("prizes");
    tap("tab_governors");
    EXPECT_TRUE(client.sees(text(123062, 21))) << "also those whom nobody remembers count";
    tap("tab_prizes");
    tap("btn_special");
    tap("member_1000207/btn_give");
    EXPECT_TRUE(client.sees("3/4"));
    EXPECT_EQ(read("member_1000207/txt_got"), text(114126) + ": 1");
    look("handout");
    tap("btn_back");
    EXPECT_TRUE(client.sees("3/4")) << "the page below tells of it, too";
    tap("btn_boxes");
    EXPECT_EQ(read("member_1000207/txt_got"), text(114126) + ": 0") << "boxes are counted apart";
    EXPECT_TRUE(client.sees("12/12"));

    auto give = [&](int type) {
        const Value gift{{"poX", 600}, {"poY", 900}, {"toUid", "1000209"}, {"type", type}};
        return server.ask("CS_FAMOUS_CITY_DISTRIBUTION_REWARDS", gift)["feedback"].num();
    };
    constexpr int BOX = 0, SPECIAL = 1, GIVEN = 1000, NONE_LEFT = 110152, HAD_HIS = 110153;
    for (int expected : {GIVEN, HAD_HIS}) EXPECT_EQ(give(SPECIAL), expected);
    // Opened anew, the page stays open while eight hours go by, so it has to notice the end of the
    // payday without a tap.
    tap("btn_back");
    tap("btn_special");
    pass(8 * HOUR);
    EXPECT_TRUE(client.sees("0/4")) << "the open page tells of the payday's end";
    EXPECT_EQ(spaProxy.getCity(600, 900)->state, 0);
    // Lord 1000209 has had a special as well, so both refusals would fit; that none are left is
    // told first.
    EXPECT_EQ(give(SPECIAL), NONE_LEFT);
    // One lord may have three boxes. The fourth is refused on his account and not for lack of
    // boxes, since 12 were there and only three are gone.
    for (int i = 0; i < 3; ++i) EXPECT_EQ(give(BOX), GIVEN) << "they outlast the payday";
    EXPECT_EQ(give(BOX), HAD_HIS);
}

TEST_F(Kingdom, AnAllianceHandsOutWhatEachOfItsHonorCitiesBrings) {
    constexpr int INCOME = 2;
    // Three cities with 0, 2 and 3 specials left, each held by him and paying for another hour.
    // This is written straight into the server's table, so the client has to request it before a
    // page is opened.
    for (auto [x, y, left] : {std::tuple{300, 600, 0}, {600, 900, 2}, {600, 300, 3}}) {
        server::Stronghold& city = server::strongholds().at(tileKey(x, y));
        city.holder = UserProxy::uid, city.state = INCOME, city.until = server::now() + HOUR;
        city.more.set("specials", left);
    }
    spaProxy.request();
    client.wait(0.5);
    cls::LayerUnionHonorCity.show(300, 600);
    client.wait(0.5);
    EXPECT_TRUE(client.sees("2/4")) << "the first that has some left: the one asked for has none";
    tap("btn_back");
    cls::LayerHonorCityReward.show(600, 300);
    client.wait(0.5);
    tap("btn_hand_out");
    EXPECT_TRUE(client.sees("3/4")) << "the one asked for";
}

TEST_F(Kingdom, ARallyConquersAndStays) {
    pass(6 * MINUTE);
    const MapObject trebuchet = at(605, 601);
    server::Player& player = server.player();
    // A rally first stays in state mass for the given time, here a minute, and then sets out. The
    // loop below allows 400 seconds for both the gathering and the way.
    send(order(March::joinRally, trebuchet, ARMY).with("state", "mass").with("massLastTime", MINUTE));
    ASSERT_EQ(march().state, "mass");
    for (int i = 0; i < 40 && march().state != "occupy"; ++i) pass(10 * SECOND);
    ASSERT_EQ(march().state, "occupy");
    // The place as it is on his arrival. The last line compares it with a new look, which must
    // find one party fewer, so this must not follow later changes.
    const auto held = server::strongholdAt(605, 601);
    EXPECT_TRUE(held->isHeldBy(player.uid));
    EXPECT_GT(held->garrison.size(), 1u) << "those who came along stay, too";

    // Its stones fall on the palace as soon as others hold that.
    auto& places = server::strongholds();
    // A reference into the server's table, since what is written here must reach the palace
    // itself. The 1,000 soldiers put there are the measure: fewer after 41 seconds means that
    // stones have fallen.
    server::Stronghold& palace = places.at(at(599, 599).key());
    palace.holder = "1000500";
    palace.garrison = {{.uid = "1000500", .army = {{42300003, 1000}}}};
    pass(41 * SECOND);
    EXPECT_LT(server::strongholdAt(599, 599)->soldiers(), 1000);

    server.ask("World_Go_Home", {{"actionId", march().id}});
    client.wait(1);
    EXPECT_EQ(march().state, "back");
    EXPECT_EQ(server::strongholdAt(605, 601)->garrison.size(), held->garrison.size() - 1);
}

TEST_F(Kingdom, HisTroopsDefendWithAllThatMadeThemStrong) {
    server::Player& player = server.player();
    pass(6 * MINUTE);
    conquer(at(605, 601), March::palace);
    const server::Side garrison = server::garrisonOf(player, *server::strongholdAt(605, 601));
    EXPECT_EQ(garrison.buffSources, server::hostOf(player, {}, 70019).buffSources);
    EXPECT_EQ(garrison.fighters[0].beds, server::freeBeds(player));

    // Only the holder changes; his own troops stay inside. A second is enough for the server to
    // look again: they remain while the holder is an ally, and after Guild_Quit they must leave
    // the place empty.
    server::strongholds().at(tileKey(605, 601)).holder = "1000207";
    pass(SECOND);
    EXPECT_EQ(march().state, "occupy") << "he helps an ally hold it";
    server.ask("Guild_Quit");
    pass(SECOND);
    EXPECT_EQ(march().state, "back") << "who is no ally any more";
    EXPECT_EQ(server::strongholdAt(605, 601)->soldiers(), 0);
}

TEST_F(Kingdom, AHeroWhoHasWonButLostAllComesHome) {
    pass(6 * MINUTE);
    // One soldier against one. The place becomes his, yet nobody is left to hold it, so there must
    // be no march any more and the hero must be free, status 0. conquer() would not do here, as it
    // expects a march that stays.
    server::strongholds().at(tileKey(605, 601)).garrison = {{.army = {{42300001, 1}}}};
    send(order(March::palace, at(605, 601), R"({"42300003":1})"));
    pass((march().endTime - wallTime() / SECOND + 1) * SECOND);
    EXPECT_TRUE(server::strongholdAt(605, 601)->isHeldBy(UserProxy::uid));
    EXPECT_EQ(proxy::marchProxy.getCount(), 0);
    EXPECT_EQ(server.player().heros[70019].status, 0);
}

TEST_F(Kingdom, ARallyEndsWithItsLeader) {
    pass(6 * MINUTE);
    server::Player& player = server.player();
    send(order(March::joinRally, at(605, 601), ARMY).with("state", "mass").with("massLastTime", MINUTE));
    // Half of the gathering minute, so the rally still waits. The other half passes after the
    // skill, when a rally left alive would set out.
    pass(30 * SECOND);
    ASSERT_EQ(march().state, "mass");
    server::bringAllHome(player);  // with a lord's skill
    pass(30 * SECOND);
    for (Value record : server::alliedMarches(player)) EXPECT_NE(record["uid"].text(), player.uid);
    pass(10 * MINUTE);
    // 9,000 of them had been called up, so the full number shows that they are back without a
    // loss.
    EXPECT_EQ(player.army[42300003], 20000);
}

TEST_F(Kingdom, AGuestFindsTheWayHome) {
    Popup* map = cls::KindomLayout.show();
    client.wait(1);
    look("map");
    ASSERT_TRUE(map);
    tap("kingdom_2");
    client.wait(1);
    EXPECT_EQ(global.toKingdomSid, 2);
    look("abroad");
    tap("btn_own_kingdom");
    client.wait(1);
    EXPECT_EQ(global.toKingdomSid, userProxy.kingdom);
    EXPECT_FALSE(robot::find("btn_own_kingdom"));

    openKingdom(2, {});
    client.wait(1.5);
    // A mark that names no kingdom, set while he looks at the second one. It must be taken to lie
    // in his own, or the same tile abroad would open.
    proxy::locationProxy.setData(Value::list({{{"x", 600}, {"y", 590}, {"type", 1}, {"name", "The mill"}}}));
    cls::SceneLocations.push();
    client.wait(1);
    robot::tap(*robot::findLabelled("The mill"));
    client.wait(1.5);
    EXPECT_EQ(global.toKingdomSid, userProxy.kingdom) << "where he has marked it";
    EXPECT_TRUE(client.sees(placeText(600, 590)));

    global.toKingdomSid = 2;
    userProxy.hasReward = true;  // so that no offer greets him
    tap("btn_main");
    client.wait(1);
    tap("btn_world");
    client.wait(1);
    EXPECT_EQ(global.toKingdomSid, userProxy.kingdom);
}

TEST_F(Kingdom, AnotherHasItsOwnLords) {
    // By default this asks about the tile of the palace. toSid is added only for another kingdom,
    // since a request without it means his own, here 1.
    auto ask = [&](int kingdom, std::string_view message, Value content = {{"x", 599}, {"y", 599}}) {
        return server.ask(message, kingdom > 1 ? content.with("toSid", kingdom) : content);
    };
    std::set<std::string> uids;
    for (int kingdom : {1, 2}) {
        const std::string king = ask(kingdom, "Throne_getInfo")["occupyInfo"]["occupyName"].text();
        EXPECT_EQ(king, kingdom == 1 ? "Leonor" : "Aldous");
        EXPECT_EQ(ask(kingdom, "CS_PALACE_OFFICIAL")["king"]["name"].text(), king);
        const Value list = ask(kingdom, "World_Get_Items", {{"x", userProxy.x}, {"y", userProxy.y}})["itemList"];
        const std::string objects = list.json();
        EXPECT_EQ(objects.find(userProxy.uid) != objects.npos, kingdom == 1) << "his castle";
        for (Value each : list)
            if (const std::string uid = each.text(); uid.starts_with("lord")) {
                EXPECT_TRUE(uids.insert(uid).second) << uid << " lives in both";
            }
    }
    // The set is sorted, so this is the greatest uid of both kingdoms, and it has to belong to the
    // second.
    const std::string stranger = *uids.rbegin();
    EXPECT_EQ(server.ask("Lord_Info", {{"otherUid", stranger}})["sid"].num(), 2) << "whom he has seen there";
    EXPECT_NE(ask(4, "Throne_getInfo")["feedback"].num(), 1000) << "a closed one";
}

TEST_F(Kingdom, LordsOfAllLiveOn) {
    pass(30 * DAY);
    for (int kingdom : {1, 2}) {
        // realm() means this kingdom as long as the object lives, to the end of the loop's body.
        // It needs a name, for an unnamed one would be gone at once.
        const server::Abroad there(kingdom);
        for (auto& [uid, lord] : server::realm().lords)
            EXPECT_LE(server::now() - lord.lastLoadTime, 2 * DAY) << lord.name << " plays, too";
        for (auto& [id, alliance] : server::realm().alliances) EXPECT_GT(alliance.members.size(), 60u) << alliance.name;
    }
}

TEST_F(Kingdom, OnlyOpenOnesCanBeEntered) {
    for (int kingdom : {4, 99}) {
        openKingdom(kingdom, {});
        client.wait(1.5);
        EXPECT_EQ(global.toKingdomSid, 1) << kingdom;
    }
}

TEST_F(Kingdom, ACityMovesToAnother) {
    openKingdom(2, {});
    client.wait(1.5);
    server::Player& player = server.player();
    auto [x, y] = server::castleRoomNear(575, 625);
    auto move = [&, x = x, y = y] {
        cls::PopupMigrate.show(x, y);
        client.wait(0.5);
        tap("btn_ok");
        tap("btn_ok");  // he leaves his alliance and his marks
    };
    // A login, a crown and two mails tie him to the first kingdom, and each is asked about after
    // the move. The scout's report is delivered last, so it is mail 0 and the invitation mail 1.
    const Value login{{"messageId", "bindGoogle"}, {"googleId", "g7"}};
    server.answer("bindGoogle", login);
    server::crown(player.uid);
    server::deliver(player, "mailGuild", {{"guildMailType", 1}, {"guildId", 11}, {"isHead", false}});
    // The report is sent with toSid 0. After the move its place must still lead to kingdom 1, so
    // it cannot go on meaning the kingdom he lives in.
    server::deliver(player, "mailScout", {{"name", "Rowan"}, {"x", 600}, {"y", 590}, {"toSid", 0}});
    player.tools.erase(goods::kingdomMigration);
    move();
    EXPECT_EQ(server.ask("User_Login")["player"]["sid"].num(), 1) << "that takes an item";
    player.tools[goods::kingdomMigration] = 1;
    move();
    const Value record = server.ask("User_Login")["player"];
    EXPECT_EQ(record["sid"].num(), 2);
    EXPECT_EQ(record["x"].num(), x);
    EXPECT_EQ(record["y"].num(), y);
    EXPECT_EQ(record["guildId"].num(), 0);
    EXPECT_FALSE(player.tools[goods::kingdomMigration]);
    // realm() has followed the player to the second kingdom, where another lord is king: his crown
    // has not come along.
    EXPECT_TRUE(server::realm().lords.contains(player.uid));
    EXPECT_FALSE(server::realm().lords.contains("1000207")) << "his old neighbours live elsewhere";
    EXPECT_EQ(server::kingUid(), "2000500");

    EXPECT_TRUE(player.more["mails"][1]["isHead"].flag()) << "nobody invites him to an alliance of theirs";

    (*server::Command::find(Push::toLord))(player, {{"toId", "1000207"}, {"content", "Farewell!"}});
    EXPECT_EQ(player.more["mails"][0]["name"].text(), "Rowan") << "old friends still hear of him";
    // Takes the farewell away, so that the scout's report is mail 0 again for the page opened
    // below.
    server.ask("Mail_Delete", {{"ids", Value::list({player.more["mails"][0]["id"]})}});

    userProxy.setData(record);
    cls::SceneBattleSpy3.push(readMail(player.more["mails"][0]));
    client.wait(0.5);
    tap("place");
    client.wait(1);
    EXPECT_EQ(global.toKingdomSid, 1) << "whom he has scouted still lives there";

    constexpr const char* STRANGER = "2000002";  // who begins a new game
    const Value kings = server.answer("CS_PALACE_HALLFAME", {}, STRANGER)["content"]["historyKings"];
    EXPECT_EQ(kings[kings.size() - 1]["kingName"].text(), player.name) << "he is remembered";
    EXPECT_EQ(server.answer("switchGoogleId", login, STRANGER)["uid"].text(), player.uid) << "his login leads there";
    EXPECT_EQ(server.answer("bindGoogle", login, STRANGER)["feedback"].num(), -7114) << "it has its castle";
}

TEST_F(Kingdom, OddWorldFilesLeaveItsPagesWhole) {
    server::realm().more.set("court", "nobody");
    EXPECT_EQ(server.ask("CS_PALACE_HALLFAME")["historyKings"].size(), 0u);
    server::farKingdoms()[4].kingdom = 4;  // a closed one
    EXPECT_GT(server.answer("getAllServers", {})["content"]["servers"].size(), 4u);
}

TEST_F(Kingdom, AnAllianceOfAnotherIsSeenFromOutside) {
    openKingdom(2, {});
    client.wait(1.5);
    const std::string leader = "2000207";
    openNetLord(leader);
    client.wait(0.5);
    tap("btn_comment");
    EXPECT_FALSE(robot::find("btn_apply"));
    EXPECT_FALSE(static_cast<Button&>(client.find("btn_mail")).enabled());
    tap("btn_members");
    EXPECT_TRUE(client.sees(server.ask("Lord_Info", {{"otherUid", leader}})["name"].text()));
    look("members");
}

TEST_F(Marches, SeeANewFlagAtOnce) {
    // The request names the flag by its code, whereas the object on the map carries its picture,
    // so both come from the same entry.
    server.ask("CS_UPDATE_FLAG", {{"code", config::tempCountryFlagList.begin()->code}});
    client.wait(0.5);
    const auto& flag = config::tempCountryFlagList.begin()->flagpic;
    EXPECT_EQ(proxy::worldProxy.getObject(userProxy.x, userProxy.y)->userflag, std::string(flag));
}

TEST_F(Marches, SeeWhoIsAFriendAtOnce) {
    // Looks at the map as drawn, not at the data: the first text on the label of his tile must
    // have the colour of friends. Without a label or a text the answer is false, so the check
    // before he quits also shows that there is a label to see.
    auto isFriend = [](const server::Lord& lord) {
        for (auto& part : TileMenus::live()->camera.world.labelContainer.child(tileKey(lord.x, lord.y))->children())
            if (auto* name = dynamic_cast<const Text*>(part.get())) return name->color() == colorOf(Relation::Friend);
        return false;
    };
    const server::Lord& member = server::realm().lords["1000213"];
    EXPECT_TRUE(isFriend(member));
    userProxy.updateUnionData(server.ask("Guild_Quit"));
    client.wait(1);
    EXPECT_FALSE(isFriend(member));
}

TEST_F(Kingdom, TheViewFollowsTheCastle) {
    auto [x, y] = server::castleRoomNear(575, 625);
    // Moves the castle on the server. The push below then tells the client of the same tile, and
    // the view must go there without a tap.
    server.ask("World_Migrate", {{"toPosX", x}, {"toPosY", y}, {"isPurchaseAndUse", 1}});
    dispatchPush(12008, {{"migrateInfo", {{"uid", UserProxy::uid}, {"x", x}, {"y", y}}}});
    client.wait(1);
    look("arrives");
    EXPECT_EQ(read("txt_location"), fmt::format("X:{} Y:{}", x, y));
}
