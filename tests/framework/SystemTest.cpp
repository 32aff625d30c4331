/*
 * Tests services that the rest of the program shares: folder listings, tracing, reports, timing,
 * ini files and assertions. Most of them keep their state in statics, so a test configures them,
 * lets them act and then reads back the file or text they produced. The System fixture puts a
 * stepped clock in place of the real one, which makes measured times exact. Tests that switch on a
 * shared service also end it, so that the next test does not inherit it.
 */
#include "framework/Assertion.h"
#include "framework/GameClock.h"
#include "framework/RKDirectoryNode.h"
#include "framework/RKProfilingInfo.h"
#include "framework/RKSystemWrapperClass.h"
#include "framework/RKTraceBlock.h"
#include "framework/RKTraceStream.h"
#include "platform/Clock.h"
#include "platform/files/File.h"
#include "platform/files/Folder.h"
#include "tests/platform/TestFolder.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

// The clock source points into this object. It is reset in the destructor's body, which runs
// before the members are destroyed, so the clock is not left with a dead pointer.
class System : public testing::Test {
protected:
    System() { Clock::SetSource(&time); }
    ~System() override { Clock::SetSource(nullptr); }

    TestFolder folder;
    SteppedTime time;
};

// "a/ x y b/ z ": folders, files, then what is below each folder.
std::string Describe(const RKDirectoryNode& node)
{
    std::string text;
    for (const std::string& file : node.GetFiles())
        text += file + " ";
    for (const RKDirectoryNode& below : node.GetFolders())
        text += below.GetPath() + "/ " + Describe(below);
    return text;
}

TEST_F(System, FoldersAreListed)
{
    CreateFolders("scripts/maps/old");
    CreateFolders("scripts/empty");
    for (const char* name : {"b.py", "a.py", "C.py", "notes.txt", "maps/x.py", "maps/old/y.py"})
        ReplaceFile(std::string("scripts/") + name, "");
    // The link leads back to "scripts", so following it would never end. It is listed as a folder
    // but not entered: nothing stands after "scripts/maps/up/" in the text expected below.
    std::filesystem::create_directory_symlink("..", "scripts/maps/up");

    RKDirectoryNode node;
    // Either slash may end the path and is not part of the name. Files come in byte order,
    // capitals first, hence "C.py" before "a.py".
    EXPECT_TRUE(node.ReadFolder("scripts\\", "*.py"));
    EXPECT_EQ(node.GetName(), "scripts");
    EXPECT_EQ(Describe(node), "C.py a.py b.py ");
    // The result is false when a folder below has no match, yet the node is still filled
    // completely. It also starts afresh, as the files of the first reading do not appear twice.
    EXPECT_FALSE(node.ReadFolder("scripts/", "*.py", true)) << "one folder below holds none";
    EXPECT_EQ(Describe(node),
              "C.py a.py b.py scripts/empty/ scripts/maps/ x.py scripts/maps/old/ y.py scripts/maps/up/ ");
    EXPECT_TRUE(node.ReadFolder("scripts/empty"));
    EXPECT_FALSE(node.ReadFolder("scripts/none"));
    EXPECT_TRUE(RKDirectoryNode::FileExists("scripts/*.txt"));
    EXPECT_FALSE(RKDirectoryNode::FileExists("scripts/*.cfg"));
}

// Builds 64 lines of 0 or 1, counted from 1, and then the name of the log, which ends in "\r\n" to
// show that both characters are dropped.
std::string OptionsFile(std::initializer_list<int> linesThatAreOn)
{
    std::string text;
    for (int line = 1; line <= 64; ++line)
        text += std::find(linesThatAreOn.begin(), linesThatAreOn.end(), line) == linesThatAreOn.end() ? "0\n" : "1\n";
    return text + "trace.log\r\n";
}

TEST_F(System, TracingFollowsItsOptions)
{
    const struct {
        const char* about;
        std::string options;
        const char* written;
    } cases[] = {
        {"channel 8 and the log", OptionsFile({1, 4, 36}), "always 5;eight;"},
        {"switched off", OptionsFile({4, 36}), nullptr},
        {"timing", OptionsFile({1, 2, 4}), "always 5;...250\n"},
        {"raw", OptionsFile({1, 4, 6}), "always %d;"},
        {"to the debugger alone", OptionsFile({1, 3, 4}), nullptr},
    };
    for (const auto& test : cases) {
        // Without this, the log of the row before would hide that a row writes none.
        DeleteFile("trace.log");
        ReplaceFile("trace.opt", test.options);
        RKTraceBlock::ReadOptions();
        {
            // The object needs a name so that it lives to the end of the block. The time is added
            // when it is destroyed, after the clock has moved by 0.25 s, hence "...250". The two
            // blocks further down are temporaries and end at once.
            const RKTraceBlock always(0, "always %d;", 5);
            time.Step(0.25);
        }
        RKTraceBlock(8, "eight;");
        RKTraceBlock(32, "thirty-two;");
        const auto written = ReadFile("trace.log");
        // An absent log and an empty one are different results, so existence is checked apart from
        // the text.
        EXPECT_EQ(written.has_value(), test.written != nullptr) << test.about;
        EXPECT_EQ(written.value_or(""), test.written ? test.written : "") << test.about;
    }
}

