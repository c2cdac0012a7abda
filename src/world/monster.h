// Those who hold a tile of the world against all lords.
#pragma once
#include "engine/node.h"
#include "model/world.h"

class Monster : public Node {
public:
    explicit Monster(int code);
    explicit Monster(const MapObject& boss);  // a world boss with its health

    static constexpr float FEET = 35;  // below the middle of its tile

    bool isHallowMonster() const;  // of a feast: a picture that hops
    bool isWorldBoss() const;
    float foot() const;  // how far below its place it stands, so below 0
    void playStand(bool mayWander = true);
    void playAttack(Vec2 enemy = {});  // where he stands, seen from here
    void playDeath();

private:
    void play(std::string_view clip, bool loops);
    Vec2 postOf(const Node& one) const;
    void turn(Node& one, float right) const;
    void wander();
    const int code;
    Node* look;
    Node* mate = nullptr;  // in the other edition some come in twos
};
