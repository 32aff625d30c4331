/*
 * Checks where the game looks for its folders and how an episode's sounds get from the data folder
 * to the game folder. The first test changes stored settings step by step and asks for the paths
 * again. The second builds a small data folder, loads episodes from it and looks at what is left
 * on disk; its steps build on each other, so their order matters.
 */
#include "app/VeldanModule.h"
#include "app/settings/InstallPaths.h"
#include "platform/files/File.h"
#include "platform/files/Folder.h"
#include "platform/files/Settings.h"
#include "tests/platform/FullDisk.h"
#include "tests/platform/TestFolder.h"

#include <gtest/gtest.h>

TEST(Paths, AreStoredAndFoundAgain)
{
    const TestFolder folder;
    const std::string here = WorkingFolder();
    EXPECT_EQ(FindGamePath(), here);
    // Asking for the game path also stores the answer.
    EXPECT_EQ(GetSetting("Install Path"), here);
    EXPECT_EQ(FindDataPath(here), here) << "nothing stored";

    CreateFolders("disc");
    // The path comes back without its trailing separator.
    SetSetting("Install Path", "disc\\");
    SetSetting("Data Path", "disc");
    EXPECT_EQ(FindGamePath(), "disc");
    EXPECT_EQ(FindDataPath(here), "disc");

    SetSetting("Install Path", "/gone/since");
    SetSetting("Data Path", "/gone/since");
    EXPECT_EQ(FindGamePath(), here) << "the folder has moved";
    EXPECT_EQ(FindDataPath(here), here);

    // The stored folder exists, but has a settings file naming itself. The working folder then
    // wins and replaces the stored path.
    ReplaceFile("disc/settings.ini", "[Settings]\nInstall Path=disc\n");
    SetSetting("Install Path", "disc");
    EXPECT_EQ(FindGamePath(), here) << "this folder is a copy of that one";
    EXPECT_EQ(GetSetting("Install Path"), here);
}

TEST(Paths, OnlyTheCurrentEpisodesSoundsAreKept)
{
    const TestFolder folder;
    CreateFolders("disc/sfx/Lamplight/One/crew");
    CreateFolders("disc/sfx/Lamplight/Two");
    CreateFolders("home/sfx");
    ReplaceFile("disc/sfx/Lamplight/One/a.wav", "one");
    ReplaceFile("disc/sfx/Lamplight/One/crew/b.wav", "one, too");
    ReplaceFile("disc/sfx/Lamplight/Two/a.wav", std::string(5000, '2'));

    VeldanModule module;
    module.SetDataPath("disc");
    module.SetGamePath("home");
    EXPECT_FALSE(module.LoadEpisodeSounds("One", nullptr)) << "no game";
    module.SetGameName("Lamplight");
    // A name that climbs out of the game's sound folder is refused, as is a null one.
    EXPECT_FALSE(module.LoadEpisodeSounds("../One", nullptr));
    EXPECT_FALSE(module.LoadEpisodeSounds(nullptr, nullptr));
    EXPECT_TRUE(module.LoadEpisodeSounds("One", "extra"));
    EXPECT_EQ(ReadFile("home/sfx/Lamplight/One/crew/b.wav"), "one, too");
    EXPECT_TRUE(module.LoadEpisodeSounds("One", nullptr)) << "there already";

    {
        // Episode Two needs 5000 bytes and cannot fit. The block gives the room back before the
        // next try.
        const FullDisk disk(1000);
        EXPECT_FALSE(module.LoadEpisodeSounds("Two", nullptr));
    }
    // Old sounds may go only after the new ones are completely copied.
    EXPECT_EQ(ReadFile("home/sfx/Lamplight/One/a.wav"), "one") << "the old sounds stay";
    EXPECT_TRUE(module.LoadEpisodeSounds("Two", nullptr));
    EXPECT_EQ(ListFolder("home/sfx/Lamplight").folders, std::vector<std::string>{"Two"});

    module.SetGamePath("../elsewhere");
    EXPECT_FALSE(module.LoadEpisodeSounds("One", nullptr)) << "outside the game folder";
    module.SetGamePath("disc");
    EXPECT_TRUE(module.LoadEpisodeSounds("One", nullptr));
    // Clearing out other episodes here would delete the originals.
    EXPECT_TRUE(FileExists("disc/sfx/Lamplight/Two/a.wav")) << "where both paths are one, there is nothing to copy";
}
