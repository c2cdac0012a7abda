// The player's marches in a list at the window's edge: what each does, how long still, and what can be done about it.
#pragma once
#include "model/march.h"
#include "world/worldcamera.h"

std::string marchIcon(int type);  // what a march is for, as in the ring menus

class MarchTip : public Node {
public:
    MarchTip(WorldCamera& camera, std::function<void(int64_t march)> openMenu);

    void addTip(const March& march);  // in place of its row, if it has one
    void removeTip(const March& march);
    Rect box() const;  // of its rows, in the window

private:
    size_t find(int64_t march) const;
    std::unique_ptr<Node> row(const March& march);

    WorldCamera& camera;
    const std::function<void(int64_t march)> openMenu;
    std::vector<std::pair<int64_t, Node*>> rows;  // by march, from the top
};
