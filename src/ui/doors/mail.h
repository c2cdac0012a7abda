// The doors of mails and reports.
#pragma once
#include "engine/value.h"
#include "ui/door.h"

struct Mail;

struct BuffSources {  // of one line of a battle report
    std::vector<int> buffs;
    double own = 0, enemy = 0;     // in all: 0.2 is 20 percent
    Value ownDetail, enemyDetail;  // by source, a text: values by buff
};

namespace cls {

inline ScreenDoor<> MainEmail{"MainEmail"};
inline ScreenDoor<> SceneEmail{"SceneEmail"};
inline ScreenDoor<> SceneEmailNew{"SceneEmailNew"};
inline ScreenDoor<int> SceneChildEmail{"SceneChildEmail"};  // a category of MainEmail, by its text id; 0: all
inline ScreenDoor<std::string> SceneNotice{"SceneNotice"}, SceneEmailWar{"SceneEmailWar"};  // all of a kind: "mailWar"
inline ScreenDoor<> SceneEmailActivity{"SceneEmailActivity"}, SceneEmailGather{"SceneEmailGather"};
inline ScreenDoor<> SceneEmailFightMonster{"SceneEmailFightMonster"};
inline ScreenDoor<> SceneMoveCity{"SceneMoveCity"};
inline ScreenDoor<> SceneNoticeUpdate{"SceneNoticeUpdate"};
inline ScreenDoor<> SceneLoginReward{"SceneLoginReward"};
inline ScreenDoor<Mail> SceneSystem{"SceneSystem"};
inline ScreenDoor<Mail> SceneAJiaShaNew{"SceneAJiaShaNew"}, SceneAJiaSha{"SceneAJiaSha"};  // one with gifts
inline ScreenDoor<Mail> SceneWarTip{"SceneWarTip"};
inline ScreenDoor<Mail> SceneBattleSpy{"SceneBattleSpy"}, SceneBattleSpy2{"SceneBattleSpy2"};  // foreign scouts; failed
// What scouts saw in a city or an alliance's castle. Of a shared report: the levels of his watchtower and castle who
// shares it; it has no id.
inline ScreenDoor<Mail, int, int> SceneBattleSpy3{"SceneBattleSpy3"}, SceneBattleSpy4{"SceneBattleSpy4"};
inline ScreenDoor<Mail> SceneBattleReport{"SceneBattleReport"};
inline ScreenDoor<Mail> SceneBattleReport2{"SceneBattleReport2"};  // nobody came back
inline ScreenDoor<Mail> SceneOccupyReport{"SceneOccupyReport"};
inline ScreenDoor<> SceneBlackReport{"SceneBlackReport"};
inline ScreenDoor<> SceneResColReport{"SceneResColReport"};
inline ScreenDoor<> SceneInvitation{"SceneInvitation"};
inline ScreenDoor<int64_t> SceneOutUnion{"SceneOutUnion"};  // a mail of an alliance
inline ScreenDoor<> SceneMonsterReport{"SceneMonsterReport"};
inline ScreenDoor<> SceneExploreReport{"SceneExploreReport"};
inline PopupDoor<BuffSources> PopupAlert_BattleReportBuffDetail{"PopupAlert_BattleReportBuffDetail"};

}  // namespace cls
