#include "city/cityview.h"
#include "city/production.h"
#include "engine/image.h"
#include "engine/notice.h"
#include "model/notices.h"
#include "model/system.h"
#include "model/user.h"
#include "tests/client.h"
#include "tests/localserver.h"

using proxy::buildingProxy;
using proxy::userProxy;

class CityLife : public testing::Test {
protected:
    struct Home : SceneBase {
        Home() {
            auto& icon = add<Image>("ui/kit/icon_food.png");
            icon.setName("icon_food");
            icon.setPosition(124, 920);
        }
        CityView& view = add<CityView>();
    };

    CityLife() {
        proxy::systemProxy.setServerTime(wallTime() / 1000);
        userProxy.setData(server.ask("User_Login"));
    }
    ~CityLife() override {
        director().clear();
        resetState();
    }

    City& enter() {
        home = &client.show<Home>();
        return home->view.city;
    }
    // As if the farms had been collected that long ago; the server, too, thinks so.
    void collected(int code, int minutes) {
        const int64_t then = (now() - minutes * 60) * 1000;
        for (auto& [id, building] : server.player().buildings)
            if (building.code == code) building.lastCollectTime = then;
        buildingProxy.setLastCollectTime(code, then);
    }
    void aSecond() { proxy::systemProxy.setServerTime(now() + 1); }
    int64_t now() { return proxy::systemProxy.getServerTime(); }

    LocalServer server;
    Client client;
    Home* home = nullptr;
};

TEST_F(CityLife, AFarmFillsUpToWhatItHolds) {
    proxy::buffProxy.setData({{"8002", 0.1}, {"8135", 0.05}});
    const int64_t minutes = 60;
    struct {
        int level;
        int64_t minutes;
        double holds;
        bool isReady;
    } cases[] = {{1, 36, 69, true}, {1, 10, 19.17, false}, {1, 12, 23, true}, {1, 20 * minutes, 1150, true}, {0, 60, 0, false}};
    for (auto& [level, ago, holds, isReady] : cases) {
        SCOPED_TRACE(ago);
        Building farm{.code = building::farm, .level = level};
        farm.lastCollectTime = now() - ago * 60;
        auto production = productionOf(farm);
        EXPECT_NEAR(production.curCapacity, holds, 0.01);
        EXPECT_EQ(production.isReady(), isReady);
    }
    Building castle{.code = building::castle, .level = 12};
    castle.lastCollectTime = now() - 3600;
    EXPECT_EQ(productionOf(castle).curCapacity, 0);
}

TEST_F(CityLife, ATapOnABubbleCollectsFromAllOfTheKind) {
    collected(building::farm, 60);
    collected(building::sawmill, 60);
    City& city = enter();
    auto& farms = buildingProxy.getBuildingByCodeList(building::farm);
    ASSERT_GT(farms.size(), 1u);
    auto bubble = [&](const Building* of) { return city.harvestBgr.child(of->location); };
    for (auto* farm : farms) EXPECT_TRUE(bubble(farm)->visible());

    double holds = 0;
    for (auto* farm : farms) holds += productionOf(*farm).curCapacity;
    const std::string gain = fmt::format("+{}", int64_t(productionOf(*farms[0]).curCapacity));
    const int64_t before = userProxy.getFood();
    home->view.moveTo(home->view.offsetFor(bubble(farms[0])->position(), 0.8f), 0.8f);
    client.wait();
    robot::tap(bubble(farms[0])->find("bgr_frame"));
    client.wait(0.2);
    EXPECT_NEAR(double(userProxy.getFood() - before), holds, double(farms.size()));
    EXPECT_TRUE(client.sees(gain));
    for (auto* farm : farms) EXPECT_FALSE(bubble(farm)->visible());
    EXPECT_TRUE(bubble(buildingProxy.getBuildingByCode(building::sawmill))->visible());

    // They fill up again.
    for (auto* farm : farms) farm->lastCollectTime = now() - 3600;
    aSecond();
    EXPECT_TRUE(bubble(farms[0])->visible());
    EXPECT_EQ(bubble(farms[0])->opacity(), 255);
}

TEST_F(CityLife, ARefusedHarvestIsStillThere) {
    collected(building::farm, 60);
    City& city = enter();
    auto* farm = buildingProxy.getBuildingByCode(building::farm);
    const int64_t before = userProxy.getFood();
    Request::socketConnectedState = false;
    EXPECT_TRUE(city.building(farm->location)->onTap());
    client.wait(0.2);
    aSecond();
    EXPECT_EQ(userProxy.getFood(), before);
    EXPECT_TRUE(city.harvestBgr.child(farm->location)->visible());

    Request::socketConnectedState = true;
    EXPECT_TRUE(city.building(farm->location)->onTap());
    EXPECT_GT(userProxy.getFood(), before);
    EXPECT_FALSE(city.building(farm->location)->onTap());  // nothing left: its ring menu opens
}
