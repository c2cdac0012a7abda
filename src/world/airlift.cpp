#include "world/airlift.h"

#include "engine/image.h"
#include "engine/layout.h"
#include "engine/timeline.h"
#include "model/exacttime.h"
#include "model/user.h"
#include "tables/text.h"
#include "ui/popups/toast.h"

constexpr float TURN = 57.29578f;

// Layouts that know five directions are mirrored for the other three.
static void play(Node& figure, const std::string& act, int direction, bool loops = true) {
    figure.setScale(direction > 4 ? -1 : 1, 1);
    figure.timeline().play(act + std::to_string(direction > 4 ? 8 - direction : direction), {.loop = loops});
}

std::unique_ptr<Node> makeTruck(int direction) {
    auto truck = Layout::loadNode("soldier/kache.csb");
    truck->timeline().play("run" + std::to_string(direction), {.loop = true});
    return truck;
}

std::unique_ptr<Node> makeSpy(int direction) {
    return std::make_unique<Image>(fmt::format("soldier/zhenchaji/zhenchaji{}.png", direction));
}

std::vector<AirSeat> seatsOf(const March& march, float degrees) {
    static const struct {
        const char* name;
        int code;
        float behind, radius;
        std::vector<float> turns;  // of each about a point behind them; half as many stand there below 10,000
    } KINDS[] = {{"infantry", 423, 150, 150, {0, 20, -30, 50, -60, 80}},
                 {"archer", 425, 110, 110, {0, 15, -10, 25, -45, 60, -60, 75}},
                 {"ballista", 426, 70, 70, {0, -50}},
                 {"cavalry", 424, 60, 60, {-45, 45, -135, 135}}};
    constexpr int64_t MANY = 10000;

    const Value army = Value::parse(march.army);
    const float back = degrees + 180;
    auto way = [](float angle) { return Vec2{std::cos(angle / TURN), std::sin(angle / TURN)}; };
    std::vector<AirSeat> seats;
    for (auto& [name, family, behind, radius, turns] : KINDS) {
        int64_t count = 0;
        for (auto [code, num] : army.members())
            if (toNumber(code) / 100000 == family) count += num.num();
        if (count <= 0 || (march.state == "back" && family != 424)) continue;
        for (size_t i = 0; i < turns.size() / (count < MANY ? 2 : 1); ++i)
            seats.push_back({name, way(back) * behind + way(back + turns[i]) * radius});
    }
    return seats;
}

void addBalloon(MarchTroops& troops, const std::vector<Soldier*>& soldiers, const March& march, int direction) {
    constexpr int ABOVE_ALL = 1100;
    auto made = Layout::loadNode("soldier/transport_plane.csb");
    Node& balloon = *made;
    balloon.setName("balloon");
    balloon.setPosition(0, -120);
    troops.add(std::move(made), ABOVE_ALL);
    play(balloon, "run", direction);
    if (march.state == "back") return;

    std::vector<Soldier*> riding;
    for (Soldier* soldier : soldiers)
        if (!soldier->isMounted()) riding.push_back(soldier);
    for (Soldier* soldier : riding) soldier->setOpacity(0);

    constexpr double LANDING = 1, STAY = 1, RISE = 0.5;
    const float angle = float(direction - 2) * 45 / TURN;
    const Vec2 away = Vec2{std::cos(angle), std::sin(angle)} * 640;
    balloon.run(sequence(delay(std::max(0., double(march.endTime) - exactTime() - LANDING)),
                         call([&balloon, direction] { play(balloon, "jiangluo", direction, false); }), delay(LANDING),
                         call([riding, isOwn = march.isMySelf] {
                             for (Soldier* soldier : riding) soldier->run(fadeIn(STAY));
                             if (isOwn) Toast::showFormat(text(105673) + "\n" + text(105674, proxy::userProxy.name));
                         }),
                         delay(STAY), call([&balloon, direction] { play(balloon, "qifei", direction, false); }),
                         delay(RISE), together(moveBy(2, away), sequence(delay(1), fadeOut(1))), removeSelf()));
}
