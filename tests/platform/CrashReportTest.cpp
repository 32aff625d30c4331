/*
 * Lets child processes crash in different ways while a CrashReport exists, then reads in the
 * parent what the report file says. SignalOf forks, crashes and returns the signal, and the test
 * looks for the exception, the function, the source file and main in the new text.
 */
#include "platform/debug/CrashReport.h"
#include "platform/files/File.h"

#include <csignal>
#include <cstdlib>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

// Volatile, so the compiler cannot foresee the crash and turn it into something else.
volatile int zero = 0;
int* volatile nowhere = nullptr;
void (*volatile noFunction)() = nullptr;

[[gnu::noinline]] int RecurseForEver(int depth)
{
    volatile char frame[1000];
    frame[depth % 1000] = 1;
    // The addition after the call keeps every frame in use. Otherwise the recursion could become a
    // loop that never fills the stack.
    return depth < 0 ? 0 : RecurseForEver(depth + 1) + frame[0];
}

[[gnu::noinline]] void CrashOnPurpose(const std::string& how)
{
    if (how == "reads null")
        zero = *nowhere;
    if (how == "calls null")
        noFunction();
    if (how == "divides by zero")
        zero = 77 / zero;
    if (how == "recurses for ever")
        zero = RecurseForEver(0);
    if (how == "aborts")
        std::abort();
    if (how == "is ended from outside")
        zero = kill(getpid(), SIGSEGV); // the assignment keeps this function on the stack
}

// The signal that ended a process which crashed like this.
int SignalOf(const std::string& how)
{
    const pid_t child = fork();
    if (child == 0) {
        const CrashReport report;
        CrashOnPurpose(how);
        // Reached only if nothing crashed. It leaves without the exit handlers inherited from the
        // test program, and SignalOf then returns 0.
        _exit(0);
    }
    int status = 0;
    waitpid(child, &status, 0);
    return WIFSIGNALED(status) ? WTERMSIG(status) : 0;
}

} // namespace

TEST(CrashReport, NamesWhatHappenedAndWhere)
{
#ifdef __SANITIZE_ADDRESS__
    GTEST_SKIP() << "the sanitizers catch these crashes themselves";
#endif
    const struct {
        const char* how;
        int signal;
        const char *exception, *function;
    } cases[] = {
        {"reads null", SIGSEGV, "C0000005 ACCESS_VIOLATION", "CrashOnPurpose"},
        {"calls null", SIGSEGV, "C0000005 ACCESS_VIOLATION", "CrashOnPurpose"},
#ifndef __aarch64__ // there the result is 0
        {"divides by zero", SIGFPE, "C0000094 INT_DIVIDE_BY_ZERO", "CrashOnPurpose"},
#endif
        {"recurses for ever", SIGSEGV, "C00000FD STACK_OVERFLOW", "RecurseForEver"},
        {"aborts", SIGABRT, "00000006 SIGABRT", "CrashOnPurpose"},
        {"is ended from outside", SIGSEGV, "C0000005 ACCESS_VIOLATION", "CrashOnPurpose"},
    };
    {
        const CrashReport report; // for the file's name
        DeleteFile(CrashReport::FileName());
        EXPECT_TRUE(std::string(CrashReport::FileName()).ends_with("platform-tests.RPT"));
    }
    std::string before;
    for (const auto& test : cases) {
        EXPECT_EQ(SignalOf(test.how), test.signal) << test.how;
        const std::string all = ReadFile(CrashReport::FileName()).value_or("");
        // The file is never emptied between the cases, so it must begin with all the earlier
        // reports; what follows them is the new one.
        ASSERT_TRUE(all.starts_with(before + "//====")) << "reports follow one another";
        const std::string report = all.substr(before.size());
        for (const char* part : {test.exception, test.function, "CrashReportTest.cpp:", " main+"})
            EXPECT_NE(report.find(part), report.npos) << test.how << ": " << part << "\n" << report;
        before = all;
    }
    DeleteFile(CrashReport::FileName());
}
