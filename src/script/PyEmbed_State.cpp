#include <Python.h>

#include "script/PyEmbed_State.h"

#include "framework/objects/Record.h"
#include "framework/streams/RKFileStream.h"
#include "platform/Background.h"
#include "platform/Format.h"
#include "platform/audio/AudioDevice.h"
#include "platform/debug/DebugOutput.h"
#include "platform/files/File.h"
#include "script/HostScripts.h"
#include "script/PyEmbed_Import.h"
#include "script/RKPythonModule.h"
#include "script/callbacks/RKScriptAction.h"
#include "script/sandbox/SecureLevel.h"

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <optional>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>
#include <vector>

namespace {

// What a trial does between the script objects: it imports a module, whose variables follow, or something else.
struct Step {
    std::int32_t count; // of objects before it
    std::string module;
    std::function<void()> run;
};

// The save or load that is going on. It ends with the first failure.
struct Pass {
    ScriptRef pickler;      // when saving
    ScriptRef unpickler;    // when loading
    std::int32_t start = 0; // saving: where the stream says where the block is; loading: where the block is
    std::int32_t count = 0; // of objects so far
    // When saving, both in order:
    std::vector<ScriptRef> objects = {};
    std::vector<Step> steps = {};
};

} // namespace

static std::optional<Pass> pass;

static std::vector<std::function<bool(RKFileStream&)>> postPassCallbacks;

// One line, and no traceback: the fault lies in the data.
static bool Report(const std::string& what)
{
    PyObject *type, *error, *trace;
    PyErr_Fetch(&type, &error, &trace);
    PyErr_NormalizeException(&type, &error, &trace);
    const ScriptRef text = ScriptRef::Take(error ? PyObject_Str(error) : nullptr);
    const char* why = text ? PyUnicode_AsUTF8(text.Get()) : nullptr;
    if (!why || !*why)
        why = type ? reinterpret_cast<PyTypeObject*>(type)->tp_name : "what belongs to it is missing";
    PySys_FormatStderr("%s: %s\n", what.c_str(), why);
    Py_XDECREF(type);
    Py_XDECREF(error);
    Py_XDECREF(trace);
    PyErr_Clear();
    return false;
}

// Where a script object that belongs to the program's records comes from. Keeps a pending error.
static std::string NameOf(PyObject* object)
{
    PyObject *type, *error, *trace;
    PyErr_Fetch(&type, &error, &trace);
    std::string name;
    for (const RKScriptAction* action : RKObject::GetAllObjects<RKScriptAction>())
        if (action->HasArguments(object))
            name = "An argument of " + action->GetFunctionName();
    if (name.empty())
        name = ScriptCalls::Result<std::string>(CallHostScript("name_holder", object)).value_or("A script object");
    PyErr_Restore(type, error, trace);
    return name;
}

static bool Fail(const std::string& what)
{
    if (std::exchange(pass, std::nullopt))
        Report(what);
    PyErr_Clear();
    return false;
}

static bool FailLoad() { return Fail("The state of the scripts cannot be loaded"); }

static bool RunPostPassCallbacks(RKFileStream& stream)
{
    bool ok = true;
    for (const auto& callback : std::exchange(postPassCallbacks, {}))
        ok &= callback(stream);
    return ok;
}

// These two may run code of the scripts, such as `__getstate__`. Meanwhile the pass has no pickler, so it refuses all
// that such code could ask of it.
static bool Dump(PyObject* object)
{
    static const ScriptName dump("dump");
    const ScriptRef pickler = std::exchange(pass->pickler, {});
    const bool ok = object && ScriptRef::Take(PyObject_CallMethodOneArg(pickler.Get(), dump.Get(), object));
    pass->pickler = pickler;
    return ok;
}

static ScriptRef Load()
{
    static const ScriptName load("load");
    const ScriptRef unpickler = std::exchange(pass->unpickler, {});
    ScriptRef object = ScriptRef::Take(PyObject_CallMethodNoArgs(unpickler.Get(), load.Get()));
    pass->unpickler = unpickler;
    return object;
}

// The error, if any, is left to the caller, who knows what the object was.
static bool Save(PyObject* object, RKFileStream& stream)
{
    postPassCallbacks.clear();
    const ScriptRef number = ScriptRef::Take(PyLong_FromLong(pass->count));
    if (!Dump(number.Get()))
        return false;
    ++pass->count;
    pass->objects.push_back(ScriptRef::Share(object));
    return Dump(object) && RunPostPassCallbacks(stream);
}

