// The college.
#include "rules/study.h"
#include "server/city/jobs.h"
#include "tables/city.h"

namespace server {

// Gives the first college found and throws when there is none, so callers needn't test the result.
static Building& college(Player& player) {
    for (auto& [id, building] : player.buildings)
        if (building.code == building::college) return building;
    throw Refused{Refusal::Locked, {}};
}

// Code and level are read from the building's job, so this also works after endJob, which changes
// only the status.
static Value learned(const Player& player, const Building& building) {
    auto level = player.research.find(building.job.code);
    const Value news{{"building", building.record()}, {"code", building.job.code},
        {"lv", level == player.research.end() ? 0 : level->second}, {"totalBuff", toValue(player.buffs())}};
    return join(join(player.powers(), news), wallRecord(player));
}

// The maximum is read before the level rises, so that defenseValue grows by just the difference:
// from 1000 to 1200 it gains 200, and what was missing stays missing. Reaching level 3 brings 90
// experience.
static void learn(Player& player, const Building& building) {
    const int before = player.maxDefense();
    int64_t level = ++player.research[building.job.code];
    player.gainExp(30 * level);
    player.defenseValue += player.maxDefense() - before;
}

static const Message study("Building_College_Study", [](Player& player, const Value& content) -> Value {
    Building& building = college(player);
    int code = int(content["code"].num());
    auto* row = config::tempCollegeBuff.find(code);
    demand(row, fmt::format("There is no research {}", code));
    auto known = player.research.find(code);
    // At level 2 the entry at place 2 belongs to level 3, hence the test against the size of the
    // table.
    size_t level =
        known == player.research.end() ? 0 : size_t(known->second);  // also the place of the next one's costs
    demand(int(level) < row->maxLv && level < row->time.size() &&
               building.level >= study::collegeLevel(code, int(level) + 1),
        Refusal::Locked);
    for (int needed : row->relationScience)
        if (needed) demand(player.research.count(needed), Refusal::Locked);

    const Buff buff = player.buffs();
    const int next = int(level) + 1;
    const Order order{study::costs(code, next, buff), study::seconds(code, next, buff), code};
    // What gold finishes at once leaves alone what the college is doing.
    demand(building.status != Building::Working || building.job.code != code, Refusal::AtWork);
    // With isNow the order runs on a copy set to Idle, so it passes the check in give while the
    // college works on another research, and the real job isn't overwritten.
    Building aside = building;
    aside.status = Building::Idle;
    Building& desk = content["isNow"].flag() ? aside : building;
    const Value reply = give(player, desk, content, order, [&] { learn(player, desk); });
    player.did(Deed::Research, code);
    // The reply was built from the desk, which may be the copy, so the record of the real college
    // is put in last.
    return join(reply, learned(player, desk)).with("building", building.record());
});

static const Message complete("Building_College_Study_Complete", [](Player& player, const Value&) -> Value {
    Building& building = college(player);
    if (building.status != Building::Working) return learned(player, building);  // it has come by itself
    endJob(building);
    learn(player, building);
    return learned(player, building);
});
// Ends a study that the client hasn't asked about within ten seconds of its end. If it asks later,
// the college is no longer Working and complete only reports, so the level isn't given twice.
static const Beat unasked([](Player& player) {
    for (auto& [id, each] : player.buildings) {
        if (each.code != building::college || each.status != Building::Working || !isOverdue(each.job.end)) continue;
        endJob(each);
        learn(player, each);
        return true;
    }
    return false;
});

static const Message hurry("Building_College_Study_SpeedUp", [](Player& player, const Value&) -> Value {
    Building& building = college(player);
    // The order matters: speedUp moves the end to now but leaves the status Working, and endJob
    // demands both.
    speedUp(player, building);
    endJob(building);
    learn(player, building);
    return join(player.stocks(), learned(player, building));
});

}  // namespace server
