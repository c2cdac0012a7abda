// The ways to other screens that take more than a push.
#pragma once
#include "model/building.h"
#include "model/global.h"
#include "ui/doors/army.h"
#include "ui/doors/city.h"
#include "ui/doors/world.h"

// To another root view; what lies over the present one closes.
void openWorld(WorldVisit visit = {});
void openKingdom(int kingdom, const WorldVisit& visit);  // 0: the one whose map was shown last
void openBattleField(WorldVisit visit = {});             // in which he takes part
void openMonster(int level = 0);                         // for a mission: to the nearest of that level, 0 any
void openCity(const CityVisit& visit = {});
// Clouds close, and `then` replaces the scene behind them; the next one lets them part.
void transit(std::function<void()> then);
void partClouds(Node& scene);

void popToSceneMain(const CityVisit& visit = {});  // to a new city

inline bool isInCity() { return global.view == RootView::City; }
inline bool isInWorld() { return global.view == RootView::World; }
inline bool isInBattleField() { return global.view == RootView::BattleField; }

// These ask the server for fresh figures first.
//   openNetSceneMarch({{"type", March::attack}, {"toPosX", x}, {"toPosY", y}});
// With all marches under way it says so, unless showFull is off.
void openNetSceneMarch(const Value& order, MarchSetup setup = {}, bool showFull = true);
// Tabs 1 to 4: food, wood, iron, silver. `need`: what the player is after.
void openNetSceneResource(int tab = 1, const Costs& need = {}, std::function<void()> closed = {});
void openNetSceneResHelp(const std::string& uid, bool toWorld = false);  // sends them to a member of the alliance

// His page: the player's own, that of a member of his alliance, or another's, which with `showsFigures` is the one that
// members see. `arrived` comes just before it opens.
void openNetLord(const std::string& uid, std::function<void()> arrived = {}, bool showsFigures = false);

void openMailbox();
void openBlackStore();               // once the castle is ready for it
bool openForge();                    // false where the smithy's own button is the way
const ScreenDoor<>& allianceHome();  // of the player's own, as this edition shows it

void openNetSceneShop(int tab = 1, int kind = 0, std::function<void()> closed = {});
