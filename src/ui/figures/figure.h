// Who moves on a map: a layout whose clips are named by what it does and where it looks, as "walk3". Directions count
// from 0, towards the player, counterclockwise in eighths of a turn. Layouts may leave out 5 to 7: those who look left
// are then mirrored ones who look right.
#pragma once
#include "engine/timeline.h"

int directionOf(Vec2 way);

class Figure : public Node {
public:
    explicit Figure(std::string_view layout);  // "soldier/infantry.csb"

    void play(std::string_view act, int direction, PlayOptions options = {.loop = true});
    void setPaused(bool paused);  // what it does, and its way
    Node& body() const { return look; }

private:
    Node& look;
};
