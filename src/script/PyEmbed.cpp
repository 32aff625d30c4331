/*
 * Carries calls and attribute access from C++ into Python and turns failures into empty or false
 * results. A call by name clears any stale error, enters a SecureScope, imports the module and
 * finds the function in its dictionary. ArgumentList then converts the packed arguments and makes
 * the call, and Checked reports a failure and takes ownership of the result. The attribute
 * functions at the end share the import and the scope, but treat a missing attribute as an
 * ordinary empty answer.
 */
#include <Python.h>

#include "script/PyEmbed.h"

#include "script/PyEmbed_Console.h"
#include "script/PyEmbed_Import.h"
#include "script/binding/ScriptFunction.h"
#include "script/sandbox/SecureLevel.h"

#include <vector>

void (*pyEmbedCallHook)(const char*, const char*) = nullptr;

// Names of modules are UTF-8; what scripts give is Latin-1, like all narrow texts. None names nothing.
static PyObject* NewName(std::string_view text)
{
    // Decoding is strict, so a text that is not valid UTF-8 falls through to Latin-1: the bytes C3
    // A9 become one letter é, while a lone E9 fails here and becomes é below.
    PyObject* name = PyUnicode_DecodeUTF8(text.data(), static_cast<Py_ssize_t>(text.size()), nullptr);
    if (!name) {
        PyErr_Clear();
        name = ScriptCodes::NewText(text);
    }
    // This may replace the string by an equal one that is interned already, so only the pointer it
    // leaves in `name` may be used.
    PyUnicode_InternInPlace(&name);
    return name;
}

ScriptName::ScriptName(const char* text) : name(ScriptRef::Take(NewName(text ? text : ""))) {}

// Of an earlier call. There is rarely one, and asking costs less than clearing.
static void ForgetError()
{
    if (PyErr_Occurred())
        PyErr_Clear();
}

// False when there is none.
static bool PrintError()
{
    if (!PyErr_Occurred())
        return false;
    // Never the interpreter's own printing: it ends the process when a script called exit().
    PyObject *type, *error, *trace;
    // Fetching clears the interpreter's error and makes the three references ours, to be released
    // below.
    PyErr_Fetch(&type, &error, &trace);
    PyErr_NormalizeException(&type, &error, &trace);
    // The fetched traceback is separate from the exception and must be attached, or the exception
    // may be shown without it.
    if (trace)
        PyException_SetTraceback(error, trace);
    {
        const SourceScope sources;
        PyErr_Display(type, error, trace);
    }
    Py_XDECREF(type);
    Py_XDECREF(error);
    Py_XDECREF(trace);
    // Displaying writes through Python's own streams and can leave a new error behind.
    PyErr_Clear();
    return true;
}

bool PyEmbed_CheckError()
{
    if (!PrintError())
        return false;
    // PyEmbed_RunString calls PrintError directly and so leaves out this step.
    PyEmbed_ExceptionConsole();
    return true;
}

namespace ScriptCalls {
namespace {

// The arguments as script values, in memory of the call's own unless there are very many. The place before the first is
// for the callee's use.
class ArgumentList {
public:
    // The first pass counts, with a REST argument counting as many as its tuple holds; the second
    // fills in. The storage is sized in between, once, so `values` stays valid while the list
    // grows.
    explicit ArgumentList(Arguments arguments)
    {
        std::size_t all = 0;
        for (const Argument& argument : arguments)
            all += argument.type.kind == ScriptKind::REST ? CountOf(argument.value.script) : 1;
        // Of the 17 places one is for the callee, so 16 arguments still fit and the 17th moves the
        // list to the vector.
        if (all >= std::size(few)) {
            many.resize(1 + all);
            values = many.data();
        }
        for (const Argument& argument : arguments)
            if (argument.type.kind == ScriptKind::REST)
                for (std::size_t i = 0, rest = CountOf(argument.value.script); i < rest; ++i)
                    Add(Py_NewRef(PyTuple_GET_ITEM(argument.value.script, static_cast<Py_ssize_t>(i))));
            else
                Add(ScriptConvert::ToScript(argument.value, argument.type, true));
    }
    ~ArgumentList()
    {
        // Starts at 1 because place 0 is never filled here. Values whose conversion failed are
        // null, hence the X form.
        for (std::size_t i = 1; i <= count; ++i)
            Py_XDECREF(values[i]);
    }
    PyObject* Call(PyObject* callable)
    {
        // The offset flag lets the callee overwrite the place before the first argument for a
        // while, which is why `values` starts one earlier. If a conversion failed, the call is not
        // made and the null result leads Checked to the error.
        return complete ? PyObject_Vectorcall(callable, values + 1, count | PY_VECTORCALL_ARGUMENTS_OFFSET, nullptr)
                        : nullptr;
    }

private:
    static std::size_t CountOf(PyObject* tuple)
    {
        return tuple ? static_cast<std::size_t>(PyTuple_GET_SIZE(tuple)) : 0;
    }
    void Add(PyObject* value)
    {
        complete &= value != nullptr;
        values[++count] = value;
    }

