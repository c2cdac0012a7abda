// Two clouds that close before a change of scenes and open after it.
#include "engine/image.h"
#include "ui/doors/popups.h"

namespace {
// Moves two clouds in from the sides and out again, then closes the popup. The constructor sets
// the whole course going, 0.4 seconds in all.
constexpr float WIDTH = 640;

class PopupCloud : public Popup {
public:
    PopupCloud()
        : Popup({.dim = 0, .closesOnTap = false}), left(add<Image>("ui/cloud.png")), right(add<Image>("ui/cloud.png")) {
        right.setFlip(true, true);
        for (Image* cloud : {&left, &right}) cloud->setSize({1.5f * WIDTH, director().window().height * 1.2f});
        playClose();
        run(sequence(delay(DURATION), call([this] { playOpen(); }), delay(DURATION), call([this] { close(); })));
    }

private:
    static constexpr double DURATION = 0.2;

    void playClose() {
        // Left travels from -320 to 320 and right from 960 to 320, so they meet in the middle.
        place(left, -WIDTH / 2);
        place(right, 1.5f * WIDTH);
        left.run(moveBy(DURATION, {WIDTH, 0}));
        right.run(moveBy(DURATION, {-WIDTH, 0}));
    }
    void playOpen() {
        // These moves are relative, so they lead back to the start only once playClose() has run
        // its full time.
        left.run(moveBy(DURATION, {-WIDTH, 0}));
        right.run(moveBy(DURATION, {WIDTH, 0}));
    }
    static void place(Image& cloud, float x) { cloud.setPosition(x, director().window().height / 2); }

    Image &left, &right;
};
const bool opened = cls::PopupCloud.opens<PopupCloud>();
}  // namespace
