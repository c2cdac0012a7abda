/*
 * Shows a long list or grid with only as many cells as the view needs. Reloading turns row lengths
 * into running sums; when the offset changes, a binary search in these finds the rows in view, and
 * cells that have left it are filled again for the rows that came in. The content holds the cells,
 * while the shown and spare lists only point to them.
 */
#include "engine/tableview.h"

#include "engine/log.h"

void TableView::setNodes(std::function<std::unique_ptr<Node>()> newMake, std::function<void(Node&, int)> newFill) {
    content().removeChildren();
    shown.clear();
    spare.clear();
    make = std::move(newMake);
    fill = std::move(newFill);
}

void TableView::reload(size_t count, float length) {
    reload(count, [length](int) { return length; });
}

void TableView::reload(size_t count, const std::function<float(int)>& length) {
    total = int(count);
    // Rounded up: 7 items in 3 columns make 3 rows.
    int rows = (total + columns - 1) / columns;
    starts.assign(1, 0);
    for (int row = 0; row < rows; ++row) starts.push_back(starts.back() + length(row));
    // Backwards, so that a row gets the cell that it had: a finger may be on it.
    for (; !shown.empty(); shown.pop_back()) retire(shown.back());
    fitContent();
}

void TableView::fitContent() {
    float length = starts.back() + roomBelow;
    setInnerSize(isAcross() ? Size{length, size().height} : Size{size().width, length});
}

void TableView::refill() {
    for (size_t i = 0; i < shown.size(); ++i) fill(*shown[i], first + int(i));
}

Node* TableView::cell(int index) const {
    return index >= first && index < first + int(shown.size()) ? shown[size_t(index - first)] : nullptr;
}

void TableView::setSize(Size size) {
    ScrollView::setSize(size);
    fitContent();
    for (size_t i = 0; i < shown.size(); ++i) place(*shown[i], first + int(i));
}

int TableView::rowAt(float place) const {
    // With starts 0, 120, 240 a place of 120 is row 1; one before 0 or past 240 is held to the
    // first or last row. There must be at least one row.
    auto next = std::upper_bound(starts.begin(), starts.end(), place);
    return std::clamp(int(next - starts.begin()) - 1, 0, int(starts.size()) - 2);
}

void TableView::shifted() {
    // Offset 0 is the bottom: 1000 of content in a view 400 high then starts at 600, and an offset
    // of -600 starts at 0.
    float start = isAcross() ? -offset().x : offset().y + innerSize().height - size().height;
    float end = start + (isAcross() ? size().width : size().height);
    int from = total == 0 || !make ? 0 : rowAt(start) * columns;
    int to = total == 0 || !make ? 0 : std::min(total, (rowAt(end) + 1) * columns);
    if (from == first && to - from == int(shown.size())) return;

    // Both members are replaced first, since show() finds a cell's slot by the new first index.
    // Cells that leave retire before others are shown, so they can be reused at once.
    auto before = std::exchange(shown, std::vector<Node*>(size_t(to - from)));
    int old = std::exchange(first, from);
    for (Node* cell : before) {
        if (old >= from && old < to) shown[size_t(old - from)] = cell;
        else retire(cell);
        ++old;
    }
    for (int index = from; index < to; ++index)
        if (!shown[size_t(index - from)]) show(index);
}

void TableView::retire(Node* cell) {
    cell->setVisible(false);
    spare.push_back(cell);
}

void TableView::show(int index) {
    if (spare.empty()) spare.push_back(&content().add(make()));
    Node& cell = *spare.back();
    spare.pop_back();
    shown[size_t(index - first)] = &cell;
    cell.setVisible(true);
    guarded("a table's cell", [&] { fill(cell, index); });
    // Placed after filling, as that may change the cell's box.
    place(cell, index);
}

// Rows of 120 in 2 columns put index 5 in row 2, column 1, with its lower edge at -360.
void TableView::place(Node& cell, int index) const {
    int row = index / columns, column = index % columns;
    Vec2 corner = isAcross() ? Vec2{starts[size_t(row)], -float(column + 1) * breadth()}
                             : Vec2{float(column) * breadth(), -starts[size_t(row) + 1]};
    Rect box = cell.box();
    cell.setPosition(cell.position() + corner - Vec2{box.x, box.y});
}

int TableView::itemAt(Vec2 point) const {
    float along = isAcross() ? point.x : -point.y, aside = isAcross() ? -point.y : point.x;
    // An empty table ends here, as its starts.back() is 0, before rowAt would need a row.
    if (along < 0 || along >= starts.back() || aside < 0) return -1;
    int column = std::min(int(aside / breadth()), columns - 1), index = rowAt(along) * columns + column;
    return index < total ? index : -1;
}
