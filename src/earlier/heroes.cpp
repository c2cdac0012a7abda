/*
 * Works out a hero's stats and skill levels from his row and a level, keeping no state of its own,
 * and sends a hero away after a grave question. A dismissal goes from the checks to the alert and
 * from there to heroProxy. The reply ends it with the caller's callback and a toast of what is
 * left.
 */
#include "earlier/heroes.h"

#include "model/hero.h"
#include "ui/effects/winnings.h"
#include "ui/form.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"

using proxy::heroProxy;

std::array<int, 3> statsAt(const HeroRow& hero, int level) {
    auto grown = [&](int base, const HeroLevelupRow& line) {
        // Levels under 1 take the first line and those past the end the last. The lines are
        // percentages: a base of 200 at 115 gives 230.
        const size_t at = std::clamp<size_t>(size_t(std::max(level, 1)), 1, line.lv.size());
        return base * line.lv.at(at - 1) / 100;
    };
    return {grown(hero.baseatt, config::tempHeroLevelup[hero.attup]),
        grown(hero.basedef, config::tempHeroLevelup[hero.defup]),
        grown(hero.basehp, config::tempHeroLevelup[hero.hpup])};
}

void showStats(const Node& in, const HeroRow& hero, int level) {
    const auto [attack, defence, health] = statsAt(hero, level);
    setTexts(in, {{"txt_attack", text(172022, attack)}, {"txt_defence", text(172023, defence)},
                     {"txt_health", text(172024, health)}});
}

// For a skill with lv 7, levels 7 to 9 give 1 and level 10 gives 2; below 7, or with lv 0, it is
// 0.
int skillLevel(const HeroSkill& skill, int heroLevel) {
    return skill.lv && heroLevel >= skill.lv ? (heroLevel - skill.lv) / 3 + 1 : 0;
}

static void tell(const Value& reply) {
    const Value left = reply["toolMap"];
    if (!left.size()) return Toast::show(text(173027));
    const auto [code, num] = *left.members().begin();
    Toast::show(text(173026, text(config::tempGoods[int(toNumber(code))].name), num.num()));
    if (!reply["tools"]) showWinnings(itemsOf(left));
}

void dismissHero(int code, std::function<void()> gone) {
    const Hero* hero = heroProxy.getHeroByCode(code);
    if (!hero) return;
    if (hero->status != Hero::idle) return Toast::show(text(hero->status == Hero::defender ? 173022 : 173021));
    Alert::ask({.words = text(172004, text(hero->row().name), HeroProxy::SHARDS_LEFT),
        .button = text(102135),
        .isGrave = true,
        .then = [code, gone = std::move(gone)] {
            heroProxy.fireHero(code, {.screen = [gone](const Value& reply) {
                // gone may be empty, and it runs before the toast.
                if (gone) gone();
                tell(reply);
            }});
        }});
}

void scrollHeroes(TableView& strip, size_t fit, float by) {
    if (heroProxy.getHeros().size() <= fit) return;
    strip.stop();
    strip.setOffset(strip.offset() + Vec2{by, 0}, 0.3);
}
