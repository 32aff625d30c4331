/*
 * Builds a Python module whose functions wrap those of `posix` and `io.open`, and lets paths
 * through only inside two folders. A script's call enters at `RunAt`; `Run` then checks the
 * arguments, converts them to the system's form and hands them to `CallSystem`, which either
 * pretends or calls the real function. `ntFunctions` and `systemFunctions` share one index, so
 * their order must agree. `FindNtFunctions` has to fill the second table before a script calls
 * anything here.
 */
#include <Python.h>

#include "script/sandbox/NtModule.h"

#include "platform/files/File.h"
#include "platform/files/Folder.h"
#include "platform/files/Path.h"
#include "script/ScriptRef.h"
#include "script/binding/ScriptTable.h"
#include "script/sandbox/SecureLevel.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <string>

extern char** environ;

namespace {

// Numbers that scripts know from another system.
enum NtOpen { NT_APPEND = 8, NT_CREAT = 256, NT_TRUNC = 512, NT_EXCL = 1024 };

} // namespace

constexpr std::size_t LONGEST_LISTED = 260;

// -- Which paths ------------------------------------------------------------------------------------------------------

// The name as seen from the game folder; "" when it lies elsewhere.
static std::string InGameFolder(std::string_view name)
{
    const std::string path = NormalPath(name), game = WorkingFolder() + "/";
    if (!path.starts_with('/'))
        return path;
    // `game` ends in a slash, so with the game in `/g` the path `/g/Custom/a` gives `Custom/a`,
    // while `/g2/a` does not match. The game folder itself gives "", too.
    return path.size() > game.size() && SameFileName(path.substr(0, game.size()), game) ? path.substr(game.size()) : "";
}

// `orItself` also admits the folder's own name. Otherwise at least one character must follow the
// slash: `Custom/a` passes, `Custom/` and `Customs/a` do not.
static bool IsInCustomFolder(std::string_view name, bool orItself)
{
    const std::string path = InGameFolder(name);
    for (const std::string_view folder : {"Custom", "Scripts/Custom"}) {
        const bool begins = SameFileName(std::string_view(path).substr(0, folder.size()), folder);
        if (begins &&
            (path.size() == folder.size() ? orItself : path.size() > folder.size() + 1 && path[folder.size()] == '/'))
            return true;
    }
    return false;
}

// -- What scripts may call --------------------------------------------------------------------------------------------

namespace {

// One entry per function of the module. The position in the table also selects the system
// function, so an entry must be passed on by reference and never copied.
struct NtFunction {
    const char* name;
    int paths = 0; // how many of the first arguments are names of files
};

} // namespace

constexpr NtFunction ntFunctions[] = {
    {"access", 1}, {"listdir", 1}, {"lstat", 1}, {"mkdir", 1}, {"rename", 2}, {"rmdir", 1}, {"stat", 1},
    {"unlink", 1}, {"remove", 1},  {"utime", 1}, {"times"},    {"open", 1},   {"close"},    {"dup"},
    {"dup2"},      {"lseek"},      {"read"},     {"write"},    {"fstat"},     {"fdopen"},
};

// Answers a forbidden path in the way that suits the function: `access` reports 0, `listdir`
// raises ValueError and the others raise OSError with EACCES. The error names the path only where
// the function takes a single one.
static PyObject* Refuse(const NtFunction& function, PyObject* path)
{
    const std::string_view name = function.name;
    if (name == "access")
        return PyLong_FromLong(0);
    if (name == "listdir") {
        PyErr_SetString(PyExc_ValueError, "not allowed");
        return nullptr;
    }
    errno = EACCES;
    return function.paths > 1 ? PyErr_SetFromErrno(PyExc_OSError)
                              : PyErr_SetFromErrnoWithFilenameObject(PyExc_OSError, path);
}

