#include "engine/timer.h"
#include "server/message.h"
#include "tests/localserver.h"

#include <gtest/gtest.h>

static constexpr int64_t START = 1'700'000'000'000, HOUR = 3'600'000;

static int64_t feedback(const Value& reply) {
    return reply["feedback"].num();
}

class Server : public testing::Test {
public:
    Server() { setWallTime(START); }
    int at(int location) { return server.player().at(location)->id; }

    LocalServer server;
};

TEST_F(Server, ABuildingRisesInItsTimeAtItsCost) {
    auto& player = server.player();
    int castle = at(1);
    Costs costs = config::tempBuilding[400000].costs(13);
    int64_t wood = player.wood;
    player.workers[1].workEndTime = player.workers[2].workEndTime = START + 1;
    EXPECT_EQ(feedback(server.ask("Building_Upgrade", {{"id", castle}})), -7905) << "all builders are busy";
    EXPECT_EQ(player.wood, wood) << "a refusal costs nothing";
    player.workers[1].workEndTime = 0;

    Value reply = server.ask("Building_Upgrade", {{"id", castle}});
    ASSERT_EQ(feedback(reply), 1000);
    EXPECT_EQ(reply["wood"].num(), wood - costs.wood);
    EXPECT_EQ(reply["building"]["status"].num(), 1);
    EXPECT_EQ(reply["worker"]["buildingCode"].num(), 400000);
    int64_t end = reply["building"]["endUpgradeTime"].num();
    EXPECT_EQ(reply["worker"]["workEndTime"].num(), end);

    EXPECT_EQ(feedback(server.ask("Building_Upgrade_Complete", {{"id", castle}})), -2103);
    setWallTime(end - 600'000);  // VIP 4 ends what has some minutes left
    reply = server.ask("Building_Upgrade_Complete", {{"id", castle}});
    EXPECT_EQ(reply["building"]["level"].num(), 13);
    EXPECT_EQ(player.workers[1].workEndTime, 0);
}
