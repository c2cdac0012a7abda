// Clouds that lie over the whole screen, close and part: the way from one map to another.
#pragma once
#include "engine/node.h"

#include <functional>

class Image;

class Clouds : public Node {
public:
    Clouds();                                  // closed; it takes all touches until it parts
    void close(std::function<void()> closed);  // from the sides
    void part();                               // and goes

private:
    Image& bank(bool isRight);
    Image &left, &right;
};
