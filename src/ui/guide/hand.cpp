/*
 * Builds a hand whose finger moves back and forth while a halo swells and fades, both in rounds of
 * 0.8 seconds.
 */
#include "ui/guide/hand.h"

#include "engine/image.h"

std::unique_ptr<Node> Guide::hand() {
    // TIP anchors the picture at its fingertip, 22 of 96 from the left and 8 from the top.
    constexpr Vec2 TIP{22 / 96.f, 1 - 8 / 96.f}, BACK{16, -16};
    constexpr double BEAT = 0.4;
    auto hand = std::make_unique<Node>();
    hand->setName("hand");

    auto& halo = hand->add<Image>("ui/yindaodianji.png");
    halo.setScale(0.3f);
    halo.run(
        forever(sequence(together(scaleTo(2 * BEAT, 0.9f), fadeOut(2 * BEAT)), together(scaleTo(0, 0.3f), fadeIn(0)))));

    auto& finger = hand->add<Image>("ui/kit/finger.png");
    finger.setAnchor(TIP);
    finger.run(forever(sequence(moveBy(BEAT, BACK), moveBy(BEAT, BACK * -1))));
    return hand;
}
