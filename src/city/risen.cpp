/*
 * Tells what a building has earned its lord, in two stages: a sign with level, experience and
 * power pops up over the roof, and when it has faded, sparks fly from there to the counters in the
 * header. The gains are first worked out from the totals before and after a reply. A new or risen
 * building also stretches itself amid rays and sparks while its sign appears. The last sign is
 * remembered weakly, so others can ask whether it still stands.
 */
#include "city/risen.h"

#include "city/cityview.h"
#include "engine/image.h"
#include "engine/layout.h"
#include "engine/particles.h"
#include "engine/sound.h"
#include "engine/timeline.h"
#include "model/user.h"
#include "tables/lord.h"
#include "ui/form.h"
#include "ui/format.h"

Brought broughtBy(const Value& exp, int64_t expBefore, const Value& power, int64_t powerBefore) {
    Brought brought{.power = power.num(powerBefore) - powerBefore};
    if (!exp) return brought;
    brought.exp = exp.num() - expBefore;
    // The total starts again from 0 with a level, so the plain difference is negative. With 950
    // before, 30 now and 1000 in the table's row, it is 30 - 950 + 1000 = 80.
    if (brought.exp < 0)  // the lord has begun a new level
        brought.exp += config::tempLordExp[proxy::userProxy.getUserLevel() - 1].exp;
    return brought;
}

static Vec2 roofOf(City& city, int site) {
    const BuildingNode* node = city.building(site);
    const bool isLarge = node && node->code == building::castle;
    return City::spot(site) + Vec2{0, isLarge ? 290.f : 190.f};
}

static void fly(City& city, int site, std::string_view sparks, std::string_view trail, std::string_view counter) {
    Scene* scene = director().running();
    Node* home = scene ? scene->seek(counter) : nullptr;
    // Without a counter in view there is nowhere to fly to, and the sparks are left out.
    if (!home || !home->shownInTree()) return;
    auto& flight = scene->add<Node>();
    for (int i = 1; i <= 5; ++i) flight.add<Particles>(fmt::format("particle/Collection_{}_{}.plist", sparks, i));
    for (int i = 1; i <= 3; ++i) flight.add<Particles>(fmt::format("particle/Collection_{}_{}.plist", trail, i));
    // The flight belongs to the scene and not to the map, so both its ends are reckoned in window
    // coordinates.
    flight.setPosition(city.buildBgr.toWindow(roofOf(city, site)));
    const Vec2 to = home->toWindow({home->size().width / 2, home->size().height / 2});
    flight.run(sequence(eased(ease::in(1.6f), moveTo(0.7, to)), removeSelf()));
}

void sendPower(City& city, int site) { fly(city, site, "fig", "expH", "txt_power"); }

// Weak, because the sign removes itself at the end of its sequence.
static Weak<Node> told;
bool isRiseShown() { return told && told->awake(); }

// `level` 0: it has none to tell.
static void tell(City& city, int site, int level, const Brought& brought) {
    constexpr double STAYS = 1.5;
    auto& sign = city.tipBgr.add(Layout::loadNode("layout/Risen.csb"));
    setTexts(sign, {{"txt_level", levelText(level)}, {"txt_exp", signedText(brought.exp)},
                       {"txt_power", signedText(brought.power)}});
    told = &sign;
    // The layout holds all the parts, and those with nothing to say are taken out.
    if (!level) sign.find("ribbon").remove();
    if (brought.exp <= 0) sign.find("exp").remove();
    if (brought.power <= 0) sign.find("power").remove();
    sign.setPosition(roofOf(city, site));
    // Undoes the map's zoom: at a zoom of 2 the sign is scaled to 0.5. It is reckoned once, when
    // the sign is made.
    const float size = 1 / city.view.zoom();  // as large from wherever the player looks
    sign.setScale(0);
    // With a level to tell, the sign waits a quarter of a second, so that the building begins to
    // stretch first. The sparks start only after the sign has faded.
    sign.run(sequence(delay(level ? 0.25 : 0), eased(ease::backOut, scaleTo(0.3, size)), delay(STAYS),
        together(fadeOut(0.25), moveBy(0.25, {0, 40})), call([&city, site, brought] {
            if (brought.exp > 0) fly(city, site, "exp", "expF", "progress_exp");
            if (brought.power > 0) sendPower(city, site);
        }),
        removeSelf()));
}

void showBrought(City& city, int site, const Brought& brought) {
    // A reply that brought neither leaves no empty sign behind.
    if (brought.exp > 0 || brought.power > 0) tell(city, site, 0, brought);
}

void celebrateLevel(City& city, int site, const Brought& brought) {
    BuildingNode* building = city.building(site);
    if (!building) return;
    Audio::playEffect("sound47");
    const float size = building->code == building::castle ? 2 : 1;

    // It draws itself up, in rays of light that come from behind.
    building->body().run(
        sequence(scaleTo(0.1, 1.05f, 0.88f), scaleTo(0.13, 0.95f, 1.12f), eased(ease::backOut, scaleTo(0.3, 1, 1))));
    auto& rays = building->add(std::make_unique<Image>("forge/rays.png"), -1);
    rays.setPosition(0, 60 * size);
    rays.setScale(0.1f);
    static_cast<Image&>(rays).setBlend(Blend::Add);
    rays.setTint({255, 214, 120, 255});
    // Runs beside the sequence below, and its 2.4 seconds outlast the 0.4 + 1.2 + 0.6 = 2.2 of
    // that one, so the rays turn until they are removed.
    rays.run(rotateBy(2.4, 60));
    rays.run(sequence(eased(ease::out(2), scaleTo(0.4, size)), delay(1.2), fadeOut(0.6), removeSelf()));

    Node& sparks = building->add(Layout::loadNode("city/Upgrade_effects.csb"));
    sparks.setScale(size);
    sparks.timeline().play(0, 60, {.ended = [&sparks] { sparks.remove(); }});
    // Without a record the level is 0, and the sign comes without its ribbon.
    const auto* record = proxy::buildingProxy.getBuilding(site);
    tell(city, site, record ? record->level : 0, brought);
}
