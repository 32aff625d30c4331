/*
 * Turns functions of a scene's story.py into parts that are stepped by Resume. The file's text is
 * searched first, and a world is built only where the function exists: GameProgram for a part, a
 * bare interpreter for a direction. Then the story is imported and the function called; if that
 * gives a generator, Resume sends it None and turns what it yields into a Wait. Python errors come
 * out as C++ exceptions.
 */
#include <Python.h>

#include "tests/stage/Story.h"

#include "tests/script/BareInterpreter.h"
#include "tests/stage/GameProgram.h"
#include "tests/stage/Scene.h"
#include "tests/stage/StageBindings.h"

#include "platform/Format.h"
#include "platform/files/File.h"
#include "script/PyEmbed.h"
#include "script/RKPythonModule.h"
#include "script/binding/Shadows.h"

#include <regex>
#include <stdexcept>

namespace Story {
namespace {

// Throws the pending error as one line; the whole of it goes to stderr.
[[noreturn]] void ThrowError()
{
    // PyErr_Fetch clears the error and hands over its references; PyErr_Restore gives them back,
    // so that PyEmbed_CheckError finds it pending again. The line is built in between, while they
    // are still held, for example `ValueError: no dock`.
    PyObject *type, *error, *trace;
    PyErr_Fetch(&type, &error, &trace);
    PyErr_NormalizeException(&type, &error, &trace);
    const ScriptRef text = ScriptRef::Take(PyObject_Str(error));
    const char* said = text ? PyUnicode_AsUTF8(text.Get()) : "";
    const std::string line = Format("%s: %s", reinterpret_cast<PyTypeObject*>(type)->tp_name, said ? said : "");
    PyErr_Restore(type, error, trace);
    PyEmbed_CheckError();
    throw std::runtime_error(line);
}

// Takes over a new reference; a borrowed one would be released once too often.
ScriptRef Demand(PyObject* result) { return result ? ScriptRef::Take(result) : (ThrowError(), ScriptRef()); }

bool Ask(PyObject* condition)
{
    const ScriptRef answer = Demand(PyObject_CallNoArgs(condition));
    return PyObject_IsTrue(answer.Get()) == 1;
}

Wait ToWait(const ScriptRef& yielded)
{
    PyObject* wanted = yielded.Get();
    // Python's bool is an int, so True waits one tick. The type decides the unit: 3 is ticks, 3.0
    // is seconds.
    if (PyLong_Check(wanted))
        return Wait(static_cast<int>(PyLong_AsLong(wanted)));
    if (PyFloat_Check(wanted))
        return Wait(PyFloat_AsDouble(wanted));
    PyObject* condition;
    double longest;
    // The parsed condition is only borrowed from the tuple, which may be gone once this returns.
    // So the lambda holds a reference of its own.
    if (PyTuple_Check(wanted) && PyArg_ParseTuple(wanted, "Od", &condition, &longest))
        return Wait([held = ScriptRef::Share(condition)] { return Ask(held.Get()); }, longest);
    throw std::runtime_error("a story yields ticks, seconds, or a condition and the longest wait for it");
}

// The room and its crew are costly to load and to draw. So games begin without them, in the view from outside, unless
// the story says `WITH_BRIDGE = True`.
void LeaveOutBridgeUnlessWanted(PyObject* story)
{
    PyObject* const loader = PyDict_GetItemString(PyImport_GetModuleDict(), "LoadBridge");
    // Only True itself counts, not 1. The story must be imported before this can be read.
    if (!loader || PyDict_GetItemString(PyModule_GetDict(story), "WITH_BRIDGE") == Py_True)
        return;
    PyObject* const names = PyModule_GetDict(loader);
    Demand(PyRun_String("def Load(sModel): pass", Py_file_input, names, names));
}

// A function of the story; it has ended when it returns.
class ScriptPart : public Part {
public:
    ScriptPart(const Scene& scene, const char* name, const ScriptRef& player)
    {
        const ScriptRef path = ScriptRef::Share(PySys_GetObject("path"));
        for (const std::filesystem::path& folder : {scene.folder, scene.folder / "../../stage"})
            PyList_Append(path.Get(), Demand(PyUnicode_FromString(folder.lexically_normal().c_str())).Get());
        const ScriptRef story = Demand(PyImport_ImportModule("story"));
        LeaveOutBridgeUnlessWanted(story.Get());
        const ScriptRef function = Demand(PyObject_GetAttrString(story.Get(), name));
        // A generator function runs none of its body here, only from the first Resume on. An
        // ordinary function runs to its end inside this constructor, and its None makes Resume
        // report the end at once.
        told = Demand(PyObject_CallOneArg(function.Get(), player.Get()));
    }

    std::optional<Wait> Resume() override
    {
        if (!PyIter_Check(told.Get())) // it never waited
            return std::nullopt;
        PyObject* result = nullptr;
        switch (PyIter_Send(told.Get(), Py_None, &result)) {
        case PYGEN_NEXT: return ToWait(ScriptRef::Take(result));
        case PYGEN_RETURN: Py_DECREF(result); return std::nullopt;
        default: ThrowError();
        }
    }

private:
    ScriptRef told;
};

// Lives as long as the part that plays in it.
template <class World> class PartIn : public Part {
public:
    PartIn(const Scene& scene, const char* name, auto& player) : world(player), part(scene, name, NewPlayer(player)) {}
    std::optional<Wait> Resume() override { return part.Resume(); }

private:
    // Must stand before `part`: members are made in this order and destroyed in reverse. So
    // InterpreterAlone has started before the story is imported, and the generator is released
    // before Terminate.
    World world;
    ScriptPart part;
};

struct InterpreterAlone {
    explicit InterpreterAlone(const Director&)
    {
        AddStageBindings();
        StartBareInterpreter();
    }
    ~InterpreterAlone() { RKPythonModule::Get().Terminate(); }
};

// "def name(", or "one = name = Function" for several parts that do the same.
bool HasFunction(const Scene& scene, const std::string& name)
{
    // Matches only at the start of a line, so indented methods do not count. For `play` it finds
    // `def play(` and `first = play = Walk`, but not `def replay(`. A file that cannot be read has
    // no functions.
    const auto text = ReadFile((scene.folder / "story.py").string());
    return text && std::regex_search(*text, std::regex("(^|\n)(def " + name + "\\(|(\\w+ = )*" + name + " = )"));
}

} // namespace

std::unique_ptr<Part> FindPart(const Scene& scene, const std::string& name, Stage& stage)
{
    return HasFunction(scene, name) ? std::make_unique<PartIn<GameProgram>>(scene, name.c_str(), stage) : nullptr;
}

std::unique_ptr<Part> FindDirection(const Scene& scene, Director& director)
{
    return HasFunction(scene, "direct") ? std::make_unique<PartIn<InterpreterAlone>>(scene, "direct", director)
                                        : nullptr;
}

} // namespace Story
