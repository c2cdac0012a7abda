// A soldier on the world map: he walks, runs at his target, fights and falls. Directions count from 0, towards the
// player, counterclockwise in eighths of a turn.
#pragma once
#include "engine/node.h"

int directionOf(Vec2 way);

class Soldier : public Node {
public:
    explicit Soldier(std::string_view kind);  // infantry, cavalry, archer, ballista, anubis

    bool isMounted() const { return kind == "cavalry"; }

    void playStand(int direction);
    void playWalk(int direction);
    void playAttack(Vec2 target, float spread = 1);  // from where he stands; the target as he sees it
    void playDeath(int direction);
    void runToAttack(Vec2 target, int size, bool dies);  // in the space of his group

private:
    void play(std::string_view act, int direction, bool loops, std::function<void()> shoots = {});
    void shoot(Vec2 target, float spread);

    const std::string kind;
    Node& figure;
    int direction = 0;
};
