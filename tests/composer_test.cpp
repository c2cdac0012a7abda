/*
 * Makes up marches and checks how many soldiers go, how long they take and what order leaves the
 * client. Some tests ask MarchPlan alone; the others open a scene, type into its rows and read the
 * counts back from the screen. The fixture fixes the troops on the server, logs in and gives the
 * world proxy handlers that do nothing. A march leaves by the push channel, so a test that sends
 * one makes an Orders first and takes the order from it; without one the march stays at home.
 */
#include "army/marchplan.h"
#include "engine/bars.h"
#include "engine/codec.h"
#include "engine/edit.h"
#include "engine/listview.h"
#include "engine/tableview.h"
#include "link/channel.h"
#include "link/frames.h"
#include "model/guide.h"
#include "model/hero.h"
#include "model/hospital.h"
#include "model/march.h"
#include "model/system.h"
#include "model/user.h"
#include "model/world.h"
#include "tests/peer.h"
#include "tests/play.h"
#include "ui/doors/army.h"
#include "ui/doors/heroes.h"
#include "ui/doors/world.h"
#include "ui/openers.h"
#include "ui/popups/alert.h"

#include <mutex>

using proxy::armsProxy, proxy::heroProxy, proxy::userProxy;

namespace {
constexpr int MILITIA = 42300001, SPEARMEN = 42300003, HORSEMEN = 42400002, RAMS = 42600001;
constexpr int SQUARE = 9, IRON = 10003, GOLD = 10005, MONSTER = 10000101, MONSTER_7 = 10000701, MONSTER_8 = 10000801;
constexpr int64_t LIMIT = 1600;  // of the square's first level

class Composer : public Play {
protected:
    Composer() {
        // 2950 soldiers in all, more than LIMIT, so filling in has to choose among them.
        player.army = {{MILITIA, 1200}, {SPEARMEN, 900}, {HORSEMEN, 700}, {RAMS, 150}};
        player.at(SQUARE)->level = 1;
        login();
        userProxy.x = 100, userProxy.y = 110;
        proxy::worldProxy.setWorld(map, {.updateObjects = [](auto&, auto&) {},
                                            .addObject = [](auto&, bool) {},
                                            .removeObject = [](int) {},
                                            .refreshObject = [](auto&) {},
                                            .onMigrate = [](int, int) {}});
        client.show<SceneBase>();
    }

    void stand(int type, int x, int y, int64_t amount = 0) {
        proxy::worldProxy.addObject({.id = 1, .x = x, .y = y, .type = type, .amount = amount}, false);
    }
    void open(const Value& order, const MarchSetup& setup = {}) {
        openNetSceneMarch(order.with("toPosX", 100).with("toPosY", 100), setup);
        client.wait(0.5);
        // An ASSERT in a helper returns from the helper only, so the calling test runs on after a
        // failure here.
        ASSERT_TRUE(cls::SceneTroopMarch.isRunning());
    }
    // The counts on the screen, from the top.
    std::string counts() {
        // Counts stand as shown, with commas or percent signs, and a blank follows each, so an
        // expected text ends with one, as in "1,000 600 0 0 ".
        std::string all;
        auto& list = static_cast<ListView&>(client.find("list"));
        for (int i = 0; i < list.rowCount(); ++i) all += list.row(i)->find("edit_count").shownText() + " ";
        return all;
    }
    Node& row(int index) { return *static_cast<ListView&>(client.find("list")).row(index); }
    void type(int index, std::string_view number) {
        static_cast<ListView&>(client.find("list")).showRow(index);
        client.wait();
        robot::type(row(index).find("edit_count"), number);
        // Ends the typing, for an open field keeps its digits; only then do the counts show what
        // the plan made of the number.
        director().setTyping(nullptr);
        client.wait();
    }

