// What a hero can do, at a glance.
#include "earlier/heroes.h"
#include "ui/cells/herocard.h"
#include "ui/doors/heroes.h"
#include "ui/form.h"

namespace {
class PopupHeroInfo : public FormPopup {
public:
    // Nothing is looked up about the player's own hero: card and stats follow the code and level
    // handed in.
    PopupHeroInfo(int code, int level) : FormPopup("layout/Layer_HeroInfo.csb") {
        const HeroRow& hero = config::tempHeroDetail[code];
        layout.find("hero").add<HeroCard>(code, level);
        setTexts(layout, {{"txt_title", text(hero.name)}});
        showStats(layout, hero, level);
        // The texts count from 1, so skills[0] goes into txt_skill_1. The layout needs one for
        // each skill of the row.
        for (size_t i = 0; i < hero.skills.size(); ++i)
            setTexts(layout, {{fmt::format("txt_skill_{}", i + 1), text(hero.skills[i].skill)}});
    }
};
const bool opened = cls::PopupHeroInfo.opens<PopupHeroInfo>();
}  // namespace
