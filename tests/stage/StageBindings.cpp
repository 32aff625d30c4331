/*
 * Makes the stage, its pictures, the director and its programs usable from Python. Each class has
 * a table that pairs script names with C++ methods, or with small lambdas where arguments or
 * results need another form. The helpers before the tables turn Python tuples, lists and
 * dictionaries into C++ values. AddStageBindings registers the four tables, and NewPlayer wraps a
 * living Stage or Director in the Python object through which a script reaches it.
 */
#include <Python.h>

#include "tests/stage/StageBindings.h"

#include "tests/stage/Director.h"
#include "tests/stage/Stage.h"

#include "app/settings/GraphicsModeInfo.h"
#include "bridge/crew/CharacterClass.h"
#include "effects/weapons/ShieldPatchParticles.h"
#include "framework/events/RKEventManager.h"
#include "movies/RKMovieManager.h"
#include "platform/Clock.h"
#include "platform/WindowMessage.h"
#include "screens/map/MapWindow.h"
#include "script/PyEmbed.h"
#include "script/binding/Bindings.h"
#include "script/binding/Shadows.h"
#include "ships/ShipClass.h"
#include "ships/weapons/WeaponHitEvent.h"
#include "sound/RKSoundManager.h"
#include "tests/stage/InterfaceCheck.h"
#include "ui/RKRootPane.h"
#include "ui/text/RKParagraph.h"

#include <stdexcept>

// Colours are (red, green, blue) from 0 to 255, areas (left, top, right, bottom).

