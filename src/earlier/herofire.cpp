/*
 * Sends a hero away: checks that he exists and is idle, asks the player, has heroProxy fire him,
 * then runs the caller's callback and tells what he left. Question and reply come later, so the
 * code travels with them and not a pointer to the hero.
 */
#include "earlier/herofire.h"

#include "model/hero.h"
#include "tables/text.h"
#include "ui/alert.h"
#include "ui/flyin.h"
#include "ui/toast.h"

using proxy::heroProxy;

static void tell(const Value& reply) {
    const Value left = reply["toolMap"];
    if (!left.size()) return Toast::show(text(173027));
    const auto [code, num] = *left.members().begin();
    Toast::show(text(173026, text(config::tempGoods[int(toNumber(code))].name), num.num()));
    if (!reply["tools"]) collectGoodsAnimal(left);
}

void dismissHero(int code, std::function<void()> gone) {
    const Hero* hero = heroProxy.getHeroByCode(code);
    if (!hero) return;
    if (hero->status != Hero::idle) return Toast::show(text(hero->status == Hero::defender ? 173022 : 173021));
    Alert::show(text(172004), [code, gone = std::move(gone)] {
        heroProxy.fireHero(code, {.screen = [gone](const Value& reply) {
                               // gone is called without a check, so it has to hold a function.
                               gone();
                               tell(reply);
                           }});
    });
}
