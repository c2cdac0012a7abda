#include "engine/director.h"
#include "engine/files.h"
#include "engine/store.h"
#include "engine/timer.h"
#include "link/channel.h"
#include "link/request.h"
#include "link/settings.h"
#include "model/system.h"
#include "model/user.h"
#include "tests/now.h"
#include "ui/popups/alert.h"

#include <gtest/gtest.h>

#include <cstdlib>

// Fontconfig keeps offsets where others keep pointers, so that its caches look lost.
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig"; }

// Every test begins in a fresh world, whatever others have left.
class FreshWorld : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        director().clear();
        files::setWritable("");
        store::clear();
        config::settings = {};
        Request::hooks = {};
        Request::channelHooks = {};
        Request::socketConnectedState = false;
        Alert::connect();
        UserProxy::uid.clear();
        resetState();
        std::srand(1);
        setWallTime(NOW * 1000);
        proxy::systemProxy.setServerTime(NOW);
    }
};

int main(int argc, char** argv) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);  // whichever test makes the first sound
    GTEST_FLAG_SET(shuffle, true);
    testing::InitGoogleTest(&argc, argv);
    auto& all = *testing::UnitTest::GetInstance();
    all.listeners().Append(new FreshWorld);
    int result = RUN_ALL_TESTS();
    std::printf("%d passed, %d failed; this order again: --gtest_random_seed=%d\n", all.successful_test_count(),
        all.failed_test_count(), all.random_seed());
    return result;
}
