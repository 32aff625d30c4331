#include "tests/script/ScriptProgram.h"

#include "framework/streams/RKBufferStream.h"
#include "script/PyEmbed_Console.h"
#include "script/PyEmbed_State.h"

#include <algorithm>

namespace {

class State : public ScriptProgram {
protected:
    void SetUp() override
    {
        ASSERT_TRUE(ReplaceFile("Scripts/Hold.py", "import App\n"
                                                   "class Crate: pass\n"
                                                   "a = b = [1, App.NiPoint3_Length, 'x' * 300]\n"
                                                   "point = App.NiPoint3(1, 2, 3)\n"
                                                   "crate = Crate()\n"));
        PyEmbed_ForgetFolders();
    }

    // What a program writes that saves this module.
    static std::string Save(const char* module, bool plainValuesOnly, bool works = true)
    {
        RKBufferStream stream;
        stream.OpenBuffer(10000);
        EXPECT_TRUE(PyEmbed_StartSave(stream));
        EXPECT_EQ(PyEmbed_SerializeModule(module, stream, plainValuesOnly), works);
        EXPECT_TRUE(PyEmbed_FinishSave(stream) || !works);
        return std::string(stream.GetBuffer(), static_cast<std::size_t>(stream.GetPos()));
    }

    static bool Load(std::string text)
    {
        RKBufferStream stream(text.data(), static_cast<std::int32_t>(text.size()));
        const bool ok =
            PyEmbed_StartLoad(stream) && PyEmbed_UnserializeModule("Hold", stream) && PyEmbed_FinishLoad(stream);
        RKObject::DropPendingFixups();
        return ok;
    }

    // What scripts and the host have reported, by lines.
    static int CountReports() { return static_cast<int>(std::ranges::count(PyEmbed_TakeOutput(), '\n')); }
};

TEST_F(State, PlainValuesComeBackAloneWhenAsked)
{
    const std::string all = Save("Hold", false), plain = Save("Hold", true);
    for (const std::string* text : {&all, &plain}) {
        Run("import Hold; del Hold.a, Hold.b, Hold.point, Hold.crate");
        EXPECT_TRUE(Load(*text));
        EXPECT_EQ(Run("Hold.a is Hold.b and Hold.a[1] is App.NiPoint3_Length"), "True");
        EXPECT_EQ(Run("hasattr(Hold, 'point'), hasattr(Hold, 'crate')"),
                  text == &all ? "(True, True)" : "(False, False)");
        Run("Hold.point = Hold.crate = 0");
    }
}

TEST_F(State, AFileMayHoldWhatHasBecomeResident)
{
    const std::string text = Save("Hold", true);
    Run("import Hold; Hold.a = 'present'");
    PyEmbed_SetResidentModules({"Hold"}, {});
    EXPECT_TRUE(Load(text));
    EXPECT_EQ(Run("Hold.a"), "present");
    PyEmbed_UnloadModule("Hold");
    for (const char* file : {"Scripts/Hold.py", "Scripts/Hold.pyc"})
        std::filesystem::remove(file);
    PyEmbed_ForgetFolders();
    EXPECT_TRUE(Load(text));
    PyEmbed_SetResidentModules({}, {});
    EXPECT_FALSE(Load(text));
}

TEST_F(State, WhatCannotBeLoadedIsNotSaved)
{
    struct {
        const char *value, *why;
    } const cases[] = {
        {"__import__('time').sleep", "Hold.x cannot be saved: time.sleep"},
        {"lambda: 0", "Hold.x cannot be saved: "},
        {"[__import__('os').system]", "Hold.x cannot be saved: posix.system"},
        {"[p for p in [App.RKBoolEvent_Create()] if not App.delete_RKBoolEvent(p)]",
         "Hold.x cannot be saved: Wrapper serialization functions failed."},
    };
    for (const auto& c : cases) {
        Run(std::string("import Hold; Hold.x = [") + c.value + "]");
        PyEmbed_TakeOutput();
        Save("Hold", false, false);
        const std::string report = PyEmbed_TakeOutput();
        EXPECT_TRUE(report.starts_with(c.why)) << report;
    }
    Run("del Hold.x");
    EXPECT_TRUE(Load(Save("Hold", false))); // the failed saves have left nothing
}

TEST_F(State, ADamagedStateIsRefusedInOneLine)
{
    const std::string whole = Save("Hold", false);
    Run("import Hold; before = Hold.a");
    const std::size_t block = static_cast<unsigned char>(whole[0]) + 256u * static_cast<unsigned char>(whole[1]);
    ASSERT_GT(whole.size(), block + 200);
    for (std::size_t i = 0; i < 100; ++i) {
        CountReports();
        EXPECT_FALSE(Load(whole.substr(0, block + i * (whole.size() - block) / 100))) << i;
        EXPECT_EQ(CountReports(), 1) << i;
    }
    EXPECT_EQ(Run("Hold.a is before"), "True");
}

TEST_F(State, ConstantsAreAsBeforeOnceALoadedGameHasEnded)
{
    Run("import Hold; Hold.SPEED, Hold.speed = 9.0, 9.0");
    const std::string saved = Save("Hold", false);
    Run("Hold.SPEED, Hold.speed = 1.0, 1.0");
    EXPECT_TRUE(Load(saved) && Load(saved));
    EXPECT_EQ(Run("Hold.SPEED, Hold.speed"), "(9.0, 9.0)");
    PyEmbed_RestoreConstants();
    EXPECT_EQ(Run("Hold.SPEED, Hold.speed"), "(1.0, 9.0)");
    Run("del Hold.SPEED, Hold.speed");
}

TEST_F(State, EveryKindOfPlainValueComesBack)
{
    Run("import Hold\n"
        "make = lambda: [None, True, 0, 255, 65535, -7, 2**40, -2**70, 0.1, 1j, '', '\\xe9\\ud800', b'', b'\\xff',\n"
        "    bytearray(b'a'), bytearray(), (), ((1,), 2), {1: 2}, {1: 2, 3: 4}, {5}, frozenset('a'), range(3),\n"
        "    slice(1, None), list(range(2000))]\n"
        "Hold.x = make(); Hold.ring = ([],); Hold.ring[0].append(Hold.ring)");
    const std::string saved = Save("Hold", false);
    Run("del Hold.x, Hold.ring");
    EXPECT_TRUE(Load(saved));
    EXPECT_EQ(Run("ascii(Hold.x) == ascii(make()) and Hold.ring[0][0] is Hold.ring"), "True");
    Run("del Hold.x, Hold.ring");
}

} // namespace
