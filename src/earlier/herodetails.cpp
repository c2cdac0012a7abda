// What a hero is at a level, by the earlier rules.
#include "earlier/heroes.h"
#include "engine/image.h"
#include "model/hero.h"
#include "ui/doors/heroes.h"
#include "ui/form.h"
#include "ui/format.h"

namespace {
class PopupHeroDetails : public FormPopup {
public:
    // level drives the stats and the percentages, ownLevel the grey of the skill icons, so the
    // page can describe a level ahead of ownLevel.
    PopupHeroDetails(int code, int level, int ownLevel) : FormPopup("layout/Layer_HeroDetails.csb") {
        const HeroRow& row = config::tempHeroDetail[code];
        level = std::max(level, 1);
        setTexts(layout, {{"txt_name", int(row.name)}, {"txt_level", levelText(level)}});
        showStats(layout, row, level);
        layout.find<Image>("img_hero").setPicture("hero/" + row.pic + "_full.png");
        layout.find<Image>("img_ground").setPicture(fmt::format("ui/recruit_herobg{}.png", row.color));
        for (int i = 0; i < 3; ++i) {
            const HeroSkill& skill = row.skills[size_t(i)];
            const std::string number = std::to_string(i + 1);
            auto& icon = layout.find<Image>("skill_" + number);
            icon.setPicture("icon/" + skill.skillicon + ".jpg");
            // Grey for a skill with lv 0, or with an lv above 1 that ownLevel has not reached; lv
            // 1 is open even at ownLevel 0. With lv 13, level 20 and ownLevel 5 the icon is grey,
            // yet the text below uses skillLevel 3, from (20 - 13) / 3 + 1.
            icon.setGray(!skill.lv || (skill.lv > 1 && std::max(ownLevel, 1) < skill.lv));
            setTexts(layout,
                {{"txt_skill_" + number, fmt::format("{}: {}", text(config::tempBuffList[skill.buff.at(0)].name),
                                             percentText(skill.add.at(0) * skillLevel(skill, level)))}});
        }
    }
};
const bool opened = cls::PopupHeroDetails.opens<PopupHeroDetails>();
}  // namespace
