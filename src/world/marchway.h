// The way of a march over the map: where it is at any time of the server's clock.
#pragma once
#include "engine/geometry.h"
#include "model/march.h"

class MarchWay {
public:
    MarchWay() = default;
    MarchWay(const March& march, Vec2 home, Vec2 target);  // of the present state
    void goOnFrom(double share, double time);              // sped up on the way

    Vec2 from, to;
    Vec2 at(double time) const { return from + (to - from) * share(time); }
    float share(double time) const;  // of the way, 0 to 1
    bool isUnderWay(double time) const {
        return !steps.empty() && time >= steps.front().time && time < steps.back().time;
    }
    float length() const { return (to - from).length(); }
    float degrees() const { return std::atan2(to.y - from.y, to.x - from.x) * 57.29578f; }  // counterclockwise
    double seconds() const { return steps.empty() ? 0 : steps.back().time - steps.front().time; }

private:
    struct Step {
        double time;
        float share;
    };
    std::vector<Step> steps;  // in between it goes evenly
};
