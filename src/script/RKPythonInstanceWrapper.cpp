/*
 * Hands out the held Python object as a new reference, or None.
 */
#include <Python.h>

#include "script/RKPythonInstanceWrapper.h"

PyObject* RKPythonInstanceWrapper::GetPythonObject()
{
    PyObject* object = instance.Get().Release();
    return object ? object : Py_NewRef(Py_None);
}
