#include <cstdlib>

// The options in force must hide nothing but what they name.
TEST(Sanitizers, reportALeak)
{
#ifdef __SANITIZE_ADDRESS__
    const auto leak = [] {
        for (int block = 0; block < 100; ++block) // The last one may still be seen in a register.
            *static_cast<volatile char*>(new char[1234]) = 0;
        std::exit(0);
    };
    EXPECT_EXIT(leak(), testing::ExitedWithCode(1), "detected memory leaks");
#else
    GTEST_SKIP() << "built without sanitizers";
#endif
}
