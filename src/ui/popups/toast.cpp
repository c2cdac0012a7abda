/*
 * Shows brief notices over whatever is on screen. Every box is made by makeBox() and placed by
 * put(); the passing ones get their height from putAbove() and then run an action that ends by
 * removing them. showModal() instead centres its box in a Popup and gives it no such action, so it
 * doesn't go by itself.
 */
#include "ui/popups/toast.h"

#include "engine/action.h"
#include "engine/label.h"
#include "engine/layout.h"
#include "ui/screen.h"

namespace Toast {

static Vec2 middle() { return {director().window().width / 2, director().window().height / 2}; }

static Node& put(std::unique_ptr<Node> notice, Vec2 window, Node* on) {
    Node& ground = on ? *on : director().overlay();
    // The place is given in window coordinates and converted, so a notice appears at the same spot
    // whichever node carries it.
    notice->setPosition(ground.toLocal(window));
    return ground.add(std::move(notice), TOAST_Z);
}

static std::unique_ptr<Node> makeBox(const std::string& words) {
    auto box = Layout::loadNode("layout/Node_Toast.csb");
    box->setAnchor({0.5f, 0.5f});
    box->find<Text>("text").setText(words);
    return box;
}

// Below what lies over a map; but a page has its tabs there: it spares the bar with its title, which holds two lines.
static Node& putAbove(std::unique_ptr<Node> box, Node* on) {
    const Scene* scene = director().running();
    constexpr float BELOW_TOP = 200, ON_BAR = 40, TWO_LINES = 60;
    const bool isOnBar = scene && isPage(*scene);
    auto& words = box->find<Text>("text");
    // Text 90 high is shrunk into 60 at the same width; anything up to 60 stays as it is.
    if (const Size size = words.size(); isOnBar && size.height > TWO_LINES) {
        words.setFit(Text::Fit::Shrink);
        words.setSize({size.width, TWO_LINES});
    }
    // Measured from the bottom: in a window 1136 high the box stands at 1096 on a page and at 936
    // elsewhere.
    return put(std::move(box), {middle().x, director().window().height - (isOnBar ? ON_BAR : BELOW_TOP)}, on);
}

static void unfold(Node& notice, double opening, double staying) {
    // Flat before the action starts, so that the box doesn't flash at full height first. Opening,
    // staying and folding at 0.1 and 1.2 make 1.4 seconds.
    notice.setScale(1, 0);
    notice.run(sequence(scaleTo(opening, 1, 1), delay(staying), scaleTo(opening, 1, 0), removeSelf()));
}

void show(const std::string& text, Node* on) { unfold(putAbove(makeBox(text), on), 0.1, 1.2); }

void showFormat(const std::string& text, Node* on) {
    auto box = makeBox(text);
    box->find<Text>("text").setAlign(Align::Left);
    unfold(putAbove(std::move(box), on), 0.1, 1.2);
}

void showTipsLogin(const std::string& text) {
    log("show info {}", text);
    auto box = makeBox(text);
    box->find<Text>("text").setColor({0xE0, 0x6A, 0x52, 255});
    // Stands at full height at once and only folds away, after 3.2 seconds in all.
    putAbove(std::move(box), nullptr).run(sequence(delay(3.1), scaleTo(0.1, 1, 0), removeSelf()));
}

void showModal(const std::string& text, Node* on) {
    auto veil = std::make_unique<Popup>();
    // The box goes in first, while the pointer to the veil is still at hand; the next line gives
    // the veil away. Without `on` it hangs on the running scene and not on the overlay.
    put(makeBox(text), middle(), veil.get());
    put(std::move(veil), {0, 0}, on ? on : director().running());
}

}  // namespace Toast
