/*
 * Saves and reloads the wrapper's own record next to the shadow that owns it. Both directions
 * queue a callback for the stream, and loading adds a post-load step that ties the wrapper to its
 * script object again.
 */
#include <Python.h>

#include "script/callbacks/RKPythonInstanceWrapper.h"

#include "script/PyEmbed_State.h"
#include "script/binding/Shadows.h"

static const char* const OWNER_NAME = "pContainingInstance";

// The caller gets a new reference, for None too.
PyObject* RKPythonInstanceWrapper::GetPythonObject()
{
    PyObject* object = instance.Get().Release();
    return object ? object : Py_NewRef(Py_None);
}

bool RKPythonInstanceWrapper::SaveBeside(PyObject* shadow)
{
    void* address = nullptr;
    // True means there is nothing to add; false would make GetState fail.
    if (!reinterpret_cast<ScriptShadow*>(shadow)->owned || !Shadows::ToPointer(shadow, &ms_RTTI, address) || !address)
        return true;
    const ObjRef<RKPythonInstanceWrapper> wrapper = static_cast<RKPythonInstanceWrapper*>(address);
    // The attribute goes only in the callback, because GetState copies the attributes after this
    // returns and the copy must still name the owner.
    PyEmbed_QueuePostPassCallback([held = ScriptRef::Share(shadow), wrapper](RKFileStream& stream) {
        if (PyObject_DelAttrString(held.Get(), OWNER_NAME) != 0) {
            PyErr_Format(PyExc_AttributeError, "its class does not set %s in __getstate__", OWNER_NAME);
            return false;
        }
        return wrapper && wrapper->Serialize(stream);
    });
    return true;
}

bool RKPythonInstanceWrapper::LoadBeside(PyObject* shadow, PyObject* state)
{
    if (!reinterpret_cast<ScriptShadow*>(shadow)->owned)
        return true;
    // SetState has already put the attributes on the shadow, and `state` still holds the ID
    // because the numbers were taken out of a copy.
    const ScriptRef owner = PyEmbed_GetAttr(shadow, OWNER_NAME);
    PyObject* id = PyDict_GetItemString(state, "_ID_");
    if (!owner || !id)
        return false;
    PyObject_DelAttrString(shadow, OWNER_NAME); // or the two keep each other alive
    // Until it is linked it belongs to nobody, and goes with a load that fails.
    struct Loaded {
        ObjRef<RKPythonInstanceWrapper> wrapper;
        ~Loaded() { delete wrapper.Get(); }
    };
    const auto loaded = std::make_shared<Loaded>();
    PyEmbed_QueuePostPassCallback([loaded](RKFileStream& stream) {
        loaded->wrapper = LoadObject<RKPythonInstanceWrapper>(stream);
        return !loaded->wrapper.IsNone();
    });
    // Linked by ID and at the end: the records come in another order than the shadows.
    AddPostLoadFunction([owner, loaded, id = static_cast<std::int32_t>(PyLong_AsLong(id))] {
        // This disarms the destructor of Loaded, so the wrapper survives when the callbacks are
        // released.
        loaded->wrapper = nullptr;
        auto* wrapper = GetObjectByID<RKPythonInstanceWrapper>(id);
        if (wrapper)
            wrapper->SetPyWrapper(owner.Get());
        return wrapper != nullptr;
    });
    return true;
}
