#include <gtest/gtest.h>

#include <cstdlib>

// Fontconfig keeps offsets where others keep pointers, so that its caches look lost.
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig"; }

int main(int argc, char** argv) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);  // whichever test makes the first sound
    testing::InitGoogleTest(&argc, argv);
    int result = RUN_ALL_TESTS();
    auto& all = *testing::UnitTest::GetInstance();
    std::printf("%d passed, %d failed\n", all.successful_test_count(), all.failed_test_count());
    return result;
}
