// What the whole client shares while it runs and no state object owns.
#pragma once
#include "model/state.h"

enum class RootView { None, City, World, BattleField };

struct Globals {
    static constexpr int KINGDOM_CHAT_LEVEL = 5;  // lord's level from which he may write to the kingdom

    bool followsKingdom = true;  // the chat that the player follows is the kingdom's, not the alliance's

    RootView view = RootView::None;  // on which all other screens lie

    // The kingdom whose map is shown: the player's own, a visited one, or the battle field.
    int toKingdomSid = 0;
    std::string kingdomUrl;

    int64_t peaceTime = 0;      // when a new peace shield may be raised, in seconds
    int equipFreeTime = 0;      // free refinements of equipment used
    int taskCompleteCount = 0;  // operation tasks to claim
    int eventPackagePayCount = 0;
    int castleSkin = 0;   // the item whose look the castle wears
    int forgeToShow = 0;  // its site, once a piece was ordered from elsewhere: there the city opens next

    // From the login, beside the player's record.
    bool isOpenSubReward = false, gdpr = false;  // gdpr: the player has to consent
    int statueData = 1;
    int aidMinLevel = 0, aidMaxLevel = 0;
};

inline Globals& global = stateObject<Globals>();

void setCoolingClock(const Value& ends);  // by code, in milliseconds
void setCastleSkin(int code);             // the castle in the city changes at once
