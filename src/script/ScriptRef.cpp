#include <Python.h>

#include "script/ScriptRef.h"

#include "script/sandbox/SecureLevel.h"

void ScriptRef::Hold(PyObject* object) { Py_XINCREF(object); }
void ScriptRef::LetGo(PyObject* object)
{
    if (!Py_IsInitialized()) // some program objects outlive the interpreter, and what they held with it
        return;
    if (Py_REFCNT(object) > 1) {
        Py_DECREF(object);
        return;
    }
    const SecureScope secure; // its `__del__` is a script too
    Py_DECREF(object);
}
bool ScriptRef::IsNone() const { return object == Py_None; }

WeakScriptRef::WeakScriptRef(PyObject* object)
{
    if (object && object != Py_None)
        reference = ScriptRef::Take(PyWeakref_NewRef(object, nullptr));
}

ScriptRef WeakScriptRef::Get() const
{
    PyObject* object = reference ? PyWeakref_GET_OBJECT(reference.Get()) : Py_None;
    return object == Py_None ? ScriptRef() : ScriptRef::Share(object);
}
