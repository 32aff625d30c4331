/*
 * Tests the host's side of the interpreter: calling functions, reading and setting module values,
 * finding, compiling, receiving and unloading modules. Each test writes small modules into the
 * suite's Scripts folder, acts through the PyEmbed functions and checks results, files or the list
 * of loaded modules. Files and loaded modules stay from one test to the next, so the tests use
 * different module names.
 */
#include "tests/script/ScriptProgram.h"

#include "framework/events/RKEvent.h"
#include "platform/files/Path.h"
#include "script/sandbox/SecureLevel.h"

#include <algorithm>
#include <thread>

namespace {

class PyEmbed : public ScriptProgram {
protected:
    // A slash in the name makes a package folder, so "Dock/Lamp" is imported as Dock.Lamp. The
    // folders must exist before the file is written, and the importer must forget what it knew of
    // them, or it could miss the new file.
    static void Module(const char* name, const char* source)
    {
        const std::string file = std::string("Scripts/") + name + ".py";
        CreateFolders(FolderOf(file));
        ASSERT_TRUE(ReplaceFile(file, source));
        PyEmbed_ForgetFolders();
    }
};

TEST_F(PyEmbed, CallsFunctionsAndReadsSettings)
{
    Module("Harbour", R"(
import App
g_fWidth = 200.0
g_iBerths = 3
def Add(a, b): return a + b
def Name(): return 'qu\u00e9'
def Nothing(): pass
def Fail(): raise ValueError('no water')
def Quit(): exit()
def IDOf(thing): return thing.GetObjID()
)");
    EXPECT_EQ(PyEmbed_CallFunction<int>("Harbour", "Add", 3, 4), 7);
    EXPECT_EQ(PyEmbed_CallFunction<float>("Harbour", "Add", 1, 0.5f), 1.5f);
    // Text reaches the host with one byte for a character, so U+00E9 is the single byte E9.
    EXPECT_EQ(PyEmbed_CallFunction<std::string>("Harbour", "Name"), "qu\xe9");
    // None gives no int, but the call itself has worked, as the untyped call on the next line
    // shows.
    EXPECT_EQ(PyEmbed_CallFunction<int>("Harbour", "Nothing"), std::nullopt);
    EXPECT_TRUE(PyEmbed_CallFunction("Harbour", "Nothing"));
    EXPECT_FALSE(PyEmbed_CallIfPresent("Harbour", "Missing"));
    // Add fails here because it is called without its two arguments.
    for (const char* function : {"Fail", "Missing", "Add"})
        EXPECT_FALSE(PyEmbed_CallFunction("Harbour", function)) << function;
    EXPECT_EQ(PyEmbed_GetModuleValue<float>("Harbour", "g_iBerths"), 3);
    EXPECT_TRUE(PyEmbed_SetModuleValue("Harbour", "g_iBerths", 5));
    EXPECT_EQ(PyEmbed_GetModuleValue<int>("Harbour", "g_iBerths"), 5);
    EXPECT_EQ(PyEmbed_GetModuleValue<int>("Harbour", "g_pcName"), std::nullopt);

    const ScriptRef harbour = ScriptRef::Share(PyEmbed_ImportModule("Harbour"));
    float width = 1;
    std::int32_t berths = 0;
    EXPECT_TRUE(PyEmbed_GetFloatAttr(harbour.Get(), "g_fWidth", width));
    // GetFloatAttr takes a float only. It refuses the integer g_iBerths and leaves width at 200,
    // whereas GetModuleValue<float> above turned the integer 3 into 3.0.
    EXPECT_FALSE(PyEmbed_GetFloatAttr(harbour.Get(), "g_iBerths", width));
    EXPECT_EQ(width, 200);
    EXPECT_TRUE(PyEmbed_GetIntAttr(harbour.Get(), "g_iBerths", berths));
    // The script calls above must leave this thread as it was, outside the secure level.
    EXPECT_FALSE(SecureLevel::IsSecure());
}

// Scripts can start threads, which go on while the program does what they may not.
TEST_F(PyEmbed, OtherThreadsStayGuarded)
{
    // The scope covers the thread that opens it and no other. The join comes before the check, so
    // isSecure is not read while the thread may still write it.
    const TrustedScope trusted;
    bool isSecure = false;
    std::thread([&] { isSecure = SecureLevel::IsSecure(); }).join();
    EXPECT_TRUE(isSecure);
}

TEST_F(PyEmbed, FindsNeighboursFirstAndModulesByTheirExactName)
{
    // Two modules are called Lamp. Crane's import takes the one in its own folder, while the
    // host's "Lamp" means the top one. Crane also imports random, so looking at neighbours first
    // must not hide the standard library.
    Module("Lamp", "where = 'top'");
    Module("Dock/Lamp", "where = 'dock'");
    Module("Dock/Crane", "import Lamp, random\nwhere = Lamp.where\n");
    Module("Broken", "def f(:\n");
    EXPECT_EQ(PyEmbed_GetModuleValue<std::string>("Dock.Crane", "where"), "dock");
    EXPECT_EQ(PyEmbed_GetModuleValue<std::string>("Lamp", "where"), "top");
    EXPECT_FALSE(PyEmbed_ImportModule("lamp"));
    EXPECT_FALSE(PyEmbed_ImportModule("Broken"));

    // The compiled form is the same each time.
    const auto compiled = ReadFile("Scripts/Lamp.pyc");
    ASSERT_TRUE(compiled);
    // With the compiled file gone, the reload has to compile Lamp.py again, and the bytes must
    // match the first result.
    ASSERT_TRUE(DeleteFile("Scripts/Lamp.pyc"));
    EXPECT_TRUE(PyEmbed_ReloadModule("Lamp"));
    EXPECT_EQ(ReadFile("Scripts/Lamp.pyc"), compiled);
}

TEST_F(PyEmbed, ARegionThatCannotImportItsObjectsSaysSo)
{
    // Both modules swallow the ImportError. Sound_S does not exist, which is normal and stays
    // silent; Shoal_S exists but fails on its own import, and this alone is reported.
    Module("Sound", "try: import Sound_S\nexcept ImportError: pass\n");
    Module("Shoal", "try: import Shoal_S\nexcept ImportError: pass\n");
    Module("Shoal_S", "import Sceneri\n");
    testing::internal::CaptureStderr();
    EXPECT_TRUE(PyEmbed_ImportModule("Sound") && PyEmbed_ImportModule("Shoal"));
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "Shoal_S cannot be imported: No module named 'Sceneri'\n");
}

