/*
 * Compares the realm's lords, sites and alliances with what the server tells a player about them,
 * and checks that a refused request undoes its changes.
 */
#include "server/realm.h"

#include "localserver.h"
#include "server/message.h"
#include "server/world/land.h"

#include <gtest/gtest.h>

using namespace server;

TEST(Realm, LordsHaveRoomForTheirCastlesAndAreTheSameEverywhere) {
    LocalServer local;
    server::Player& player = local.player();
    for (auto& [uid, lord] : realm().lords) {
        const auto there = objectAt(player, lord.x, lord.y);
        // Stops here if nothing stands there, as the next line looks into the object.
        ASSERT_TRUE(there) << lord.name;
        EXPECT_EQ(there->uid, uid) << lord.name << " has lost his castle";
        EXPECT_EQ(local.ask("Lord_Info", {{"otherUid", uid}})["name"].text(), lord.name);
    }
    for (auto& [id, site] : realm().sites)
        for (int dx : {0, 1})
            for (int dy : {0, 1}) {
                const auto there = objectAt(player, site.x + dx, site.y + dy);
                // A site is marked on its own tile alone; the three beside it must carry no
                // alliance.
                EXPECT_EQ(there ? there->guildId : 0, dx || dy ? 0 : site.alliance) << "site " << id;
            }
}

TEST(Realm, ARefusalLeavesAlliancesAsTheyWere) {
    // Changes the members first and refuses afterwards, so the player is back only if the change
    // is undone. It is static because messages are found by name later on.
    static const Message half("Leave_Half", [](server::Player& player, const Value&) -> Value {
        allianceOf(player.uid)->members.erase(player.uid);
        throw Refused{Refusal::Locked, {}};
    });
    LocalServer local;
    const int before = allianceIdOf(local.player().uid);
    local.answer("Leave_Half", {});
    EXPECT_EQ(allianceIdOf("1000001"), before);
    // If he had no alliance to begin with, the comparison above would prove nothing.
    EXPECT_NE(before, 0);
}
