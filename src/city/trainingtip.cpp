// Reminds the lord of halls that train no one, one of them at a time.
#include "city/parts.h"
#include "engine/timer.h"
#include "hud/hud.h"
#include "model/guide.h"
#include "tables/text.h"
#include "ui/popups/tip.h"

using proxy::buildingProxy;

// Picks a random hall among the idle ones and lets a tooltip grow on it, at the start and then
// every 15 seconds. It keeps quiet while the player is led or the city points at something.
static void remind(const City& city) {
    if (proxy::guideProxy.isLed() || city.isPointing()) return;
    std::vector<BuildingNode*> idle;
    for (auto& [site, record] : buildingProxy.getBuildings())
        if (BuildingProxy::isArmsBuilding(record.code) && record.status == building::idle)
            if (auto* hall = city.building(site)) idle.push_back(hall);
    if (idle.empty()) return;
    // The check for an empty list must come first, as the remainder by zero is undefined.
    auto& hall = *idle[size_t(std::rand()) % idle.size()];
    if (hall.child(TIP_TAG)) return;
    Node& tip = hall.add(std::make_unique<Tooltip>(text(4302002), 160, Tooltip::Below), 1, TIP_TAG);
    tip.setPosition(0, 120);
    tip.setScale(0);
    hush(tip);
    // Gone after 6 seconds, well before the next reminder.
    tip.run(sequence(scaleTo(0.5, 1), delay(5), scaleTo(0.5, 0), removeSelf()));
}

void addTrainingTip(City& city) {
    remind(city);
    every(&city, 15, [&city] { remind(city); });
}
