/*
 * Maps points to cells and back, and finds the cat's next step by a best-first search over cells
 * that aren't blocked. wayOut() spreads through freeNeighbours() and stops at the first edge cell
 * it takes up. Between calls nothing but the set of blocked cells is kept.
 */
#include "games/catboard.h"

#include <map>

constexpr float STEP = 64;

static bool isOdd(int row) { return row % 2 == 1; }

Vec2 CatBoard::placeOf(CatCell cell) {
    return {16 + STEP * float(cell.column) - (isOdd(cell.row) ? STEP / 2 : 0), 16 + STEP * float(cell.row)};
}

std::optional<CatCell> CatBoard::cellAt(Vec2 point) {
    // Adding 16 puts a cell's middle on half a step: column 1, row 1 has its middle at (48, 80),
    // and 96 / 64 = 1.5 rounds down to 1.
    const int row = int(std::floor((point.y + 16) / STEP));
    const int column = int(std::floor((point.x + 16 + (isOdd(row) ? STEP / 2 : 0)) / STEP));
    if (std::min(row, column) < 1 || std::max(row, column) > SIZE) return {};
    return CatCell{column, row};
}

bool CatBoard::isEdge(CatCell cell) {
    return std::min(cell.column, cell.row) == 1 || std::max(cell.column, cell.row) == SIZE;
}

std::vector<CatCell> CatBoard::freeNeighbours(CatCell cell) const {
    const auto [column, row] = cell;
    // Odd rows lie to the left, so their second neighbour above and below is at column - 1, that
    // of an even row at column + 1. The range isn't checked.
    const int side = isOdd(row) ? column - 1 : column + 1;
    std::vector<CatCell> free;
    for (CatCell next : {CatCell{side, row - 1}, {side, row + 1}, {column, row - 1}, {column - 1, row},
             {column + 1, row}, {column, row + 1}})
        if (!isBlocked(next)) free.push_back(next);
    return free;
}

// About how many steps are left.
static int toEdge(CatCell cell) {
    auto along = [](int place) { return place < 5 ? place : CatBoard::SIZE - place; };
    return std::min(along(cell.column), along(cell.row));
}

std::optional<CatCell> CatBoard::wayOut(CatCell cat) const {
    struct Step {
        int steps, cost;
        CatCell from;
    };
    std::map<CatCell, Step> found{{cat, {0, toEdge(cat), cat}}};
    std::vector<CatCell> open;
    CatCell at = cat;
    while (!isEdge(at)) {
        const int steps = found[at].steps + 1;
        const Step step{steps, steps + toEdge(at), at};
        for (CatCell next : freeNeighbours(at)) {
            auto [known, isNew] = found.try_emplace(next, step);
            if (isNew) open.push_back(next);
            else if (step.cost < known->second.cost) known->second = step;
        }
        // Nothing is left to open: the cat is shut in.
        if (open.empty()) return {};
        const auto best = std::ranges::min_element(open, {}, [&](CatCell cell) { return found[cell].cost; });
        // Copied first, as erase() makes best invalid.
        at = *best;
        open.erase(best);
    }
    while (found[at].from != cat) at = found[at].from;
    // The cell reached straight from the cat. A cat that is already on the edge gets its own cell
    // back.
    return at;
}
