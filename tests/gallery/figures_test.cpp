// Who walks on the maps, in all directions; troops, squares and parades of them.
#include "gallery.h"
#include "ui/figures/ranks.h"
#include "world/airlift.h"
#include "world/monster.h"

// Figures stand on the page itself at points of their own, not in its column, since they walk and
// run from there.
class GalleryOfFigures : public Gallery {
protected:
    template <class T, class... Args>
    T& stand(Vec2 at, Args&&... args) {
        auto& figure = page.add<T>(std::forward<Args>(args)...);
        figure.setPosition(at);
        return figure;
    }
    // For groups that come ready made; the page takes them over.
    void stand(Vec2 at, std::unique_ptr<Node> group) { page.add(std::move(group)).setPosition(at); }
};

TEST_F(GalleryOfFigures, LookWhereTheyGo) {
    static constexpr const char* KINDS[] = {"infantry", "cavalry", "archer", "ballista", "anubis"};
    std::vector<Soldier*> soldiers;
    float y = 860;
    for (const char* kind : KINDS) {
        // Five kinds by eight directions, one after another, so soldiers[6] further down is the
        // infantry in direction 6. It plays walk2 with a scale of -1, the mirror image of
        // direction 2.
        for (int direction = 0; direction < 8; ++direction) {
            soldiers.push_back(&stand<Soldier>({50 + 77 * float(direction), y}, kind));
            soldiers.back()->playWalk(direction);
        }
        y -= 150;
    }
    for (int direction = 0; direction < 8; ++direction) {
        const float x = 50 + 77 * float(direction);
        stand<Figure>({x, 100}, "soldier/carriage.csb").play("", direction);
        stand<Figure>({x, 20}, "city/patrol2.csb").play("walk", direction);
    }
    client.wait(0.35);
    look("figures_walk");
    EXPECT_EQ(soldiers[6]->body().scale().x, -1) << "to the left: those to the right, mirrored";
    EXPECT_EQ(soldiers[6]->body().timeline().clip(), "walk2");
    auto& truck = stand<Figure>({}, "soldier/kache.csb");
    truck.play("run", 6);
    EXPECT_EQ(truck.body().timeline().clip(), "run6") << "it has pictures of its own";

    for (auto* soldier : soldiers) {
        // The division turns degrees into radians. Direction 0 gives 270 degrees, down the y axis,
        // and 2 gives 360, to the right, so each soldier aims at a point 70 away in the direction
        // it already faces.
        const float angle = (270 + 45 * float(soldier->direction())) / 57.29578f;
        soldier->playAttack(Vec2{std::cos(angle), std::sin(angle)} * 70, 0);
    }
    client.wait(0.75);
    look("figures_attack");
    for (auto* soldier : soldiers) soldier->playDeath(soldier->direction());
    client.wait(0.9);
    look("figures_death");
    client.wait(2);
    EXPECT_EQ(soldiers[0]->body().opacity(), 0);
}

TEST_F(GalleryOfFigures, RunAtTheirTargetAndShoot) {
    const Vec2 target{500, 400};
    auto& archer = stand<Soldier>({100, 400}, "archer");
    auto& engine = stand<Soldier>({100, 300}, "ballista");
    // Only the archer gets true as the last argument, and at the end it has faded away while the
    // ballista is still fully visible.
    for (auto* soldier : {&archer, &engine}) {
        soldier->playWalk(2);
        soldier->runToAttack(target, 1, soldier == &archer);
    }
    client.wait(1);
    archer.setPaused(true);
    const Vec2 halt = archer.position();
    client.wait(1);
    EXPECT_EQ(archer.position(), halt);
    archer.setPaused(false);
    client.wait(3);
    // Both stop short of the target: the archer starts 400 away and halts at about 150, the
    // ballista halts at about 240.
    EXPECT_NEAR((archer.position() - target).length(), 150, 11);
    EXPECT_NEAR((engine.position() - target).length(), 240, 11);
    // The stone may be there only for a moment, so the test waits for it and not for a fixed time.
    client.waitFor([&] { return engine.seek<Node>("stone") != nullptr; });
    look("figures_shoot");
    client.waitFor([&] { return archer.body().opacity() == 0; });
    EXPECT_EQ(engine.body().opacity(), 255);
}

