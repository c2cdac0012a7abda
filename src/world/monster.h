// Those who hold a tile of the world against all lords.
#pragma once
#include "engine/node.h"
#include "model/world.h"

class Monster : public Node {
public:
    explicit Monster(int code);
    explicit Monster(const MapObject& boss);  // a world boss with its health

    bool isHallowMonster() const;  // of a feast: a picture that hops
    bool isWorldBoss() const;
    float foot() const;  // how far below its place it stands, so below 0
    void playStand();
    void playAttack();
    void playDeath();

private:
    void play(std::string_view clip, bool loops);
    const int code;
    Node* look;
};
