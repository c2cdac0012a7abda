/*
 * Lays the rows out one after another and tracks which of them are in view. itemsChanged() puts
 * the rows in their places and sets the inner size; shifted() finds the range to draw and itemAt()
 * the row under a point, both by a binary search that relies on the rows lying in order. Places
 * are counted from the list's beginning, downwards or to the right, while y in the content goes up
 * and is 0 at the top, so startOf() and endOf() translate.
 */
#include "engine/listview.h"

static constexpr float MARGIN = 200;  // rows may draw somewhat beyond their own size

ListView::ListView(Direction direction) : ScrollView(direction) { hangsFromTop = true; }

void ListView::setGap(float between) {
    gap = between;
    itemsChanged(0);
}

void ListView::setSize(Size size) {
    ScrollView::setSize(size);
    itemsChanged(0);
}

void ListView::setDirection(Direction direction) {
    ScrollView::setDirection(direction);
    itemsChanged(0);
}

void ListView::refill(const std::function<void()>& fill) {
    auto rest = [this] { return isAcross() ? 0 : innerSize().height - size().height; };  // below the view, at its top
    const float below = rest();  // first: a list that waits for its size moves with it
    // How far the view is from the list's beginning, which a new length doesn't change: with 300
    // of rows, a view of 100 and offset -150 it is 50, and with 500 of rows afterwards the offset
    // becomes 50 - 400 = -350.
    const float shown = (isAcross() ? offset().x : offset().y) + below;
    clear();
    fill();
    setOffset(isAcross() ? Vec2{shown, 0} : Vec2{0, shown - rest()});
}

float ListView::startOf(const Node& row) const {
    Rect box = row.box();
    return isAcross() ? box.x : -box.y - box.height;
}

float ListView::endOf(const Node& row) const {
    Rect box = row.box();
    return isAcross() ? box.x + box.width : -box.y;
}

// Side by side, where more follow than fit, half of the last one in view is cut, so that one sees it.
static float spread(float gap, float width, size_t count, float room) {
    const float step = width + gap, cut = std::fmod(room, step) / width;
    // whole is how many rows fit before a half one. With width 100, gap 10, room 330 and five rows
    // nothing is cut, whole is 2 and the gap grows to 280 / 2 - 100 = 40: two steps of 140 and
    // half a row fill 330.
    const float whole = std::floor((room - width / 2) / step);
    if (float(count) * step - gap <= room || (cut > 0.25f && cut < 0.75f) || whole < 1) return gap;
    return (room - width / 2) / whole - width;
}

void ListView::itemsChanged(size_t first) {
    float gap = this->gap;
    if (isAcross() && !rows().empty()) {
        // The gap depends on the number of rows and the view's width, so a change anywhere places
        // them all again.
        first = 0;
        gap = spread(gap, rows()[0]->box().width, rows().size(), size().width);
    }
    float place = first == 0 ? 0 : endOf(*rows()[first - 1]) + gap;
    for (size_t i = first; i < rows().size(); ++i) {
        Node& row = *rows()[i];
        Rect box = row.box();
        Vec2 corner = isAcross() ? Vec2{place, -(size().height + box.height) / 2} : Vec2{0, -place - box.height};
        // Moved by the difference, since position() needn't be the corner of box().
        Vec2 way = corner - Vec2{box.x, box.y};
        if (way.length() > 0.01f) row.setPosition(row.position() + way);
        place += (isAcross() ? box.width : box.height) + gap;
    }
    float length = rows().empty() ? 0 : place - gap;
    setInnerSize(isAcross() ? Size{length, size().height} : Size{size().width, length});
}

size_t ListView::firstEndingAfter(float place) const {
    auto found = std::partition_point(rows().begin(), rows().end(), [&](auto& row) { return endOf(*row) <= place; });
    return size_t(found - rows().begin());
}

void ListView::shifted() {
    float start = isAcross() ? -offset().x : offset().y + innerSize().height - size().height;
    float end = start + (isAcross() ? size().width : size().height) + MARGIN;
    size_t first = firstEndingAfter(start - MARGIN), next = first;
    for (; next < rows().size() && startOf(*rows()[next]) < end; ++next)
        // One that was left out of the drawing doesn't know yet how far the list has moved.
        if (next < firstShown || next >= endShown) rows()[next]->setPosition(rows()[next]->position());
    firstShown = first;
    endShown = next;
}

int ListView::itemAt(Vec2 point) const {
    float place = isAcross() ? point.x : -point.y;
    size_t index = firstEndingAfter(place);
    // Between two rows the search finds the later one, which starts beyond the point: that gives
    // -1.
    return index < rows().size() && startOf(*rows()[index]) <= place ? int(index) : -1;
}

void ListView::showRow(int index, double seconds) {
    Node* shown = row(index);
    if (!shown) return;
    float start = startOf(*shown), end = endOf(*shown);
    if (isAcross()) {
        float low = -start, high = size().width - end;
        setOffset({std::clamp(offset().x, low, std::max(low, high)), offset().y}, seconds);
    } else {
        // low has the row's end at the view's end, high its start at the view's start. With a row
        // taller than the view low exceeds high, and then its start wins.
        float low = end - innerSize().height, high = start + size().height - innerSize().height;
        setOffset({offset().x, std::clamp(offset().y, std::min(low, high), high)}, seconds);
    }
}

void ListView::scrollToRow(int index, double seconds) {
    Node* shown = row(index);
    if (!shown) return;
    const float start = startOf(*shown);
    if (isAcross()) setOffset({-start, offset().y}, seconds);
    else setOffset({offset().x, start + size().height - innerSize().height}, seconds);
}
