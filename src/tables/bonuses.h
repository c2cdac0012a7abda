// Codes of tempBuffList, as far as the game asks for single ones.
#pragma once

namespace buff {
enum Code {
    woodOutput = 8001,
    foodOutput = 8002,
    protectedGoods = 8003,
    ironOutput = 8006,
    silverOutput = 8008,
    woodGathering = 8004,
    foodGathering = 8005,
    ironGathering = 8007,
    silverGathering = 8009,
    goldGathering = 8010,
    resourceOutput = 8135,  // of all fields and mines
    fieldOutput = 8354,     // the same, by heroes
    protectedShare = 8142,

    buildingSpeed = 8014,
    buildingHours = 8215,  // that an upgrade takes less
    freeMinutes = 8134,
    researchSpeed = 8054,
    heroResearch = 8365,
    researchCost = 8055,
    researchHours = 8368,  // that a study takes less
    helpTime = 8112,       // that a help saves
    marketTax = 8106,
    marketLoad = 8107,
    alliedPlaces = 8111,
    allianceMembers = 8102,
    energyRecovery = 8013,

    trainingPlaces = 8028,
    trainingSpeed = 8029,
    trapSpeed = 8026,
    trapCapacity = 8022,
    trapBatch = 8336,
    familyTraining = 8237,       // one code a family: infantry, riders, archers, siege engines
    levelTraining = 8241,        // one code a level, from 7 on
    familyLevelTraining = 8245,  // four levels a family
    infantryTraining = 8355,     // and siege engines
    riderTraining = 8300,        // and archers and traps
    barracksTraining = 8346,
    stableTraining = 8347,
    archeryTraining = 8348,
    siegeTraining = 8349,
    trapTraining = 8350,

    hospitalBeds = 8015,
    woundedPlaces = 8047,
    heroBeds = 8351,
    hospitalShare = 8140,
    healingSpeed = 8016,
    heroHealing = 8356,
    healingCost = 8056,
    savedTroops = 8303,
    savedMost = -savedTroops,  // of the same skill, without a code of its own: so many soldiers at most

    extraMarches = 8041,
    marchTroops = 8046,  // that one march may have
    marchShare = 8057,   // the same, in percent
    marchSpeed = 8035,
    troopSpeed = 8036,
    huntingSpeed = 8034,
    speedAgainstMonsters = 8012,
    reinforcementSpeed = 8110,
    speedToAllies = 8126,
    gatheringSpeed = 8353,  // of all resources
    troopLoad = 8011,
    rallySpeed = 8104,
    rallyTroops = 8105,

    wallDefence = 8018,
    garrisonAttack = 8019,
    garrisonDefence = 8020,
    infantryAttack = 8030,
    cavalryAttack = 8031,
    archerAttack = 8032,
    siegeAttack = 8033,
    infantryDefence = 8037,
    cavalryDefence = 8038,
    archerDefence = 8039,
    siegeDefence = 8040,
    infantryHealth = 8042,
    cavalryHealth = 8043,
    archerHealth = 8044,
    siegeHealth = 8045,
    attackersHealth = 8099,
    attackersDefence = 8100,
    attackersAttack = 8101,
    troopAttack = 8118,
    troopDefence = 8119,
    troopHealth = 8139,
    attackOnMonsters = 8261,
    defenceAgainstMonsters = 8370,

    peaceShield = 8117,
    hidden = 8122,     // from scouts
    strawArmy = 8124,  // they see twice the troops
    truce = 8125
};
}
