#include "city/parts.h"
#include "engine/picture.h"
#include "link/settings.h"
#include "model/army.h"
#include "tables/city.h"
#include "ui/figures/ranks.h"
#include "ui/keep.h"

#include <numeric>

// The soldiers at home as blocks of small figures, drawn in one go: a full square has some three hundred.
class SoldierMatrix : public Node {
public:
    explicit SoldierMatrix(const City& city) : city(city) {
        keep(*this, [this] { refresh(); });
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

    struct Block {
        PicturePtr picture;
        std::vector<Vec2> figures;
        Rect box;
    };

    void refresh() {
        if (city.buildBgr.child(RECRUITS)) return;  // they are on their way here
        KindCounts soldiers{};
        for (auto& [code, num] : proxy::armsProxy.getAvailableArms())
            for (size_t kind = 0; kind < soldiers.size(); ++kind)
                if (code / 100000 == SOLDIER_KINDS[kind].family) soldiers[kind] += num;
        if (std::exchange(shown, soldiers) == soldiers) return;
        // A full block stands for so many that the square has room for all.
        const int64_t total = std::accumulate(soldiers.begin(), soldiers.end(), int64_t{0});
        const int64_t unit = (total + 19999) / 20000 * 1000;

        blocks.clear();
        place = 0;
        for (size_t kind = 0; kind < soldiers.size(); ++kind) {
            const int64_t figures = unit ? (soldiers[kind] * PARADE_BLOCKS[kind].full() + unit - 1) / unit : 0;
            if (config::settings.PP) placeGroups(kind, int(figures));
            else placeBlocks(kind, int(figures));
        }
    }

    void placeBlocks(size_t kind, int figures) {
        constexpr float SLANT = 27 * float(M_PI) / 180;
        const Vec2 along{15 * std::cos(SLANT), -15 * std::sin(SLANT)},
            back{-20 * std::cos(SLANT), -20 * std::sin(SLANT)};
        const ParadeBlock& shape = PARADE_BLOCKS[kind];
        for (; figures > 0; figures -= shape.full()) {
            auto* slot = config::squareConfig.find(int(blocks.size()) + 1);
            if (!slot) return;
            std::vector<Vec2> places;
            for (int i = 0; i < std::min(figures, shape.full()); ++i)
                places.push_back(along * float(i % shape.across) + back * float(i / shape.across));
            addBlock(kind, Vec2{float(slot->x), float(slot->y)} + shape.shift, places);
        }
    }

    // The other edition's are fewer in a group, on eight by eight places; some of these stay free.
    void placeGroups(size_t kind, int figures) {
        static constexpr struct {
            int side;  // of a square group
            int most;
            Vec2 step, shift;
        } GROUPS[] = {{2, 4, {24, 12}, {}}, {1, 1, {1, 1}, {0, -16}}, {3, 9, {16, 8}, {}}, {2, 2, {24, 12}, {0, -24}}};
        auto& [side, most, step, shift] = GROUPS[kind];
        for (; figures > 0; figures -= most, ++place) {
            if (place == 32) place = 33;
            if (place == 40) place = 42;
            if (place == 48) place = 52;
            if (place > 55) return;
            const auto row = float(place / 8), column = float(place % 8);
            std::vector<Vec2> places;
            for (int i = 0; i < std::min(figures, most); ++i) places.push_back(diamondPlace(i, side, step));
            addBlock(kind, Vec2{721 - 72 * row + 66 * column, 1719 - 36 * row - 33 * column} + shift, places);
        }
    }

    void addBlock(size_t kind, Vec2 at, std::vector<Vec2> places) {
        constexpr float ROOM = 50;  // for the others, on all sides of the first
        const Vec2 corner = at - Vec2{SIDE / 2, SIDE / 2 - FOOT};
        for (Vec2& place : places) place = place + corner;
        blocks.push_back({picture(fmt::format("soldier/{}/stand/RT00.png", SOLDIER_KINDS[kind].name)),
            std::move(places), {corner.x - ROOM, corner.y - ROOM, SIDE + 2 * ROOM, SIDE + 2 * ROOM}});
    }

    const City& city;
    std::vector<Block> blocks;
    KindCounts shown{};
    int place = 0;  // the next one of the other edition
};

void addSquare(City& city) {
    city.soldierBgr.add<SoldierMatrix>(city);
    // Guards walk along its lower edge.
    Node& patrol = city.soldierBgr.add(makePatrol({.angle = 30, .way = 280, .seconds = 10}));
    patrol.setPosition(300, 1450);
}
