// What a hero is at a level, by the earlier rules: a skill takes a step every third level from the one that opens it.
#include "engine/image.h"
#include "model/hero.h"
#include "ui/cls.h"
#include "ui/form.h"

namespace {
class PopupHeroDetails : public FormPopup {
public:
    PopupHeroDetails(int code, int level, int ownLevel) : FormPopup("layout/Layer_HeroDetails.csb") {
        const HeroRow& row = config::tempHeroDetail[code];
        level = std::max(level, 1);
        auto stat = [&](int words, int base, const HeroLevelupRow& line) {
            return text(words, base * line.lv.at(std::min<size_t>(size_t(level), line.lv.size()) - 1) / 100);
        };
        setTexts(layout, {{"txt_name", int(row.name)},
                          {"txt_level", fmt::format("Lv.{}", level)},
                          {"txt_attack", stat(172022, row.baseatt, config::tempHeroLevelup[row.attup])},
                          {"txt_defence", stat(172023, row.basedef, config::tempHeroLevelup[row.defup])},
                          {"txt_health", stat(172024, row.basehp, config::tempHeroLevelup[row.hpup])}});
        layout.find<Image>("img_hero").setPicture("hero/" + row.pic + "_full.png");
        layout.find<Image>("img_ground").setPicture(fmt::format("ui/recruit_herobg{}.png", row.color));
        for (int i = 0; i < 3; ++i) {
            const HeroSkill& skill = row.skills[size_t(i)];
            const std::string number = std::to_string(i + 1);
            const int steps = skill.lv && level >= skill.lv ? (level - skill.lv) / 3 + 1 : 0;
            auto& icon = layout.find<Image>("skill_" + number);
            icon.setPicture("icon/" + skill.skillicon + ".jpg");
            icon.setGray(!skill.lv || (skill.lv > 1 && std::max(ownLevel, 1) < skill.lv));
            setTexts(layout, {{"txt_skill_" + number,
                               fmt::format("{}: {:g}%", text(config::tempBuffList[skill.buff.at(0)].name),
                                           skill.add.at(0) * steps)}});
        }
    }
};
const bool opened = cls::PopupHeroDetails.opens<PopupHeroDetails>();
}  // namespace
