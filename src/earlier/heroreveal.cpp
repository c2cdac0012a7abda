// A hero flies out of the place where he was found, up to the middle, and fireworks rise around him.
#include "engine/particles.h"
#include "engine/place.h"
#include "ui/cells/herocard.h"
#include "ui/doors/heroes.h"

namespace {
class PopupHero : public Popup {
public:
    PopupHero(int code, Vec2 from, std::function<void()> shown) {
        const Size window = director().window();
        const Vec2 middle{window.width / 2, window.height / 2};
        Popup& veil = add<Popup>(Style{.dim = 0, .closesOnTap = false, .tellsCity = false});
        setKeyBack(false);  // until he is there
        auto& card = add<HeroCard>(code, 1);
        card.find("level").setVisible(false);
        card.setAnchor({0.5f, 0.5f});
        card.setPlacement({});
        card.setPosition(from);
        card.setScale(0.5f);
        // He has landed after 0.5 + 0.1 + 1 = 1.6 seconds; then shown runs, if given, and the veil
        // and the block on the back key go.
        card.run(sequence(together(moveTo(0.5, middle), scaleTo(0.5, 1.2f)), scaleTo(0.1, 1), delay(1),
            call([this, &veil, shown = std::move(shown)] {
                if (shown) shown();
                veil.remove();
                setKeyBack(true);
            })));
        // The fireworks start at 0.4 and at 2.4 seconds; the first sparks are gone at 2.3.
        run(sequence(delay(0.4), call([this] { celebrate(); }), delay(2), call([this] { celebrate(); })));
    }

private:
    void celebrate() {
        constexpr int KINDS = 5;
        const Size window = director().window();
        // 25 particle nodes a time: five places from 0.15 to 0.85 of the width, the second and
        // fourth at 0.72 of the height and the others at 0.6, with all five kinds on each.
        for (int place = 0; place < 5; ++place)
            for (int kind = 1; kind <= KINDS; ++kind) {
                auto& sparks = add<Particles>(fmt::format("UI_Effects/UI_lihua/Fireworks_{}.plist", kind));
                sparks.setPosition(
                    window.width * (0.15f + 0.175f * float(place)), window.height * (place % 2 ? 0.72f : 0.6f));
                // With 1.9 seconds the last sparks end 4.3 seconds after the start, which is when
                // the tavern closes this popup.
                sparks.run(sequence(delay(1.9), removeSelf()));
            }
    }
};
const bool opened = cls::PopupHero.opens<PopupHero>();
}  // namespace