TEST_F(GalleryOfFigures, BombardInTheOtherEdition) {
    auto& rider = stand<Soldier>({200, 300}, "cavalry");
    bombard(rider, {320, 300}, false);
    float y = 400;
    for (const char* kind : {"infantry", "archer", "ballista"})
        bombard(stand<Soldier>({60, y += 80}, kind), {320, 600}, true);
    client.waitFor([&] { return page.seek("burst") != nullptr; });
    client.wait(2.1);
    look("figures_bombard");
    // The order of the two waits matters: the rider starts at 200, has to be seen beyond 780
    // first, and only then below 10.
    client.waitFor([&] { return rider.position().x > 780; });
    client.waitFor([&] { return rider.position().x < 10; });
    client.wait(6);
    EXPECT_FALSE(page.seek("burst")) << "the others have fallen";
}

TEST_F(GalleryOfFigures, MarchInRanks) {
    const Ranks ranks = ranksOf(Value::parse(R"({"42300001":9000,"42300002":3000,"42500001":500,"41600001":50})"));
    // ASSERT stops the test here if there are too few places, since the lines below read up to
    // place 8. Four stand in a rank: place 7 ends the second at x -40, place 8 begins the third at
    // -80, and 12 places make a length of 3.
    ASSERT_EQ(ranks.places.size(), 12u) << "two ranks of those who are many; traps stay at home";
    EXPECT_EQ(ranks.places[0].at, (Vec2{0, -45}));
    EXPECT_EQ(ranks.places[7].at, (Vec2{-40, 45}));
    EXPECT_EQ(ranks.places[8].at, (Vec2{-80, -45}));
    EXPECT_EQ(ranks.length, 3);
}

TEST_F(GalleryOfFigures, StandTogether) {
    auto& line = stand<Army>({100, 860}, "infantry", 4, true);
    EXPECT_EQ(line.children()[0]->position().x, -30);
    line.playAttack(0);
    float x = 60;
    for (auto& [kind, count] : std::initializer_list<std::pair<const char*, int>>{
             {"infantry", 10}, {"cavalry", 6}, {"archer", 3}, {"ballista", 3}}) {
        // Directions 1 and 5 are opposite, so each kind is seen from two sides.
        stand<Army>({x, 720}, kind, count).playWalk(1);
        stand<Army>({x + 40, 560}, kind, count).playWalk(5);
        x += 150;
    }
    stand({60, 440}, makeSquare("archer", 10, 3, 4));
    stand({300, 440}, makePatrol({.angle = 27}));
    stand({120, 120}, makeParade({24, 16, 12, 2}, 3, 3));
    stand({400, 120}, makeParade({24, 8, 0, 1}, 2, 1));
    client.wait(0.6);
    look("figures_troops");
}

TEST_F(GalleryOfFigures, MonstersFaceTheirEnemy) {
    auto& wolves = stand<Monster>({150, 700}, 10000301);
    auto& pumpkin = stand<Monster>({450, 700}, 20000002);
    wolves.playStand();
    pumpkin.playStand();
    pumpkin.playAttack({50, 0});
    wolves.playAttack({50, 0});
    // The same vector turns the wolves over but not the pumpkin, whose scale stays positive at
    // 0.8.
    EXPECT_EQ(wolves.children()[0]->scale().x, -1);
    EXPECT_FLOAT_EQ(pumpkin.children()[0]->scale().x, 0.8f);
    client.wait(0.3);
    look("figures_monsters");
    pumpkin.playDeath();
    client.wait(2.6);
    EXPECT_EQ(pumpkin.children()[0]->opacity(), 0);
}
