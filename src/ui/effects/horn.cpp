/*
 * Messages wait in a queue that is kept apart from the banner. push() adds them, and checkQueue()
 * puts up a banner on the root scene if none is there; the banner then takes message after message
 * until the queue is empty and removes itself. If it is closed or its scene goes, the rest stay
 * queued until checkQueue() runs again.
 */
#include "ui/effects/horn.h"

#include "engine/director.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/press.h"
#include "engine/timer.h"
#include "model/stateobject.h"
#include "ui/colors.h"
#include "ui/openers.h"
#include "ui/screen.h"

#include <deque>

static constexpr int ANNOUNCEMENT_REPEAT_TIMES = 5;
static constexpr float SCROLL_SPEED = 50;  // units a second
static constexpr float STENCIL_WIDTH = 340;

namespace {
class Banner : public Image {
public:
    Banner();
    void beginScroll();

private:
    Node& window;
    Text& label;
};

struct Horns {
    std::deque<Value> queue;
    Weak<Banner> banner;
};
}  // namespace

static Horns& horns = stateObject<Horns>();

Banner::Banner() : Image("ui/toast_bg.png"), window(add<Node>()), label(window.add<Text>("", 20.f, COLOR_WHITE)) {
    setName("horn");
    setEdges({24, 24, 24, 24});
    setSize({STENCIL_WIDTH + 100, 56});
    add<Image>("ui/notice_horn.png").setPosition(28, 28);
    auto& close = add<Node>();  // larger than its picture, for the finger
    close.setSize({56, 56});
    close.setPosition(STENCIL_WIDTH + 46, 0);
    close.setName("horn_close");
    close.add<Image>("ui/notice_close.png").setPosition(28, 28);
    press(close, [this] { remove(); });
    window.setClips(true);
    window.setSize({STENCIL_WIDTH, 40});
    window.setPosition(50, 8);
    label.setAnchor({0, 0.5f});
    // A page or a menu that opens over the map has other things there: the news wait.
    eachFrame(this, [this](double) {
        const bool waits = isPage(*director().rootScene()) || openMenu;
        setVisible(!waits);
        // Pausing the text as well keeps news from passing unseen while the banner is hidden.
        label.pauseActions(waits);
    });
}

void Banner::beginScroll() {
    // An empty queue gives an empty Value, which has no content and so ends the banner below. A
    // message is taken out as it starts, so closing the banner drops that one run and not the
    // rest.
    Value message = horns.queue.empty() ? Value() : horns.queue.front();
    if (!horns.queue.empty()) horns.queue.pop_front();
    if (!message["content"]) return remove();

    std::string words = message["content"].text(), from = message["fromName"].text();
    std::replace(words.begin(), words.end(), '\n', ' ');
    label.setText(from.empty() ? words : from + ":" + words);
    float width = label.size().width;
    label.setPosition(STENCIL_WIDTH, window.size().height / 2);
    // Runs in from the right until its end has left on the left: a text 160 wide goes 500 units in
    // 10 s, then the next one starts.
    label.run(sequence(
        moveBy((STENCIL_WIDTH + width) / SCROLL_SPEED, {-STENCIL_WIDTH - width, 0}), call([this] { beginScroll(); })));
}

void PopupHorn::push(const Value& message) {
    // A message without a type counts as a notice and runs once.
    int times = message["type"].num(NOTICE) == ANNOUNCEMENT ? ANNOUNCEMENT_REPEAT_TIMES : 1;
    horns.queue.insert(horns.queue.end(), size_t(times), message);
    checkQueue();
}

void PopupHorn::checkQueue() {
    Scene* scene = director().rootScene();
    if (horns.queue.empty() || horns.banner || !scene || global.view == RootView::None) return;
    auto banner = std::make_unique<Banner>();
    // Below the header; but there the world lists the marches, and has room above the chat.
    const auto [width, height] = director().window();
    banner->setPosition(isInCity() ? Vec2{width / 2, height - 208} : Vec2{228, 214});
    horns.banner = *banner;
    constexpr int OVER_MAP = 1;  // and below its controls with their tips
    // Starts after the banner is in the scene, since beginScroll() may remove it at once.
    static_cast<Banner&>(scene->add(std::move(banner), OVER_MAP)).beginScroll();
}
