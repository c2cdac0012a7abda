/*
 * Draws what the pages of single heroes share: the ring of portraits, the attributes with their
 * skills, and the sharing of a hero. `addPortraits()` builds the carousel from codes and returns
 * it, so that a screen can follow its turns and call `showAttributes()` for the hero in view. The
 * functions look up nodes by fixed names, which the layout passed in must have.
 */
#include "hero/sheet.h"

#include "engine/layout.h"
#include "engine/place.h"
#include "hero/skills.h"
#include "ui/cells/carousel.h"
#include "ui/form.h"
#include "ui/format.h"
#include "ui/popups/toast.h"

namespace {
// He stands on the ground, as large as the page allows; the finer he is, the more light falls on him.
class Portrait : public Node {
public:
    explicit Portrait(int code) : card(add(Layout::loadPart("layout/Node_NewHero_Show.csb", "card"))) {
        const HeroRow& row = config::tempHeroDetail[code];
        card.find<Image>("img_ground").setPicture(fmt::format("common/newhero_bg_{}.jpg", row.color));
        card.find<Image>("img_stage").setPicture(fmt::format("hero/stage_{}.png", row.color));
        card.find<Image>("img_hero").setPicture("hero/" + row.pic + "_full.png");
        setTexts(*this, {{"txt_name", int(row.name)}});
        Node& rays = card.find("rays");
        // Colour 2 gets no light at all and each finer one gets 50 more: colour 4 gives 100, and
        // colour 7 gives 250, close to the full 255.
        rays.setOpacity(50 * (row.color - 2));
        rays.run(forever(rotateBy(60, 360)));
        setPlacement({{.size = Length{0, 1}}, {.size = Length{0, 1}}});
    }

    void setSize(Size size) override {
        constexpr float BELOW = 54, HEIGHT = 405, LARGEST = 1.4f;  // his name stands below him
        Node::setSize(size);
        // A height of 459 leaves 405 above the name and gives scale 1. From 621 on, the scale
        // stays at 1.4.
        card.find("figure").setScale(std::min((size.height - BELOW) / HEIGHT, LARGEST));
    }

private:
    Node& card;
};
}  // namespace

Carousel& addPortraits(const Node& layout, const std::vector<int>& codes) {
    // The ring's function holds its own copy of the codes, so it doesn't depend on the caller's
    // vector when it makes a portrait.
    auto& ring = layout.find("cards").add<Carousel>(
        codes.size(), [codes](int index) { return std::make_unique<Portrait>(codes[size_t(index)]); });
    // Opens at the hero chosen elsewhere, if he is among these; otherwise the ring stays where it
    // starts.
    auto chosen = std::ranges::find(codes, proxy::heroProxy.chosenHero);
    if (chosen != codes.end()) ring.show(int(chosen - codes.begin()));
    setTaps(layout, {{"btn_previous", [&ring] { ring.turn(-1); }}, {"btn_next", [&ring] { ring.turn(1); }}});
    // With one hero or none there is nowhere to turn, so both arrows are hidden.
    for (auto arrow : {"btn_previous", "btn_next"}) layout.find(arrow).setVisible(codes.size() > 1);
    return ring;
}

void shareHero(int code) {
    Request::send(
        "CS_FACEBOOK_HERO_SHARE", {{"heroCode", code}}, {.screen = [](const Value&) { Toast::show(text(115275)); }});
}

// Takes any `Hero`, whether the player's own or one made up from the config, and reads his figures
// from the object itself. Only the names of the skills depend on whether the player owns him.
void showAttributes(const Node& layout, const Hero& hero) {
    layout.find<Image>("img_type").setPicture(fmt::format("icon/heroattribute_{}.png", hero.row().type));
    setTexts(
        layout, {{"txt_power", text(102163) + ": " + number_format(hero.force)}, {"txt_ak", returnFormat2(hero.ak)},
                    {"txt_dp", returnFormat2(hero.dp)}, {"txt_hp", returnFormat2(hero.hp)}});
    const bool isOwn = proxy::heroProxy.ownsHero(hero.code);  // only his own have levels to tell
    for (int skill = 0; skill < 3; ++skill) {
        const std::string number = std::to_string(skill + 1);
        showSkill(layout.find<Image>("attributes/skill_" + number), hero, skill);
        // For a hero not yet won the bare name comes from the config row, where the skills count
        // from 0 while the nodes count from 1.
        setTexts(layout, {{"attributes/name_" + number,
                             isOwn ? skillName(hero, skill) : text(hero.row().skills[size_t(skill)].skill)}});
    }
}
