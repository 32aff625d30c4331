/*
 * Decides what the interpreter may do, through an audit hook that Guard installs. While IsSecure
 * holds, Audit passes file openings to CheckOpen and other events to IsRefused; -1 with a Python
 * error set stops the action, 0 lets it go on. A SourceScope also admits the reading of `.py`
 * files outside the library while it lives, through the shared flag readsSources.
 */
#include <Python.h>

#include "script/SecureLevel.h"

#include <fcntl.h>

#include <algorithm>
#include <string_view>
#include <utility>

namespace {

bool readsSources = false;

// Empty for what is not a text, such as a file number. The view points into the Python object and
// must not outlive it.
std::string_view TextOf(PyObject* text)
{
    Py_ssize_t size = 0;
    const char* bytes = PyUnicode_Check(text) ? PyUnicode_AsUTF8AndSize(text, &size) : nullptr;
    if (!bytes)
        PyErr_Clear();
    return {bytes ? bytes : "", static_cast<std::size_t>(size)};
}

// Where the interpreter's own modules lie.
bool IsInLibrary(std::string_view path)
{
    PyObject* folder = PySys_GetObject("_stdlib_dir");
    const std::string_view library = folder ? TextOf(folder) : "";
    // A path may begin with the library's folder and still lead out of it through "/../".
    return !library.empty() && path.starts_with(library) && path.find("/../") == path.npos;
}

int CheckOpen(PyObject* arguments)
{
    PyObject *path, *mode;
    int flags;
    if (!PyArg_ParseTuple(arguments, "OOi", &path, &mode, &flags))
        return -1;
    const std::string_view name = TextOf(path);
    // Either sign is enough: the flags count even if the mode is None, and a mode such as "r+"
    // counts by its plus.
    const bool writes = (flags & (O_WRONLY | O_RDWR)) || TextOf(mode).find_first_of("+wax") != std::string_view::npos;
    if (!writes && (IsInLibrary(name) || (readsSources && name.ends_with(".py"))))
        return 0;
    PyErr_SetString(PyExc_OSError, writes ? "Securelevel prevents file writing." : "Securelevel prevents file IO.");
    return -1;
}

bool IsForeignLibrary(PyObject* arguments)
{
    PyObject *name, *file;
    if (!PyArg_UnpackTuple(arguments, "import", 2, 5, &name, &file, &name, &name, &name))
        return true;
    return file != Py_None && !IsInLibrary(TextOf(file));
}

// The interpreter names what it is about to do. What only looks is free: modules are found that way.
bool IsRefused(std::string_view event, PyObject* arguments)
{
    static constexpr std::string_view refused[] = {"ctypes.", "fcntl.",   "os.",         "pty.",
                                                   "socket.", "sqlite3.", "subprocess.", "sys.addaudithook"};
    static constexpr std::string_view free[] = {"os.fwalk",     "os.getxattr", "os.listdir",
                                                "os.listxattr", "os.scandir",  "os.walk"};
    if (event == "import")
        return IsForeignLibrary(arguments);
    // Refused by beginning, freed by full name: "os.remove" is refused, "os.listdir" is not.
    return std::any_of(std::begin(refused), std::end(refused),
                       [&](std::string_view begin) { return event.starts_with(begin); }) &&
           std::find(std::begin(free), std::end(free), event) == std::end(free);
}

int Audit(const char* event, PyObject* arguments, void*)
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

} // namespace

void SecureLevel::Guard() { PySys_AddAuditHook(Audit, nullptr); }

// Keeping the earlier value lets scopes nest: the end of an inner one leaves the flag set for the
// outer.
SourceScope::SourceScope() : before(std::exchange(readsSources, true)) {}
SourceScope::~SourceScope() { readsSources = before; }