TEST_F(PyEmbed, WhatAHostHasSentGoesAgain)
{
    Module("Match/Rules", "limit = 'mine'");
    Module("Match/Board", "from Match import Rules\ndef Show(): return Rules.limit + getattr(Rules, 'extra', '')\n");
    const auto show = [] { return PyEmbed_CallFunction<std::string>("Match.Board", "Show"); };
    EXPECT_EQ(show(), "mine");

    // Sent and Place serve only to produce compiled bytes, which are then handed over under other
    // names. Sent fails to import because Match.New.Place is not known yet, but its compiled file
    // is written before it runs.
    Module("Sent", "limit = 'his'\nfrom Match.New import Place\nextra = Place.name\n");
    Module("Place", "name = ' and more'");
    PyEmbed_ImportModule("Sent"); // fails, but is compiled
    PyEmbed_ImportModule("Place");
    const std::string rules = *ReadFile("Scripts/Sent.pyc"), place = *ReadFile("Scripts/Place.pyc");
    // Match.Rules is loaded already and Board holds it, yet Show must see the new values: 'his'
    // from Sent plus ' and more' from Place. The damaged entry must not keep the others from
    // arriving.
    PyEmbed_ReceiveModules({{"Match.New.Place", place}, {"Match.Rules", rules}, {"Match.Damaged", "?"}});
    EXPECT_EQ(show(), "his and more");
    EXPECT_TRUE(PyEmbed_HasModule("Match.New.Place"));
    // Received modules can be imported but are not written into the game folder.
    EXPECT_FALSE(FileExists("Scripts/Match/New/Place.pyc"));

    PyEmbed_DropReceivedModules();
    // Dropping must bring back the module's own limit and also remove extra, which only the
    // received form had.
    EXPECT_TRUE(PyEmbed_RunString(
        "import Match.Rules; assert Match.Rules.limit == 'mine' and not hasattr(Match.Rules, 'extra')"));
    EXPECT_FALSE(PyEmbed_HasModule("Match.New.Place"));
}

TEST_F(PyEmbed, UnloadsWhatAGameImported)
{
    // Keeper loads Kept before the list of names is taken, so Kept must survive although Mission
    // imports it too.
    Module("Keeper", "import Kept\n");
    Module("Kept", "");
    Module("Old/Crew/Cook", "");
    Module("Mission", "import Old.Crew.Cook, Other, Kept\n");
    // The list holds itself, a cycle that reference counting alone would not free.
    Module("Other", "import Old.Crew.Cook\nring = []\nring.append(ring)\n");
    PyEmbed_ImportModule("Keeper");
    const auto before = PyEmbed_GetLoadedModuleNames();
    ASSERT_TRUE(PyEmbed_ImportModule("Mission"));
    ASSERT_TRUE(PyEmbed_RunString("import Keeper, Mission, Old.Crew.Cook as cook"));
    // Mission brings five names: its own, Other, Old, Old.Crew and Old.Crew.Cook. The check makes
    // sure that there is something to unload.
    ASSERT_GT(PyEmbed_GetLoadedModuleNames().size(), before.size() + 3);
    PyEmbed_UnloadModulesExcept(before);
    for (const std::string& left : PyEmbed_GetLoadedModuleNames())
        EXPECT_NE(std::find(before.begin(), before.end(), left), before.end()) << left;
    EXPECT_TRUE(PyEmbed_RunString("Keeper.Kept"));
}

TEST_F(PyEmbed, KeepsThePackagesAboveAModuleThatStays)
{
    Module("Holder", "");
    Module("Outer/Inner/Leaf", "");
    PyEmbed_ImportModule("Holder");
    const auto before = PyEmbed_GetLoadedModuleNames();
    // Holder stays loaded and keeps Inner and Leaf alive, each referred to twice. Nothing holds
    // Outer itself.
    ASSERT_TRUE(PyEmbed_RunString("import sys, Holder; __import__('Outer.Inner.Leaf')\n"
                                  "Holder.held = [sys.modules['Outer.Inner'], sys.modules['Outer.Inner.Leaf']] * 2"));
    PyEmbed_UnloadModulesExcept(before);
    // For a package folder without __init__.py, Python works out __path__ from the parent package
    // in sys.modules, so reading it needs Outer to be there still.
    EXPECT_TRUE(PyEmbed_RunString("assert list(Holder.held[0].__path__)"));
}

} // namespace
