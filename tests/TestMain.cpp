#include "platform/HeapReserve.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>

namespace {

// A suite whose set-up fails would count as skipped, and nobody would notice: it ends the run instead.
class SuiteSetUpMustSucceed : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { inTest = true; }
    void OnTestEnd(const testing::TestInfo&) override { inTest = false; }

    // The test library holds its lock while it reports a result: asking it for the running test would never return.
    void OnTestPartResult(const testing::TestPartResult& result) override
    {
        if (!result.failed() || inTest)
            return;
        std::printf("%s:%d: the suite cannot start\n%s\n", result.file_name(), result.line_number(), result.summary());
        std::fflush(stdout);
        std::_Exit(1);
    }

    bool inTest = false;
};

} // namespace

int main(int count, char** words)
{
    HeapReserve::Start();
    testing::InitGoogleTest(&count, words);
    testing::UnitTest::GetInstance()->listeners().Append(new SuiteSetUpMustSucceed);
    return RUN_ALL_TESTS();
}
