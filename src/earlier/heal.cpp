// The hospital of the other edition, over the city.
#include "army/healing.h"
#include "model/building.h"
#include "tables/city.h"
#include "ui/doors/army.h"
#include "ui/format.h"
#include "ui/screen.h"

namespace {
// Stands outside the class because the base constructor needs the title before any member exists.
std::string titleOf(int code) {
    return levelText(text(config::tempBuilding[code].name), proxy::buildingProxy.getLevel(code));
}

class SceneHeal : public ScreenLayer {
public:
    explicit SceneHeal(std::function<void()> begun)
        : ScreenLayer("layout/Scene_Hospital.csb", titleOf(building::hospital)),
          healing(layout, {std::move(begun), [this] { close(); }}, true) {
        proxy::healProxy.justHealed = false;
    }

private:
    // A member, because its second callback holds this screen and must not outlive it.
    Healing healing;
};
const bool opened = cls::SceneHeal.opens<SceneHeal>();
}  // namespace
