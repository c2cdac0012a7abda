#include <chrono>
#include <cstring>

#include "bench/bench.h"

namespace {
struct Entry {
    const char* name;
    double limit;
    std::function<double()> figure;
};
}  // namespace

static std::vector<Entry>& entries() {
    static std::vector<Entry> all;
    return all;
}

Measure::Measure(const char* name, double limit, std::function<double()> figure) {
    entries().push_back({name, limit, std::move(figure)});
}

static double seconds(const std::function<void()>& f) {
    using Clock = std::chrono::steady_clock;
    auto begin = Clock::now();
    f();
    return std::chrono::duration<double>(Clock::now() - begin).count();
}

double bestSeconds(const std::function<void()>& f) {
    double best = seconds(f), spent = best;
    for (int i = 0; i < 200 && spent < 1; ++i) {
        double now = seconds(f);
        best = std::min(best, now);
        spent += now;
    }
    return best;
}

double ratio(const std::function<void()>& f, const std::function<void()>& other) {
    double mine = seconds(f), theirs = seconds(other), spent = mine + theirs;
    for (int i = 0; i < 300 && spent < 3; ++i) {
        double a = seconds(f), b = seconds(other);
        mine = std::min(mine, a), theirs = std::min(theirs, b);
        spent += a + b;
    }
    return mine / theirs;
}

int main(int argc, char** argv) {
    int beyond = 0;
    for (auto& entry : entries()) {
        if (argc > 1 && !std::strstr(entry.name, argv[1])) continue;
        double figure = entry.figure();
        beyond += figure > entry.limit;
        fmt::print("{:<50} {:>8.3f}  limit {:g}{}\n", entry.name, figure, entry.limit,
                   figure > entry.limit ? "  BEYOND" : "");
    }
    return beyond > 0;
}
