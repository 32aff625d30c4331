/*
 * Gives scripts a small table of program functions: a null test, access to the state of program
 * objects for pickling, a debugger stop, and the steps of saving and loading modules.
 * AddHostFunctions hands the whole table to Bindings under the names given as text, which are the
 * names that scripts use.
 */
#include <Python.h>

#include "script/HostFunctions.h"

#include "framework/streams/RKFileStream.h"
#include "platform/debug/Debugger.h"
#include "script/PyEmbed_State.h"
#include "script/binding/Bindings.h"
#include "script/binding/Shadows.h"

// 1 for what is no object, else None: scripts test it as a truth value.
static PyObject* IsNull(PyObject* object)
{
    void* address = nullptr;
    if (Shadows::ToPointer(object, nullptr, address)) {
        if (address)
            Py_RETURN_NONE;
    } else {
        // What is no pointer counts as null. The error is reported and cleared at once, so that
        // the 1 below is not returned with an error still set, which the interpreter would reject.
        PyErr_SetString(PyExc_TypeError, "Expected a pointer");
        PyEmbed_CheckError();
    }
    return PyLong_FromLong(1);
}

static PyObject* GetState(PyObject* object)
{
    if (Shadows::IsShadow(object))
        return Shadows::GetState(object);
    // PyErr_Format returns null, the interpreter's sign that the call failed.
    return PyErr_Format(PyExc_TypeError, "%s is no object of the program", Py_TYPE(object)->tp_name);
}

static void SetState(PyObject* object, PyObject* state)
{
    // There is no result to carry a failure, so the error left set is the only sign that the
    // object was refused.
    if (Shadows::IsShadow(object))
        Shadows::SetState(object, state);
    else
        PyErr_Format(PyExc_TypeError, "%s is no object of the program", Py_TYPE(object)->tp_name);
}

// The text is the name a script must use, and it may differ from the C++ name: GetState is reached
// as SerializeGetState.
constexpr ScriptFunction hostFunctions[] = {
    function<&IsNull>("IsNull"),
    function<&Shadows::DeleteBuffer>("DeleteBuffer"),
    function<&StopInDebugger>("Breakpoint"),
    function<&GetState>("SerializeGetState"),
    function<&SetState>("UnserializeSetState"),
    function<&PyEmbed_StartSave>("PyEmbed_StartSave"),
    function<&PyEmbed_SerializeModule>("PyEmbed_SerializeModule"),
    function<&PyEmbed_FinishSave>("PyEmbed_FinishSave"),
    function<&PyEmbed_StartLoad>("PyEmbed_StartLoad"),
    function<&PyEmbed_UnserializeModule>("PyEmbed_UnserializeModule"),
    function<&PyEmbed_FinishLoad>("PyEmbed_FinishLoad"),
};

void AddHostFunctions() { Bindings::AddFunctions(hostFunctions); }
