// Heroes whom the player can still win: what they would be, and how many of their shards he has.
#include "engine/bars.h"
#include "hero/sheet.h"
#include "hero/skills.h"
#include "hero/sources.h"
#include "model/goods.h"
#include "ui/cells/carousel.h"
#include "ui/cells/items.h"
#include "ui/doors/heroes.h"
#include "ui/keep.h"
#include "ui/screen.h"

using proxy::heroProxy;

namespace {
// Fills a level 1 hero from his config row alone, so he can be shown before the player has him.
// `force` comes last because it is worked out from the hero just filled in, and it is rounded up:
// a product of 150.3 becomes 151.
Hero newcomer(int code) {
    const HeroRow& row = config::tempHeroDetail[code];
    Hero hero{.code = code, .level = 1, .ak = row.wb, .dp = row.db, .hp = row.hb};
    hero.force = int64_t(std::ceil(hero.stats().main() * row.powerrate));
    return hero;
}

// `codes` is a copy taken at opening and is declared before `portraits`, which is built from it.
// The carousel's index therefore keeps pointing at the same hero while the screen is open.
class SceneNewHeroesShowWill : public Screen {
public:
    SceneNewHeroesShowWill()
        : Screen("layout/Scene_NewHero_Recruit_will.csb", 102375, {.help = 123031}),
          codes(heroProxy.herosToGain),
          portraits(addPortraits(layout, codes)) {
        for (int skill = 0; skill < 3; ++skill)
            tellSkill(layout.find<Image>(fmt::format("skill_{}", skill + 1)), skill, [this] { return &hero; });
        setTaps(layout, {{"btn_sources", [this] { showShardSources(hero.row()); }, "sound52"}});
        portraits.onTurn = [this](int) { refresh(); };
        keep(*this, [this] { refresh(); });
    }

private:
    void refresh() {
        // With nobody left to gain the page is hidden, and the return comes before `codes` is
        // indexed, since an empty list has no current entry.
        if (codes.empty()) return layout.setVisible(false);
        hero = newcomer(codes[size_t(portraits.current())]);
        showAttributes(layout, hero);
        layout.find("txt_away").setVisible(!heroProxy.ownsHero(hero.code));  // the tavern may have brought him
        const int shard = hero.row().analysis.code;
        const int64_t held = proxy::goodsProxy.getGoodsNum(shard);
        showItems(layout.find("shard"), {goodsItem(shard)});
        setTexts(layout, {{"txt_shards", fmt::format("{}: {}/{}", text(122451), held, HeroProxy::SHARDS_OF_A_HERO)}});
        // The float cast comes before the division, so part of a hero's shards gives a fraction
        // instead of zero.
        layout.find<Bar>("bar_shards").setPercent(100 * float(held) / HeroProxy::SHARDS_OF_A_HERO);
    }

    const std::vector<int> codes;
    Carousel& portraits;
    Hero hero;
};
const bool opened = cls::SceneNewHeroesShowWill.opens<SceneNewHeroesShowWill>();
}  // namespace
