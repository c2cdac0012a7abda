#include "hero/sheet.h"

#include "engine/layout.h"
#include "engine/place.h"
#include "hero/skills.h"
#include "ui/carousel.h"
#include "ui/form.h"
#include "ui/format.h"

static std::unique_ptr<Node> portrait(int code) {
    const HeroRow& row = config::tempHeroDetail[code];
    auto made = Layout::loadPart("layout/Node_NewHero_Show.csb", "card");
    made->setPlacement({{.size = Length{0, 1}}, {.size = Length{0, 1}}});
    made->find<Image>("img_ground").setPicture(fmt::format("common/newhero_bg_{}.jpg", row.color));
    made->find<Image>("img_hero").setPicture("hero/" + row.pic + ".png");
    setTexts(*made, {{"txt_name", int(row.name)}});
    return made;
}

Carousel& addPortraits(const Node& layout, const std::vector<int>& codes) {
    auto& ring =
        layout.find("cards").add<Carousel>(codes.size(), [codes](int index) { return portrait(codes[size_t(index)]); });
    auto chosen = std::ranges::find(codes, proxy::heroProxy.chosenHero);
    if (chosen != codes.end()) ring.show(int(chosen - codes.begin()));
    setTaps(layout, {{"btn_previous", [&ring] { ring.turn(-1); }}, {"btn_next", [&ring] { ring.turn(1); }}});
    for (auto arrow : {"btn_previous", "btn_next"}) layout.find(arrow).setVisible(codes.size() > 1);
    return ring;
}

void showAttributes(const Node& layout, const Hero& hero) {
    layout.find<Image>("img_type").setPicture(fmt::format("icon/heroattribute_{}.png", hero.row().type));
    setTexts(layout, {{"txt_power", text(102163) + ": " + number_format(hero.force)},
                      {"txt_ak", returnFormat2(hero.ak)},
                      {"txt_dp", returnFormat2(hero.dp)},
                      {"txt_hp", returnFormat2(hero.hp)}});
    for (int skill = 0; skill < 3; ++skill)
        showSkill(layout.find<Image>(fmt::format("attributes/skill_{}", skill + 1)), hero, skill);
}
