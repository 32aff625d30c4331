/*
 * Checks how the settings file and the command line combine into the options the game starts with.
 * Each case writes both as files, reads them through StartOptions and compares a one-line
 * description with the expected one. Describe leaves out what is empty or zero, so a case names
 * just what differs from nothing.
 */
#include "app/settings/StartOptions.h"
#include "framework/texts/RKConfigMapping.h"
#include "platform/Format.h"
#include "platform/files/File.h"
#include "tests/platform/TestFolder.h"

#include <gtest/gtest.h>

namespace {

std::string Describe(const StartOptions& options)
{
    // Indexed by the kind, so the words must stand in the order of its values.
    constexpr const char* kinds[] = {"menu", "join", "host", "host only"};
    std::string text = Format("%dx%d %s %s", options.width, options.height, options.fullScreen ? "full" : "window",
                              kinds[options.kind]);
    if (options.testMenuState)
        text += Format(" test %d", options.testMenuState);
    for (const std::string& value : {options.address, options.playerName, options.mission, options.password})
        if (!value.empty())
            text += " " + value;
    return text;
}

} // namespace

TEST(StartOptions, CommandLineOverridesTheSettings)
{
    const TestFolder folder;
    // A size of 1000x700 becomes 1024x768 while 1601x900 is taken as it is; a width of 0 gives
    // 640x480, and a negative or huge one the default 800x600. ForceFullscreen beats
    // ForceWindowed. Joining takes a player name besides the address, otherwise the menu opens. A
    // name's two UTF-8 bytes for one letter arrive as the single byte FC.
    const struct {
        const char *settings, *line, *options;
    } cases[] = {
        {"", "", "800x600 full menu"},
        {"Fullscreen Mode|0\nDisplay Width|1000\nDisplay Height|700\n", "", "1024x768 window menu"},
        {"Display Width|0\n", "", "640x480 full menu"},
        {"Display Width|1601\nDisplay Height|900\n", "", "1601x900 full menu"},
        {"Display Width|-5\n", "", "800x600 full menu"},
        {"Display Width|99999\n", "", "800x600 full menu"},
        {"Display Width|2000\nDisplay Height|0\n", "", "800x600 full menu"},
        {"Fullscreen Mode|1\n", "forcewindowed", "800x600 window menu"},
        {"Fullscreen Mode|0\n", "ForceFullscreen ForceWindowed", "800x600 full menu"},
        {"", "TestMode", "800x600 full menu test 2"},
        {"", "TestMode TestMenu", "800x600 full menu"},
        {"", "TestMode TestMenu TestGurus", "800x600 full menu test 3"},
        {"", "Client IP=10.0.0.2 Name=\"Maren T\" Password=dusk", "800x600 full join 10.0.0.2 Maren T dusk"},
        {"", "Client IP=10.0.0.2 Name=J\u00FCrgen", "800x600 full join 10.0.0.2 J\xFCrgen"},
        {"", "Client IP=10.0.0.2", "800x600 full menu"},
        {"", "Listener\r\nMission=Mission1", "800x600 full host Mission1"},
        {"", "Dedicated Mission=Mission2", "800x600 full host only Mission2"},
        {"", "Dedicated", "800x600 full host only"},
    };
    for (const auto& test : cases) {
        ReplaceFile("Options.cfg", std::string("[Graphics Options]\n") + test.settings);
        ReplaceFile("cmdline.txt", test.line);
        RKConfigMapping settings;
        settings.LoadConfigFile("Options.cfg");
        // No arguments are passed, so the words come from cmdline.txt.
        const StartOptions options = StartOptions::Read(settings, StartOptions::FindWords(0, nullptr));
        EXPECT_EQ(Describe(options), test.options) << test.settings << test.line;
        // A dedicated host is the one kind that runs without a window.
        EXPECT_EQ(options.hasWindow, options.kind != StartOptions::HOST_ONLY);
    }
}
