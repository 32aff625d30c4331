#pragma once

#include <Python.h>

#include "framework/objects/ObjRef.h"
#include "script/binding/ScriptTable.h"

#include <string>
#include <string_view>

class RKObject;

// How program objects look to scripts, and the way back.
//
// Scripts hold an object in a shadow, an instance of its class in `App`, or as a text that names address and class:
// "_55d0c8a0_p_ShipClass". Neither keeps the object alive. Whatever comes back is looked up among the living before it
// is used: a text of a dead object, or of another class than what lives at its address now, is refused.
struct ScriptShadow {
    PyObject_HEAD
    void* address;           // null: "NULL"
    const NiRTTI* type;      // as which the object was handed out, not its own class: scripts cast
    ObjRef<RKObject> object; // the same, where it is one: by now a stranger may live at the address
    std::int32_t familyID;   // the same for a member of a ScriptIDFamily, else 0
    bool owned;              // the object dies with the shadow

    void PointTo(void* newAddress); // the type stands already
    bool HasDied() const { return object.IsGone() || (familyID && HasFamilyMemberDied()); }
    bool HasFamilyMemberDied() const;
};

namespace Shadows {

std::string PointerText(const void* address, const NiRTTI& type);

// New references; None for null.
PyObject* NewPointerText(const void* address, const NiRTTI& type);
PyObject* NewShadow(void* address, const NiRTTI& type, bool owned = false);
PyObject* NewEmptyShadow(const NiRTTI& type); // of no object

// What a script gave, as a `wanted` (null: anything). None, "NULL" and an empty shadow are null. False, with no error
// set, when it names nothing that lives or something else.
bool ToPointer(PyObject* object, const NiRTTI* wanted, void*& pointer);
bool IsShadow(PyObject* object);

// Program objects that enter no table themselves: managers, linked variables, values inside other objects. They count
// as living as long as the object lives that they were asked of (null: always).
void Lend(const void* address, const NiRTTI& type, const void* owner);

// A copy of a text that lives as long as the object; with null the text itself.
const char* KeepText(RKObject* owner, std::string_view text);

// The base of all classes of `App`, and which of these stands for a program class. The classes are made by
// ScriptClasses.
PyTypeObject* ShadowType();
PyTypeObject* ClassOfClasses(); // all of them are instances of this
void SetClassOf(const NiRTTI& type, PyObject* scriptClass);

// What a saved game keeps of a shadow, and the way back (Shadows_State.cpp). `SetState` is for a shadow that was
// made empty. An object is known by its ID and comes back with the fix-up pass; until then the shadow is of no object.
PyObject* GetState(PyObject* shadow);
bool SetState(PyObject* shadow, PyObject* state);

// Ends a value that a shadow or a script owned.
void Destroy(void* address, const NiRTTI& type);
// The same for a number or value that scripts were given as a pointer text; anything else stays as it is.
void DeleteBuffer(PyObject* object);

} // namespace Shadows
