// What areas of the local server keep of a player, and what happens when one of them fails.
#include "server/message.h"
#include "tests/localserver.h"

#include <gtest/gtest.h>

namespace {
struct Garden {
    int roses = 0;
    std::map<int, std::string> names;
    FIELDS(roses, names)
};
const server::Part<Garden> gardenOf("testGarden");

bool isBroken = false;
int beats = 0;
// Beats stay registered for the whole test program, so this one throws only while isBroken is set,
// and the test clears it right after the pass.
const server::Beat broken([](server::Player&) -> bool {
    if (isBroken) throw std::runtime_error("A test's beat fails");
    return false;
});
const server::Beat next([](server::Player&) { return ++beats < 0; });
}  // namespace

TEST(Parts, ChangeInPlaceAndOutliveTheFile) {
    server::Player player;
    fill(player.more, {{"testGarden", {{"roses", 2}, {"names", {{"7", "Maud"}}}}}, {"ofNoArea", 5}});
    ++gardenOf(player).roses;
    // Copied after the garden was first used, so the copy has to take along the garden already
    // read, with its 2 + 1 roses, and not share it.
    const server::Player before = player;
    gardenOf(player).names[8] = "Hugh";
    EXPECT_FALSE(gardenOf(before).names.contains(8)) << "a copy is one of its own: refused requests go back to it";

    const Value saved = server::toValue(player);
    EXPECT_EQ(saved["more"]["ofNoArea"].num(), 5) << "what nobody has asked for stays";
    const auto again = read<server::Player>(Value::parse(saved.json()));
    EXPECT_EQ(gardenOf(again).roses, 3);
    EXPECT_EQ(gardenOf(again).names.at(8), "Hugh");
}

TEST(Parts, OneBeatThatFailsStopsNoOther) {
    LocalServer server;
    isBroken = true;
    beats = 0;
    // The exception must stay inside pass, and the counting beat must still run exactly once.
    server::Beat::pass(server.player());
    isBroken = false;
    EXPECT_EQ(beats, 1);
}
