#include "city/parts.h"
#include "engine/notice.h"
#include "engine/picture.h"
#include "model/army.h"
#include "model/notices.h"
#include "tables/city.h"

#include <cmath>

// The soldiers at home as blocks of small figures, drawn in one go: a full square has some three hundred.
class SoldierMatrix : public Node {
public:
    SoldierMatrix() {
        refresh();
        listen(this, notice::UPDATE_ARMYSQUARE, [this](const Value&) { refresh(); });
    }

    void draw(Painter& painter, const Transform& at, Color shade) override {
        for (auto& block : blocks) {
            if (!painter.sees(at.box(block.box))) continue;
            auto look = block.picture->look();
            for (Vec2 figure : block.figures)
                painter.quad(look.texture, at, {figure.x, figure.y, SIDE, SIDE}, look.uv, shade * look.color);
        }
    }

private:
    static constexpr float SIDE = 72, FOOT = 18;  // of a figure; it stands that far below its middle

    struct Kind {
        const char* name;
        int troops, across, rows;  // code / 100000
        Vec2 shift;
        int full() const { return across * rows; }
    };
    struct Block {
        PicturePtr picture;
        std::vector<Vec2> figures;
        Rect box;
    };

    void refresh() {
        static const Kind kinds[] = {{"infantry", 423, 4, 3, {}},
                                     {"cavalry", 424, 4, 2, {-6, -12}},
                                     {"archer", 425, 4, 3, {}},
                                     {"ballista", 426, 1, 1, {}}};
        std::map<int, int64_t> soldiers;
        int64_t total = 0;
        for (auto& [code, num] : proxy::armsProxy.getAvailableArms()) soldiers[code / 100000] += num, total += num;
        // A full block stands for so many that the square has room for all.
        const int64_t unit = (total + 19999) / 20000 * 1000;

        blocks.clear();
        for (auto& kind : kinds)
            if (int64_t num = soldiers[kind.troops]; num > 0) place(kind, int((num * kind.full() + unit - 1) / unit));
    }

    void place(const Kind& kind, int figures) {
        constexpr float SLANT = 27 * float(M_PI) / 180;
        const Vec2 along{15 * std::cos(SLANT), -15 * std::sin(SLANT)},
            back{-20 * std::cos(SLANT), -20 * std::sin(SLANT)};
        for (; figures > 0; figures -= kind.full()) {
            auto* slot = config::squareConfig.find(int(blocks.size()) + 1);
            if (!slot) return;
            Vec2 first = Vec2{float(slot->x), float(slot->y)} + kind.shift - Vec2{SIDE / 2, SIDE / 2 - FOOT};
            Block block{picture(fmt::format("soldier/{}/stand/RT00.png", kind.name)), {}, {}};
            for (int i = 0; i < std::min(figures, kind.full()); ++i)
                block.figures.push_back(first + along * float(i % kind.across) + back * float(i / kind.across));
            block.box = {first.x + back.x * 2, first.y + back.y * 2 + along.y * 3, SIDE + 100, SIDE + 60};
            blocks.push_back(std::move(block));
        }
    }

    std::vector<Block> blocks;
};

void addSquare(City& city) { city.soldierBgr.add<SoldierMatrix>(); }
