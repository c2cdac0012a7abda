// Soldiers who have just been trained walk to the army's square.
#include "city/parts.h"
#include "engine/action.h"
#include "engine/notice.h"
#include "model/notices.h"
#include "model/state.h"
#include "tables/city.h"
#include "ui/figures/ranks.h"

// Builds one long sequence: for each leg a call that turns the army, then a move to the next step.
// All legs have the same speed, so 160 units take 2 seconds. The path must have at least one step,
// which moveToSquare checks.
static void follow(Army& army, const SoldierPathRow& way) {
    constexpr float SPEED = 80;
    auto place = [](auto& step) { return Vec2{float(step.x), float(step.y) + City::MARGIN}; };
    std::vector<Action> legs;
    for (size_t i = 1; i < way.path.size(); ++i) {
        auto &from = way.path[i - 1], &to = way.path[i];
        // The direction is that of the step where the leg begins.
        legs.push_back(call([&army, d = from.d] { army.playWalk(d); }));
        legs.push_back(moveTo((place(to) - place(from)).length() / SPEED, place(to)));
    }
    legs.push_back(call([&army] {
        army.remove();
        stateChanged();  // now they stand there
    }));
    army.setPosition(place(way.path.front()));
    army.run(sequence(std::move(legs)));
}

static void moveToSquare(City& city, int site, int trained) {
    using namespace building;
    static const std::map<int, const char*> kinds = {
        {barracks, "infantry"}, {stable, "cavalry"}, {archeryRange, "archer"}, {chariotWorkshop, "ballista"}};
    auto* building = city.building(site);
    auto* way = config::soldierMoveConfig.find(site);
    if (!building || !way || way->path.empty() || !kinds.contains(building->code)) return;
    const float size = building->code == chariotWorkshop ? 0.6f : 1;  // the road is narrow
    // The figures only hint at the number trained: 90 soldiers are 1 figure, 91 are 3, 300 are 6
    // and 301 are 10.
    const int count = trained <= 90 ? 1 : trained <= 180 ? 3 : trained <= 300 ? 6 : 10;
    auto recruits = std::make_unique<Army>(kinds.at(building->code), count, false, size);
    // The actions hold a reference to the army. It stays good below, since the move hands over the
    // pointer and leaves the object where it is.
    follow(*recruits, *way);
    city.buildBgr.add(std::move(recruits), site == 9 ? 3 : config::pitConfig[site].zorder + 6, RECRUITS);
}

void addRecruits(City& city) {
    listen(&city, notice::FINISH_TRAIN, [&city](const Value& data) {
        moveToSquare(city, int(data["location"].num()), int(data["trainingNum"].num()));
    });
}