    Owner map;
};

// The push channel's other end: keeps the orders that come through.
class Orders {
public:
    // The peer is a member and so is built before this body runs, which makes its port known. The
    // wait matters: a march sent before the channel is up would be refused.
    Orders(Client& client) {
        config::settings.SOCKET_HOST = "127.0.0.1";
        config::settings.SOCKET_PORT = peer.port;
        Request::socketConnect();
        client.waitFor([this] { return isBound.load(); });
        client.wait();
    }
    // Closing cuts the peer's read short and so lets listen() end while the members it uses still
    // exist.
    ~Orders() { Request::socketClose(); }

    Value next(Client& client) {  // the command 12001
        Value order;
        // Asked again each frame until an order has come. Taking the text leaves heard empty, so
        // the next call waits for a new order instead of returning this one twice.
        client.waitFor([&] {
            std::lock_guard lock(guard);
            if (!heard.empty()) order = Value::parse(std::exchange(heard, {}));
            return bool(order);
        });
        return order;
    }

private:
    static uint32_t toInt(const std::string& bytes) {
        uint32_t number = 0;
        // The first byte counts most: 0x2E and 0xE1 give 46 * 256 + 225 = 12001. Without the cast
        // a byte above 127 would be negative where char is signed, and its sign would fill the
        // upper bits.
        for (char byte : bytes) number = number << 8 | uint8_t(byte);
        return number;
    }
    // A frame is a length of four bytes, then that many bytes: four of the command, four that are
    // passed over, and the order as URL-encoded JSON. A length that comes up short ends the loop,
    // as happens when the connection closes.
    void listen(Peer& from) {
        for (std::string length; (length = from.read(4)).size() == 4;) {
            const std::string frame = from.read(toInt(length));
            isBound = true;
            // Any frame proves that the channel is up, but only this command is an order. The size
            // is checked first, since substr(8) throws on a shorter text.
            if (frame.size() < 8 || toInt(frame.substr(0, 4)) != 12001) continue;
            std::lock_guard lock(guard);
            heard = codec::urlDecode(frame.substr(8));
        }
    }

    std::atomic<bool> isBound = false;  // the client speaks first
    std::mutex guard;
    std::string heard;
    // Has to stay last: built after the flag, the lock and the text and destroyed before them, it
    // never calls listen() without them.
    Peer peer{[this](Peer& from, const std::string&) { listen(from); }, false};
};
}  // namespace

TEST_F(Composer, TheLimitFollowsSquareBonusesAndHero) {
    EXPECT_EQ(marchCapacity(0), LIMIT);
    proxy::buffProxy.setData({{"8046", 200}, {"8057", 0.1}});
    // (1600 + 200) * 1.1 = 1980: the flat bonus is added before the share is applied.
    EXPECT_EQ(marchCapacity(0), 1980);
    player.buildings.erase(player.at(SQUARE)->id);
    login();
    proxy::buffProxy.setData({{"8046", 200}, {"8057", 0.1}});
    // Without the square 1000 remain as the base: (1000 + 200) * 1.1 = 1320.
    EXPECT_EQ(marchCapacity(0), 1320);

    MarchPlan plan({.type = March::garrison}, 300);
    plan.start();
    EXPECT_EQ(plan.capacity(), 300);
    EXPECT_EQ(plan.total(), 300);
}

