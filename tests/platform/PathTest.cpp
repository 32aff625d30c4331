/*
 * Checks how names in any case, with either slash, a drive letter or one-byte accents are turned
 * into paths that exist on disk, and which names are refused when they come from others. The files
 * are made and changed with the standard library, behind the back of the code under test, so what
 * it remembers of a folder can be out of date.
 */
#include "platform/Clock.h"
#include "platform/files/File.h"
#include "platform/files/Folder.h"
#include "platform/files/Path.h"
#include "tests/platform/TestFolder.h"

#include <fstream>
#include <gtest/gtest.h>

TEST(Path, EverySpellingFindsItsFile)
{
    const TestFolder folder;
    std::filesystem::create_directories("Data/Models");
    std::filesystem::create_directories("data2");
    // Two of the names differ only in case, which needs a file system that tells them apart.
    for (const char* name : {"Data/Models/Ship.nif", "Data/Models/SHIP.nif", "data2/x", "Data/caf\xC3\xA9.txt"})
        std::ofstream(name) << name;
    std::filesystem::create_directories("T\xC3\xA9l\xC3\xA9/\xD0\x97\xD0\xB0");
    std::filesystem::create_symlink("nowhere", "Dangling");

    const struct {
        const char* name;
        const char* path;
    } cases[] = {
        {"Data/Models/Ship.nif", "Data/Models/Ship.nif"},
        {"data\\models\\SHIP.NIF", "Data/Models/SHIP.nif"}, // the first of two in byte order
        {".//DATA//./Models/Ship.nif", "Data/Models/Ship.nif"},
        {"missing/..\\Data/Models/../Models/", "Data/Models"},
        {"DATA/CAF\xC9.TXT", "Data/caf\xC3\xA9.txt"},
        {"T\xC3\xA9l\xC3\xA9/\xD0\x97\xD0\xB0/new \xE9",
         "T\xC3\xA9l\xC3\xA9/\xD0\x97\xD0\xB0/new \xC3\xA9"}, // as on disk
        {"DATA/New File.TXT", "Data/New File.TXT"},
        {"data/None/Models/X", "Data/None/Models/X"},
        {"dangling", "Dangling"},
        {"", "."},
        {"..\\..", "../.."},
        {"C:/", "/"},
        {"C:\\..\\Proc\\SELF", "/proc/self"},
        {"/tmp/../proc/..", "/"},
    };
    // An exact spelling wins over another case. A ".." removes the part before it even if that
    // does not exist, and stops at the root. Parts that are not found keep the caller's spelling,
    // though E9 still becomes C3 A9.
    for (const auto& test : cases)
        EXPECT_EQ(ResolvePath(test.name), test.path) << test.name;

    EXPECT_EQ(ResolvePath("d:" + folder.Path().string() + "\\DATA2\\X"), folder.Path().string() + "/data2/x");
    // The write must land in "data2/x"; a second file "X" beside it would show in the listing.
    EXPECT_TRUE(ReplaceFile("DATA2/X", "new"));
    EXPECT_EQ(ListFilesBelow("data2"), std::vector<std::string>{"x"});
}

// Folders are remembered; what other programs do in them is seen all the same.
TEST(Path, FilesComeAndGo)
{
    const TestFolder folder;
    // The first round makes its changes at once, the second lets what is remembered age before and
    // after the file appears.
    for (const double age : {0.0, 0.15}) {
        Clock::Sleep(age);
        EXPECT_EQ(ResolvePath("NEW.TXT"), "NEW.TXT");
        std::ofstream("new.txt") << "x";
        EXPECT_EQ(ResolvePath("NEW.TXT"), "new.txt");
        Clock::Sleep(age);
        EXPECT_EQ(ResolvePath("NEW.TXT"), "new.txt");
        std::filesystem::rename("new.txt", "New.txt");
        EXPECT_EQ(ResolvePath("NEW.TXT"), "New.txt");
        std::filesystem::remove("New.txt");
        EXPECT_EQ(ResolvePath("new.txt"), "new.txt");
    }
}

TEST(Path, OnlyHarmlessNamesMayBeWrittenByOthers)
{
    using namespace std::string_literals;
    const struct {
        std::string name;
        bool inside, part;
    } cases[] = {
        {"save.txt", true, true},
        {"Custom/save.txt", true, false},
        {"a..b", true, true},
        {"..", false, false},
        {"Custom\\..\\x", false, false},
        {"x/..", false, false},
        {"/etc/x", false, false},
        {"\\x", false, false},
        {"C:x", false, false},
        {"", false, false},
        {"x\0.txt"s, false, false},
        {"a/./b", true, false},
        {"./.seal-key", false, false},
    };
    // A ".." as a whole part is refused even where the path would end up inside, as in
    // "Custom\..\x", but "a..b" is a plain name. The name with a zero byte has to be a
    // std::string: as a C string it would end after "x".
    for (const auto& test : cases) {
        EXPECT_EQ(IsInsideGameFolder(test.name), test.inside) << test.name;
        EXPECT_EQ(IsSinglePathPart(test.name), test.part) << test.name;
    }
}
