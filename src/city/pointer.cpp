/*
 * Lays a blinking frame and a pointing hand over one node of the home layout. Being made and being
 * touched both start a rest, whose length grows with the user's level. A timer then looks five
 * times a second whether the rest is over and nothing else asks for attention, and shows or hides
 * the mark accordingly.
 */
#include "city/city.h"
#include "city/scene.h"
#include "engine/director.h"
#include "engine/image.h"
#include "engine/timer.h"
#include "hud/hud.h"
#include "model/guide.h"
#include "model/user.h"
#include "ui/bases.h"
#include "ui/guide/hand.h"

namespace {
// A finger over the mission, for who doesn't know what to do: any touch sends it away for a while.
class Pointer : public Node {
public:
    explicit Pointer(Node& tip) : tip(tip) {
        setSize(director().window());
        onTouch({.pressed =
                     [this](const Touch&) {
                         rest();
                         // The touch is noticed but not claimed, so what lies beneath still gets
                         // it.
                         return false;
                     },
            .swallows = false});

        // Measured once: frame and hand stay here even if the tip moves later.
        const Rect box = tip.windowBox();
        auto& frame = mark.add<Image>("ui/tishikuang.png");
        frame.setEdges({20, 20, 20, 20});
        frame.setSize({box.width + 8, box.height + 8});
        frame.setPosition(box.x + box.width / 2, box.y + box.height / 2);
        frame.run(forever(sequence(fadeOut(0.5), fadeIn(0.5))));
        mark.add(Guide::hand()).setPosition(box.x + box.width * 0.8f, box.y + 10);
        every(this, 0.2, [this] { mark.setVisible(!isResting && isWanted()); });
        rest();
    }

private:
    void rest() {
        const int level = proxy::userProxy.getUserLevel();
        const double pause = level < 3 ? 1 : level < 6 ? 3 : 60;  // who knows his way is left alone
        mark.setVisible(false);
        isResting = true;
        // An earlier pause may still be running, and its call would end this new rest too soon.
        mark.stopActions();
        mark.run(sequence(delay(pause), call([this] { isResting = false; })));
    }
    bool isWanted() const {
        const City* city = City::live();
        const bool isShownAnother = city && city->isPointing();
        // A tip at any other scale than 1, as in the middle of an animation, isn't pointed at.
        return !isShownAnother && !openMenu && !openPopup(*director().running()) && !proxy::guideProxy.isLed() &&
               tip.visible() && tip.scale().x == 1;
    }

    Node& tip;
    Node& mark = add<Node>();
    bool isResting = false;
};
}  // namespace

void addPointer(Node& layout) { layout.add<Pointer>(layout.find("img_task")); }
