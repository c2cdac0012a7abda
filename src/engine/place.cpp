#include "engine/place.h"

#include "engine/label.h"
#include "engine/script.h"

std::optional<float> Span::sizeIn(float side) const {
    if (fills) return side;
    if (fromStart && fromEnd) return std::max(0.f, side - fromStart->of(side) - fromEnd->of(side));
    if (size) return size->of(side);
    return {};
}

Stack::Stack(bool upright) : isUpright(upright), align(upright ? Vec2{0.5f, 1} : Vec2{0, 0.5f}) { setStale(true); }
Stack::~Stack() { setStale(false); }

void Stack::setStale(bool stale) {
    unplaced += stale - isStale;
    isStale = stale;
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
    setStale(true);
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

static const Span& spanOf(const Node& node, bool upright) {
    static const Span none;
    const Placement* rule = node.placement();
    return !rule ? none : upright ? rule->upright : rule->across;
}

// In Arabic a word lies right of the texts that follow it in a row, as in a sentence; figures and foreign names keep
// their order, and so do columns: texts that all have a width.
static void orderTexts(std::vector<Node*>& items) {
    auto isText = [](Node* each) { return dynamic_cast<Text*>(each) && !spanOf(*each, false).fills; };
    auto isColumn = [](Node* each) { return spanOf(*each, false).size.has_value(); };
    auto isFromRight = [](Node* each) { return readsFromRight(each->shownText()); };
    for (auto at = items.begin(); (at = std::find_if(at, items.end(), isText)) != items.end();) {
        const auto start = at;
        at = std::find_if_not(start, items.end(), isText);
        if (!isFromRight(*start) || std::all_of(start, at, isColumn)) continue;
        std::reverse(start, at);
        for (auto part = start; part != at;) {
            const auto end = std::find_if(part, at, isFromRight);
            std::reverse(part, end);
            part = std::find_if_not(end, at, isFromRight);
        }
    }
}

// "Along" is the direction in which the children follow each other, "aside" the other one.
void Stack::arrange() {
    isArranging = true;
    auto along = [this](auto& size) -> auto& { return isUpright ? size.height : size.width; };
    auto aside = [this](auto& size) -> auto& { return isUpright ? size.width : size.height; };
    Size room{std::max(given.width - 2 * padding, 0.f), std::max(given.height - 2 * padding, 0.f)};
    Size used;

    // Those behind and in front of the others take no part: backgrounds, and what sits on a corner.
    std::vector<Node*> items;
    for (auto& child : children())
        if (child->z() == 0) items.push_back(child.get());
    if (!isUpright && readsFromRight()) orderTexts(items);

    // Those that are as wide as all lie by the widest other one, those that take the rest come last.
    std::vector<Node*> fillers;
    if (aside(given) == 0)
        for (Node* child : items)
            if (!spanOf(*child, !isUpright).followsParent()) {
                child->fitTo(room);
                Size box = boxOf(*child);
                aside(room) = std::max(aside(room), aside(box));
            }
    auto measure = [&](Node& child, Size space) {
        child.fitTo(space);
        Size box = boxOf(child);
        along(used) += along(box);
        aside(used) = std::max(aside(used), aside(box));
    };
    for (Node* child : items) {
        if (spanOf(*child, isUpright).fills) fillers.push_back(child);
        else measure(*child, room);
    }
    const auto gaps = float(std::max<size_t>(items.size(), 1) - 1);
    Size share = room;
    along(share) = std::max(0.f, (along(room) - along(used) - gap * gaps) / float(std::max<size_t>(fillers.size(), 1)));
    for (Node* child : fillers) measure(*child, share);

    const float between = isSpread && gaps > 0 ? std::max(0.f, (along(room) - along(used)) / gaps) : gap;
    along(used) += between * gaps;
    if (given.width == 0) room.width = used.width;
    if (given.height == 0) room.height = used.height;
    fitted = {room.width + 2 * padding, room.height + 2 * padding};

    // From the left, or from the top down.
    float next = isUpright ? used.height + (room.height - used.height) * align.y : (room.width - used.width) * align.x;
    for (Node* child : items) {
        Size box = boxOf(*child);
        const Span& span = spanOf(*child, !isUpright);
        float start = isUpright ? next - box.height : next;
        float off = span.isFree() ? (aside(room) - aside(box)) * (isUpright ? align.x : align.y)
                                  : span.placeIn(aside(room), 0, [&] { return aside(box); });
        Vec2 corner = isUpright ? Vec2{off, start} : Vec2{start, off}, anchor = child->anchor(), scale = child->scale();
        child->putAt({padding + corner.x + box.width * (scale.x < 0 ? 1 - anchor.x : anchor.x),
            padding + corner.y + box.height * (scale.y < 0 ? 1 - anchor.y : anchor.y)});
        next = isUpright ? start - between : start + box.width + between;
    }
    for (auto& child : children())
        if (child->z() != 0) child->placeIn(fitted);
    isArranging = false;
    setStale(false);
}