TEST_F(Composer, SoldiersAreFilledInByTheAim) {
    struct Case {
        MarchOrder order;
        MarchPlan::Fill fill;
        ArmsCounts army;
    };
    // A unit of iron weighs 6, so 500 take 3000. A ram bears 16, so all 150 bear 2400, and the
    // other 600 need 67 spearmen at 9, rounded up from 66.7. For two gold 125 rams are enough,
    // bearing 2000.
    const MarchOrder iron{.type = March::gather, .code = IRON, .resource = 500},
        gold{.type = March::gather, .code = GOLD, .resource = 2}, camp{.type = March::settle};
    const Case cases[] = {
        {camp, MarchPlan::bestFirst, {{SPEARMEN, 900}, {HORSEMEN, 700}}},
        {camp, MarchPlan::speedFirst, {{HORSEMEN, 700}, {SPEARMEN, 900}}},
        {camp, MarchPlan::loadFirst, {{RAMS, 150}, {SPEARMEN, 900}, {MILITIA, 550}}},
        {iron, MarchPlan::loadFirst, {{RAMS, 150}, {SPEARMEN, 67}}},  // 3000: 2400 and 600 at 9 each
        {gold, MarchPlan::loadFirst, {{RAMS, 125}}},
        {camp, MarchPlan::byHand, {}},
    };
    for (auto& each : cases) {
        MarchPlan plan(each.order, 0);
        plan.setFill(each.fill);
        plan.setHero(0);
        EXPECT_EQ(plan.army(), each.army) << each.order.type << " " << each.fill;
    }
    // The orders name no place, so the object stands at 0, 0. Its 8 iron weigh 48, which three
    // rams bear at 16 each; load() counts in units of the resource again.
    stand(MapObject::resource, 0, 0, 8);  // less is left than its order says
    MarchPlan plan(iron, 0);
    plan.start();
    EXPECT_EQ(plan.army(), (ArmsCounts{{RAMS, 3}}));
    EXPECT_EQ(plan.load(), 8);

    // Weak monsters are hunted fast.
    EXPECT_EQ(MarchPlan({.type = March::attack, .code = MONSTER_7}, 0).fill(), MarchPlan::speedFirst);
    EXPECT_EQ(MarchPlan({.type = March::attack, .code = MONSTER_8}, 0).fill(), MarchPlan::bestFirst);
}

TEST_F(Composer, TheWayTakesItsTime) {
    // The shares add up: 1 + 0.2 + 0.05 turns speed 8 into 10, which takes 60 seconds for ten
    // tiles. Another 1.25 makes it 20 and 30 seconds, another 3.75 makes it 40 and 15 seconds.
    proxy::buffProxy.setData({{"8035", 0.2}, {"8036", 0.05}, {"8012", 1.25}, {"8110", 1.25}, {"8104", 3.75}});
    struct Case {
        MarchOrder order;
        double seconds;
        int there = MapObject::castle;
    };
    // Ten tiles at speed 8, the militia's.
    const Case cases[] = {{{.type = March::settle, .toPosX = 100, .toPosY = 100}, 60},
        {{.type = March::attack, .uid = "7", .toPosX = 100, .toPosY = 100}, 60},
        {{.type = March::attack, .toPosX = 100, .toPosY = 100}, 15, MapObject::monster},
        {{.type = March::reinforce, .toPosX = 100, .toPosY = 100}, 30},
        {{.type = March::joinRally, .toPosX = 100, .toPosY = 100}, 15},
        {{.type = March::settle, .size = 2, .toPosX = 100, .toPosY = 100}, 60}};
    for (auto& each : cases) {
        stand(each.there, 100, 100);
        MarchPlan plan(each.order, 0);
        // The plan noted the target's kind when it was made, so the bonus against a monster holds
        // though the tile is empty now.
        proxy::worldProxy.removeObject(100, 100);  // others may be quicker
        plan.clear();
        plan.choose(MILITIA, 10);
        plan.choose(HORSEMEN, 10);
        // From the middle of his tile to the corner of a single one, or to the middle of a castle.
        const double way = each.order.size > 1 ? 10 : std::hypot(0.5, 10.5);
        // To a single tile the way is hypot(0.5, 10.5) = 10.51 tiles, so 60 seconds become 63.07;
        // with size 2 it is ten and they stay 60. The horsemen don't shorten it, as the slowest
        // decide.
        EXPECT_NEAR(plan.seconds(), each.seconds * way / 10, 0.01) << each.order.type;
    }
}

