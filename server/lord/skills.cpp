// The talents that the lord casts. What each does is told by its row of the table; here stands how.
#include "rules/walls.h"
#include "server/message.h"
#include "server/world/marches.h"
#include "tables/bonuses.h"
#include "tables/lord.h"

namespace server {

// These are the keys of the rows in tempLordScience and of the player's talents, and what the
// client sends as skillCode.
enum Skill {
    battleCry = 601000,
    secondWind = 602700,
    richHarvest = 610700,
    sealedVaults = 612000,
    callHome = 620700,
    mendTheTraps = 621900
};

// A value without a percent sign is read whole, and one that the row doesn't have counts as 0.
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

// A talent that acts at once is stored with an endTime equal to the moment of its cast, so it
// doesn't count as working.
static bool works(const Player& player, int code) {
    auto cast = castsOf(player).find(code);
    return cast != castsOf(player).end() && cast->second.endTime > now();
}
bool hasSealedVaults(const Player& player) { return works(player, sealedVaults); }

void addSkills(const Player& player, Buffs& buffs) {
    if (works(player, battleCry)) buffs[buff::troopAttack] += valueOf(battleCry, 0) / 100.0;
}

// Rounds down for each kind: of 7 wounded at 30 percent, 2 return to the army and 5 stay. Kinds
// without any left drop out of the map.
static void heal(Player& player, int percent) {
    Counts left;
    for (auto& [code, num] : player.wounded) {
        const int64_t healed = num * percent / 100;
        player.army[code] += healed;
        if (num > healed) left[code] = num - healed;
    }
    player.wounded = left;
}

// As far as there is room for them before the wall.
static void mend(Player& player, int percent) {
    // Room is shared by all kinds of traps, and may come out negative. The bound below is
    // therefore held at 0, since clamp needs its upper limit not to be under the lower. With 10
    // broken, 50 percent and room for 3, 3 are mended, 7 stay broken and the next kind gets
    // nothing.
    int64_t room = walls::traps(player.levelOf(building::wall), player.buffs());
    for (auto& [code, num] : player.traps) room -= num;
    for (auto& [code, num] : player.brokenTraps) {
        const int64_t whole = std::clamp<int64_t>(num * percent / 100, 0, std::max<int64_t>(0, room));
        if (whole) player.traps[code] += whole;
        num -= whole, room -= whole;
    }
}

static const Message cast("Use_Active_Skill", [](Player& player, const Value& content) -> Value {
    const int code = int(content["skillCode"].num());
    auto* row = config::tempLordScience.find(code);
    demand(row && row->cdTime > 0 && player.talents[code] > 0, Refusal::Locked);
    Cast& cast = castsOf(player)[code];
    // A first cast finds a fresh entry with zeros, which passes.
    demand(cast.cdTime <= now(), Refusal::NotYet);

    // Battle cry has its minutes in the second value of its row, sealed vaults has hours in the
    // first. The others keep 0 and end as they begin. The wait for the next cast runs from now,
    // not from the end of the effect.
    int64_t minutes = 0;
    if (code == battleCry) minutes = valueOf(code, 1);
    if (code == sealedVaults) minutes = 60 * valueOf(code, 0);
    cast = {.cdTime = now() + row->cdTime, .endTime = now() + minutes * MINUTE};

    if (code == secondWind) heal(player, valueOf(code, 0));
    if (code == richHarvest) bringIn(player, valueOf(code, 0));
    if (code == callHome) bringAllHome(player);
    if (code == mendTheTraps) mend(player, valueOf(code, 0));
    return join(player.stocks(),
        {{"lordActiveSkill", toValue(castsOf(player))}, {"totalBuff", toValue(player.buffs())},
            {"army", toValue(player.army)}, {"traps", toValue(player.traps)}, {"wounded", toValue(player.wounded)}});
});

}  // namespace server
