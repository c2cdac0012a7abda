// The doors of heroes.
#pragma once
#include "engine/value.h"
#include "ui/door.h"

namespace cls {

inline PopupDoor<Value, bool> LayerLuckyRecord{"LayerLuckyRecord"};  // the cards of a game; those of another lord

inline ScreenDoor<> ScenePub{"ScenePub"}, SceneHeroes{"SceneHeroes"};
inline ScreenDoor<> ScenePub_pp{"ScenePub_pp"}, SceneHeroes_pp{"SceneHeroes_pp"};  // of the other edition
inline ScreenDoor<> SceneNewHeroes{"SceneNewHeroes"};
inline ScreenDoor<> SceneNewHeroesShow{"SceneNewHeroesShow"};
inline ScreenDoor<> SceneNewHeroesShowWill{"SceneNewHeroesShowWill"};
inline ScreenDoor<> SceneNewPub{"SceneNewPub"};
inline ScreenDoor<> SceneHeroesWork{"SceneHeroesWork"};
inline ScreenDoor<> SceneLuckyRoll{"SceneLuckyRoll"};
// A hero whom the player has just won, or the shards that came in his place; what follows.
inline PopupDoor<int, bool, std::function<void()>> LayerNewHeroheroshow{"LayerNewHeroheroshow"};
inline PopupDoor<int, int, int> PopupHeroDetails{"PopupHeroDetails"};       // a hero, the level to tell of, his own
inline PopupDoor<int, Vec2, std::function<void()>> PopupHero{"PopupHero"};  // flies out of there; what follows
inline PopupDoor<int> PopupAlert_heroJackPot{"PopupAlert_heroJackPot"};     // the prizes of recruiting of that type
inline PopupDoor<int, int> PopupHeroInfo{"PopupHeroInfo"};                  // a hero, his level
// What gets the hero who is to lead; whether those on a march can be chosen, too; the one chosen so far.
inline PopupDoor<std::function<void(int)>, bool, int> PopupChoseHero{"PopupChoseHero"};

}  // namespace cls
