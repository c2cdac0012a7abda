#include "world/marchway.h"

// Black Knights slow down on the way: their path is told by its bends, px_1 to px_4, and the seconds between them. As
// the bends lie on a straight line, the axis with the longer way tells how far along they are.
static std::vector<std::pair<float, double>> legsOf(const Value& path) {
    const int bends = int(path["pCount"].num());
    if (bends != 3 && bends != 4) return {};
    auto place = [&](const char* axis, int bend) { return float(path[fmt::format("{}_{}", axis, bend)].num()); };
    auto part = [&](const char* axis, int bend) {
        const float whole = place(axis, bends) - place(axis, 1);
        return whole ? (place(axis, bend + 1) - place(axis, bend)) / whole : 0;
    };
    std::vector<std::pair<float, double>> legs;
    for (int bend = 1; bend < bends; ++bend)
        legs.emplace_back(
            std::clamp(std::max(part("px", bend), part("py", bend)), 0.f, 1.f), path[fmt::format("t{}", bend)].real());
    return legs;
}

// Attackers halt before what they attack.
static float lastShare(const March& march, float length) {
    constexpr float ROOM = 60;  // for each tile of the target
    const bool halts = march.state == "go" && (march.type == March::attack || march.type == March::rally);
    return halts && length > 0 ? std::max(0.f, 1 - float(march.size) * ROOM / length) : 1;
}

MarchWay::MarchWay(const March& march, Vec2 home, Vec2 target)
    : from(march.state == "go" ? home : target), to(march.state == "go" ? target : home) {
    const double begin = double(march.startTime), end = double(march.endTime);
    steps = {{end, lastShare(march, length())}};
    const auto legs = legsOf(Value::parse(march.blackData));
    for (auto leg = legs.rbegin(); leg != legs.rend(); ++leg) {
        auto& next = steps.front();
        steps.insert(steps.begin(), {next.time - leg->second, std::max(0.f, next.share - leg->first)});
    }
    if (legs.empty()) steps.insert(steps.begin(), {begin, 0});
}

void MarchWay::goOnFrom(double share, double time) {
    const Step last = steps.back();
    steps = {{std::min(time, last.time), std::min(float(share), last.share)}, last};
}

float MarchWay::share(double time) const {
    if (steps.empty()) return 0;
    auto next = std::find_if(steps.begin(), steps.end(), [&](auto& step) { return step.time > time; });
    if (next == steps.end()) return steps.back().share;
    if (next == steps.begin()) return next->share;
    auto before = next - 1;
    return before->share + (next->share - before->share) * float((time - before->time) / (next->time - before->time));
}