TEST_F(Composer, AFormationIsAppliedForItsHero) {
    const int busy = heroProxy.getIdleHeros()[0]->code, other = heroProxy.getIdleHeros()[1]->code;
    MarchPlan plan({.type = March::settle}, 1000);
    // A quarter of the limit of 1000 is 250 of each kind, but only 150 rams are there.
    Formation formation{.assignType = Formation::byPercent, .heroCode = busy, .armys = {{MILITIA, 25}, {RAMS, 25}}};
    plan.apply(formation);
    EXPECT_EQ(plan.hero()->code, busy);
    EXPECT_EQ(plan.army(), (ArmsCounts{{MILITIA, 250}, {RAMS, 150}}));

    heroProxy.march(busy);
    // The formation's hero is away now, so an idle one takes his place, unless openRecommend is
    // off: then the plan has none.
    plan.apply(formation);
    ASSERT_TRUE(plan.hero());
    EXPECT_EQ(plan.hero()->status, Hero::idle);
    formation.openRecommend = false;
    plan.apply(formation);
    EXPECT_FALSE(plan.hero());

    // Numbers now, not shares: 5000 militia are cut to the 1200 at home and a kind the player
    // lacks is dropped, but the sum of 1500 isn't cut to the limit of 1000.
    formation = {.heroCode = other, .armys = {{MILITIA, 5000}, {SPEARMEN, 300}, {42300009, 10}}};
    plan.apply(formation);
    EXPECT_EQ(plan.hero()->code, other);
    EXPECT_EQ(plan.army(), (ArmsCounts{{MILITIA, 1200}, {SPEARMEN, 300}}));  // more than the limit
    EXPECT_EQ(plan.capacity(), 1000);
}

TEST_F(Composer, AMarchIsMadeUpAndSent) {
    Orders orders(client);
    stand(MapObject::monster, 100, 100);
    open({{"type", March::attack}, {"code", MONSTER}});
    look("march");
    EXPECT_EQ(counts(), "700 900 0 0 ");
    EXPECT_EQ(read("txt_troops"), "1,600/1,600");
    type(3, "50");  // there's no room
    EXPECT_EQ(counts(), "700 900 0 0 ");
    type(0, "0");
    type(2, "900");
    EXPECT_EQ(counts(), "0 900 700 0 ");
    const Slider& slider = row(0).find<Slider>("slider");
    const Rect track = slider.windowBox();
    robot::drag({track.x + 4, track.y + 12}, {track.x + 150, track.y + 12});
    client.wait();
    EXPECT_EQ(counts(), "0 900 700 0 ");
    EXPECT_EQ(slider.percent(), 0);
    type(1, "100");
    robot::tap(row(1).find("btn_add"));
    client.wait();
    EXPECT_EQ(counts(), "0 101 700 0 ");

    // The same tap twice: with 4 energy it is refused and the scene stays, with 5 the order goes
    // out.
    const std::pair<int, std::string> limits[] = {{4, text(4000148)}, {5, ""}};
    for (auto& [energy, refusal] : limits) {
        userProxy.updateEnergy(energy);
        client.wait();
        if (refusal.empty()) look("march_chosen");
        client.tap("btn_march");
        if (!refusal.empty()) {
            EXPECT_TRUE(client.sees(refusal));
            EXPECT_TRUE(cls::SceneTroopMarch.isRunning());
        }
    }
    const Value order = orders.next(client);
    EXPECT_EQ(order["army"].text(), R"({"42300001":700,"42300003":101})");
    EXPECT_EQ(order["heroCode"].num(), heroProxy.getIdleHeros()[0]->code);
    EXPECT_EQ(order["state"].text(), "go");
    EXPECT_FALSE(order["toSid"]);
    client.wait();
    EXPECT_FALSE(cls::SceneTroopMarch.isRunning());
}

TEST_F(Composer, WhoTypesIsLeftAloneWhenTroopsReturn) {
    open({{"type", March::settle}});
    auto& edit = row(0).find<Edit>("edit_count");
    edit.open();
    robot::type(edit, "37");
    // The totals grow under the open field: 900 spearmen become 901, while the 37 being typed
    // stays.
    armsProxy.back({{std::to_string(HORSEMEN), 100}, {std::to_string(SPEARMEN), 1}});
    stateChanged();
    client.wait();
    EXPECT_TRUE(edit.isOpen());
    EXPECT_EQ(counts(), "37 700 0 0 ");
    EXPECT_EQ(row(0).find<Text>("txt_total").text(), "/ 901");
}

