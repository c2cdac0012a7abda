/*
 * Makes the figures of marches and moves them by chains of timed actions. seatsOf only computes
 * where soldiers stand; addBalloon hides those on foot and shows them again after its landing.
 * bombard turns the enemy's position into an aim relative to the soldier and calls fire from
 * within the soldier's own chain, so that stopping his actions also ends his shooting.
 */
#include "world/airlift.h"

#include "engine/image.h"
#include "engine/layout.h"
#include "engine/timer.h"
#include "model/exacttime.h"
#include "model/guide.h"

// Degrees in a radian: angles are divided by it before cos and sin, and the result of atan2 is
// multiplied by it.
constexpr float TURN = 57.29578f;

std::unique_ptr<Node> makeTruck(int direction) {
    auto truck = std::make_unique<Figure>("soldier/kache.csb");
    truck->play("run", direction);
    return truck;
}

static bool isFirstMarch() { return proxy::guideProxy.getStep() == Guide::NEWBEE_ANIMATION; }

std::unique_ptr<Node> makeSpy(int direction) {
    if (isFirstMarch()) {
        auto balloon = std::make_unique<Figure>("soldier/transport_plane.csb");
        balloon->play("run", direction);
        return balloon;
    }
    auto rider = std::make_unique<Image>(fmt::format("soldier/zhenchaji/zhenchaji{}.png", direction));
    rider->setAnchor({0.5f, 0.2f});
    return rider;
}

// A seat is a point straight behind the middle plus a radius turned about that point. For the
// second kind with degrees 0, the point is (-60, 0), and the turn of -45 adds about (-42, 42),
// which gives (-102, 42).
std::vector<AirSeat> seatsOf(const March& march, float degrees) {
    static const struct {
        float behind, radius;
        std::vector<float> turns;  // of each about a point behind them; half as many stand there below 10,000
    } SEATS[] = {{150, 150, {0, 20, -30, 50, -60, 80}}, {60, 60, {-45, 45, -135, 135}},
        {110, 110, {0, 15, -10, 25, -45, 60, -60, 75}}, {70, 70, {0, -50}}};
    constexpr int64_t MANY = 10000;

    const KindCounts counts = countKinds(Value::parse(march.army));
    const float back = degrees + 180;
    auto way = [](float angle) { return Vec2{std::cos(angle / TURN), std::sin(angle / TURN)}; };
    std::vector<AirSeat> seats;
    for (size_t kind = 0; kind < counts.size(); ++kind) {
        // The row is copied, so the swap below leaves the static table as it is. The rows must
        // keep the order of countKinds and SOLDIER_KINDS, as one index serves all three.
        auto [behind, radius, turns] = SEATS[kind];
        // Below MANY only the first three turns are used: an odd id makes them 0, 20, 50 instead
        // of 0, 20, -30.
        if (kind == 0 && march.id % 2) std::swap(turns[2], turns[3]);  // they don't all look alike
        const char* name = SOLDIER_KINDS[kind].name;
        if (counts[kind] <= 0 || (march.state == "back" && name != std::string_view("cavalry"))) continue;
        for (size_t i = 0; i < turns.size() / (counts[kind] < MANY ? 2 : 1); ++i)
            seats.push_back({name, way(back) * behind + way(back + turns[i]) * radius});
    }
    return seats;
}

void addBalloon(MarchTroops& troops, const std::vector<Soldier*>& soldiers, const March& march, int direction) {
    constexpr int ABOVE_ALL = 1100;
    auto made = std::make_unique<Figure>("soldier/transport_plane.csb");
    Figure& balloon = *made;
    balloon.setName("balloon");
    balloon.setPosition(0, -120);
    troops.add(std::move(made), ABOVE_ALL);
    balloon.play("run", direction);
    // On the way home the balloon just flies along; the soldiers' opacity isn't touched.
    if (march.state == "back") return;

    constexpr double LANDING = 1, STAY = 1, RISE = 0.5, FLIGHT = 2;
    // Directions go in steps of 45 degrees, and 2 points right: 2 gives (1, 0) and 4 gives (0, 1).
    const float angle = float(direction - 2) * 45 / TURN;
    const Vec2 away{std::cos(angle), std::sin(angle)};
    auto fly = [&balloon, direction](const char* act, bool turnsBack = false) {
        return call([=, &balloon] { balloon.play(act, turnsBack ? (direction + 4) % 8 : direction); });
    };
    // After the landing it flies off 640, fades, waits, then comes back the opposite way for 700
    // and is removed. The chain is built first because both ways below need it.
    Action leave = sequence(fly("run"), moveBy(FLIGHT, away * 640), fadeOut(1), call([&balloon] {
        if (isFirstMarch()) balloon.remove();  // the tutorial goes on below
    }),
        delay(2), fly("run", true), fadeIn(0), moveBy(FLIGHT, away * -700), removeSelf());
    // The landing ends at endTime: 10 seconds before it, the balloon waits 9 and takes 1 to come
    // down. If that start has passed, the return below comes before anyone is hidden, so the
    // soldiers stay visible.
    const double left = double(march.endTime) - exactTime() - LANDING;
    if (left <= 0) return void(balloon.run(std::move(leave)));  // they are out

    std::vector<Soldier*> riding;
    for (Soldier* soldier : soldiers)
        if (!soldier->isMounted()) riding.push_back(soldier);
    for (Soldier* soldier : riding) soldier->setOpacity(0);
    // The callback holds its own copy of the list, which is local here, but the soldiers it points
    // to must live until the landing.
    balloon.run(sequence(delay(left), fly("jiangluo"), delay(LANDING), call([riding] {
        for (Soldier* soldier : riding) soldier->run(fadeIn(STAY));
    }),
        delay(STAY), fly("qifei"), delay(RISE), std::move(leave)));
}