// Nothing that would run a script's code while the system's function reads it.
static bool IsPlain(PyObject* value)
{
    // The exact checks turn away subclasses, whose overridden methods could run script code, and
    // also None and booleans. Tuples are searched to any depth, which admits the pair of times for
    // `utime`.
    if (!PyTuple_CheckExact(value))
        return PyLong_CheckExact(value) || PyFloat_CheckExact(value) || PyUnicode_CheckExact(value) ||
               PyBytes_CheckExact(value);
    for (Py_ssize_t i = 0; i < PyTuple_GET_SIZE(value); ++i)
        if (!IsPlain(PyTuple_GET_ITEM(value, i)))
            return false;
    return true;
}

// Turns each character into one byte by Latin-1. A character above U+00FF gives an empty reference
// with a Python error set; anything but text is passed on as it is.
static ScriptRef NarrowText(PyObject* text)
{
    return PyUnicode_Check(text) ? ScriptRef::Take(PyUnicode_AsLatin1String(text)) : ScriptRef::Share(text);
}

static int ToOpenFlags(int given)
{
    // The lowest two bits hold the access mode, which has the same values on both sides. The rest
    // is translated one by one, so 1 + 256 + 512 becomes O_WRONLY | O_CREAT | O_TRUNC, and
    // unlisted bits such as O_BINARY are dropped.
    return (given & 3) | (given & NT_APPEND ? O_APPEND : 0) | (given & NT_CREAT ? O_CREAT : 0) |
           (given & NT_TRUNC ? O_TRUNC : 0) | (given & NT_EXCL ? O_EXCL : 0);
}

// What the system's own function wants in place of a script's argument.
static ScriptRef ToSystem(const NtFunction& function, Py_ssize_t index, PyObject* argument)
{
    const std::string_view name = function.name;
    // The path is resolved here, after `Run` has checked the script's spelling of it. Later steps
    // therefore see the resolved path and the system's own flags.
    if (index < function.paths) {
        const ScriptRef bytes = NarrowText(argument);
        return bytes ? ScriptRef::Take(PyUnicode_FromString(ResolvePath(PyBytes_AS_STRING(bytes.Get())).c_str()))
                     : ScriptRef();
    }
    if (name == "open" && index == 1 && PyLong_Check(argument))
        return ScriptRef::Take(PyLong_FromLong(ToOpenFlags(static_cast<int>(PyLong_AsLong(argument)))));
    // The system's `write` takes bytes, not text.
    return name == "write" && index == 1 ? NarrowText(argument) : ScriptRef::Share(argument);
}

// The interpreter's own functions, in the order of `ntFunctions`. They are looked up before any script can replace
// them.
static PyObject* systemFunctions[std::size(ntFunctions)];

// It opens no path, and may import a codec: so it stays under the guard.
static PyObject* OpenDescriptor(PyObject* open, PyObject* arguments)
{
    PyObject* mode = PyTuple_GET_SIZE(arguments) > 1 ? PyTuple_GET_ITEM(arguments, 1) : nullptr;
    const bool binary =
        mode && PyUnicode_Check(mode) && PyUnicode_FindChar(mode, 'b', 0, PyUnicode_GET_LENGTH(mode), 1) >= 0;
    // Text mode, which is also the default, gets Latin-1 to keep one byte per character. Binary
    // mode must get no encoding, because `io.open` raises an error for that combination.
    const ScriptRef options = ScriptRef::Take(binary ? PyDict_New() : Py_BuildValue("{s:s}", "encoding", "latin-1"));
    return PyObject_Call(open, arguments, options.Get());
}

