#include <Python.h>

#include "script/ScriptRef.h"

void ScriptRef::Hold(PyObject* object) { Py_XINCREF(object); }
void ScriptRef::LetGo(PyObject* object) { Py_XDECREF(object); }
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