// The number that comes next in the pickle, which counts along with the stream.
static bool IsNextNumber()
{
    const ScriptRef number = Load();
    if (!number)
        return false;
    if (PyLong_Check(number.Get()) && PyLong_AsLong(number.Get()) == pass->count)
        return true;
    PyErr_SetString(PyExc_SystemError, "UnserializePython read an invalid sequence number.  Cannot continue load.");
    return false;
}

static PyObject* NamesOf(PyObject* module)
{
    return module && PyModule_Check(module) ? PyModule_GetDict(module) : nullptr;
}

// Takes the steps of a load in their order. What cannot be loaded is reported.
static bool LoadAgain(const Pass& saved, PyObject* text)
{
    pass = Pass{ScriptRef(), CallHostScript("ScriptUnpickler", text)};
    const char* module = "";
    PyObject* globals = nullptr;
    ScriptRef variable; // its name, which comes before its value
    auto step = saved.steps.begin();
    for (std::int32_t i = 0;; ++i) {
        for (; step != saved.steps.end() && step->count <= i; ++step) {
            if (step->run) {
                step->run();
                continue;
            }
            module = step->module.c_str();
            globals = NamesOf(PyEmbed_ImportModule(module));
            if (!globals) {
                PySys_FormatStderr("%s cannot be imported while a game is loaded.\n", module);
                return false;
            }
        }
        if (i == saved.count)
            return true;
        Load(); // its number
        const ScriptRef object = Load();
        if (!object || (variable && !CallHostScript("load_variable", globals, variable.Get(), object.Get())))
            return Report((variable ? Format("%s.%s", module, PyUnicode_AsUTF8(variable.Get()))
                                    : NameOf(saved.objects[static_cast<std::size_t>(i)].Get())) +
                          " could not be loaded again");
        variable = globals && !variable ? object : ScriptRef();
    }
}

static void PrintFile(int file)
{
    char part[4096];
    lseek(file, 0, SEEK_SET);
    for (ssize_t size; (size = read(file, part, sizeof part)) > 0;)
        std::fwrite(part, 1, static_cast<std::size_t>(size), stderr);
}

// Code of the scripts runs while their objects are loaded, and may fail. So this loads them in a copy of the process:
// whatever such code changes ends with the copy, and so does an endless loop or a crash. A crash leaves its report.
static bool TryToLoad(const Pass& saved, PyObject* text)
{
    constexpr unsigned mostSeconds = 10;
    const pid_t program = getpid();
    const int errors = OpenFileInMemory(""); // they are only news if the copy fails
    struct sigaction handler, standard = {}; // if the signal were ignored, the copy would leave no result
    sigaction(SIGCHLD, &standard, &handler);
    PyOS_BeforeFork();
    const pid_t copy = Background::Fork();
    if (copy == 0) {
        prctl(PR_SET_PDEATHSIG, SIGKILL); // or the copy would go on and hold the lock of the game's folder
        if (getppid() != program)
            _exit(EXIT_FAILURE);
        alarm(mostSeconds);
        PyOS_AfterFork_Child();
        AudioDevice::Forget();
        KeepFilesUnchanged();
        // What scripts print there is no news, and what still waits for the output is the game's to write.
        dup2(open("/dev/null", O_WRONLY), STDOUT_FILENO);
        dup2(errors, STDERR_FILENO);
        _exit(LoadAgain(saved, text) ? EXIT_SUCCESS : EXIT_FAILURE);
    }
    const char* problem = copy < 0 ? std::strerror(errno) : "to load it again takes too long, or crashes";
    PyOS_AfterFork_Parent();
    int status = -1; // unless the copy tells it
    while (copy > 0 && waitpid(copy, &status, 0) < 0 && errno == EINTR)
        ;
    sigaction(SIGCHLD, &handler, nullptr);
    if (status != 0)
        PrintFile(errors);
    close(errors);
    if (copy < 0 || WIFSIGNALED(status))
        PySys_FormatStderr("What the scripts hold cannot be saved: %s.\n", problem);
    return status == 0;
}

// Plain values do not, unless the load takes other steps, too: that of a whole game imports all modules.
static bool RunsScriptsWhenLoaded(const Pass& saved)
{
    const ScriptRef isPlain = ScriptRef::Take(PyObject_GetAttrString(saved.pickler.Get(), "has_plain_values_only"));
    return isPlain.Get() != Py_True || std::ranges::any_of(saved.steps, [](const Step& step) { return !!step.run; });
}

bool PyEmbed_StartSave(RKFileStream& stream)
{
    if (pass)
        return false;
    const SecureScope secure;
    RKPythonModule::Get().CollectAll(); // unreachable cycles are not part of the game
    pass = Pass{CallHostScript("start_save"), ScriptRef(), stream.GetPos()};
    if (!pass->pickler) {
        PyEmbed_CheckError();
        pass.reset();
        return false;
    }
    stream.WriteLong(0);
    return true;
}

