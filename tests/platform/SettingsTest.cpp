/*
 * Checks reading values from INI text, keeping settings in "settings.ini", and the lock that lets
 * one holder at a time have a folder. The settings test cuts the file at every length and writes
 * to what is left, so reading and writing must both cope with a last line that breaks off
 * anywhere.
 */
#include "platform/files/File.h"
#include "platform/files/FolderLock.h"
#include "platform/files/IniFile.h"
#include "platform/files/Settings.h"
#include "tests/platform/TestFolder.h"

#include <gtest/gtest.h>

using Value = std::optional<std::string>;

TEST(IniFile, FindsValues)
{
    const std::string text =
        "Width=1\n[Other]\r\nWidth=2\nBoth=here\n[]broken\n[UI Preferences]\n\n;Width=3\nWidth=800\n"
        "Height = 600\n  Indented=yes\nEmpty=\nPath=C:\\a b=c\tcomment\nplain text\nLate=1\n[Last]\nEnd=x";
    const struct {
        const char *section, *name;
        Value value;
    } cases[] = {
        {"ui preferences", "WIDTH", "800"},
        {"Other", "Width", "2"},
        {"UI Preferences", "Both", {}},
        {"UI Preferences", "Height", {}},
        {"UI Preferences", "Height ", " 600"},
        {"UI Preferences", "Indented", "yes"},
        {"UI Preferences", "Empty", ""},
        {"UI Preferences", "Path", "C:\\a b=c"},
        {"UI Preferences", "Late", {}},
        {"Last", "End", "x"},
        {"Last", "Width", {}},
        {"Nowhere", "Width", {}},
        {"Other pages", "Width", "2"},
        {"Othe", "Width", {}},
    };
    // Takes out the line "[]broken" with its line break, 9 characters.
    const std::string withoutEmptyName = std::string(text).erase(text.find("[]"), 9);
    // Blanks before a name are dropped, but those around "=" belong to name and value: "Height "
    // gives " 600". A tab ends the value. The line without "=" ends the section, so "Late" is not
    // found. A header need only be the beginning of the section asked for: "Other pages" finds
    // [Other], "Othe" does not.
    for (const auto& test : cases)
        EXPECT_EQ(GetIniValue(withoutEmptyName, test.section, test.name), test.value)
            << test.section << "/" << test.name;
}

TEST(Settings, AFileCutAnywhereCanBeReadAndMended)
{
    const TestFolder folder;
    EXPECT_EQ(GetSetting("Install Path"), Value());
    ASSERT_TRUE(SetSetting("Install Path", "/home/j\xF6rg/game"));
    ASSERT_TRUE(SetSetting("Local Address", "127.0.0.2"));
    EXPECT_EQ(GetSetting("install path"), "/home/j\xF6rg/game");
    // The line break would split the entry in two.
    EXPECT_FALSE(SetSetting("Install Path", "two\nlines"));

    const std::string whole = "; mine\n" + ReadFile("settings.ini").value();
    EXPECT_NE(whole.find("j\xC3\xB6rg"), whole.npos) << "an editor shows it as UTF-8";
    for (std::size_t length = 0; length <= whole.size(); ++length) {
        ASSERT_TRUE(ReplaceFile("settings.ini", whole.substr(0, length)));
        const std::string path = GetSetting("Install Path").value_or("");
        // A cut may shorten the path, even between the two bytes of the \xF6, but must not put
        // anything foreign into it.
        EXPECT_EQ(path, std::string("/home/j\xF6rg/game").substr(0, path.size()));
        // The first call adds the entry, perhaps after a line that was cut off; the second
        // replaces it. Neither may change how that line reads.
        ASSERT_TRUE(SetSetting("CD Folder", "cd")) << length;
        ASSERT_TRUE(SetSetting("CD Folder", "music")) << length;
        EXPECT_EQ(GetSetting("CD Folder"), "music") << length;
        EXPECT_EQ(GetSetting("Install Path").value_or(""), path) << length;
    }
}

TEST(FolderLock, OneProgramAFolder)
{
    const TestFolder folder;
    {
        const FolderLock first;
        EXPECT_TRUE(first.IsHeld());
        // The lock holds even against the same program.
        EXPECT_FALSE(FolderLock().IsHeld());
    }
    EXPECT_TRUE(FolderLock().IsHeld());
    // The temporary lock is gone by now and must not leave a file behind.
    EXPECT_TRUE(std::filesystem::is_empty(folder.Path()));
}