// While the files are to stay as they are. Null, without an error, for what leaves them so anyway.
static PyObject* PretendToChange(const NtFunction& function, PyObject* arguments)
{
    static constexpr std::string_view changing[] = {"mkdir", "rename", "rmdir", "unlink", "remove", "utime"};
    // Returning None looks to the script like success.
    if (std::ranges::find(changing, function.name) != std::end(changing))
        Py_RETURN_NONE;
    PyObject* other = nullptr; // what does not matter here
    int file;
    struct stat status;
    // Only descriptors above the three standard ones are refused, and only if their file still has
    // a link in a folder. A file without links goes on to the real `write`.
    if (function.name == std::string_view("write") && PyArg_ParseTuple(arguments, "iO", &file, &other) &&
        file > STDERR_FILENO && fstat(file, &status) == 0 && status.st_nlink > 0) {
        errno = EBADF; // It was open before, and a loaded game has no such file.
        return PyErr_SetFromErrno(PyExc_OSError);
    }
    const char* path;
    int flags;
    if (function.name != std::string_view("open") || !PyArg_ParseTuple(arguments, "si|O", &path, &flags, &other)) {
        // A failed parse has left an error, which `CallSystem` would take for the outcome. Once it
        // is cleared, the real function judges the arguments itself.
        PyErr_Clear();
        return nullptr;
    }
    const auto contents = ReadResolvedFile(path);
    // Plain reading changes nothing, and opening a missing file without O_CREAT fails by itself,
    // so the real `open` handles both.
    if (!(flags & (O_WRONLY | O_RDWR | O_CREAT | O_TRUNC)) || (!contents && !(flags & O_CREAT)))
        return nullptr;
    // The script gets a descriptor of a file in memory. It starts empty with O_TRUNC or for a new
    // file, and otherwise with the contents on disk, so that reading and appending work as
    // expected.
    return PyLong_FromLong(OpenFileInMemory(flags & O_TRUNC ? "" : contents.value_or("")));
}

static PyObject* CallSystem(const NtFunction& function, PyObject* arguments)
{
    PyObject* const pretended = AreFilesKeptUnchanged() ? PretendToChange(function, arguments) : nullptr;
    // Null has two meanings here: with an error set it is a refusal to hand on, without one the
    // real call follows.
    if (pretended || PyErr_Occurred())
        return pretended;
    // The entry's distance from the start of the table is its index, which holds only for a
    // reference into `ntFunctions` itself.
    PyObject* const callable = systemFunctions[&function - ntFunctions];
    if (function.name == std::string_view("fdopen"))
        return OpenDescriptor(callable, arguments);
    // With the level at 0 the audit hook lets the call pass. That relies on `Run` having admitted
    // only plain values, so that no script code runs inside this scope.
    const TrustedScope trusted;
    return PyObject_Call(callable, arguments, nullptr);
}

static PyObject* Run(const NtFunction& function, PyObject* arguments)
{
    // The argument tuple itself is tested, which covers every argument at once.
    if (!IsPlain(arguments))
        return PyErr_Format(PyExc_TypeError, "nt.%s takes numbers and strings", function.name);
    const Py_ssize_t count = PyTuple_GET_SIZE(arguments);
    // What stands behind it would open a path, too.
    if (function.name == std::string_view("fdopen") && (!count || !PyLong_Check(PyTuple_GET_ITEM(arguments, 0))))
        return PyErr_Format(PyExc_TypeError, "nt.fdopen takes the number of an open file");
    // Missing arguments are not reported here; the system function complains about them.
    for (Py_ssize_t i = 0; i < function.paths && i < count; ++i) {
        PyObject* path = PyTuple_GET_ITEM(arguments, i);
        if (!PyUnicode_Check(path) && !PyBytes_Check(path))
            return PyErr_Format(PyExc_TypeError, "nt.%s: a path must be a string", function.name);
        const ScriptRef bytes = NarrowText(path);
        if (!bytes)
            return nullptr;
        const std::string_view name(PyBytes_AS_STRING(bytes.Get()),
                                    static_cast<std::size_t>(PyBytes_GET_SIZE(bytes.Get())));
        // Only `listdir` may name a `Custom` folder itself. For the others that is refused, so a
        // script cannot remove or rename the folder.
        const bool lists = function.name == std::string_view("listdir");
        if (lists && name.size() >= LONGEST_LISTED)
            return PyErr_Format(PyExc_ValueError, "path too long");
        // The view spans the full length, so an embedded zero byte is found. Without this test the
        // check would see the whole name, but the later C string only the part before the zero.
        if (name.find('\0') != name.npos || !IsInCustomFolder(name, lists))
            return Refuse(function, path);
    }
    const ScriptRef converted = ScriptRef::Take(PyTuple_New(count));
    for (Py_ssize_t i = 0; i < count; ++i) {
        ScriptRef argument = ToSystem(function, i, PyTuple_GET_ITEM(arguments, i));
        if (!argument)
            return nullptr;
        // The tuple takes over the reference, hence `Release`. If a conversion fails earlier, the
        // tuple is freed with its remaining slots empty.
        PyTuple_SET_ITEM(converted.Get(), i, argument.Release());
    }
    PyObject* result = CallSystem(function, converted.Get());
    if (!result || !PyBytes_Check(result))
        return result;
    // Bytes, as from `read`, become a string with one character per byte. The reference keeps them
    // alive until the text is made, then frees them.
    const ScriptRef bytes = ScriptRef::Take(result);
    return ScriptCodes::NewText({PyBytes_AS_STRING(result), static_cast<std::size_t>(PyBytes_GET_SIZE(result))});
}