TEST_F(Composer, SoldiersChosenForATileSetOut) {
    Orders orders(client);
    cls::SceneAttack.push(100, 100);
    client.wait(0.5);
    client.tap("btn_march");
    const Value order = orders.next(client);
    int64_t soldiers = 0;
    for (auto [code, count] : Value::parse(order["army"].view()).members()) soldiers += count.num();
    EXPECT_EQ(soldiers, LIMIT) << "more don't go at once";
    EXPECT_EQ(order["type"].num(), March::attack);
    EXPECT_EQ(order["heroCode"].num(), heroProxy.getIdleHeros()[0]->code);
}

TEST_F(Composer, WhatCantMarchStays) {
    const std::string militia = std::to_string(MILITIA), spearmen = std::to_string(SPEARMEN);
    const Value armys{{militia, 1200}, {spearmen, 900}};
    player.more.set("formations", {{"1", {{"assignType", 1}, {"armys", armys}}}});
    open({{"type", March::settle}});
    client.tap("btn_formation1");
    EXPECT_EQ(read("txt_troops"), "2,100/1,600");
    look("march_over");
    auto refuses = [&](const std::string& why) {
        client.tap("btn_march");
        EXPECT_TRUE(client.sees(why));
        EXPECT_TRUE(cls::SceneTroopMarch.isRunning());
        // Gives the notice time to go, so that an earlier one isn't taken for the next.
        client.wait(4);
    };
    refuses(text(122228));
    client.tap("btn_clear");
    EXPECT_EQ(read("txt_time"), "00:00:00");
    refuses(text(173019));
    client.tap("hero");
    client.wait(0.5);
    look("heroes");
    client.tap("btn_ok");
    refuses(text(105112));
    client.tap("btn_fill");
    look("march_fill");
    client.tap("fill_2");
    EXPECT_EQ(read("txt_troops"), "1,600/1,600");
    refuses("");  // the push channel is down
    director().pop();
    player.army.clear();
    open({{"type", March::settle}});
    EXPECT_TRUE(client.sees(text(102151))) << "nobody is at home";
}

