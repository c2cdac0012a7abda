/*
 * Two banks of cloud meet over the middle of the window and hide the change from one map to
 * another. close() slides them in over the old scene, part() draws them away from the new one;
 * both end by removing the node, so an object serves for one of them.
 */
#include "ui/effects/clouds.h"

#include "engine/director.h"
#include "engine/image.h"
#include "engine/picture.h"

static constexpr float MEETING = 130;  // how far a bank reaches over the middle
static constexpr double PARTS = 0.8;

Image& Clouds::bank(bool isRight) {
    auto& bank = add<Image>("ui/cloud_bank.png");
    bank.setFlip(isRight, isRight);
    bank.setSize({bank.size().width, std::max(bank.size().height, size().height)});
    // A bank 800 wide has its centre 270 from the middle, so its inner edge lies 130 beyond it.
    const float middle = size().width / 2, reach = bank.size().width / 2 - MEETING;
    bank.setPosition(middle + (isRight ? reach : -reach), size().height / 2);
    return bank;
}

// The size is set inside the first initializer because bank() measures by it, and `left` is made
// before `right`.
Clouds::Clouds() : left((setSize(director().window()), bank(false))), right(bank(true)) { setName("clouds"); }

void Clouds::draw(Painter&, const Transform&, Color) {
    if (areClosed) hideDrawn();
}

void Clouds::close() {
    areClosed = false;
    for (Image* bank : {&left, &right}) {
        const Vec2 home = bank->position(), way{bank == &left ? -bank->size().width : bank->size().width, 0};
        bank->setPosition(home + way);
        bank->run(eased(ease::out(2), moveTo(CLOSES, home)));
    }
    run(sequence(delay(CLOSES + 0.05), removeSelf()));  // by then the next scene has its own
}

void Clouds::part() {
    for (Image* bank : {&left, &right}) {
        const Vec2 way{bank == &left ? -bank->size().width : bank->size().width, 0};
        bank->run(sequence(delay(0.1),
            together(eased(ease::inOut(2), moveBy(PARTS, way)), eased(ease::in(2), scaleTo(PARTS, 1.25f)))));
    }
    // areClosed falls as the banks start to move, since the map then shows between them.
    run(sequence(delay(0.1), call([this] { areClosed = false; }), delay(PARTS), removeSelf()));
}
