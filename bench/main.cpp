#include "bench/bench.h"

#include <sys/wait.h>

#include <chrono>
#include <cstring>
#include <fstream>
#include <unistd.h>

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

double ratio(const std::function<void()>& f, const std::function<void()>& other) {
    double mine = seconds(f), theirs = seconds(other), spent = mine + theirs;
    for (int i = 0; i < 300 && spent < 3; ++i) {
        double a = seconds(f), b = seconds(other);
        mine = std::min(mine, a), theirs = std::min(theirs, b);
        spent += a + b;
    }
    return mine / theirs;
}

double heldMegabytes() {
    int64_t all = 0, held = 0;
    std::ifstream("/proc/self/statm") >> all >> held;
    return double(held * sysconf(_SC_PAGESIZE)) / 1e6;
}

static bool holds(const Entry& entry) {
    const double figure = entry.figure();
    const bool beyond = figure > entry.limit;
    fmt::print("{:<62} {:>7.3f}  limit {:g}{}\n", entry.name, figure, entry.limit, beyond ? "  BEYOND" : "");
    std::fflush(stdout);
    return !beyond;
}

int main(int argc, char** argv) {
    int failed = 0;
    for (auto& entry : entries()) {
        if (argc > 1 && !std::strstr(entry.name, argv[1])) continue;
        // Each in a process of its own: what one leaves in memory would slow the next.
        const pid_t child = fork();
        if (child == 0) _exit(holds(entry) ? 0 : 1);
        int status = 1;
        waitpid(child, &status, 0);
        failed += status != 0;
    }
    return failed > 0;
}
