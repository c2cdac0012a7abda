// What a hero can do, at a glance.
#include "tables/war.h"
#include "ui/cells/herocard.h"
#include "ui/cls.h"
#include "ui/form.h"

namespace {
class PopupHeroInfo : public FormPopup {
public:
    PopupHeroInfo(int code, int level) : FormPopup("layout/Layer_HeroInfo.csb") {
        const HeroRow& hero = config::tempHeroDetail[code];
        layout.find("hero").add<HeroCard>(code, level);
        auto grown = [level](int base, int growth) {
            auto& percents = config::tempHeroLevelup[growth].lv;
            const size_t at = size_t(std::clamp(level, 1, std::max(int(percents.size()), 1)) - 1);
            return percents.empty() ? base : base * percents[at] / 100;
        };
        setTexts(layout, {{"txt_title", text(hero.name)},
                          {"txt_attack", text(172022, grown(hero.baseatt, hero.attup))},
                          {"txt_defence", text(172023, grown(hero.basedef, hero.defup))},
                          {"txt_health", text(172024, grown(hero.basehp, hero.hpup))}});
        for (size_t i = 0; i < hero.skills.size(); ++i)
            setTexts(layout, {{fmt::format("txt_skill_{}", i + 1), text(hero.skills[i].skill)}});
    }
};
const bool opened = cls::PopupHeroInfo.opens<PopupHeroInfo>();
}  // namespace
