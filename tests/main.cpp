// Runs the tests side by side, each process with files of its own:  tests [WORD] [gtest's options]
#include "engine/director.h"
#include "engine/files.h"
#include "engine/http.h"
#include "engine/store.h"
#include "engine/timer.h"
#include "link/channel.h"
#include "link/request.h"
#include "link/settings.h"
#include "model/system.h"
#include "model/user.h"
#include "server/chance.h"
#include "tests/now.h"
#include "ui/popups/alert.h"

#include <fmt/core.h>
#include <gtest/gtest.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>

#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <map>
#include <span>
#include <thread>
#include <unistd.h>

// Fontconfig keeps offsets where others keep pointers, so that its caches look lost.
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig"; }
// LeakSanitizer finds both functions by their names. With this option it doesn't list what was
// suppressed, which would otherwise stand at the end of a log.
extern "C" const char* __lsan_default_options() { return "print_suppressions=0"; }

namespace {

// What a test still waited for would else be told, and logged, in the next one.
void endRequests() {
    constexpr int PATIENCE = 1000;  // milliseconds
    // Polls until nothing is being fetched, or gives up after a thousand rounds of at least a
    // millisecond. A request that never ends can delay the next test by little more than a second,
    // but not block it.
    for (int i = 0; isFetching() && i < PATIENCE; ++i) {
        pollHttp();
        usleep(1000);
    }
}

// Every test begins in a fresh world, whatever others have left.
class FreshWorld : public testing::EmptyTestEventListener {
    // Runs before the fixture is constructed, so a fixture can still set its own uid or settings.
    // The hooks are emptied before endRequests, so that a late answer meets none of the last
    // test's, and resetState comes after it, so that what such an answer still changes doesn't
    // last.
    void OnTestStart(const testing::TestInfo&) override {
        director().clear();
        files::setWritable("");
        store::clear();
        config::settings = {};
        Request::hooks = {};
        Request::channelHooks = {};
        Request::socketConnectedState = false;
        endRequests();
        Alert::connect();
        UserProxy::uid.clear();
        resetState();
        // Both sources of chance start with the same seed in each test. Its outcome must not
        // depend on which tests ran before, since their order is shuffled.
        std::srand(1);
        server::seedChance(1);
        // The wall clock takes milliseconds, the server time seconds; both are set to the same
        // moment.
        setWallTime(NOW * 1000);
        proxy::systemProxy.setServerTime(NOW);
    }
};

// Lies in memory shared between processes, so it may hold no pointers. The name is a plain array
// because the characters of a std::string could lie in the heap of the child, where the parent
// can't read them.
struct Tally {  // of a process; all see it
    int passed = 0, failed = 0, left = 0;
    char running[200] = "";
};

class Counting : public testing::EmptyTestEventListener {
public:
    explicit Counting(Tally& tally) : tally(tally) {}

private:
    // By now gtest has applied the filter and the share of this process, so only the tests that
    // will run here are counted.
    void OnTestIterationStart(const testing::UnitTest& all, int) override { tally.left = all.test_to_run_count(); }
    void OnTestStart(const testing::TestInfo& test) override {
        std::snprintf(tally.running, sizeof(tally.running), "%s.%s", test.test_suite_name(), test.name());
    }
    void OnTestEnd(const testing::TestInfo& test) override {
        // Counted down only at the end of a test. If the process dies, left still includes the
        // test that was running.
        --tally.left;
        ++(test.result()->Failed() ? tally.failed : tally.passed);
    }

