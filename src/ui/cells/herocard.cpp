/*
 * Draws a hero's card from his table row, or a placeholder with a tip. Both public constructors go
 * through the private one, which loads the layout, and then hide what the other form needs.
 */
#include "ui/cells/herocard.h"

#include "tables/war.h"
#include "ui/colors.h"
#include "ui/format.h"

HeroCard::HeroCard() : FormNode("layout/Node_Hero.csb") {}

HeroCard::HeroCard(int code, int level) : HeroCard() {
    const HeroRow& hero = config::tempHeroDetail[code];
    // There are frames 1 to 7 only, so a colour outside that range takes the nearest.
    find<Image>("img_frame").setPicture(fmt::format("common/common_itembg{}.png", std::clamp(hero.color, 1, 7)));
    find<Image>("img_hero").setPicture("hero/" + hero.pic + ".png");
    find<Image>("img_type").setPicture(fmt::format("icon/heroattribute_{}.png", hero.type));
    find<Text>("txt_name").setText(text(hero.name));
    find<Text>("txt_name").setColor(qualityColor(hero.color));
    find<Text>("txt_level").setText(levelText(level));
    // A hero with 3 stars lights star_1 to star_3 and gets dim pictures for the other two.
    for (int star = 1; star <= 5; ++star)
        find<Image>(fmt::format("star_{}", star))
            .setPicture(star <= hero.star ? "ui/kit/star_on.png" : "ui/kit/star_off.png");
    find("Txt_Tip").setVisible(false);
}

HeroCard::HeroCard(const std::string& tip) : HeroCard() {
    find<Image>("img_hero").setPicture("ui/zb6.png");
    for (auto part : {"txt_name", "img_type", "level", "stars"}) find(part).setVisible(false);
    find<Text>("Txt_Tip").setText(tip);
}
