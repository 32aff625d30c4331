/*
 * Replaces Python's stdout and stderr with objects that pass each text to a C stream and add it to
 * one shared buffer, which getvalue() copies and PyEmbed_TakeOutput empties. A prompt on standard
 * input runs typed lines of Python while console mode is on. An interrupt reaches the script as a
 * pending call and turns that mode off first, so the resulting error opens no prompt.
 */
#include <Python.h>

#include "script/PyEmbed_Console.h"

#include "platform/MessageBox.h"
#include "script/PyEmbed.h"
#include "script/PyEmbed_State.h"

#include <cstdio>
#include <cstdlib>
#include <iostream>
#include <utility>

constexpr std::size_t MOST_KEPT = 1 << 20;

static std::string printed; // UTF-8
static bool consoleMode = false;

static void Keep(const char* text, std::size_t size)
{
    printed.append(text, size);
    if (printed.size() <= MOST_KEPT)
        return;
    // Past 1,048,576 bytes about half goes at once, so that not every later write has to trim
    // again. At 1,048,600 bytes the search starts at 524,312, and the cut falls behind a newline,
    // never inside a UTF-8 character.
    const std::size_t line = printed.find('\n', printed.size() - MOST_KEPT / 2);
    // Without a newline in the last half everything goes; npos + 1 would wrap to 0 and erase
    // nothing.
    printed.erase(0, line == std::string::npos ? std::string::npos : line + 1);
}

// -- The object behind sys.stdout and sys.stderr ----------------------------------------------------------------------

namespace {

struct OutputObject {
    PyObject_HEAD
    std::FILE* stream;
};

} // namespace

static std::FILE* StreamOf(PyObject* self) { return reinterpret_cast<OutputObject*>(self)->stream; }

static PyObject* Write(PyObject* self, PyObject* text)
{
    if (!PyUnicode_Check(text))
        return PyErr_Format(PyExc_TypeError, "write() takes a string, not %s", Py_TYPE(text)->tp_name);
    const ScriptRef bytes = ScriptRef::Take(PyUnicode_AsEncodedString(text, "utf-8", "backslashreplace"));
    if (!bytes)
        return nullptr;
    const auto size = static_cast<std::size_t>(PyBytes_GET_SIZE(bytes.Get()));
    std::fwrite(PyBytes_AS_STRING(bytes.Get()), 1, size, StreamOf(self));
    Keep(PyBytes_AS_STRING(bytes.Get()), size);
    // Counts characters, as Python's text streams do: "é" gives 1 though two bytes were written.
    return PyLong_FromSsize_t(PyUnicode_GET_LENGTH(text));
}

static PyObject* Flush(PyObject* self, PyObject*)
{
    std::fflush(StreamOf(self));
    Py_RETURN_NONE;
}

static PyObject* GetValue(PyObject*, PyObject*)
{
    return PyUnicode_DecodeUTF8(printed.data(), static_cast<Py_ssize_t>(printed.size()), "replace");
}

// Nobody can take the streams away: this only empties what was kept.
static PyObject* Close(PyObject*, PyObject*)
{
    printed.clear();
    Py_RETURN_NONE;
}

static PyObject* NewOutput(PyTypeObject* type, std::FILE* stream)
{
    auto* output = PyObject_New(OutputObject, type);
    if (output)
        output->stream = stream;
    return reinterpret_cast<PyObject*>(output);
}

bool PyEmbed_InstallOutput()
{
    // Static because the type's methods keep pointing into this table after the function has
    // returned.
    static PyMethodDef methods[] = {
        {"write", Write, METH_O, nullptr},
        {"flush", Flush, METH_NOARGS, nullptr},
        {"getvalue", GetValue, METH_NOARGS, nullptr},
        {"close", Close, METH_NOARGS, nullptr},
        {nullptr, nullptr, 0, nullptr},
    };
    static PyType_Slot slots[] = {{Py_tp_methods, methods}, {0, nullptr}};
    static PyType_Spec spec = {"App.Output", sizeof(OutputObject), 0, Py_TPFLAGS_DEFAULT, slots};
    const ScriptRef type = ScriptRef::Take(PyType_FromSpec(&spec));
    for (const auto& [name, stream] : {std::pair{"stdout", stdout}, {"stderr", stderr}}) {
        const ScriptRef output =
            ScriptRef::Take(type ? NewOutput(reinterpret_cast<PyTypeObject*>(type.Get()), stream) : nullptr);
        if (!output || PySys_SetObject(name, output.Get()) != 0)
            return false;
    }
    return true;
}

std::string PyEmbed_TakeOutput() { return std::exchange(printed, {}); }

void PyEmbed_SetExceptionConsoleMode(bool on) { consoleMode = on; }

void PyEmbed_Interrupt()
{
    // Runs later, in the interpreter's main thread; returning -1 with an exception set raises it
    // in whatever script code is running then.
    const auto fail = [](void*) {
        consoleMode = false; // who ends the program is not asked about the error
        PyErr_SetNone(PyExc_KeyboardInterrupt);
        return -1;
    };
    if (!Py_IsInitialized())
        return;
    Py_AddPendingCall(fail, nullptr);
    // Python 3.11 only looks for such calls when another thread wants its turn.
    PyGILState_Release(PyGILState_Ensure());
}

void PyEmbed_ExceptionConsole()
{
    if (!consoleMode || !CanAskOnConsole())
        return;
    std::cout << "RK Python Exception Debug Console.\n"
                 "Type 'resume' to keep running, or 'abort' to kill process.\n\n>>> "
              << std::flush;
    for (std::string line; std::getline(std::cin, line) && line != "resume"; std::cout << ">>> " << std::flush) {
        // Ends at once, without destructors or exit handlers.
        if (line == "abort")
            std::_Exit(1);
        PyEmbed_NoteTypedCode();
        PyEmbed_RunString(line.c_str());
    }
    // End of input also resumes; unless its flag is cleared, the next prompt would close
    // immediately.
    std::cin.clear();
}