    PyObject* few[17]; // set as far as `count` goes
    std::vector<PyObject*> many;
    PyObject** values = few;
    std::size_t count = 0;
    bool complete = true;
};

} // namespace

// The interpreter gives either a result or an error.
static ScriptRef Checked(PyObject* result)
{
    // Null without an error, as for an optional function that is absent, passes silently, because
    // PyEmbed_CheckError reports nothing then.
    if (!result)
        PyEmbed_CheckError();
    return ScriptRef::Take(result);
}

Argument ObjectArgument(RKObject* object)
{
    Argument argument;
    argument.type = {ScriptKind::SCRIPT};
    // A null object reaches the script as None, with a reference counted for the argument.
    argument.value.script = object ? object->GetPythonObject() : Py_NewRef(Py_None);
    return argument;
}

ScriptRef ToScript(Argument argument) { return Checked(ScriptConvert::ToScript(argument.value, argument.type, true)); }

ScriptRef ToList(const ScriptRef& sequence)
{
    return sequence ? Checked(PySequence_List(sequence.Get())) : ScriptRef();
}

bool ToProgram(PyObject* object, const ScriptType& type, ScriptValue& value)
{
    ScriptConvert::Keeper keeper;
    return ScriptConvert::FromScript(object, type, value, keeper) || !PyEmbed_CheckError();
}

std::optional<std::string> ToText(PyObject* object)
{
    ScriptConvert::Keeper keeper;
    ScriptValue text;
    if (!ScriptConvert::FromScript(object, {ScriptKind::BYTES}, text, keeper)) {
        PyEmbed_CheckError();
        return {};
    }
    // Copied while the keeper still exists, so the caller's string does not depend on it.
    return std::string(text.bytes);
}

ScriptRef FindFunction(const ScriptName& module, const ScriptName& function, bool optional)
{
    // An error left by an earlier call could otherwise be taken for a failure of this one.
    ForgetError();
    const SecureScope secure;
    PyObject* from = PyEmbed_ImportModule(module);
    if (!from)
        return {};
    // Searches the module's own dictionary, so a module-level `__getattr__` is not asked. The
    // reference is borrowed, hence Share below; for an absent optional function it is null and
    // gives an empty result.
    PyObject* callable = PyDict_GetItemWithError(PyModule_GetDict(from), function.Get());
    if (callable || optional)
        return ScriptRef::Share(callable);
    PyErr_Format(PyExc_AttributeError, "module '%U' has no function '%U'", module.Get(), function.Get());
    PyEmbed_CheckError();
    return {};
}

ScriptRef CallFunction(const ScriptName& module, const ScriptName& function, Arguments arguments, bool optional)
{
    const ScriptRef callable = FindFunction(module, function, optional);
    const SecureScope secure;
    // Built even when no function was found, so that its destructor still releases the converted
    // arguments. Being declared after the scope, it is destroyed first, and script code that runs
    // on the release of an argument is still inside the scope.
    ArgumentList list(arguments);
    // Runs just before the call, and only for a function that was found.
    if (callable && pyEmbedCallHook)
        pyEmbedCallHook(PyUnicode_AsUTF8(module.Get()), PyUnicode_AsUTF8(function.Get()));
    return Checked(callable ? list.Call(callable.Get()) : nullptr);
}

ScriptRef CallMethod(PyObject* object, const ScriptName& method, Arguments arguments, bool optional)
{
    ForgetError();
    const SecureScope secure;
    ArgumentList list(arguments);
    // A null object gives an empty result without a report. An optional method is looked up twice,
    // here and below, so an attribute that is computed on access is computed twice.
    if (!object || (optional && !PyEmbed_HasAttr(object, method)))
        return {};
    const ScriptRef callable = ScriptRef::Take(PyObject_GetAttr(object, method.Get()));
    return Checked(callable ? list.Call(callable.Get()) : nullptr);
}

ScriptRef CallObject(PyObject* callable, Arguments arguments)
{
    ForgetError();
    const SecureScope secure;
    ArgumentList list(arguments);
    return callable ? Checked(list.Call(callable)) : ScriptRef();
}

} // namespace ScriptCalls

