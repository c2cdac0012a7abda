// A soldier on a map: he walks, runs at his target, fights and falls.
#pragma once
#include "ui/figures/figure.h"

class Soldier : public Figure {
public:
    explicit Soldier(std::string_view kind);  // infantry, cavalry, archer, ballista, anubis

    const std::string& type() const { return kind; }
    bool isMounted() const { return kind == "cavalry"; }
    int direction() const { return looksTo; }

    void playStand(int direction);
    void playWalk(int direction);
    void playAttack(Vec2 target, float spread = 1);  // from where he stands; the target as he sees it
    void playDeath(int direction);
    void runTo(Vec2 place, std::function<void()> arrived = {});  // in the space of his group
    void runToAttack(Vec2 target, int size, bool dies);
    int line = 0;  // of an engine, in sixteenths of a turn: so several keep apart round their target

private:
    void act(std::string_view what, int direction, PlayOptions options = {.loop = true});
    void shoot(Vec2 target, float spread);

    const std::string kind;
    int looksTo = 0;
};

// What an engine throws, with the dust behind it, which stays where it is on the ground.
std::unique_ptr<Node> makeStone(Node& ground);
