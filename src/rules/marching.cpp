/*
 * Computes how far and how long troops march and how many may go. Time depends on the slowest
 * soldiers and on the kind of way, as each kind brings in further speed bonuses. The limits for
 * marches, rallies and allied troops start from the level of a building and add the lord's
 * bonuses.
 */
#include "rules/marching.h"

#include "tables/bonuses.h"
#include "tables/buildings.h"
#include "tables/city.h"

// Measures from half a tile past the start's coordinates to the middle of a target that is size
// tiles wide. With size 2, from (0, 0) to (3, 4) it is 5.
double marching::tilesBetween(int fromX, int fromY, int toX, int toY, int size) {
    const double middle = size / 2.0 - 0.5;
    return std::hypot(toX + middle - fromX - 0.5, toY + middle - fromY - 0.5);
}

constexpr double TILE = 60;  // seconds, at speed 1

double marching::seconds(const Way& way, const ArmsCounts& army, const Buff& buff) {
    // An army without soldiers marches at 100, which is also the highest speed that counts.
    int slowest = 100;
    for (auto& [code, count] : army)
        if (count > 0) slowest = std::min(slowest, config::tempArms[code].speed);
    double factor = 1 + buff(buff::marchSpeed) + buff(buff::troopSpeed);
    if (way.isHunt) factor += buff(buff::huntingSpeed) + buff(buff::speedAgainstMonsters);
    if (way.isReinforcement) factor += buff(buff::reinforcementSpeed);
    if (way.isRally) factor += buff(buff::rallySpeed);
    if (way.isToAlly) factor += buff(buff::speedToAllies);
    // 10 tiles at speed 10 with a factor of 1.2 take 600 / 12 = 50 seconds, on a hunt 25. The
    // lower limits keep the divisor above zero.
    return way.tiles * TILE / (std::max(slowest, 1) * std::max(0.1, factor)) / (way.isHunt ? 2 : 1);
}

double marching::scoutSeconds(double tiles) {
    constexpr int SPEED = 30;
    return tiles * TILE / SPEED;
}

int marching::atATime(int usual, const Buff& buff) { return usual + int(buff(buff::extraMarches)); }

// The lord's troops are added before his share multiplies, the leader's after it: (1000 + 200) *
// 1.1 + 500 = 1820. Pass the lord's bonuses without the leader's joined in, or his troops count
// twice.
int64_t marching::room(int square, const Buff& lord, const Buffs& leader) {
    constexpr int WITHOUT_SQUARE = 1000;
    const int usual = square ? config::tempBuilding[building::square].codeFigure(square) : WITHOUT_SQUARE;
    const double own = leader.of(buff::marchTroops);
    return int64_t((usual + lord(buff::marchTroops)) * (1 + lord(buff::marchShare)) + 1e-6) + int64_t(own);
}

int64_t marching::rallyRoom(int warHall, const Buff& buff) {
    return config::tempBuilding[building::warHall].figure(warHall, 2) + int64_t(buff(buff::rallyTroops));
}

int64_t marching::alliedRoom(int embassy, const Buff& buff) {
    // Without an embassy there is no room, whatever the bonus.
    if (!embassy) return 0;
    return config::tempBuilding[building::embassy].codeFigure(embassy, 3) + int64_t(buff(buff::alliedPlaces));
}
