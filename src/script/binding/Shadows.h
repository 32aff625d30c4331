#pragma once

#include <Python.h>

#include "framework/objects/ObjRef.h"
#include "script/binding/ScriptTable.h"

#include <string>
#include <string_view>

class RKObject;

// Shadows: the Python wrappers of C++ objects, and the conversion back.
//
// Scripts hold an object in a shadow, an instance of its class in `App`, or as a pointer string with address and class:
// "_55d0c8a0_p_ShipClass". Neither keeps the object alive. Whatever comes back from a script is validated against the
// live objects: a string of a dead object, or of another class than the one now at that address, is refused.
struct ScriptShadow {
    PyObject_HEAD
    void* address;           // null: "NULL"
    const NiRTTI* type;      // the static type that it was returned as; scripts cast
    ObjRef<RKObject> object; // set for RKObjects, because the address may have been reused
    std::int32_t familyID;   // the same for a member of a ScriptIDFamily, else 0
    bool owned;              // the object dies with the shadow
    // What the shadow hashes by: the object's first ID, the negated ID of a family member, or 0. A loaded shadow has it
    // from the start, so that it can be the key of a dictionary before the fix-up finds its object.
    std::int32_t id;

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
// The sentinels ANY_TARGET and INVALID_DESTINATION pass only where they are asked for, or where anything is.
bool ToPointer(PyObject* object, const NiRTTI* wanted, void*& pointer, bool takesSentinels = false);
bool IsShadow(PyObject* object);

// Registers objects that do not register themselves: managers, linked variables, values inside other objects. They
// count as alive as long as their owner lives (null: always).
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
