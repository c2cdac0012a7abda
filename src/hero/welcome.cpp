// Presents a hero whom the player has just won, or the shards that came in his place.
#include "engine/bars.h"
#include "engine/layout.h"
#include "engine/particles.h"
#include "engine/place.h"
#include "engine/sound.h"
#include "hero/sheet.h"
#include "ui/doors/heroes.h"
#include "ui/form.h"
#include "ui/say.h"

namespace {
// The constructor starts the whole show at once, and the delays put it in order around LANDS: the
// card falls into place, then the stage fades in and the stars spring up one by one.
class LayerNewHeroheroshow : public FormPopup {
public:
    LayerNewHeroheroshow(int code, bool asShards, std::function<void()> closed)
        : FormPopup("layout/Scene_NewHero_heroshow.csb", {.dim = 190}), closed(std::move(closed)) {
        const HeroRow& row = config::tempHeroDetail[code];
        // Used for the title only: a hero of one star stands for 10 shards, others for 30.
        const int shards = row.star == 1 ? 10 : 30;
        setTexts(layout, {{"txt_title", asShards ? fmt::format("{}×{}", text(122698), shards) : text(122699)},
                             {"txt_name", int(row.name)}});
        layout.find<Image>("img_ground").setPicture(fmt::format("ui/recruit_herobg{}.png", row.color));
        layout.find<Image>("img_stage").setPicture(fmt::format("hero/stage_{}.png", row.color));
        layout.find<Image>("img_hero").setPicture("hero/" + row.pic + "_full.png");
        layout.find<Image>("img_type").setPicture(fmt::format("icon/heroattribute_{}.png", row.type));
        for (int i = 0; i < row.star; ++i) {
            auto& star = layout.find("stars").add<Image>("ui/kit/star_on.png");
            star.setSize({32, 32});
            star.setScale(0);
            // Each star starts 0.09 seconds after the one before. The third, with i = 2, starts at
            // 0.3 + 0.1 + 0.18 = 0.58 and has its full size at 0.83.
            star.run(sequence(delay(LANDS + 0.1 + 0.09 * i), eased(ease::backOut, scaleTo(0.25, 1))));
        }
        setTaps(layout, {{"btn_ok", [this, code] { leave(code); }}, {"btn_share", [this, code] { shareHero(code); }}});

        layout.find("rays").run(forever(rotateBy(40, 360)));
        Audio::playEffect("sound47");
        Node& card = layout.find("card");
        for (auto& each : card.parent()->children()) {  // the stage is his until he has landed
            if (each.get() == &card) continue;
            each->setOpacity(0);
            each->run(sequence(delay(LANDS + 0.1), fadeIn(0.2)));
        }
        card.setScale(1.9f);
        card.setOpacity(0);
        card.run(together(fadeIn(LANDS / 2), eased(ease::in(2), scaleTo(LANDS, 1))));
        // Runs beside the action above, so it must wait for LANDS before it scales the card too.
        // Then come the particles and a short bounce to 1.05 and back.
        card.run(sequence(delay(LANDS), call([this] {
            layout.add<Particles>("particle/winnings.plist")
                .setPosition(layout.size().width / 2, layout.size().height / 2);
        }),
            scaleTo(0.07, 1.05f), scaleTo(0.12, 1)));
    }

    // Calls back here rather than in a button's handler, so that the caller hears of it whichever
    // way the popup leaves.
    void onExit() override {
        Popup::onExit();
        if (closed) closed();
    }

private:
    static constexpr double LANDS = 0.3;  // his card, out of the light

    // The choice to tell the alliance is read before close(), while the checkbox is still there.
    // The name is sent as a text code, not as words.
    void leave(int code) {
        const HeroRow& row = config::tempHeroDetail[code];
        if (layout.find<CheckBox>("check_tell").checked())
            share(Ear::Alliance,
                "newheroShare|" + Value{{"code", code}, {"color", row.color}, {"name", int(row.name)}}.json());
        close();
    }

    const std::function<void()> closed;
};
const bool opened = cls::LayerNewHeroheroshow.opens<LayerNewHeroheroshow>();
}  // namespace