    Tally& tally;
};

// With files of its own.
int runTests(Tally& tally, const std::string& folder) {
    // testing::TempDir() reads this variable. The slash at the end lets a file name be appended
    // directly.
    setenv("TEST_TMPDIR", (folder + "/").c_str(), 1);
    auto& listeners = testing::UnitTest::GetInstance()->listeners();
    // gtest takes ownership of appended listeners and deletes them itself.
    listeners.Append(new FreshWorld);
    listeners.Append(new Counting(tally));
    return RUN_ALL_TESTS();
}

// Counts the tests whose full name contains the word, which is what the filter "*word*" will
// select. It is done by hand because gtest applies its filter only in RUN_ALL_TESTS. An empty word
// is found in every name.
int countTests(std::string_view word) {
    const auto& all = *testing::UnitTest::GetInstance();
    int count = 0;
    for (int i = 0; i < all.total_test_suite_count(); ++i)
        for (int k = 0; k < all.GetTestSuite(i)->total_test_count(); ++k) {
            const auto& test = *all.GetTestSuite(i)->GetTestInfo(k);
            count += fmt::format("{}.{}", test.test_suite_name(), test.name()).find(word) != std::string::npos;
        }
    return count;
}

// The order follows from the seed, and the choice of tests from the share, so both are needed to
// repeat a run. With GTEST_TOTAL_SHARDS set, main starts no further processes.
void tellTheOrder(size_t count, size_t i, const std::string& word) {
    fmt::print(
        "The same order again: GTEST_TOTAL_SHARDS={} GTEST_SHARD_INDEX={} build/test/tests --gtest_random_seed={} {}\n",
        count, i, GTEST_FLAG_GET(random_seed), word);
}

// Each takes its share of the tests. Only those with a failure are heard.
int runSideBySide(std::span<Tally> tallies, const std::string& folder, const std::string& word) {
    std::map<pid_t, size_t> running;
    const std::string count = std::to_string(tallies.size());
    auto logOf = [&](size_t i) { return fmt::format("{}/{}/log", folder, i); };
    for (size_t i = 0; i < tallies.size(); ++i) {
        std::filesystem::create_directory(fmt::format("{}/{}", folder, i));
        // The child inherits the flags, the chosen seed and the shared tallies from the parent.
        const pid_t process = fork();
        if (process == 0) {
            prctl(PR_SET_PDEATHSIG, SIGKILL);  // nobody would hear it
            setenv("GTEST_TOTAL_SHARDS", count.c_str(), 1);
            setenv("GTEST_SHARD_INDEX", std::to_string(i).c_str(), 1);
            const int log = open(logOf(i).c_str(), O_WRONLY | O_CREAT | O_APPEND, 0644);
            dup2(log, STDOUT_FILENO);
            dup2(log, STDERR_FILENO);
            setvbuf(stdout, nullptr, _IOLBF, 0);  // what a crash leaves is whole, and in its order
            // Leaves the child here. If it returned to main it would remove the folder that the
            // others still use.
            std::exit(runTests(tallies[i], fmt::format("{}/{}", folder, i)));
        }
        running[process] = i;
    }
    int result = 0, status = 0;
    while (!running.empty()) {
        // Takes whichever child ends first and turns its process id back into its index, which
        // names its log and its tally.
        const size_t i = running.extract(wait(&status)).mapped();
        if (status == 0) continue;
        result = 1;
        std::ifstream log(logOf(i));
        fmt::print("{}", std::string(std::istreambuf_iterator<char>(log), {}));
        Tally& tally = tallies[i];
        // Tests are left only if the process ended before its last one. With none left it ran to
        // the end, and the log alone tells why its status isn't 0.
        if (tally.left)
            fmt::print("{} has ended its process: with it {} tests count as failed\n", tally.running, tally.left);
        tally.failed += tally.left;
        tellTheOrder(tallies.size(), i, word);
    }
    return result;
}

}  // namespace

int main(int argc, char** argv) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);  // whichever test makes the first sound
    GTEST_FLAG_SET(shuffle, true);
    GTEST_FLAG_SET(brief, true);
    testing::InitGoogleTest(&argc, argv);
    // InitGoogleTest has removed the options it knows from argv, so the first argument that
    // remains is the word.
    const std::string word = argc > 1 ? argv[1] : "";
    if (!word.empty()) GTEST_FLAG_SET(filter, "*" + word + "*");
    // With 0 each process would pick a seed from the time by itself. It is chosen here, before any
    // fork, so that all have the same one and it can be printed; the result lies between 1 and
    // 99,999.
    if (!GTEST_FLAG_GET(random_seed)) GTEST_FLAG_SET(random_seed, 1 + getpid() % 99'999);

    std::string folder = std::filesystem::temp_directory_path() / "testsXXXXXX";
    if (!mkdtemp(folder.data())) return std::perror(folder.c_str()), 1;
    constexpr int WORTH_IT = 10;  // tests: each process reads the tables anew
    const int cores = int(std::thread::hardware_concurrency());
    const bool isShare = std::getenv("GTEST_TOTAL_SHARDS");
    // One process for every ten tests, but no more than there are cores: 57 tests on 4 cores give
    // 5, cut to 4, and 19 tests give 1. hardware_concurrency may return 0, hence the inner max. A
    // process that is itself a share doesn't split again.
    const auto count = size_t(isShare ? 1 : std::clamp(countTests(word) / WORTH_IT, 1, std::max(1, cores)));
    // Mapped before the fork, so that the children write into the very tallies that are added up
    // below.
    void* shared = mmap(nullptr, count * sizeof(Tally), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    const std::span tallies(new (shared) Tally[count], count);
    const int result = count == 1 ? runTests(tallies[0], folder) : runSideBySide(tallies, folder, word);
    std::filesystem::remove_all(folder);
    if (result && count == 1 && !isShare) tellTheOrder(1, 0, word);
    int passed = 0, failed = 0;
    for (auto& each : tallies) passed += each.passed, failed += each.failed;
    fmt::print("{} passed, {} failed\n", passed, failed);
    return result;
}