TEST_F(System, ReportsGoWhereTheConfigurationSays)
{
    // Static, because a lambda that is to become a plain function pointer cannot capture a local
    // variable.
    static std::string told;
    RKTraceStream::callScript = [](const char* module, const char* function, const char* text) {
        told += std::string(module) + "." + function + "(" + text + ")";
    };
    ReplaceFile("debug.txt", "old");
    // The unknown output "Radio" and the unknown line "Anything" are passed over, the text after #
    // is a comment, and blanks and tabs around a name do not count.
    ReplaceFile("RKTraceStream.cfg", "Outputs: DebugWindow, LogFile(debug.txt), Radio, PythonFunc(Log:Take) # to all\n"
                                     "ExcludeType: \tTimers \nAnything: else\n");
    RKTraceStream::ReadConfig();
    RKTraceStream::Write("Events", "bell");
    RKTraceStream::Write("Timers", "clock");
    // Ends the log before it is read and also drops the configuration, so the last check finds
    // "Timers" shown again.
    RKTraceStream::Close();
    EXPECT_EQ(ReadFile("debug.txt"), "bell");
    EXPECT_EQ(told, "Log.Take(bell)");
    EXPECT_TRUE(RKTraceStream::IsTypeShown("Timers")) << "without a configuration all are";
}

TEST_F(System, SectionsAreTimed)
{
    EXPECT_EQ(RKProfilingInfo::StartTiming("Physics"), 0) << "off";
    // Ignored while profiling is off: the summary below counts two timings for "Physics", not
    // three.
    RKProfilingInfo::SetTimingData("Physics", 1);
    RKProfilingInfo::EnableProfiling();
    // A timing belongs to the frame in which it started. Both are therefore listed under 5,
    // although they stop in frame 7.
    gameClock.frame = 5;
    const std::int32_t first = RKProfilingInfo::StartTiming("Physics"),
                       second = RKProfilingInfo::StartTiming("Physics");
    gameClock.frame = 7;
    time.Step(0.25);
    RKProfilingInfo::StopTiming(first);
    // A number that has been stopped already is ignored, so the first timing stays at 250 ms and
    // is counted once.
    RKProfilingInfo::StopTiming(first);
    time.Step(0.25);
    RKProfilingInfo::StopTiming(second);
    RKProfilingInfo::SetTimingData("Ships", 12);

    EXPECT_TRUE(RKProfilingInfo::SaveRawData("results.txt"));
    const std::string text = ReadFile("results.txt").value_or("");
    EXPECT_NE(text.find("Physics - 5:250.000000 5:500.000000 \n"), text.npos) << text;
    EXPECT_NE(text.find("Ships - 7:12.000000 \n"), text.npos) << text;
    // The mean of "Physics" is (250 + 500) / 2 = 375.
    EXPECT_EQ(RKProfilingInfo::GetSummary(), "Ships: 1 times, mean 12.000 ms, longest 12.000 ms\n"
                                             "Physics: 2 times, mean 375.000 ms, longest 500.000 ms\n");
    // The file exists by now and is left alone. "RawTiming1.txt" may be written over, as the next
    // line does.
    EXPECT_FALSE(RKProfilingInfo::SaveRawData("results.txt")) << "somebody else's file";
    EXPECT_TRUE(RKProfilingInfo::SaveRawData("RawTiming1.txt") && RKProfilingInfo::SaveRawData("RawTiming1.txt"));

    // This number is still open when profiling ends. Stopping it in the next session must add
    // nothing there, so the file holds only its heading.
    const std::int32_t outlives = RKProfilingInfo::StartTiming("Physics");
    RKProfilingInfo::Terminate();
    RKProfilingInfo::EnableProfiling();
    RKProfilingInfo::StopTiming(outlives);
    EXPECT_TRUE(RKProfilingInfo::SaveRawData("RawTiming1.txt"));
    EXPECT_EQ(ReadFile("RawTiming1.txt"), "Total profiling time - \n");
    RKProfilingInfo::Terminate();
}

TEST_F(System, ValuesComeFromIniFiles)
{
    ReplaceFile("Game.ini", "[Sound]\nVolume=0.5\n[UI Preferences]\nWindow Width=800\nTitle=Helmsreach\n");
    const RKSystemWrapperClass system;
    EXPECT_EQ(system.GetIniInt("ui preferences", "window width", 640, "Game.ini"), 800);
    // The key exists, but in another section, so the default is returned. Upper and lower case do
    // not matter, as the line before shows.
    EXPECT_EQ(system.GetIniInt("Sound", "window width", 640, "Game.ini"), 640);
    EXPECT_EQ(system.GetIniFloat("Sound", "Volume", 1, "Game.ini"), 0.5f);
    std::uint8_t buffer[8] = {};
    // A size of 100 is passed for an array of 8, and the text is still cut to seven characters and
    // a zero.
    EXPECT_TRUE(system.GetIniString("UI Preferences", "Title", "none", buffer, 100, "Game.ini"));
    EXPECT_STREQ(reinterpret_cast<char*>(buffer), "Helmsre");
    // False means that the key is missing. The default is copied all the same and cut to the size
    // given: "non" and a zero.
    EXPECT_FALSE(system.GetIniString("UI Preferences", "Icon", "none", buffer, 4, "Game.ini"));
    EXPECT_STREQ(reinterpret_cast<char*>(buffer), "non");
}

TEST_F(System, AssertionsAskNobodyWhereNobodyIs)
{
    bool ignoreAlways = false;
    EXPECT_TRUE(AssertFailed("a == b", nullptr, "File.cpp", 12, ignoreAlways));
    // The handler sets the caller's flag through the reference and returns the opposite, false.
    // Both effects can then be told from the true that comes without a handler.
    SetAssertHandler([](const char*, const char*, const char*, int, bool& always) { return !(always = true); });
    EXPECT_FALSE(AssertFailed("a == b", "odd", "File.cpp", 12, ignoreAlways));
    EXPECT_TRUE(ignoreAlways);
    SetAssertHandler(nullptr);
    // The flag is still true from the handler, but AssertFailed does not consult it.
    EXPECT_TRUE(AssertFailed("a == b", "odd", "File.cpp", 12, ignoreAlways));
}

} // namespace
