// Clouds that lie over the whole screen, close and part: the way from one map to another.
#pragma once
#include "engine/node.h"

class Image;

class Clouds : public Node {
public:
    static constexpr double CLOSES = 0.22;  // seconds
    Clouds();                               // closed
    void close();                           // from the sides, over what is about to go
    void part();                            // and go

private:
    void draw(Painter& painter, const Transform& at, Color shade) override;
    Image& bank(bool isRight);
    Image &left, &right;
    bool areClosed = true;
};
