// The talents that the lord casts. What each does is told by its row of the table; here stands how.
#include "server/marches.h"
#include "server/message.h"
#include "tables/lord.h"

namespace server {

enum Skill { battleCry = 601000, secondWind = 602700, richHarvest = 610700, sealedVaults = 612000, callHome = 620700 };

// A value without a percent sign is read whole, because find then gives npos. An index past the
// end counts as 0, so a row with fewer values makes the talent weaker instead of failing.
static int valueOf(int code, size_t index) {  // "20%" is 20
    auto& values = config::tempLordScience[code].skill;
    return index < values.size() ? int(toNumber(values[index].substr(0, values[index].find('%')))) : 0;
}

namespace {
struct Cast {
    int64_t cdTime = 0, endTime = 0;  // when he may cast it again, and until when it works
    FIELDS(cdTime, endTime)
};
}  // namespace
static const Part<std::map<int, Cast>> castsOf("lordActiveSkill");  // by talent

// Only battleCry works through the buffs, and only until its endTime. A value of "20%" adds 0.2 to
// what troopAttack has already.
void addSkills(const Player& player, std::map<int, double>& buffs) {
    auto cast = castsOf(player).find(battleCry);
    if (cast == castsOf(player).end() || cast->second.endTime <= now()) return;
    buffs[buff::troopAttack] += valueOf(battleCry, 0) / 100.0;
}

static void heal(Player& player, int percent) {
    Counts left;
    for (auto& [code, num] : player.wounded) {
        // Whole soldiers only, rounded down: at 20 percent, 7 wounded give 1 healed and 6 left,
        // while 4 give none and all stay.
        const int64_t healed = num * percent / 100;
        player.army[code] += healed;
        if (num > healed) left[code] = num - healed;
    }
    player.wounded = left;
}

static const Message cast("Use_Active_Skill", [](Player& player, const Value& content) -> Value {
    const int code = int(content["skillCode"].num());
    auto* row = config::tempLordScience.find(code);
    demand(row && row->cdTime > 0 && player.talents[code] > 0, Refusal::Locked);
    Cast& cast = castsOf(player)[code];
    demand(cast.cdTime <= now(), Refusal::NotYet);

    int64_t minutes = 0;
    if (code == battleCry) minutes = valueOf(code, 1);
    if (code == sealedVaults) minutes = 60 * valueOf(code, 0);
    // A talent that works at once has 0 minutes, so its endTime is already over when it is stored.
    // Only cdTime holds it back then.
    cast = {.cdTime = now() + row->cdTime, .endTime = now() + minutes * 60'000};

    if (code == secondWind) heal(player, valueOf(code, 0));
    if (code == richHarvest) harvest(player, valueOf(code, 0));
    if (code == callHome) bringAllHome(player);
    // Built after the effects, so that the client gets army and wounded as they are now.
    return join(player.stocks(),
        {{"lordActiveSkill", toValue(castsOf(player))}, {"totalBuff", toValue(player.buffs())},
            {"army", toValue(player.army)}, {"traps", toValue(player.traps)}, {"wounded", toValue(player.wounded)}});
});

}  // namespace server
