/*
 * Tests saving module contents to a stream and loading them back. Save and Load wrap the start,
 * module and finish calls in the order the host must use, and the tests change or delete values in
 * between to see what a load really restores. Other tests check that a value which could not be
 * loaded is refused when saving, and that a damaged stream changes nothing. Modules stay loaded
 * for the suite, so each test removes the names it added to Hold.
 */
#include "tests/script/ScriptProgram.h"

#include "framework/streams/RKBufferStream.h"
#include "script/PyEmbed_Console.h"
#include "script/PyEmbed_State.h"

#include <algorithm>
#include <csignal>

namespace {

// Classes that make saving or loading hard. GetRing gives the parent's Ring bound to an Alarm,
// which a plain look-up by name would replace with Alarm's own. __Toll is stored under a mangled
// name. Delegate looks up target through itself if asked before target is set. A Neighbour has no
// hash until it has its name, yet two of them sit in each other's sets. Storm and Pair need more
// arguments than a rebuild passes them. Reload leaves an object whose class is no longer the one
// in the module.
constexpr const char* ODD_CLASSES = R"(
import App
class Bell:
    def Ring(self): return 'rings'
    def __Toll(self): return 'tolls'
    def GetToll(self): return self.__Toll
class Alarm(Bell):
    def Ring(self): return 'is loud'
    def GetRing(self): return super().Ring
def Chime(bell): return 'chimes'
class Delegate:
    def __init__(self, target): self.target = target
    def __getattr__(self, name): return getattr(self.target, name)
class Loader:
    isLoaded = False
    def __init__(self, function): self.function = function
    def __setstate__(self, state): Loader.isLoaded = True; state['function']()
class Meddler:
    def ask(self):
        stream = App.RKBufferStream()
        stream.OpenBuffer(1000)
        return [App.PyEmbed_StartSave(stream), App.PyEmbed_SerializeModule('Hold', stream, 1), App.PyEmbed_FinishSave(stream),
                App.PyEmbed_StartLoad(stream), App.PyEmbed_UnserializeModule('Hold', stream), App.PyEmbed_FinishLoad(stream)]
    def __getstate__(self): return {'answers': self.ask()}
    def __setstate__(self, state): self.answers = state['answers'] + self.ask()
class Neighbour:
    def __init__(self, name): self.name, self.others = name, set()
    def __hash__(self): return hash(self.name)
class Storm(Exception):
    def __init__(self, where, strength): super().__init__(where)
class Pair(set):
    def __init__(self, a, b): super().__init__([a, b])
class Tuple:
    def __getstate__(self): return 1, 2
class Slot:
    __slots__ = 'x'
    def __getstate__(self): return {'x': 1}
def Recurse(): Recurse()
def Reload(remains):
    import importlib, Odd
    importlib.reload(Odd)
    return remains
def MakeNeighbours():
    a, b = Neighbour('a'), Neighbour('b')
    a.others.add(b), b.others.add(a)
    return a
def MakeChain():
    chain = None
    for i in range(100000): chain = [chain]
    return chain
)";

// Writes both modules again before each test, since one test deletes the files of Hold.
class State : public ScriptProgram {
protected:
    void SetUp() override
    {
        // a and b are one list, so a load can be checked for keeping them one. Its text of 300
        // characters is longer than a single byte can count. point and crate are objects, which a
        // save of plain values leaves out.
        ASSERT_TRUE(ReplaceFile("Scripts/Hold.py", "import App\n"
                                                   "from types import FunctionType\n"
                                                   "class Crate: pass\n"
                                                   "a = b = [1, App.NiPoint3_Length, 'x' * 300]\n"
                                                   "point = App.NiPoint3(1, 2, 3)\n"
                                                   "crate = Crate()\n"));
        ASSERT_TRUE(ReplaceFile("Scripts/Odd.py", ODD_CLASSES));
        PyEmbed_ForgetFolders();
    }

    // What a program writes that saves this module.
    static std::string Save(const char* module, bool plainValuesOnly, bool works = true)
    {
        // The argument works is the expected outcome of saving and finishing together; finishing
        // is skipped if the module fails. The bytes written so far are returned in either case.
        RKBufferStream stream;
        stream.OpenBuffer(10000);
        EXPECT_TRUE(PyEmbed_StartSave(stream));
        EXPECT_EQ(PyEmbed_SerializeModule(module, stream, plainValuesOnly) && PyEmbed_FinishSave(stream), works);
        return std::string(stream.GetBuffer(), static_cast<std::size_t>(stream.GetPos()));
    }