bool PyEmbed_FinishSave(RKFileStream& stream)
{
    if (!pass || !pass->pickler)
        return false;
    const SecureScope secure;
    const ScriptRef count = ScriptRef::Take(PyLong_FromLong(pass->count));
    const bool counted = Dump(count.Get());
    const Pass done = *std::exchange(pass, std::nullopt);
    const ScriptRef text =
        ScriptRef::Take(counted ? PyObject_CallMethod(done.pickler.Get(), "get_text", nullptr) : nullptr);
    if (!text) {
        PyEmbed_CheckError();
        return false;
    }
    if (const ScriptRef foreign = CallHostScript("get_foreign_module");
        !foreign.IsNone() && RunsScriptsWhenLoaded(done)) {
        DebugOutput(Format("Trying the save, because %s is no script of the game\n", PyUnicode_AsUTF8(foreign.Get())));
        if (!TryToLoad(done, text.Get()))
            return false;
    }
    const std::int32_t end = stream.GetPos();
    stream.Seek(done.start, RKFileStream::FROM_START);
    stream.WriteLong(end);
    stream.Seek(end, RKFileStream::FROM_START);
    const auto size = static_cast<std::int32_t>(PyBytes_GET_SIZE(text.Get()));
    stream.WriteInt(size);
    stream.Write(PyBytes_AS_STRING(text.Get()), size);
    return !stream.GetError();
}

bool PyEmbed_LeaveOutRemains() { return CallHostScript("leave_out_remains").Get() == Py_True; }

void PyEmbed_AddTrialStep(std::function<void()> step)
{
    if (pass)
        pass->steps.push_back({pass->count, "", std::move(step)});
}

void PyEmbed_NoteTypedCode() { CallHostScript("note_foreign_module", ScriptName("__main__").Get()); }

void PyEmbed_NoteStart()
{
    CallHostScript("note_start");
    PyEmbed_CheckError();
}

void PyEmbed_ForgetModulesExcept(std::string_view kept)
{
    std::vector<std::string> names = PyEmbed_GetScriptModuleNames();
    std::erase_if(names, [kept](const std::string& name) { return name == kept || PyEmbed_IsResidentModule(name); });
    CallHostScript("forget_modules", PyEmbed_MakeList(names).Get());
    PyEmbed_CheckError();
}

bool PyEmbed_StartLoad(RKFileStream& stream)
{
    if (pass)
        return false;
    const SecureScope secure;
    const std::int32_t block = stream.ReadLong(), back = stream.GetPos();
    if (block == 0 && !stream.GetError())
        return false;
    ScriptRef text;
    if (block >= back && block < stream.GetLength()) {
        stream.Seek(block, RKFileStream::FROM_START);
        const std::int32_t size = stream.ReadCount(1);
        text = ScriptRef::Take(PyBytes_FromStringAndSize(nullptr, size));
        stream.Read(PyBytes_AS_STRING(text.Get()), size);
        stream.Seek(back, RKFileStream::FROM_START);
    }
    const bool isWhole = !stream.GetError() && text;
    pass = Pass{ScriptRef(), isWhole ? CallHostScript("ScriptUnpickler", text.Get()) : ScriptRef(), block};
    if (pass->unpickler)
        return true;
    PyErr_SetString(PyExc_ValueError, "it is damaged");
    return FailLoad();
}

bool PyEmbed_FinishLoad(RKFileStream& stream)
{
    if (!pass || !pass->unpickler)
        return false;
    const SecureScope secure;
    // The block follows what has been read; else that was something different from what had been saved.
    const bool ok = (stream.GetPos() == pass->start && IsNextNumber()) || FailLoad();
    pass.reset();
    return ok;
}

bool PyEmbed_IsPassOpen() { return pass.has_value(); }

void PyEmbed_DropPass()
{
    pass.reset();
    postPassCallbacks.clear();
}

bool PyEmbed_SerializeObject(PyObject* object, RKFileStream& stream)
{
    if (!pass || !pass->pickler || !object)
        return false;
    const SecureScope secure;
    if (Save(object, stream))
        return true;
    const bool isOpen = std::exchange(pass, std::nullopt).has_value();
    return isOpen && Report(NameOf(object) + " cannot be saved");
}

ScriptRef PyEmbed_UnserializeObject(RKFileStream& stream)
{
    if (!pass || !pass->unpickler)
        return {};
    const SecureScope secure;
    postPassCallbacks.clear();
    ScriptRef object;
    if (IsNextNumber()) {
        ++pass->count;
        object = Load();
    }
    if (object && RunPostPassCallbacks(stream))
        return object;
    FailLoad();
    return {};
}

