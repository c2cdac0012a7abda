// Nine by nine round cells, the odd rows half a cell to the left, and a cat that looks for a way off them.
#pragma once
#include "engine/geometry.h"

#include <compare>
#include <optional>
#include <set>
#include <vector>

struct Cell {
    int column = 0, row = 0;  // from 1
    auto operator<=>(const Cell&) const = default;
};

class CatBoard {
public:
    static constexpr int SIZE = 9;
    static Vec2 placeOf(Cell cell);  // its middle
    static std::optional<Cell> cellAt(Vec2 point);
    static bool isEdge(Cell cell);

    void block(Cell cell) { blocked.insert(cell); }
    bool isBlocked(Cell cell) const { return blocked.contains(cell); }
    std::vector<Cell> freeNeighbours(Cell cell) const;  // of one that isn't on the edge
    std::optional<Cell> wayOut(Cell cat) const;         // the first step to the edge

private:
    std::set<Cell> blocked;
};