// Python passes a method only the module and the arguments, so the index is compiled into a
// separate function for each entry.
template <std::size_t I> static PyObject* RunAt(PyObject*, PyObject* arguments)
{
    return Run(ntFunctions[I], arguments);
}

template <std::size_t... I> static auto MakeMethods(std::index_sequence<I...>)
{
    // The extra empty entry ends the list for Python.
    return std::array<PyMethodDef, sizeof...(I) + 1>{{{ntFunctions[I].name, RunAt<I>, METH_VARARGS, nullptr}..., {}}};
}

static PyObject* NewEnvironment()
{
    // The dictionary is a copy, so a script's changes to it do not reach the process. The first
    // equals sign divides a line: `A=b=c` gives `A` the value `b=c`.
    PyObject* variables = PyDict_New();
    for (char** line = environ; variables && line && *line; ++line) {
        const std::string_view text = *line;
        const std::size_t equals = text.find('=');
        if (equals != text.npos)
            PyDict_SetItem(variables, ScriptRef::Take(ScriptCodes::NewText(text.substr(0, equals))).Get(),
                           ScriptRef::Take(ScriptCodes::NewText(text.substr(equals + 1))).Get());
    }
    return variables;
}

bool FindNtFunctions()
{
    for (std::size_t i = 0; i < std::size(ntFunctions); ++i) {
        const bool opensDescriptor = ntFunctions[i].name == std::string_view("fdopen");
        // `fdopen` is served by `io.open`, which accepts a descriptor in place of a path; the rest
        // come from `posix` under their own names.
        const ScriptRef module = ScriptRef::Take(PyImport_ImportModule(opensDescriptor ? "io" : "posix"));
        systemFunctions[i] =
            module ? PyObject_GetAttrString(module.Get(), opensDescriptor ? "open" : ntFunctions[i].name) : nullptr;
        if (!systemFunctions[i])
            return false;
    }
    return true;
}

PyObject* MakeNtModule()
{
    // The method table and the definition are static because the module keeps pointers to them.
    static auto methods = MakeMethods(std::make_index_sequence<std::size(ntFunctions)>());
    static PyModuleDef definition{
        PyModuleDef_HEAD_INIT, "nt", nullptr, -1, methods.data(), nullptr, nullptr, nullptr, nullptr};
    static constexpr std::pair<const char*, int> constants[] = {
        {"F_OK", 0},           {"R_OK", 4},         {"W_OK", 2},           {"X_OK", 1},
        {"O_RDONLY", 0},       {"O_WRONLY", 1},     {"O_RDWR", 2},         {"O_APPEND", NT_APPEND},
        {"O_CREAT", NT_CREAT}, {"O_EXCL", NT_EXCL}, {"O_TRUNC", NT_TRUNC}, {"O_BINARY", 0x8000},
        {"O_TEXT", 0x4000},    {"P_WAIT", 0},       {"P_NOWAIT", 1},       {"P_OVERLAY", 2},
        {"P_NOWAITO", 3},      {"P_DETACH", 4},
    };
    PyObject* module = PyModule_Create(&definition);
    if (!module)
        return nullptr;
    for (const auto& [name, number] : constants)
        PyModule_AddIntConstant(module, name, number);
    // `nt.error` is OSError itself, so a script that catches it also catches the refusals with
    // EACCES.
    PyModule_AddObjectRef(module, "error", PyExc_OSError);
    PyModule_AddObjectRef(module, "environ", ScriptRef::Take(NewEnvironment()).Get());
    return module;
}
