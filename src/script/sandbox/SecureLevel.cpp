#include <Python.h>

#include "script/sandbox/SecureLevel.h"

#include "platform/files/Path.h"
#include "script/ScriptRef.h"
#include "script/binding/ScriptFunction.h"

#include <fcntl.h>

#include <algorithm>
#include <string>
#include <string_view>
#include <utility>

using ScriptConvert::Utf8Of;

static constinit thread_local bool readsSources = false;
static std::string library; // scripts can change the interpreter's own note of it

// Whether a file belongs to the interpreter's own modules.
static bool IsInLibrary(std::string_view path)
{
    return !library.empty() && path.starts_with(library) && path.find("/..") == path.npos;
}

static int CheckOpen(PyObject* arguments)
{
    PyObject *path, *mode;
    int flags;
    if (!PyArg_ParseTuple(arguments, "OOi", &path, &mode, &flags))
        return -1;
    if (PyLong_CheckExact(path)) // a descriptor that is open already, as for nt.fdopen
        return 0;
    const std::string_view name = Utf8Of(path);
    const bool writes = (flags & (O_WRONLY | O_RDWR)) || Utf8Of(mode).find_first_of("+wax") != std::string_view::npos;
    if (!writes && (IsInLibrary(name) || (readsSources && name.ends_with(".py"))))
        return 0;
    PyErr_SetString(PyExc_OSError, writes ? "Securelevel prevents file writing." : "Securelevel prevents file IO.");
    return -1;
}

// Some of the interpreter's own extension modules write files without raising an audit event, so importing them is
// refused.
static bool IsForeignLibrary(PyObject* arguments)
{
    static constexpr std::string_view silent[] = {"/_ctypes.", "/_dbm.", "/_posixshmem.", "/_testcapi.", "/readline."};
    PyObject *name, *file, *unused;
    if (!PyArg_UnpackTuple(arguments, "import", 2, 5, &name, &file, &unused, &unused, &unused))
        return true;
    if (Utf8Of(name) == "_ctypes" || Utf8Of(name) == "posix") // a second `posix` would have what `Seal` has taken out
        return true;
    const std::string_view path = Utf8Of(file);
    return file != Py_None &&
           (!IsInLibrary(path) || std::any_of(std::begin(silent), std::end(silent),
                                              [path](std::string_view part) { return path.find(part) != path.npos; }));
}

// Starts processes without a word, too, and is part of the interpreter: scripts get this one in its place.
static PyObject* RefuseProcess(PyObject*, PyObject*)
{
    PyErr_SetString(PyExc_PermissionError, "Securelevel prevents processes.");
    return nullptr;
}

static PyObject* MakeProcessModule()
{
    static PyMethodDef functions[] = {{"fork_exec", RefuseProcess, METH_VARARGS, nullptr}, {}};
    static PyModuleDef module{PyModuleDef_HEAD_INIT, "_posixsubprocess", nullptr, -1, functions, {}, {}, {}, {}};
    return PyModule_Create(&module);
}

// Modules are found by listing folders, so those of the game and of the library are free.
static bool IsForeignFolder(PyObject* arguments)
{
    const std::string_view folder = Utf8Of(PyTuple_GetItem(arguments, 0));
    return !IsInsideGameFolder(folder) && !IsInLibrary(folder);
}

// Decides on one audit event. Read-only lookups are allowed, because imports need them.
static bool IsRefused(std::string_view event, PyObject* arguments)
{
    static constexpr std::string_view refused[] = {"ctypes.", "fcntl.",   "os.",         "pty.",
                                                   "socket.", "sqlite3.", "subprocess.", "sys.addaudithook"};
    if (event == "import")
        return IsForeignLibrary(arguments);
    if (event == "os.listdir" || event == "os.scandir" || event == "os.walk")
        return IsForeignFolder(arguments);
    return std::ranges::any_of(refused, [&](std::string_view begin) { return event.starts_with(begin); });
}

static int Audit(const char* event, PyObject* arguments, void*)
{
    if (!SecureLevel::IsSecure())
        return 0;
    if (std::string_view(event) == "open")
        return CheckOpen(arguments);
    if (!IsRefused(event, arguments))
        return 0;
    PyErr_Format(PyExc_PermissionError, "Securelevel prevents %s.", event);
    return -1;
}

void SecureLevel::Guard()
{
    level = 0;
    PySys_AddAuditHook(Audit, nullptr);
    for (_inittab* entry = PyImport_Inittab; entry->name; ++entry)
        if (entry->name == std::string_view("_posixsubprocess"))
            entry->initfunc = MakeProcessModule;
}

bool SecureLevel::Seal()
{
    library = Utf8Of(PySys_GetObject("_stdlib_dir"));
    // These make files and raise no audit event.
    const ScriptRef posix = ScriptRef::Take(PyImport_ImportModule("posix"));
    return posix && PyObject_DelAttrString(posix.Get(), "mknod") == 0 &&
           PyObject_DelAttrString(posix.Get(), "mkfifo") == 0;
}

SourceScope::SourceScope() : before(std::exchange(readsSources, true)) {}
SourceScope::~SourceScope() { readsSources = before; }
