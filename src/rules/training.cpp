/*
 * Works out how many soldiers or traps fit in one order and how long the order takes. Room comes
 * from a base of 10, the tents and the buffs for the kind made. Time is the table's time for the
 * whole order divided by one plus a sum of speeds, gathered by type, level and hall, with the
 * tents' share added last.
 */
#include "rules/training.h"

#include "tables/bonuses.h"
#include "tables/buildings.h"
#include "tables/city.h"

// The buffs of the eight types of soldiers, those of type 1 first; traps have a pair of their own.
static int batch(const ArmsRow& arms, const Buff& buff) {
    // The codes stand in order of type, not of number: type 7 takes 8335 and type 8 takes 8334, so
    // sorting them would mix up the buffs.
    constexpr int CODES[] = {8329, 8328, 8330, 8331, 8332, 8333, 8335, 8334}, OTHERS = buff::trapBatch;
    const bool isSoldier = arms.armytype >= 1 && arms.armytype <= int(std::size(CODES));
    return int(buff(isSoldier ? CODES[arms.armytype - 1] : OTHERS));
}

static double typeSpeed(const ArmsRow& arms, const Buff& buff) {
    constexpr int CODES[] = {8338, 8337, 8339, 8340, 8341, 8342, 8343, 8344}, OTHERS = 8338;
    const bool isSoldier = arms.armytype >= 1 && arms.armytype <= int(std::size(CODES));
    return buff(isSoldier ? CODES[arms.armytype - 1] : OTHERS);
}

// Up to level 6 a family has one buff, then each level has its own, and one that all families share.
static double levelSpeed(const ArmsRow& arms, const Buff& buff) {
    constexpr int FIRST_OWN = 7, TOP = 10;
    // Families are a thousand codes apart, counted from the barracks as 0; traps share family 0.
    const int hall = arms.buildingCode,
              family = hall == building::trapWorkshop ? 0 : (hall - building::barracks) / 1000;
    if (arms.level < FIRST_OWN) return buff(buff::familyTraining + family);
    if (arms.level > TOP) return 0;
    // Each family holds four buffs here, for levels 7 to 10: level 8 of family 2 adds 1 to the
    // first code and 4 * 2 + 1 = 9 to the second.
    return buff(buff::levelTraining + arms.level - FIRST_OWN) +
           buff(buff::familyLevelTraining + 4 * family + arms.level - FIRST_OWN);
}

static double hallSpeed(int hall, const Buff& buff) {
    switch (hall) {
        case building::barracks: return buff(buff::infantryTraining) + buff(buff::barracksTraining);
        case building::stable: return buff(buff::stableTraining) + buff(buff::riderTraining);
        case building::archeryRange: return buff(buff::archeryTraining) + buff(buff::riderTraining);
        case building::chariotWorkshop: return buff(buff::infantryTraining) + buff(buff::siegeTraining);
        case building::trapWorkshop: return buff(buff::trapTraining) + buff(buff::riderTraining);
    }
    return 0;
}

static double speed(const ArmsRow& arms, const Buff& buff) {
    return buff(arms.buildingCode == building::trapWorkshop ? buff::trapSpeed : buff::trainingSpeed) +
           levelSpeed(arms, buff) + typeSpeed(arms, buff) + hallSpeed(arms.buildingCode, buff);
}

int training::places(const Tents& tents, const Buff& buff) {
    int places = 10 + int(buff(buff::trainingPlaces));
    for (int level : tents) places += config::tempBuilding[building::tent].figure(level, 2);
    return places;
}

int training::most(const ArmsRow& arms, const Tents& tents, const Buff& buff) {
    return places(tents, buff) + batch(arms, buff);
}

double training::tentSpeed(const Tents& tents) {
    int percent = 0;
    for (int level : tents) percent += config::tempBuilding[building::tent].codeFigure(level, 2);
    // Percents are summed as whole numbers and divided once, so two tents of 5 give 0.1.
    return percent / 100.0;
}

int64_t training::seconds(const ArmsRow& arms, int64_t count, const Tents& tents, const Buff& buff) {
    // Speeds add up before dividing: 0.5 from buffs and 0.5 from tents halve the time.
    return int64_t(std::ceil(double(arms.trainingTime * count) / (1 + speed(arms, buff) + tentSpeed(tents))));
}