    static bool Load(std::string text)
    {
        // The text is taken by value because the stream wants a buffer it may write to.
        RKBufferStream stream(text.data(), static_cast<std::int32_t>(text.size()));
        const bool ok =
            PyEmbed_StartLoad(stream) && PyEmbed_UnserializeModule("Hold", stream) && PyEmbed_FinishLoad(stream);
        // Done whether or not the load worked, so that no pending fixup is carried into the next
        // one.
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
        // With the names gone, whatever is found afterwards can only have come from the load.
        Run("import Hold; del Hold.a, Hold.b, Hold.point, Hold.crate");
        EXPECT_TRUE(Load(*text));
        EXPECT_EQ(Run("Hold.a is Hold.b and Hold.a[1] is App.NiPoint3_Length"), "True");
        EXPECT_EQ(Run("hasattr(Hold, 'point'), hasattr(Hold, 'crate')"),
                  text == &all ? "(True, True)" : "(False, False)");
        // A plain load does not bring these two back, so they are defined again for whoever
        // deletes them next.
        Run("Hold.point = Hold.crate = 0");
    }
}

TEST_F(State, AFileMayHoldWhatHasBecomeResident)
{
    const std::string text = Save("Hold", true);
    Run("import Hold; Hold.a = 'present'");
    // A resident module is not overwritten: the load succeeds, but Hold.a stays 'present'.
    PyEmbed_SetResidentModules({"Hold"}, {});
    EXPECT_TRUE(Load(text));
    EXPECT_EQ(Run("Hold.a"), "present");
    // The module is unloaded and both its source and compiled file are removed, so it cannot be
    // imported again. The saved text still loads as long as Hold is named resident, and fails once
    // it is not.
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
    // Each value sits in a list in Hold.x, and the report must begin with the given words; what
    // follows may be Python's own wording. "Cannot be saved" is a failure while writing, "could
    // not be loaded again" one found by trying the result. os.abort ends the process that calls
    // it, so its row can only pass if that trial happens in another process.
    struct {
        const char *value, *why;
    } const cases[] = {
        {"lambda: 0", "Hold.x cannot be saved: "},
        {"(i for i in ())", "Hold.x cannot be saved: "},
        {"Odd.Tuple()", "Hold.x cannot be saved: Tuple needs __setstate__"},
        {"Odd.Slot()", "Hold.x cannot be saved: Slot needs __setstate__"},
        {"Odd.MakeChain()", "Hold.x cannot be saved: maximum recursion depth"},
        {"Odd.Storm('here', 9)", "Hold.x could not be loaded again: Storm.__init__() missing 1 required"},
        {"Odd.Pair(1, 2)", "Hold.x could not be loaded again: Pair.__init__() missing 1 required"},
        {"re.match('a', 'a')", "Hold.x could not be loaded again: object.__new__(re.Match) is not safe"},
        {"Odd.MakeNeighbours()", "Hold.x could not be loaded again: 'Neighbour' object has no attribute 'name'"},
        {"Odd.Loader(Odd.Recurse)", "Hold.x could not be loaded again: maximum recursion depth"},
        {"Odd.Loader(os.abort)", "What the scripts hold cannot be saved: "},
    };
    // While SIGCHLD is ignored the system keeps no exit state of a child, and waiting for one ends
    // in an error. The rows must give the same reports even so.
    std::signal(SIGCHLD, SIG_IGN); // as whoever starts the program may leave it
    for (const auto& c : cases) {
        Run(std::string("import Hold, Odd, os, re; Hold.x = [") + c.value + "]");
        testing::internal::CaptureStderr();
        Save("Hold", false, false);
        const std::string report = testing::internal::GetCapturedStderr();
        EXPECT_TRUE(report.starts_with(c.why)) << report;
    }
    std::signal(SIGCHLD, SIG_DFL);
    // Hold.x still has the last bad value, which would make the next save fail too.
    Run("del Hold.x");
    EXPECT_TRUE(Load(Save("Hold", false))); // the failed saves have left nothing
}

TEST_F(State, ObjectsThatCallOthersComeBack)
{
    // The bell is made before Odd is reloaded, so its class is the old Bell, while the objects in
    // Hold.x come from the new classes. The last line binds a plain function to an object as a
    // method under a name its class does not have.
    Run("import Hold, Odd, random; point = App.NiPoint3(3, 4, 0)\n"
        "Hold.bell = Odd.Reload(Odd.Bell())\n"
        "Hold.x = [point.Length, Odd.Delegate(point), Odd.Delegate(random.Random(5)), Odd.Loader(list), Odd.Meddler(),\n"
        "    Odd.Alarm().GetRing(), Odd.Bell().GetToll(), Odd.Bell()]\n"
        "Hold.x[7].Chime = Odd.Chime.__get__(Hold.x[7])");
    const std::string saved = Save("Hold", false);
    EXPECT_EQ(Run("Hold.x[3].isLoaded"), "False"); // trying that has changed nothing
    Run("Hold.x = Hold.bell = 0");
    EXPECT_TRUE(Load(saved));
    // The old bell comes back as an object of the Bell that the module has now.
    EXPECT_EQ(Run("type(Hold.bell) is Odd.Bell"), "True");
    // The length of (3, 4, 0) is 5.0 and its y is 4.0. Entry 5 must say 'rings', the parent's
    // answer, although its object is an Alarm.
    EXPECT_EQ(Run("Hold.x[0](), Hold.x[1].y, Hold.x[2].random() == random.Random(5).random(), Hold.x[3].isLoaded,"
                  "Hold.x[5](), Hold.x[6](), Hold.x[7].Chime()"),
              "(5.0, 4.0, True, True, 'rings', 'tolls', 'chimes')");
    // Meddler tries to save and load from inside a save and again from inside a load. The twelve
    // answers must all be false, and the outer save and load must still work.
    EXPECT_EQ(Run("any(Hold.x[4].answers)"), "False");
    Run("del Hold.x, Hold.bell");
}

