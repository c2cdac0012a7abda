/*
 * Measures progress on a deed in one of two ways. What a player has, such as buildings, research
 * or troops, is worked out from his present state; a deed without such a standing falls back on
 * his counters, less what `before` had already counted. The highest standing seen is kept with the
 * player for each deed and subject, so asking also writes.
 */
#include "server/lord/reached.h"

#include "server/realm.h"
#include "server/world/campaign.h"
#include "server/world/marches.h"
#include "tables/war.h"

namespace server {

// Of what he has, not of what he does.
static std::optional<int64_t> standing(const Player& player, Deed deed, int subject) {
    auto buildings = [&](auto&& counts) {
        int64_t sum = 0;
        for (auto& [id, each] : player.buildings) sum += counts(each);
        return sum;
    };
    // At least that level: a building of level 5 counts for Build, RaiseTo3 and RaiseTo4 alike.
    auto own = [&](int level) {
        return buildings([=](auto& each) { return each.code == subject && each.level >= level; });
    };
    auto sum = [](const Counts& counts) {
        int64_t sum = 0;
        for (auto& [code, num] : counts) sum += num;
        return sum;
    };
    switch (deed) {
        case Deed::Raise: return player.levelOf(subject);
        case Deed::Harvest:
            return buildings(
                [=](auto& each) { return each.code == subject ? int64_t(each.row().figure(each.level, 2)) : 0; });
        case Deed::Build: return own(1);
        case Deed::RaiseTo3: return own(3);
        case Deed::RaiseTo4: return own(4);
        case Deed::Outside:
            return buildings([](auto& each) { return each.level > 0 && BuildingProxy::isOuterBuilding(each.code); });
        case Deed::Clear: return siteIsClear(player, subject);
        case Deed::Alliance: return allianceIdOf(player.uid) > 0;
        case Deed::Talents: return sum(player.talents);
        case Deed::Research:
            if (!subject) return sum(player.research);
            return player.research.contains(subject) ? player.research.at(subject) : 0;
        case Deed::StrongMonster: return strongestBeaten(player) >= subject;
        case Deed::Power: return player.powers()["force"].num();
        case Deed::Heroes: return int64_t(player.heros.size());
        case Deed::Army: return sum(wholeArmy(player));
        case Deed::Rank: {
            int highest = 0;
            for (auto& [code, num] : wholeArmy(player))
                if (num > 0) highest = std::max(highest, config::tempArms[code].level);
            return highest;
        }
        // Not 0, which would pass for a standing and keep reached() from the counters.
        default: return std::nullopt;
    }
}

int64_t reached(Player& player, Deed deed, int subject, int64_t target, const Deeds& before) {
    const auto has = standing(player, deed, subject);
    if (!has) return countOf(deedsOf(player), deed, subject) - countOf(before, deed, subject);
    static const Part<Deeds> mostOf("most");
    int64_t& most = mostOf(player)[deedKey(deed, subject)];
    most = std::max(most, *has);
    // The peak answers only where it meets the target. With a peak of 5 and 3 left now, a target
    // of 5 gets 5, but a target of 10 gets 3.
    return most >= target ? most : *has;
}

}  // namespace server