void PyEmbed_Field(Record& record, ScriptRef& object)
{
    PyObject* pickled = object.Get();
    record.Script(pickled);
    if (record.IsLoading())
        object = ScriptRef::Take(pickled);
    if (!object)
        record.Fail();
}

void PyEmbed_QueuePostPassCallback(std::function<bool(RKFileStream& stream)> callback)
{
    postPassCallbacks.push_back(std::move(callback));
}

// -- Modules ----------------------------------------------------------------------------------------------------------

bool PyEmbed_SerializeModule(const char* name, RKFileStream& stream, bool plainValuesOnly)
{
    if (!pass || !pass->pickler || !name || PyEmbed_IsResidentModule(name))
        return false;
    static int calls = 0;
    DebugOutput(Format("Python serializing %s, object number %d\n", name, calls++));
    const SecureScope secure;
    PyObject* module = PyEmbed_ImportModule(name);
    PyObject* globals = NamesOf(module);
    if (!globals)
        return false;
    pass->steps.push_back({pass->count, name, {}});
    const ScriptRef names = CallHostScript("names_to_save", module, plainValuesOnly ? Py_True : Py_False);
    bool ok = names || !PyEmbed_CheckError();
    for (Py_ssize_t i = 0; ok && i < PyList_GET_SIZE(names.Get()); ++i) {
        PyObject* global = PyList_GET_ITEM(names.Get(), i);
        stream.WriteChar(1);
        const ScriptRef value = ScriptRef::Share(PyDict_GetItemWithError(globals, global));
        ok = (Save(global, stream) && value && Save(value.Get(), stream)) ||
             Fail(Format("%s.%s cannot be saved", name, PyUnicode_AsUTF8(global)));
    }
    stream.WriteChar(0);
    return ok;
}

bool PyEmbed_UnserializeModule(const char* name, RKFileStream& stream)
{
    if (!pass || !pass->unpickler || !name)
        return false;
    static int calls = 0;
    DebugOutput(Format("Python unserializing %s, object number %d\n", name, calls++));
    const SecureScope secure;
    // An older file may hold variables of a module that has become resident since, and is perhaps not even there.
    const bool isResident = PyEmbed_IsResidentModule(name);
    if (!isResident && !PyEmbed_HasModule(name)) {
        PyErr_Format(PyExc_ImportError, "the game has no module %s", name);
        return FailLoad();
    }
    PyObject* globals = isResident ? nullptr : NamesOf(PyEmbed_ImportModule(name));
    if (!globals && !isResident)
        return false;
    while (stream.ReadChar()) {
        const ScriptRef global = PyEmbed_UnserializeObject(stream);
        const ScriptRef value = PyEmbed_UnserializeObject(stream);
        if (!value || (!isResident && !CallHostScript("load_variable", globals, global.Get(), value.Get())))
            return FailLoad();
    }
    return true;
}

bool PyEmbed_SerializeModules(RKFileStream& stream)
{
    for (const std::string& name : PyEmbed_GetScriptModuleNames()) {
        if (PyEmbed_IsResidentModule(name))
            continue;
        stream.WriteBool(true);
        stream.WriteSizedString(name.c_str());
        if (!PyEmbed_SerializeModule(name.c_str(), stream, false))
            return false;
    }
    stream.WriteBool(false);
    return true;
}

bool PyEmbed_UnserializeModules(RKFileStream& stream)
{
    while (stream.ReadBool()) {
        const auto name = stream.ReadSizedString();
        if (!name)
            return FailLoad();
        if (!PyEmbed_UnserializeModule(name->c_str(), stream))
            return false;
    }
    return !stream.GetError() || FailLoad();
}

void PyEmbed_RestoreConstants()
{
    CallHostScript("restore_constants");
    PyEmbed_CheckError();
}

// -- The hooks of the framework's records -----------------------------------------------------------------------------

void PyEmbed_ConnectPickling()
{
    scriptPickling.save = [](RKFileStream& stream, PyObject* object) {
        return PyEmbed_SerializeObject(object, stream);
    };
    scriptPickling.load = [](RKFileStream& stream) {
        PyObject* object = PyEmbed_UnserializeObject(stream).Release();
        if (!object)
            stream.Refuse();
        return object;
    };
}

void PyEmbed_DisconnectPickling()
{
    scriptPickling = {};
    PyEmbed_DropPass();
    RKObject::DropPendingFixups(); // they hold shadows
}