#define STAGE_CLASS(Type)                                                                                              \
    template <> struct ScriptTypeOf<Type> {                                                                            \
        static constexpr NiRTTI type{#Type};                                                                           \
    };
// These classes get a type descriptor made from their name. The specializations must stand before
// the tables, whose entries are instantiated with these types.
STAGE_CLASS(Stage)
STAGE_CLASS(Picture)
STAGE_CLASS(Director)
STAGE_CLASS(Program)
#undef STAGE_CLASS

namespace stage_bindings {

// Values with blanks between them, as print() writes them.
static std::string Words(ScriptRest words)
{
    // Log('tick', 3) gives "tick 3": each value goes through str(), and a blank goes before all
    // but the first.
    std::string line;
    for (Py_ssize_t i = 0; i < PyTuple_GET_SIZE(words.tuple); ++i) {
        // PyObject_Str returns a new reference, which the ScriptRef owns. The text belongs to that
        // object, so it is copied into the line while the reference still lives.
        const ScriptRef word = ScriptRef::Take(PyObject_Str(PyTuple_GET_ITEM(words.tuple, i)));
        const char* text = word ? PyUnicode_AsUTF8(word.Get()) : nullptr;
        line += (i ? " " : "") + std::string(text ? text : "");
    }
    return line;
}

static Color ToColor(PyObject* tuple)
{
    Color color{};
    PyArg_ParseTuple(tuple, "iii", &color.red, &color.green, &color.blue);
    return color;
}

static Area ToArea(const Picture& picture, PyObject* tuple)
{
    // Starts as the whole picture, which None leaves as it is.
    Area area = picture.GetArea();
    if (tuple != Py_None)
        PyArg_ParseTuple(tuple, "iiii", &area.left, &area.top, &area.right, &area.bottom);
    return area;
}

// Only those that show.
static int CountShieldPatches(const Stage&, ShipClass& ship)
{
    int count = 0;
    // Looks at two levels only: particles that hang directly from the ship's node, and the patches
    // directly below them. The cast gives null for children of other types, which are passed over.
    for (NiAVObject* child : ship.GetNode()->GetChildren())
        if (NiDynamicCast<ShieldPatchParticles>(child))
            for (const NiAVObject* patch : child->GetChildren())
                count += !patch->IsHidden();
    return count;
}

// The plus before a lambda turns it into a plain function pointer, which can be a template
// argument. Values after the name are the defaults of the last parameters: for Count, 2 is the
// tolerance and nullptr the area.
constexpr ScriptFunction picture[] = {
    method<&Picture::GetWidth>("GetWidth"),
    method<&Picture::GetHeight>("GetHeight"),
    method<+[](const Picture& p, int x, int y) {
        const Color color = p.GetPixel(x, y);
        // Three values in the format make a tuple, a new reference that becomes the script's
        // result.
        return Py_BuildValue("iii", color.red, color.green, color.blue);
    }>("GetPixel"),
    method<+[](const Picture& p, PyObject* color, int tolerance, PyObject* area) {
        return p.Count(ToColor(color), tolerance, ToArea(p, area));
    }>("Count", 2, nullptr),
    method<+[](const Picture& p, PyObject* color, int tolerance) {
        const Area found = p.Find(ToColor(color), tolerance);
        // The same order that ToArea reads, so a script can pass a found area straight on to
        // Count, Cut or GetMeanColor.
        return Py_BuildValue("iiii", found.left, found.top, found.right, found.bottom);
    }>("Find", 2),
    method<+[](const Picture& p, const Picture& other, int tolerance) {
        const Area found = p.FindDifferences(other, tolerance);
        return Py_BuildValue("iiii", found.left, found.top, found.right, found.bottom);
    }>("FindDifferences", 2),
    method<&Picture::CountDifferences>("CountDifferences", 2),
    method<+[](const Picture& p, PyObject* area) { return p.Cut(ToArea(p, area)); }>("Cut"),
    method<+[](const Picture& p, PyObject* area) {
        const Color color = p.GetMeanColor(ToArea(p, area));
        return Py_BuildValue("iii", color.red, color.green, color.blue);
    }>("GetMeanColor", nullptr),
    method<&Picture::Shrink>("Shrink"),
    method<&Picture::Brighten>("Brighten"),
    method<+[](const Picture& p, const char* file) { p.Save(file); }>("Save"),
};

// The first parameter of each lambda is the object on which the script calls the method. It stands
// there without a name where only static functions or globals are needed.
constexpr ScriptFunction stage[] = {
    method<&Stage::AllowEnd>("AllowEnd"),
    method<&Stage::AllowOrphans>("AllowOrphans"),
    method<&Stage::HasWindow>("HasWindow"),
    method<+[](const Stage& s, ScriptRest words) { s.Log(Words(words)); }>("Log"),
    method<&Stage::HasLogged>("HasLogged"),
    method<&Stage::GetTick>("GetTick"),
    method<&Stage::LengthenTick>("LengthenTick"),
    method<+[](const Stage&, double seconds) { Clock::Sleep(seconds); }>("Sleep"), // within the tick
    method<&Stage::Key>("Key", true),
    method<&Stage::MoveMouse>("MoveMouse"),
    method<&Stage::Button>("Button", true),
    method<&Stage::Wheel>("Wheel"),
    method<&Stage::PointAt>("PointAt", 0.5, 0.5),
    method<+[](const Stage&, const char* words) { return FindText(g_kRootWindow, words); }>("FindText"),
    method<&Stage::ChangeScreen>("ChangeScreen"),
    method<+[](const Stage&, bool on) { PushMessage({.kind = WindowMessage::VISIBILITY, .active = !on}); }>("Minimize"),
    // For the next change of the screen.
    method<+[](const Stage&, int bits) { GraphicsModeInfo::GetCurrentMode()->colorDepth = bits; }>("SetColorDepth"),
    method<+[](const Stage&) { return g_kMovieManager.IsForcedMovieOpen(); }>("IsLoadingMovieShown"),
    method<&Stage::RefuseScreenWidth>("RefuseScreenWidth"),
    // What is wrong with the visible texts and lists in this object, as a tuple of sentences. See InterfaceCheck.h.
    method<+[](const Stage& s, RKUIObject& top) { return FindInterfaceFaults(top, s.TakePicture()); }>(
        "FindInterfaceFaults"),
    // Tells a ship of a torpedo hit that has left this much of its hull, or else of a shield. It takes no damage.
    method<+[](const Stage&, ShipClass& ship, bool onHull, float condition) {
        // Only the event is made here, and nothing in the ship is changed. The event goes through
        // the event manager, so the ship hears of it when that delivers its events.
        auto* hit = new WeaponHitEvent;
        hit->SetDestination(&ship);
        hit->SetWeaponType(WeaponHitEvent::TORPEDO);
        hit->SetHullHit(onHull);
        hit->SetCondition(condition);
        g_kEventManager.AddEvent(hit);
    }>("ReportHit"),
    method<&Stage::SaveGame>("SaveGame"),
    method<&Stage::LoadGame>("LoadGame"),
    method<&Stage::ResaveGame>("ResaveGame"),
    method<+[](const Stage&, const char* path) { Stage::SealGame(path); }>("SealGame"),
    // A list of (name, first byte).
    method<+[](const Stage& s) {
        // PyList_Append takes a reference of its own. The ScriptRef around each tuple gives back
        // the first one at the end of the statement, without which every entry would leak.
        PyObject* sections = PyList_New(0);
        for (const auto& [name, start] : s.GetSavedSections())
            PyList_Append(sections, ScriptRef::Take(Py_BuildValue("si", name.c_str(), start)).Get());
        return sections;
    }>("GetSavedSections"),
    method<&Stage::LimitFileSize>("LimitFileSize", 0),
    method<&Stage::TakePicture>("TakePicture"),
    method<+[](const Stage&, const std::vector<const Picture*>& pictures, int columns) {
        return Picture::Tile(pictures, columns);
    }>("Tile"),
    method<+[](const Stage&) { return NiRenderer::GetCurrent()->statistics.draws; }>("CountDraws"), // so far
    method<&Stage::Keep>("Keep"),
    method<&Stage::GetKept>("GetKept"),
    method<&Stage::Expect>("Expect", 2),
    method<&Stage::ShowModel>("ShowModel"),
    // How loud a tone was in the last tenth of a second: in the left channel 0 or the right one 1.
    method<+[](const Stage& s, double pitch, int channel) {
        // The length is left to GetLastLevel's default of 0.1 s, and the channel number is the
        // place in the enum, LEFT being 0.
        return s.GetSound().GetLastLevel(pitch, static_cast<SoundTrack::Channel>(channel));
    }>("GetLevel", 0),
    method<+[](const Stage& s, double seconds) { return s.GetSound().GetLastLoudness(seconds); }>("GetLoudness"),
    // The names of the images that are written into a character's face, as a tuple. Open eyes and shut lips need none.
    method<+[](const Stage&, CharacterClass& character) {
        // A face without a generator gives an empty result and not an error, so a script need not
        // ask first.
        RKPhonemeGenerator* face = character.GetFace().GetGenerator();
        return face ? face->GetShownImages(CharacterFace::IMAGE_TARGET) : std::vector<std::string>();
    }>("GetFacialImages"),
    method<+[](const Stage&, const char* sound) { return g_kSoundManager.GetPlayingSoundByName(sound) != nullptr; }>(
        "IsPlaying"),
    method<+[](const Stage&) { return Stage::CountEngineObjects(); }>("CountEngineObjects"),
    method<+[](const Stage&, const NiAVObject& shape) { return shape.GetParent() != nullptr; }>("IsInScene"),
    // Those of beams and torpedoes; the set's own do not count.
    method<+[](const Stage&, ObjectClass& object) { return static_cast<int>(object.GetNode()->GetLights().size()); }>(
        "CountLightsOn"),
    method<&CountShieldPatches>("CountShieldPatches"),
    method<+[](const Stage&) { return RKObject::GetObjectCount(); }>("CountObjects"),
    method<+[](const Stage&, const MapWindow& map) { return map.GetDropLines().GetCount(); }>("CountDropLines"),
    method<+[](const Stage&) {
        // Like a list's append, PyDict_SetItemString adds its own reference, so the new number
        // must be released here too.
        PyObject* counts = PyDict_New();
        for (const auto& [name, count] : Stage::CountLiving())
            PyDict_SetItemString(counts, name.c_str(), ScriptRef::Take(PyLong_FromSize_t(count)).Get());
        return counts;
    }>("CountLiving"),
    method<+[](Stage& s) {
        // TakeCalls empties the stage's record, so calls that one question has returned are not in
        // the next answer.
        PyObject* calls = PyList_New(0);
        for (const std::string& call : s.TakeCalls())
            PyList_Append(calls, ScriptRef::Take(PyUnicode_FromString(call.c_str())).Get());
        return calls;
    }>("TakeCalls"),
    method<+[](const Stage&) { return static_cast<double>(Stage::GetMemory()); }>("GetMemory"),
    // Has the program call a script function, with all that goes with it; 0 when that failed.
    method<+[](const Stage&, const char* module, const char* function) {
        return PyEmbed_CallFunction(module, function);
    }>("CallFunction"),
};

// The script gets such objects from the director's Start and Run.
constexpr ScriptFunction program[] = {
    method<+[](const Program& p) { return p.GetFolder().string(); }>("GetFolder"),
    method<&Program::ReadOutput>("ReadOutput"),
    method<&Program::Signal>("Signal"),
    method<&Program::HasEnded>("HasEnded"),
    method<&Program::GetExitCode>("GetExitCode"),
    method<&Program::GetSignal>("GetSignal"),
};

// What Director::Options names: {'tick': 0.125, 'folder': 'shared', 'environment': {'NAME': 'value'}}, or None.
static Director::Options ToOptions(PyObject* given)
{
    // Whatever the dictionary does not name keeps the default that Director::Options gives it.
    Director::Options options;
    if (given == Py_None)
        return options;
    PyObject *key, *value;
    // PyDict_Next lends the key and the value, so neither is released here. The variable i is its
    // own bookmark in the dictionary and must not be changed or used as a count.
    for (Py_ssize_t i = 0; PyDict_Next(given, &i, &key, &value);) {
        const std::string name = PyUnicode_AsUTF8(key);
        // A name that matches no branch, such as 'tik', throws at the end of the chain, so a
        // misspelt option cannot pass unnoticed.
        if (name == "tick")
            options.tick = PyFloat_AsDouble(value);
        else if (name == "seed")
            options.seed = static_cast<std::uint32_t>(PyLong_AsUnsignedLong(value));
        else if (name == "address")
            options.address = PyUnicode_AsUTF8(value);
        else if (name == "folder")
            options.folder = PyUnicode_AsUTF8(value);
        else if (name == "window")
            options.window = PyObject_IsTrue(value);
        else if (name == "files")
            options.files = PyUnicode_AsUTF8(value);
        else if (name == "environment") {
            // The inner dictionary needs a bookmark of its own, or the outer loop would lose its
            // place.
            PyObject *variable, *text;
            for (Py_ssize_t k = 0; PyDict_Next(value, &k, &variable, &text);)
                options.environment.emplace_back(PyUnicode_AsUTF8(variable), PyUnicode_AsUTF8(text));
        } else
            throw std::invalid_argument("a program has no option " + name);
    }
    return options;
}

static std::vector<std::string> ToWords(PyObject* list)
{
    std::vector<std::string> words;
    // PySequence_GetItem returns a new reference, unlike the tuple macro in Words. The ScriptRef
    // holds it until the end of the statement, by which time the text has been copied. Any
    // sequence will do, but a plain string would come apart into its letters: 'ls' gives "l" and
    // "s".
    for (Py_ssize_t i = 0; i < PySequence_Size(list); ++i)
        words.push_back(PyUnicode_AsUTF8(ScriptRef::Take(PySequence_GetItem(list, i)).Get()));
    return words;
}

// Options may be left out in Start and Run, while the words of Run are needed.
constexpr ScriptFunction director[] = {
    method<&Director::UseRealTime>("UseRealTime"),
    method<+[](const Director& d, ScriptRest words) { d.Log(Words(words)); }>("Log"),
    method<&Director::HasLogged>("HasLogged"),
    method<+[](const Director& d) { return d.GetResults().string(); }>("GetResults"),
    method<+[](const Director&) { return Director::GetGame(); }>("GetGame"),
    method<+[](Director& d, const char* part, PyObject* options) -> Program& {
        // The lambda's return type is spelt out, because a deduced one would drop the reference
        // and return a Program by value instead of the director's own.
        return d.Start(part, ToOptions(options));
    }>("Start", nullptr),
    method<+[](Director& d, const char* name, PyObject* words, PyObject* options) -> Program& {
        return d.Run(name, ToWords(words), ToOptions(options));
    }>("Run", nullptr),
    // It loses that fraction of the datagrams, and delays each by up to so many seconds.
    method<+[](Director& d, const char* door, const char* host, int port, double lost, double longest) {
        d.AddRouter(door, host, static_cast<std::uint16_t>(port), {.lost = lost, .longest = longest});
    }>("AddRouter"),
};

// Wraps an object that C++ keeps. Both calls get its address, so the object must outlive each use
// that a script makes of the wrapper. Take makes the returned ScriptRef the owner of the new
// Python object, not of the C++ one.
template <class T> static ScriptRef Hand(T& object)
{
    Shadows::Lend(&object, ScriptTypeOf<T>::type, nullptr);
    return ScriptRef::Take(Shadows::NewShadow(&object, ScriptTypeOf<T>::type));
}

} // namespace stage_bindings

void AddStageBindings()
{
    using namespace stage_bindings;
    // Pictures come from functions that return them by value, such as TakePicture or Cut, so a
    // script's picture has no owner in C++ and goes with its Python object. The other three
    // classes belong to C++ and must not be deleted from a script.
    Bindings::AddClass(scriptClass<Picture>(picture, DIES_WITH_SHADOW));
    Bindings::AddClass(scriptClass<Stage>(stage, SINGLETON));
    Bindings::AddClass(scriptClass<Program>(program, SINGLETON));
    Bindings::AddClass(scriptClass<Director>(director, SINGLETON));
}

// One overload for each kind of part: a part that plays in a program gets the stage, and the part
// that directs gets the director.
ScriptRef NewPlayer(Stage& stage) { return stage_bindings::Hand(stage); }
ScriptRef NewPlayer(Director& director) { return stage_bindings::Hand(director); }
