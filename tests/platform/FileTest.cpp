/*
 * Runs the file and folder functions against real files. A test makes its TestFolder first,
 * because the relative names that follow are meant to lie in it. Contents are read back and
 * listings compared as a whole, so a leftover or extra name fails as well as a lacking one.
 */
#include "platform/files/File.h"
#include "platform/files/Folder.h"
#include "tests/platform/FullDisk.h"
#include "tests/platform/TestFolder.h"

#include <fstream>
#include <gtest/gtest.h>

using Names = std::vector<std::string>;

TEST(File, ReplacementIsWholeOrNotThere)
{
    const TestFolder folder;
    ASSERT_TRUE(ReplaceFile("save", "old"));
    {
        File file("SAVE", File::Mode::REPLACE);
        EXPECT_TRUE(file.Write("half"));
        // The file is still open, so the new bytes must not show yet. Leaving the scope does not
        // put them in place either.
        EXPECT_EQ(ReadFile("save"), "old");
    }
    EXPECT_EQ(ReadFile("save"), "old");

    {
        const FullDisk full(100);
        // The system cuts a write short at the limit: of 101 bytes, 100 still go through. A short
        // count has to be a failure just like an error.
        EXPECT_FALSE(ReplaceFile("save", std::string(101, 'x')));
        EXPECT_FALSE(ReplaceFile("save", std::string(1000000, 'x')));
    }
    EXPECT_EQ(ReadFile("save"), "old");

    ASSERT_TRUE(SetFileReadOnly("save", true));
    EXPECT_FALSE(ReplaceFile("save", "new"));
    EXPECT_EQ(ReadFile("save"), "old");
    ASSERT_TRUE(SetFileReadOnly("save", false));

    std::filesystem::create_symlink("save", "link");
    // The link itself gives way to a plain file; writing through it would change "save".
    EXPECT_TRUE(ReplaceFile("link", "new"));
    EXPECT_EQ(ReadFile("link"), "new");
    EXPECT_EQ(ReadFile("save"), "old") << "what a link points to is not touched";
    EXPECT_EQ(ListFolder(".").files, (Names{"link", "save"})) << "nothing half-written is left";
}

TEST(File, ReadsAndAppendsPieces)
{
    const TestFolder folder;
    {
        File log("app.log", File::Mode::APPEND);
        log.Write("one\r\ntwo\n");
        EXPECT_EQ(ReadFile("app.log"), "one\r\ntwo\n") << "a log is on disk line by line";
    }
    File(std::string_view("app.log"), File::Mode::APPEND).Write("end");
    EXPECT_EQ(ReadTextFile("APP.LOG"), "one\ntwo\nend");

    File file("app.log", File::Mode::READ);
    Names lines;
    for (std::string line; file.ReadLine(line);)
        lines.push_back(line);
    EXPECT_EQ(lines, (Names{"one", "two", "end"}));
    char last[8] = {};
    // The file has 5 + 4 + 3 = 12 bytes, so this goes to offset 9, after ReadLine has already met
    // the end.
    EXPECT_TRUE(file.Seek(-3, File::From::END));
    EXPECT_EQ(file.Read(last, sizeof last), 3u);
    EXPECT_STREQ(last, "end");
    EXPECT_EQ(file.Length(), 12);

    EXPECT_FALSE(ReadFile("."));
    ASSERT_TRUE(ReplaceFile("huge", ""));
    // 4 TiB in a sparse file, which takes hardly any disk space but is far too much to load.
    std::filesystem::resize_file("huge", std::uintmax_t{1} << 42);
    EXPECT_FALSE(ReadFile("huge"));
    EXPECT_FALSE(File("missing", File::Mode::READ).IsOpen());
    EXPECT_FALSE(CopyFile("missing", "app.log"));
    EXPECT_FALSE(CopyFile("app.log", "App.log", false));
    EXPECT_TRUE(CopyFile("app.log", "copy"));
    EXPECT_EQ(ReadFile("copy"), ReadFile("app.log"));
}

TEST(Folder, ListsWhatContentCanName)
{
    const TestFolder folder;
    CreateFolders("scripts/Sub/deep");
    for (const char* name : {"b.py", "a.py", "C.py", "x.PYC", "Sub/d.py", "Sub/deep/e.txt"})
        ASSERT_TRUE(ReplaceFile(std::string("scripts/") + name, ""));
    std::ofstream("scripts/\xE6\x98\x9F.py"); // a star in Chinese
    std::ofstream("scripts/\xFF.py");         // no UTF-8
    std::ofstream("scripts/\xC3\xA4.py");
    std::filesystem::create_directory_symlink("..", "scripts/Sub/again");
    std::filesystem::create_symlink("nowhere", "scripts/gone.py");

    // Names come in byte order and with one byte a character: C3 A4 on disk is E4 here. The star
    // has no such byte, and the dangling link is left out too.
    EXPECT_EQ(ListFolder("Scripts\\", "*.py").files, (Names{"C.py", "a.py", "b.py", "\xE4.py"}));
    EXPECT_EQ(ListFolder("scripts").folders, Names{"Sub"});
    // The pattern is held against the last part of the path. "Sub/again" leads back to "scripts",
    // so following it would list the same files again.
    EXPECT_EQ(ListFilesBelow("scripts", "?.p*"), (Names{"C.py", "Sub/d.py", "a.py", "b.py", "x.PYC", "\xE4.py"}));
    EXPECT_FALSE(ListFolder("nothing").exists);

    const struct {
        const char *name, *pattern;
        bool fits;
    } cases[] = {
        {"Makefile", "*.*", true},
        {"Makefile", "*.", false},
        {"a.b.sav", "*.sav", true},
        {"a.save", "*.sav", false},
        {"x", "x?", false},
        {"aXbXc", "a*x?", true},
        {"", "*", true},
        {"ab", "**b*", true},
    };
    // For "aXbXc" and "a*x?" the star has to try again: stopping at the first X leaves "c" over,
    // stopping at the second lets "?" take it.
    for (const auto& test : cases)
        EXPECT_EQ(MatchesPattern(test.name, test.pattern), test.fits) << test.name << " " << test.pattern;
}

TEST(Folder, DeletingATreeSparesWhatLinksPointTo)
{
    const TestFolder folder;
    CreateFolders("keep");
    CreateFolders("sfx/old");
    ReplaceFile("keep/file", "");
    ReplaceFile("sfx/old/locked", "");
    SetFileReadOnly("sfx/old/locked", true);
    std::filesystem::create_directory_symlink("../keep", "sfx/link");

    // These name the current folder, one above it or the root, some of them by a detour.
    for (const char* name : {"", ".", "sfx/..", "..", "C:\\"})
        EXPECT_FALSE(DeleteFolderTree(name)) << name;
    EXPECT_TRUE(DeleteFolderTree("SFX"));
    EXPECT_FALSE(FolderExists("sfx"));
    EXPECT_TRUE(FileExists("keep/file"));
}
