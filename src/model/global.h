// What the whole client shares while it runs and no state object owns.
#pragma once
#include "model/state.h"

enum class RootView { None, City, World, BattleField };

struct Globals {
    static constexpr int proxy_chat_lv = 5;  // lord's level from which he may write to the kingdom

    bool nowIsWorld = true;  // the chat that the player follows is the kingdom's, not the alliance's

    RootView view = RootView::None;  // on which all other screens lie

    // The kingdom whose map is shown: the player's own, a visited one, or the battle field.
    int toKingdomSid = 0;
    std::string kingdomUrl;

    int64_t peaceTime = 0;      // when a new peace shield may be raised, in seconds
    int equipFreeTime = 0;      // free refinements of equipment used
    int taskCompleteCount = 0;  // operation tasks to claim
    int guidedTask = 0;         // type of the mission for which the city points into a building's ring menu
    int trainGuideLevel = 0;    // of a mission that asks for soldiers; the training panel takes it
    // A mission led to the world for a monster: 1 looks for it, 2 found, 3 marches, 4 is shown the way back.
    int isGuildAttackMonster = 0;
    int eventPackagePayCount = 0;
    int castleSkin = 0;  // the item whose look the castle wears

    // From the login, beside the player's record.
    bool isOpenSubReward = false, gdpr = false;  // gdpr: the player has to consent
    int statueData = 1;
    int aidMinLevel = 0, aidMaxLevel = 0;
};

inline Globals& global = stateObject<Globals>();

void setCoolingClock(const Value& ends);  // by code, in milliseconds
void setCastleSkin(int code);             // the castle in the city changes at once
