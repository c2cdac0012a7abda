// Catch the cat: each tap blocks a cell, then the cat makes a step towards the edge.
#include "engine/place.h"
#include "engine/timer.h"
#include "games/catboard.h"
#include "games/game.h"
#include "ui/doors/world.h"
#include "ui/popups/tip.h"

namespace {
class SceneCat : public Game {
public:
    // The word is a child of the cat and moves with it, so cat has to be declared, and thereby set
    // up, before word.
    SceneCat() : Game("day"), cat(layout.add<Image>("games/cat.png")), word(cat.add<Text>(text(6540003), 30.f, RED)) {
        layout.find("score").remove();
        for (int row = 1; row <= CatBoard::SIZE; ++row)
            for (int column = 1; column <= CatBoard::SIZE; ++column) {
                auto& cell = layout.add<Image>("games/cell.png");
                cell.setPosition(CatBoard::placeOf({column, row}));
                cells[{column, row}] = &cell;
            }
        // A throw that hits the cat's cell is dropped and one may hit a blocked cell again, so
        // fewer stones can lie there than were drawn.
        for (int stones = between(3, 5); stones > 0; --stones)
            if (const CatCell stone{between(1, CatBoard::SIZE), between(1, CatBoard::SIZE)}; stone != at) block(stone);
        cat.setName("cat");
        // The cat was added before the cells and would lie beneath them without a higher z.
        cat.setZ(1);
        cat.setPosition(CatBoard::placeOf(at));
        word.setAnchor({0.5f, 0.5f});
        word.setPosition(EAR);
        word.setStyle({.size = 30, .bold = true});
        word.setOutline(3, WHITE);
        ticking = every(this, 1, [this] { word.setText(text(word.text() == text(6540003) ? 6540004 : 6540003)); });
    }

private:
    static constexpr Color RED{0xDC, 0x14, 0x14};
    static constexpr Vec2 EAR{80, 78};  // it says something

    // False means that the tap does not count: the game is over, or the cell is off the board,
    // under the cat or blocked. The cell is blocked before the cat moves, so that its way is
    // sought on the new board.
    bool begin(Vec2 point) override {
        const auto cell = CatBoard::cellAt(point);
        if (isOver || !cell || *cell == at || board.isBlocked(*cell)) return false;
        block(*cell);
        move();
        return true;
    }

    // Keeps board and picture in step. The cell must be on the board, as cells[cell] would make a
    // null pointer for a key that it lacks.
    void block(CatCell cell) {
        constexpr Color LIGHT_RED{255, 128, 128};
        board.block(cell);
        cells[cell]->setTint(LIGHT_RED);
    }

    void move() {
        const auto free = board.freeNeighbours(at);
        // No free neighbour means that the cat is caught. This return also guards the line below:
        // the argument of value_or is worked out even when there is a way out, and an empty list
        // would mean a division by zero.
        if (free.empty()) {
            end(text(6540005));
            return offer(text(6540002), [] { director().pop(); });
        }
        at = board.wayOut(at).value_or(free[size_t(std::rand()) % free.size()]);
        cat.setPosition(CatBoard::placeOf(at));
        if (CatBoard::isEdge(at)) escape();
    }

    void escape() {
        // Set at once, so that taps during the run are refused; end follows only when the cat has
        // reached the top.
        isOver = true;
        // In a corner the column decides: from column 1, row 1 the cat leaps to the left.
        const Vec2 away = at.column == 1                ? Vec2{-40, 0}
                          : at.column == CatBoard::SIZE ? Vec2{40, 0}
                          : at.row == 1                 ? Vec2{0, -40}
                                                        : Vec2{0, 40};
        const float top = std::min(900.f, director().window().height - 54);
        cat.run(sequence(moveBy(0.5, away), moveTo(0.5, {320, top}), call([this] {
            end(text(6540006));
            offerReplay<SceneCat>();
        })));
    }

    // What the cat says stands between the board and the upper edge, with the button below it.
    void end(const std::string& words) {
        isOver = true;
        // The timer is stopped before the word is emptied, or its next tick would write a text
        // again.
        ticking.stop();
        word.setText("");
        // At most 900, less in a low window: a height of 800 gives 746, which puts the words at
        // 670 and the button at 552.
        const float top = std::min(900.f, director().window().height - 54);
        layout.add<Tooltip>(words, 420.f).setPosition(320, top - 76);
        layout.find("btn_end").setPlacement({.upright = {.fromStart = Length{top - 194}}});
    }

    CatBoard board;
    std::map<CatCell, Image*> cells;
    Image& cat;
    Text& word;
    CatCell at{5, 5};
    Timer ticking;
    bool isOver = false;
};
const bool opened = cls::SceneCat.opens<SceneCat>();
}  // namespace
