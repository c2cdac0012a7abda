// What stands on the city's map: its parts are drawn and touched only while the window is near.
#pragma once
#include "engine/node.h"

class MapNode : public Node {
protected:
    explicit MapNode(const Rect& reach) : reach(reach) {}
    std::pair<size_t, size_t> childrenInView() const override;

    Rect reach;  // round its place
};
