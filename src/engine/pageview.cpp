/*
 * Lays pages as wide as the view in a row, the one at rest standing at offset -page * width. A
 * released drag goes from letGo to turn, which glides to the target and ends in settle; that wraps
 * the number, jumps there by show and tells onTurn. In a ring the target may leave the range of
 * pages, and shifted moves the pages round to meet the view.
 */
#include "engine/pageview.h"

static constexpr float ENOUGH = 30;  // a finger that has gone further turns the page

PageView::PageView() : ScrollView(Direction::Horizontal) {}

Node* PageView::page(int index) const {
    auto& pages = const_cast<PageView*>(this)->content().children();
    return index >= 0 && index < count ? pages[size_t(index)].get() : nullptr;
}

void PageView::setEndless(bool endless) {
    isEndless = endless;
    shifted();
}

// Adding count mends the negative remainder: with 3 pages, target -1 gives (-1 + 3) % 3 = 2.
int PageView::current() const { return count == 0 ? 0 : ((target % count) + count) % count; }

void PageView::itemsChanged(size_t) {
    count = int(content().children().size());
    if (!isRing()) target = std::clamp(target, 0, std::max(count - 1, 0));
    setInnerSize({size().width * float(count), size().height});
}

void PageView::setSize(Size size) {
    ScrollView::setSize(size);
    setInnerSize({size.width * float(count), size.height});
    show(current());
}

ScrollView::Limits PageView::limits() const {
    if (!isRing()) return ScrollView::limits();
    constexpr float FAR = 1e9f;
    return {{-FAR, 0}, {FAR, 0}};
}

// In a ring every page stands at that of its places which is nearest to the view.
void PageView::shifted() {
    if (size().width == 0) return;
    float at = -offset().x / size().width;
    for (int i = 0; i < count; ++i) {
        float slot = float(i);
        // With 4 pages and the view at 3.6, page 0 gets 0 + 4 * round(0.9) = 4, the slot after
        // page 3.
        if (isRing()) slot += float(count) * std::round((at - slot) / float(count));
        Node& page = *content().children()[size_t(i)];
        Rect box = page.box();
        page.setPosition(page.position() + Vec2{slot * size().width - box.x, -box.y});
    }
}

void PageView::show(int page) {
    target = rested = std::clamp(page, 0, std::max(count - 1, 0));
    setOffset({-float(target) * size().width, 0});
}

void PageView::turn(int pages, double seconds) {
    // Counts from the target, not from the page in view, so turns made during a glide add up.
    int next = target + pages;
    if (!isRing()) next = std::clamp(next, 0, std::max(count - 1, 0));
    target = next;
    glide(seconds, [this, from = offset().x, next](float progress) {
        put({from + (-float(next) * size().width - from) * progress, 0});
        if (progress == 1) settle(next);
    });
}

void PageView::settle(int page) {
    int before = rested;
    target = page;
    show(current());
    // By now show has set rested, so a glide back to the same page stays silent.
    if (auto f = onTurn; f && rested != before) f(rested);
}

void PageView::letGo(Vec2 way, Vec2) { turn(way.x > ENOUGH ? -1 : way.x < -ENOUGH ? 1 : 0); }
