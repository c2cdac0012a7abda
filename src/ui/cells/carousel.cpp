/*
 * Builds an endless pager over a row of dots and fills its pages lazily. The constructor only adds
 * empty pages; build puts content into those in view, on scrolling and whenever the size changes.
 * Turning by itself rests on one timer, which a drag stops and the end of the drag starts afresh.
 */
#include "ui/cells/carousel.h"

#include "engine/image.h"

static constexpr float DOTS = 24;  // the height of their row

Carousel::Carousel(size_t count, Build page) : pages(add<PageView>()), dots(add<Row>()), make(std::move(page)) {
    dots.setGap(8);
    dots.setPlacement({.upright = {.fromStart = Length{4}}});
    for (size_t i = 0; i < count; ++i) {
        pages.addPage<Node>();
        if (count > 1) dots.add<Image>();
    }
    pages.setEndless(true);
    pages.setPosition(0, DOTS);
    pages.onScroll = [this] { build(); };
    pages.onDragStart = [this] { turning.stop(); };
    pages.onDragEnd = [this] { restart(); };
    pages.onTurn = [this](int page) {
        mark();
        if (onTurn) onTurn(page);
    };
    mark();
    setPlacement({{.fromStart = Length{}, .fromEnd = Length{}}, {.fromStart = Length{}, .fromEnd = Length{}}});
}

void Carousel::show(int page) {
    pages.show(page);
    mark();
}

void Carousel::turnEvery(double seconds) {
    pause = seconds;
    restart();
}

void Carousel::restart() {
    // Stopping first keeps it to one timer; a pause of 0 then leaves it off.
    turning.stop();
    if (pause > 0) turning = every(this, pause, [this] { turn(1); });
}

void Carousel::setSize(Size size) {
    Node::setSize(size);
    Size room{size.width, size.height - DOTS};
    for (int i = 0; i < pages.pageCount(); ++i) pages.page(i)->setSize(room);
    pages.setSize(room);
    build();
}

// The one in view, while it turns two.
void Carousel::build() {
    int count = pages.pageCount();
    if (count == 0 || size().width == 0) return;
    // The offset runs negative as pages move on: at -900 with a width of 600 this is 1.5, so pages
    // 1 and 2 are built.
    float at = -pages.offset().x / size().width;
    for (float slot : {std::floor(at), std::ceil(at)}) {
        // Going round backwards gives negative slots: of 5 pages, -1 becomes 4.
        int index = ((int(slot) % count) + count) % count;
        Node& page = *pages.page(index);
        // A page that has content is kept, so `make` runs once for it.
        if (!page.children().empty()) continue;
        Node& made = page.add(make(index));
        if (!made.placement()) made.setPlacement({});
    }
}

void Carousel::mark() {
    for (int i = 0; i < int(dots.children().size()); ++i)
        static_cast<Image&>(*dots.children()[size_t(i)])
            .setPicture(i == current() ? "ui/vip_interface_btn.png" : "ui/huadongdiandi.png");
}
