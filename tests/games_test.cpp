// The games that the world map hides, played by a finger.
#include "games/catboard.h"
#include "tests/client.h"
#include "ui/doors/world.h"

namespace {
class Games : public testing::Test {
protected:
    // With a fixed seed, whatever the games draw from std::rand comes out the same in each run.
    Games() { std::srand(1); }

    void open(const ScreenDoor<>& game) {
        // A plain scene goes in first, so that the game is pushed on top of one.
        client.show<SceneBase>();
        game.push();
        client.wait();
    }
    // Finds the nodes beside land, in the order of their parent's children. The pointers don't
    // keep a node alive, so callers ask again after waiting.
    std::vector<Node*> all(std::string_view name) {
        std::vector<Node*> found;
        for (auto& node : client.find("land").parent()->children())
            if (node->name() == name) found.push_back(node.get());
        return found;
    }
    // Each frame counts.
    void hold(int frames) {
        constexpr Vec2 SKY{320, 700};
        director().press(1, SKY);
        for (int i = 0; i < frames; ++i) client.wait();
        director().release(1, SKY);
    }
    std::string score() { return client.find("txt_score").shownText(); }

    Client client;
};
}  // namespace

TEST(CatBoard, FindsTheWayOut) {
    CatBoard board;
    EXPECT_EQ(CatBoard::cellAt({320, 31}), std::nullopt);
    EXPECT_EQ(CatBoard::cellAt({320, 48}), (CatCell{5, 1}));
    EXPECT_EQ(CatBoard::cellAt({320, 112}), (CatCell{5, 2}));
    EXPECT_EQ(CatBoard::cellAt({320, 624}), std::nullopt);
    // Going from a cell to its place and back must give the same cell, right across the row.
    for (int column = 1; column <= CatBoard::SIZE; ++column)
        EXPECT_EQ(CatBoard::cellAt(CatBoard::placeOf({column, 4})), (CatCell{column, 4}));

    EXPECT_EQ(board.wayOut({2, 5}).value_or(CatCell{}).column, 1);
    const CatCell cat{5, 5};
    // A ring with one gap, two steps away.
    for (CatCell wall : {CatCell{4, 3}, {5, 3}, {6, 3}, {3, 4}, {6, 4}, {3, 5}, {7, 5}, {3, 6}, {6, 6}, {4, 7}, {6, 7}})
        board.block(wall);
    auto step = board.wayOut(cat);
    ASSERT_TRUE(step);
    // This was the only gap. The cat now has no way out, though its six neighbours are still free.
    board.block({5, 7});
    EXPECT_FALSE(board.wayOut(cat)) << "it walks on inside";
    EXPECT_EQ(board.freeNeighbours(cat).size(), 6u);
    for (CatCell near : board.freeNeighbours(cat)) board.block(near);
    EXPECT_TRUE(board.freeNeighbours(cat).empty());
}

TEST_F(Games, TheCatGetsAwayFromWhoDoesntWatchIt) {
    open(cls::SceneCat);
    Node& cat = client.find("cat");
    const Vec2 middle = cat.position();
    robot::tap(middle);
    EXPECT_EQ(cat.position(), middle) << "its own cell can't be taken";
    client.wait(1);
    EXPECT_TRUE(client.sees(text(6540004)));
    client.wait(1);
    EXPECT_TRUE(client.sees(text(6540003)));

    // Walls along row 9 alone don't hold the cat, so it gets out during these taps. The wait
    // leaves it time to move before the next one.
    for (int column = 1; column <= 9 && !robot::find("btn_end"); ++column) {
        robot::tap(CatBoard::placeOf({column, 9}));
        client.wait(1.1);
    }
    EXPECT_TRUE(client.sees(text(6540006)));
    Scene* lost = director().running();
    client.tap("btn_end");
    client.wait();
    EXPECT_TRUE(director().running() && director().running() != lost);
    EXPECT_EQ(client.find("cat").position(), middle);
}

TEST_F(Games, AStickMustEndOnTheNextPillar) {
    open(cls::SceneRat);
    // The way from the walker to the near edge of the next pillar. The stick grows by one unit a
    // frame, so this is also the number of frames to hold.
    auto gap = [&] { return int(all("pillar")[1]->position().x - all("walker")[0]->position().x); };
    client.tap("score");
    EXPECT_TRUE(client.sees(text(6540007))) << "nobody leaves with so few points";

    hold(gap());  // just reaches it
    client.wait(2.1);
    // A press while the pillars move must not grow a stick, or the short one would end the game
    // before the point is counted.
    hold(5);
    EXPECT_EQ(score(), "0") << "the next pillar is still on its way";
    client.wait(1.1);
    EXPECT_EQ(score(), "1");
    ASSERT_EQ(all("pillar").size(), 2u);

    // One unit beyond the far edge of the pillar.
    hold(gap() + int(all("pillar")[1]->size().width) + 1);
    client.wait(4);
    EXPECT_EQ(score(), "1");
    EXPECT_TRUE(robot::find("btn_end")) << "one too long";
}

TEST_F(Games, ACannonHitsWhatItAimsAt) {
    open(cls::SceneShoot);
    hold(3);
    EXPECT_FALSE(robot::find("shot")) << "there is nothing to aim at yet";
    for (int points = 1; points <= 3; ++points) {
        client.wait(4);
        const Vec2 way = all("ball")[0]->position() - Vec2{70 + 17, 125};  // its near side
        // The factor 57.3 turns radians into degrees, and the barrel rises one degree a frame: a
        // ball at 45 degrees takes 45 frames.
        hold(int(std::lround(std::atan2(way.y, way.x) * 57.3)));
        client.wait(2);
        EXPECT_EQ(score(), std::to_string(points));
    }
    client.wait(4);
    hold(100);  // it fires by itself when it stands upright
    // Upright is reached after about 90 of the 100 frames, and the finger still down after that
    // must not fire again.
    EXPECT_EQ(all("shot").size(), 1u);
    client.wait(4);
    EXPECT_TRUE(robot::find("btn_end"));
    EXPECT_EQ(score(), "3");
}
