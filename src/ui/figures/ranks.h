// How soldiers stand together: an army on its way, a troop of one kind, a parade.
#pragma once
#include "engine/value.h"
#include "ui/figures/soldier.h"

#include <array>

struct SoldierKind {
    const char* name;  // of its pictures
    int family;        // arms code / 100000
};
inline constexpr std::array<SoldierKind, 4> SOLDIER_KINDS{
    {{"infantry", 423}, {"cavalry", 424}, {"archer", 425}, {"ballista", 426}}};
using KindCounts = std::array<int64_t, 4>;  // in that order
KindCounts countKinds(const Value& army);   // {arms code: soldiers}

// The ranks of an army that goes to the right, one behind the other; there is a second one of those who are many.
struct RankLook {
    std::array<int, 4> numInLine{4, 3, 4, 1};  // in a rank of each kind
    float gap = 1, depth = 1;                  // times the usual one between the men of a rank, between ranks
    int most = 2;                              // ranks of each kind
};
struct Ranks {
    struct Place {
        const char* kind;
        Vec2 at;
        float behind;  // in steps
    };
    std::vector<Place> places;
    float length = 0;  // in steps
};
Ranks ranksOf(const Value& army, const RankLook& look = {});

// Where one of a troop stands that forms a diamond, so many to a side. The other edition has them.
constexpr Vec2 diamondPlace(int number, int side, Vec2 step) {
    const int across = number % side, back = number / side;
    return {float(across - back) * step.x, -float(across + back) * step.y};
}

// Soldiers of one kind who keep together: in a line, or as a crowd.
class Army : public Node {
public:
    Army(std::string_view kind, int count, bool isLine = false, float size = 1);

    void playWalk(int direction) { play("walk", direction, {.loop = true}); }
    void playAttack(int direction) { play("attack", direction, {.loop = true}); }
    void playStand(int direction) { play("stand", direction, {}); }

private:
    void play(std::string_view act, int direction, const PlayOptions& options);

    const bool turns;                               // as a whole, with its direction
    std::vector<std::pair<Figure*, Vec2>> figures;  // where they are while they look at the player
};

// Guards who go to and fro, one behind the other. The angle is that of their way, clockwise from the right.
struct Patrol {
    int guards = 4;
    float angle = 0, gap = 30, way = 300;
    double seconds = 10;  // for one way
};
std::unique_ptr<Node> makePatrol(const Patrol& patrol = {});

// A block of a parade: so many across in so many rows.
struct ParadeBlock {
    int across, rows;
    Vec2 shift;
    int full() const { return across * rows; }
};
inline constexpr ParadeBlock PARADE_BLOCKS[] = {{4, 3, {}}, {4, 2, {-6, -12}}, {4, 3, {}}, {1, 1, {}}};

// Blocks of all kinds, so many beside each other, before one of the four sides of a city: they look away from it.
std::unique_ptr<Node> makeParade(const KindCounts& figures, int blocksInRow, int side);
// Soldiers of one kind on a map, in rows along its slanted axes.
std::unique_ptr<Node> makeSquare(std::string_view kind, int count, int rows, int across);