ScriptRef PyEmbed_GetModuleAttr(const ScriptName& module, const ScriptName& attribute)
{
    ForgetError();
    const SecureScope secure;
    PyObject* from = PyEmbed_ImportModule(module);
    return from ? PyEmbed_GetAttr(from, attribute) : ScriptRef();
}

bool PyEmbed_SetModuleAttr(const ScriptName& module, const ScriptName& attribute, const ScriptRef& value)
{
    ForgetError();
    const SecureScope secure;
    PyObject* to = PyEmbed_ImportModule(module);
    return to && PyEmbed_SetAttr(to, attribute, value);
}

ScriptRef PyEmbed_GetAttr(PyObject* object, const ScriptName& attribute)
{
    const SecureScope secure;
    ScriptRef value = ScriptRef::Take(object ? PyObject_GetAttr(object, attribute.Get()) : nullptr);
    // Whatever went wrong is dropped, including an error raised by a property's own code, so the
    // caller cannot tell it from a missing attribute.
    if (!value)
        PyErr_Clear();
    return value;
}

bool PyEmbed_HasAttr(PyObject* object, const ScriptName& attribute)
{
    return static_cast<bool>(PyEmbed_GetAttr(object, attribute));
}

bool PyEmbed_SetAttr(PyObject* object, const ScriptName& attribute, const ScriptRef& value)
{
    const SecureScope secure;
    if (!object || !value)
        return false;
    PyObject_SetAttr(object, attribute.Get(), value.Get());
    return !PyEmbed_CheckError();
}

bool PyEmbed_GetBoolAttr(PyObject* object, const ScriptName& attribute, bool& value)
{
    const ScriptRef found = PyEmbed_GetAttr(object, attribute);
    // In Python, True and False are integers, and plain integers pass as well: 2 gives true, while
    // a float or None leaves `value` alone.
    if (!found || !PyLong_Check(found.Get()))
        return false;
    value = PyObject_IsTrue(found.Get());
    return true;
}

bool PyEmbed_GetIntAttr(PyObject* object, const ScriptName& attribute, std::int32_t& value)
{
    const ScriptRef found = PyEmbed_GetAttr(object, attribute);
    if (!found || !PyLong_Check(found.Get()))
        return false;
    int overflow = 0;
    const long number = PyLong_AsLongAndOverflow(found.Get(), &overflow);
    // Both tests are needed because the size of long depends on the platform. For 3000000000, a
    // 32-bit long sets `overflow`; a 64-bit long holds the number, but the cast gives -1294967296,
    // which differs.
    if (overflow || number != static_cast<std::int32_t>(number))
        return false;
    value = static_cast<std::int32_t>(number);
    return true;
}

bool PyEmbed_GetFloatAttr(PyObject* object, const ScriptName& attribute, float& value)
{
    const ScriptRef found = PyEmbed_GetAttr(object, attribute);
    if (!found || !PyFloat_Check(found.Get()))
        return false;
    value = static_cast<float>(PyFloat_AS_DOUBLE(found.Get()));
    return true;
}

bool PyEmbed_GetStringAttr(PyObject* object, const ScriptName& attribute, std::string& value)
{
    const ScriptRef found = PyEmbed_GetAttr(object, attribute);
    if (!found || !PyUnicode_Check(found.Get()))
        return false;
    // A string that ToText cannot convert is reported there, and `value` becomes empty.
    value = ScriptCalls::ToText(found.Get()).value_or("");
    return true;
}

bool PyEmbed_RunString(const char* lines)
{
    ForgetError();
    const SecureScope secure;
    // AddModule creates `__main__` if needed and lends the reference. The same dictionary serves
    // each time, so names set by one call are there for the next.
    PyObject* names = PyModule_GetDict(PyImport_AddModule("__main__"));
    const ScriptRef result = ScriptRef::Take(PyRun_String(lines, Py_file_input, names, names));
    return !PrintError();
}
