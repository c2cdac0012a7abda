// Fights against monsters of the world map.
#include "report/list.h"
#include "tables/war.h"
#include "ui/doors/mail.h"
#include "ui/format.h"

// A first win counts as won whatever "isWin" says. The fight is set up as won and then corrected
// in the other branch, where a text with the monster's level and name takes the place of the
// gains.
static void showFight(Node& entry, const Mail& report) {
    const bool isFirstWin = report["isFirstWin"].num() == 1;
    auto& monster = config::tempMonster[int(report["monsterCode"].num())];
    const std::string name = text(monster.name);
    Journey fight{.result = isFirstWin ? 103758 : 105117, .target = levelText(name, monster.level)};
    if (isFirstWin || report["isWin"].num() == 1) {
        fight.gains = goodsOf(report);
        fight.gains.push_back(experience(report["exp"].num()));
    } else {
        fight.result = 105118;
        fight.isLost = true;
        fight.words = text(103757, monster.level, name);
    }
    showJourney(entry, report, fight);
}

namespace {
struct SceneMonsterReport : ReportList {
    SceneMonsterReport() : ReportList({"mailFightMonster", 108942, "layout/Node_BattleVictory.csb", 424, showFight}) {}
};
}  // namespace

static const bool opened = cls::SceneMonsterReport.opens<SceneMonsterReport>();