// --- Their fight

struct Volley {
    const char* picture;  // null: the shot is too fast to be seen
    float size;
    int shots;
    float burst;  // how large
};
// The kinds don't match the picture paths by name: infantry gets the five stones, ballista the
// unseen shot and other kinds an arrow. The result refers to static data, so fire may keep the
// reference.
static const Volley& volleyOf(std::string_view kind) {
    static constexpr Volley STONES{"soldier/ballista/stone.png", 0.4f, 5, 0.5f},
        ARROW{"soldier/archer/arrow.png", 1, 1, 0.5f}, FIRE{nullptr, 1, 1, 1};
    return kind == "infantry" ? STONES : kind == "ballista" ? FIRE : ARROW;
}

// enemy is relative to the soldier, and so are the shots, which are his children. The burst
// belongs to his parent instead; its place is fixed now, before he can move on.
static void fire(Soldier& soldier, Vec2 enemy) {
    constexpr double FLIGHT = 0.3, GAP = 0.05;
    auto burst = [at = soldier.position() + enemy, &group = *soldier.parent()](float size) {
        constexpr int ABOVE_ALL = 1050;
        Node& burst = group.add(Layout::loadNode("soldier/burst.csb"), ABOVE_ALL);
        burst.setName("burst");
        burst.setPosition(at);
        burst.setScale(size);
        burst.timeline().play("attack0", {.ended = [&burst] { burst.remove(); }});
    };
    const Volley& volley = volleyOf(soldier.type());
    soldier.play("attack", directionOf(enemy), {});
    for (int i = 0; i < volley.shots; ++i) {
        auto& shot = soldier.add<Node>();
        if (volley.picture) shot.add<Image>(volley.picture).setScale(volley.size);
        shot.setPosition(0, 40);
        // The shot starts 40 above the soldier's origin, so the angle is taken from there: an
        // enemy at (100, 40) gives 0.
        shot.setRotation(-std::atan2(enemy.y - 40, enemy.x) * TURN);
        shot.setVisible(false);
        shot.run(sequence(delay(i * GAP), show(), moveTo(FLIGHT, enemy), call([burst, i, size = volley.burst] {
            // Only the first shot of a volley makes a burst, so five stones don't pile up five of
            // them.
            if (!i) burst(size);
        }),
            removeSelf()));
    }
}

void bombard(Soldier& soldier, Vec2 enemy, bool dies) {
    const Vec2 aim = enemy - soldier.position();
    auto shoot = [&soldier](Vec2 at) { return call([&soldier, at] { fire(soldier, at); }); };
    if (soldier.isMounted()) {
        constexpr float FAR = 600, TURNS = 200, SPEED = 155.56f;
        // The lower bound of 1 avoids a division by zero when soldier and enemy share a place.
        const Vec2 ahead = aim * (1 / std::max(aim.length(), 1.f));
        auto ride = [&soldier](Vec2 way) {
            return sequence(
                call([&soldier, way] { soldier.playWalk(directionOf(way)); }), moveBy(way.length() / SPEED, way));
        };
        // He rides 600 ahead and 200 back, so the second shot aims from 400 further on. The last
        // ride of 600 ends 200 behind his start. With both pauses this takes about 10 seconds.
        soldier.run(sequence(shoot(aim), delay(0.5), ride(ahead * FAR), ride(ahead * -TURNS),
            shoot(aim - ahead * (FAR - TURNS)), delay(0.5), ride(ahead * -FAR)));
    } else {
        constexpr double LOAD = 2;
        // A start delayed by 0 to 6 seconds keeps a group from firing in step.
        soldier.run(sequence(delay(std::rand() % 7), forever(sequence(shoot(aim), delay(LOAD)))));
    }
    if (dies)
        after(&soldier, 5 + std::rand() % 4, [&soldier] {
            // Ends the ride or the endless volleys first; otherwise their next step would play
            // over the death.
            soldier.stopActions();
            soldier.playDeath(soldier.direction());
        });
}