TEST_F(Composer, DoubtsAreAskedFirst) {
    const int64_t now = proxy::now() * 1000;
    struct Case {
        Value order;
        int question;
        bool asked;
    };
    // The first asks because a march of his own is already on its way to gather. Soldiers can't
    // cover ten tiles in the 5 seconds before a rally sets out, but they can in 300. With the
    // state "mass" there is no question, however short the time.
    const Case cases[] = {{{{"type", March::gather}, {"code", IRON}, {"resource", 500}}, 104920, true},
        {{{"type", March::settle}}, 104920, false},
        {{{"type", March::joinRally}, {"massTime", now}, {"massLastTime", 5000}}, 122061, true},
        {{{"type", March::joinRally}, {"massTime", now}, {"massLastTime", 300'000}}, 122061, false},
        {{{"type", March::joinRally}, {"state", "mass"}, {"massLastTime", 5}}, 122061, false}};
    proxy::marchProxy.updateMarch({.id = 5,
        .uid = UserProxy::uid,
        .toPosX = 100,
        .toPosY = 100,
        .type = March::gather,
        .state = "go",
        .isMySelf = true});
    for (auto& each : cases) {
        userProxy.maxAction = 5;
        open(each.order);
        client.tap("btn_march");
        client.wait(0.3);
        EXPECT_EQ(client.sees(text(each.question)), each.asked) << each.order.json();
        EXPECT_TRUE(cls::SceneTroopMarch.isRunning());
        director().popToRoot();
        client.wait();
    }
}

TEST_F(Composer, TheTrialOfAFormationTellsItsResult) {
    Value result;
    open({{"type", March::settle}}, {.isTimeArray = true, .sent = [&](const Value& reply) { result = reply; }});
    client.tap("btn_clear");
    client.tap("btn_march");
    EXPECT_TRUE(cls::SceneTroopMarch.isRunning());
    type(0, "100");
    const int64_t wounded = proxy::healProxy.getTotalWoundedNum();
    client.tap("btn_march");
    client.wait(0.5);
    EXPECT_FALSE(cls::SceneTroopMarch.isRunning());
    // The reply tells how many militia are still fit, so the difference was hurt. The client must
    // have taken just these from the army and added them to the wounded.
    const int64_t hurt = 1200 - result["army"][MILITIA].num();
    EXPECT_GT(hurt, 0);
    EXPECT_EQ(armsProxy.getArmsHave(MILITIA), 1200 - hurt);
    EXPECT_EQ(proxy::healProxy.getTotalWoundedNum(), wounded + hurt);
}

TEST_F(Composer, AFormationIsSetUpAndSaved) {
    open({{"type", March::settle}});
    client.tap("btn_formation2");
    client.wait(0.3);
    look("formation_empty");
    client.tap("btn_ok");
    client.wait(0.5);
    ASSERT_TRUE(cls::SceneTroopMarshalling.isRunning());
    EXPECT_EQ(counts(), "0 0 0 0 ");
    EXPECT_TRUE(client.sees(text(109301) + "2"));
    type(0, "1000");
    type(1, "900");
    EXPECT_EQ(counts(), "1,000 600 0 0 ");
    look("formation");

    client.tap("btn_mode");
    look("formation_modes");
    client.tap("by_percent");
    type(0, "60");
    type(1, "50");
    EXPECT_EQ(counts(), "60.00% 40.00% 0.00% 0.00% ");
    type(1, "10");
    // Half of 1600 would be 800 rams, but 150 are all there are: 150 / 1600 = 9.375%, shown as
    // 9.38% and saved unrounded.
    type(3, "50");  // all of them are less
    EXPECT_EQ(counts(), "60.00% 10.00% 0.00% 9.38% ");
    EXPECT_TRUE(row(3).find("txt_all").visible());
    look("formation_percent");
    client.tap("btn_save");
    EXPECT_EQ(armsProxy.getArmyMarshalling(2)["armys"][RAMS].real(), 9.375);

    director().back();
    client.wait(0.5);
    client.tap("btn_formations");
    look("march_formations");
    client.tap("btn_formation2");
    // Turned back into soldiers: 60% of 1600 is 960, 10% is 160 and 9.375% is 150.
    EXPECT_EQ(counts(), "960 160 0 150 ");
}

TEST_F(Composer, TheChooserShowsWhoIsFree) {
    const auto idle = heroProxy.getIdleHeros();
    const size_t free = idle.size();
    // Read before he marches, for afterwards he is no longer among the idle.
    const int away = idle.front()->code;
    int chosen = 0;
    heroProxy.march(away);
    auto listed = [&](bool withMarching) {
        cls::PopupChoseHero.show([](int) {}, withMarching, 0);
        client.wait(0.3);
        const int count = static_cast<TableView&>(client.find("list")).count();
        client.tap("btn_close");
        return size_t(count);
    };
    EXPECT_EQ(listed(false), free - 1);
    EXPECT_EQ(listed(true), free);

    cls::PopupChoseHero.show([&](int code) { chosen = code; }, true, 0);
    client.wait();
    EXPECT_FALSE(client.find("skill_1").gray());
    EXPECT_TRUE(client.find("skill_2").gray());
    const Rect skill = client.find("skill_1").windowBox();
    const std::string name = text(heroProxy.getIdleHeros()[0]->row().skills[0].skill);
    // Press and release are sent apart, because the skill's text stands only while the finger is
    // down.
    director().press(1, {skill.x + 30, skill.y + 30});
    client.wait();
    look("hero_skill");
    EXPECT_TRUE(client.sees(name));
    director().release(1, {skill.x + 30, skill.y + 30});
    client.wait();
    EXPECT_FALSE(client.sees(name));
    auto& list = static_cast<TableView&>(client.find("list"));
    robot::tap(*list.cell(0));
    client.wait();
    client.tap("btn_ok");
    EXPECT_EQ(chosen, away);

    for (auto& hero : heroProxy.getHeros()) heroProxy.march(hero.code);
    cls::PopupChoseHero.show([](int) {}, false, 0);
    client.wait();
    EXPECT_TRUE(client.sees(text(-2711)));
    EXPECT_FALSE(robot::find("PopupChoseHero"));
}