TEST_F(State, WhatAnUnloadedModuleHasLeftCanBeLeftOut)
{
    // The Slot belongs to the class from before the reload. The save fails until such remains are
    // left out; then the list is kept and holds None in the object's place.
    Run("import Hold, Odd; Hold.x = [Odd.Reload(Odd.Slot())]");
    Save("Hold", false, false);
    EXPECT_TRUE(PyEmbed_LeaveOutRemains());
    EXPECT_TRUE(Load(Save("Hold", false)));
    EXPECT_EQ(Run("Hold.x"), "[None]");
    Run("del Hold.x");
}

TEST_F(State, ADamagedStateIsRefusedInOneLine)
{
    const std::string whole = Save("Hold", false);
    Run("import Hold; before = Hold.a");
    // The first two bytes give the length of the leading block, low byte first: 16 and 1 would
    // mean 16 + 256 = 272.
    const std::size_t block = static_cast<unsigned char>(whole[0]) + 256u * static_cast<unsigned char>(whole[1]);
    ASSERT_GT(whole.size(), block + 200);
    // Cuts the text at a hundred places, from the end of the block to just short of the whole.
    // With a block of 300 and a size of 1300, the cuts fall at 300, 310 and so on up to 1290. At
    // least 200 bytes after the block keep the cuts distinct.
    for (std::size_t i = 0; i < 100; ++i) {
        // Taking the output empties it, so the count below belongs to this load alone.
        CountReports();
        EXPECT_FALSE(Load(whole.substr(0, block + i * (whole.size() - block) / 100))) << i;
        EXPECT_EQ(CountReports(), 1) << i;
    }
    // Identity, not equality, shows that the refused loads did not even replace the list by an
    // equal one.
    EXPECT_EQ(Run("Hold.a is before"), "True");
}

TEST_F(State, ConstantsAreAsBeforeOnceALoadedGameHasEnded)
{
    Run("import Hold; Hold.SPEED, Hold.speed = 9.0, 9.0");
    const std::string saved = Save("Hold", false);
    Run("Hold.SPEED, Hold.speed = 1.0, 1.0");
    // The second load finds 9.0 in place already and must not take that for the constant's first
    // value.
    EXPECT_TRUE(Load(saved) && Load(saved));
    EXPECT_EQ(Run("Hold.SPEED, Hold.speed"), "(9.0, 9.0)");
    PyEmbed_RestoreConstants();
    // Only the name in capitals counts as a constant and returns to 1.0; speed keeps what the load
    // gave it.
    EXPECT_EQ(Run("Hold.SPEED, Hold.speed"), "(1.0, 9.0)");
    Run("del Hold.SPEED, Hold.speed");
}

TEST_F(State, EveryKindOfPlainValueComesBack)
{
    // The numbers lie at and beyond the limits of 8, 16, 32 and 64 bits, and the text holds a lone
    // surrogate that UTF-8 cannot encode. The ring is a tuple that contains itself through a list:
    // a tuple cannot be changed once made, so the list has to be filled afterwards.
    Run("import Hold, datetime, fractions, functools, re\n"
        "make = lambda: [None, True, 0, 255, 65535, -7, 2**40, -2**70, 0.1, 1j, '', '\\xe9\\ud800', b'', b'\\xff',\n"
        "    bytearray(b'a'), bytearray(), (), ((1,), 2), {1: 2}, {1: 2, 3: 4}, {5}, frozenset('a'), range(3),\n"
        "    slice(1, None), list(range(2000)), re.compile('a+'), datetime.date(2400, 1, 2), fractions.Fraction(1, 3),\n"
        "    functools.partial(int, base=3), open, fractions.Fraction]\n"
        "Hold.x = make(); Hold.ring = ([],); Hold.ring[0].append(Hold.ring)");
    const std::string saved = Save("Hold", false);
    Run("del Hold.x, Hold.ring");
    EXPECT_TRUE(Load(saved));
    // make builds a fresh set of values to compare with. They are compared as ASCII text because
    // some, such as two equal partials, do not compare equal as objects.
    EXPECT_EQ(Run("ascii(Hold.x) == ascii(make()) and Hold.ring[0][0] is Hold.ring"), "True");
    Run("del Hold.x, Hold.ring");
}

} // namespace
