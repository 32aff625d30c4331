#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>

namespace {

// A suite whose set-up fails would count as skipped, and nobody would notice: it ends the run instead.
class SuiteSetUpMustSucceed : public testing::EmptyTestEventListener {
    void OnTestPartResult(const testing::TestPartResult& result) override
    {
        if (!result.failed() || testing::UnitTest::GetInstance()->current_test_info())
            return;
        std::printf("%s:%d: the suite cannot start\n%s\n", result.file_name(), result.line_number(), result.summary());
        std::fflush(stdout);
        std::_Exit(1);
    }
};

} // namespace

int main(int count, char** words)
{
    testing::InitGoogleTest(&count, words);
    testing::UnitTest::GetInstance()->listeners().Append(new SuiteSetUpMustSucceed);
    return RUN_ALL_TESTS();
}
