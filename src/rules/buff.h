// What a rule is told of a lord's bonuses. Their codes stand in tables/bonuses.h.
#pragma once
#include <functional>
#include <map>

using Buff = std::function<double(int code)>;  // 0.2 for 20 percent, of some a whole number; 0 without it

struct Buffs : std::map<int, double> {  // by code
    using map::map;
    double of(int code) const {
        auto found = find(code);
        return found == end() ? 0 : found->second;
    }
    operator Buff() const {
        return [*this](int code) { return of(code); };
    }
};

// The lord's, and those of who leads his troops.
inline Buff joined(Buff lord, Buffs leader) {
    return [lord = std::move(lord), leader = std::move(leader)](int code) { return lord(code) + leader.of(code); };
}
