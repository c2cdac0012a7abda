#include "engine/place.h"

std::optional<float> Span::sizeIn(float side) const {
    if (fills) return side;
    if (fromStart && fromEnd) return std::max(0.f, side - fromStart->of(side) - fromEnd->of(side));
    if (size) return size->of(side);
    return {};
}

void Stack::setGap(float between) {
    gap = between;
    childrenChanged(0);
}

void Stack::setSpread(bool spread) {
    isSpread = spread;
    childrenChanged(0);
}

void Stack::setPadding(float around) {
    padding = around;
    childrenChanged(0);
}

void Stack::setAlign(Align across) {
    align.x = float(across) / 2;
    childrenChanged(0);
}

void Stack::setLevel(Level upright) {
    align.y = 1 - float(upright) / 2;
    childrenChanged(0);
}

void Stack::setSize(Size size) {
    given = size;
    childrenChanged(0);
}

void Stack::childrenChanged(size_t) {
    if (isArranging) return;
    isStale = true;
    resized();
}

void Stack::placeChild(Node&) {}  // all at once, when their places are needed

Size Stack::measured() const {
    if (isStale && !isArranging) const_cast<Stack*>(this)->arrange();
    return fitted;
}

static Size boxOf(const Node& node) {
    Size size = node.size();
    return {size.width * std::abs(node.scale().x), size.height * std::abs(node.scale().y)};
}

static const Span* spanOf(const Node& node, bool upright) {
    const Placement* rule = node.placement();
    return !rule ? nullptr : upright ? &rule->upright : &rule->across;
}

void Stack::arrange() {
    isArranging = true;
    auto along = [this](auto& size) -> auto& { return isUpright ? size.height : size.width; };
    auto aside = [this](auto& size) -> auto& { return isUpright ? size.width : size.height; };
    auto fills = [this](const Node& child) {
        const Span* span = spanOf(child, isUpright);
        return span && span->fills;
    };

    Size room{std::max(given.width - 2 * padding, 0.f), std::max(given.height - 2 * padding, 0.f)};
    Size used;  // along: all together, aside: the largest
    int fillers = 0;
    auto measure = [&](Node& child, Size space) {
        child.fitTo(space);
        Size box = boxOf(child);
        along(used) += along(box);
        aside(used) = std::max(aside(used), aside(box));
    };
    for (auto& child : children()) {
        if (fills(*child))
            ++fillers;
        else
            measure(*child, room);
    }
    const auto gaps = float(std::max<size_t>(children().size(), 1) - 1);
    if (fillers > 0) {
        Size share = room;
        along(share) = std::max(0.f, (along(room) - along(used) - gap * gaps) / float(fillers));
        for (auto& child : children())
            if (fills(*child)) measure(*child, share);
    }
    float between = isSpread && gaps > 0 ? std::max(0.f, (along(room) - along(used)) / gaps) : gap;
    along(used) += between * gaps;

    if (given.width == 0) room.width = used.width;
    if (given.height == 0) room.height = used.height;
    fitted = {room.width + 2 * padding, room.height + 2 * padding};

    Vec2 corner{padding + (room.width - used.width) * align.x, padding + (room.height - used.height) * align.y};
    if (isUpright) corner.y += used.height;
    for (auto& child : children()) {
        Size box = boxOf(*child);
        if (isUpright) corner.y -= box.height;
        Vec2 at = corner;
        const Span* span = spanOf(*child, !isUpright);
        float start = span && !span->isFree() ? span->placeIn(aside(room), 0, [&] { return aside(box); })
                                              : (aside(room) - aside(box)) * (isUpright ? align.x : align.y);
        (isUpright ? at.x : at.y) = padding + start;
        Vec2 anchor = child->anchor(), scale = child->scale();
        child->putAt(at + Vec2{box.width * (scale.x < 0 ? 1 - anchor.x : anchor.x),
                               box.height * (scale.y < 0 ? 1 - anchor.y : anchor.y)});
        if (isUpright)
            corner.y -= between;
        else
            corner.x += box.width + between;
    }
    isStale = isArranging = false;
}
