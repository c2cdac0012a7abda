// Nine by nine round cells, the odd rows half a cell to the left, and a cat that looks for a way off them.
#pragma once
#include "engine/geometry.h"

#include <compare>
#include <optional>
#include <set>
#include <vector>

struct CatCell {
    int column = 0, row = 0;  // from 1
    auto operator<=>(const CatCell&) const = default;
};

class CatBoard {
public:
    static constexpr int SIZE = 9;
    static Vec2 placeOf(CatCell cell);  // its middle
    static std::optional<CatCell> cellAt(Vec2 point);
    static bool isEdge(CatCell cell);

    void block(CatCell cell) { blocked.insert(cell); }
    bool isBlocked(CatCell cell) const { return blocked.contains(cell); }
    std::vector<CatCell> freeNeighbours(CatCell cell) const;  // of one that isn't on the edge
    std::optional<CatCell> wayOut(CatCell cat) const;         // the first step to the edge

private:
    std::set<CatCell> blocked;
};
