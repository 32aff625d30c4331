#include <Python.h>

#include "script/binding/Shadows.h"

#include "framework/objects/ObjRef.h"
#include "framework/objects/SaveObserver.h"
#include "script/PyEmbed.h"
#include "script/binding/LinkedGlobals.h"
#include "script/binding/ScriptClasses.h"
#include "script/binding/ScriptFunction.h"
#include "script/binding/ScriptIDFamily.h"

#include <cmath>
#include <vector>

// An object's state is a dictionary: its ID, who owns it, and what scripts have hung on the shadow. A value's is a
// tuple: its fields or what its class makes of it, who owns it, and that dictionary if there is anything in it.
// Managers and the program's other linked objects are known by their names. What can come back in no such way leaves
// the dictionary alone, with "INVALID" in it. What has died comes back as an empty shadow.

namespace Shadows {
namespace {

using Form = ScriptFunction::Form;

} // namespace

constexpr const char* ID_NAME = "_ID_";
constexpr const char* OWNED_NAME = "thisown";
constexpr const char* LINKED_NAME = "_NAME_";
constexpr const char* INVALID_NAME = "INVALID";
constexpr const char* GONE_NAME = "_GONE_"; // what the shadow of a dead object hashes by
constexpr std::int32_t NO_OBJECT_ID = -1;   // of ANY_TARGET, which is the same in every process

static ScriptShadow& ShadowOf(PyObject* object) { return *reinterpret_cast<ScriptShadow*>(object); }

// How a value of the class is saved: by one line that does it all, or by the lines of its fields. The class's own, else
// those of the nearest base.
static std::vector<const ScriptFunction*> FindValueLines(const NiRTTI& type)
{
    std::vector<const ScriptFunction*> fields;
    for (const NiRTTI* t = &type; t && fields.empty(); t = t->base)
        if (const ScriptClass* table = ScriptClasses::FindTable(*t))
            for (const ScriptFunction& line : table->functions) {
                if (line.form == Form::SAVED)
                    return {&line};
                if (line.form == Form::FIELD && table->classOf)
                    fields.push_back(&line);
            }
    return fields;
}

// Bases first.
template <class Run> static bool ForLinesBeside(const NiRTTI* type, Run run)
{
    if (!type)
        return true;
    if (!ForLinesBeside(type->base, run))
        return false;
    if (const ScriptClass* table = ScriptClasses::FindTable(*type))
        for (const ScriptFunction& line : table->functions)
            if (line.form == Form::SAVED_BESIDE && !run(line))
                return false;
    return true;
}

static bool IsTrue(ScriptRef answer) { return answer && PyObject_IsTrue(answer.Get()) == 1; }

static ScriptRef CallLine(const ScriptFunction& line, std::span<PyObject* const> arguments)
{
    return ScriptRef::Take(CallScriptLine("a saved value", line, arguments, true));
}

static bool Refuse(const char* why)
{
    if (!PyErr_Occurred())
        PyErr_SetString(PyExc_SystemError, why);
    return false;
}

// -- Saving -----------------------------------------------------------------------------------------------------------

// A copy of the attributes that scripts have set on the shadow.
static ScriptRef CopyAttributes(PyObject* shadow)
{
    const ScriptRef own = PyEmbed_GetAttr(shadow, "__dict__");
    return ScriptRef::Take(own ? PyDict_Copy(own.Get()) : PyDict_New());
}

static PyObject* ValueState(PyObject* self, const std::vector<const ScriptFunction*>& lines)
{
    const ScriptRef values = ScriptRef::Take(PyList_New(0)), attributes = CopyAttributes(self);
    for (const ScriptFunction* line : lines) {
        ScriptRef value = CallLine(*line, {&self, 1});
        if (value && PyFloat_Check(value.Get()) && !std::isfinite(PyFloat_AS_DOUBLE(value.Get())))
            value = ScriptRef::Take(PyFloat_FromDouble(0)); // the field's setter would refuse it, and fail the load
        if (!value || PyList_Append(values.Get(), value.Get()) != 0)
            return nullptr;
    }
    PyList_Append(values.Get(), ScriptRef::Take(PyLong_FromLong(ShadowOf(self).owned)).Get());
    if (PyDict_GET_SIZE(attributes.Get()))
        PyList_Append(values.Get(), attributes.Get());
    return PyList_AsTuple(values.Get());
}

// The attributes and one number.
static PyObject* NumberedState(PyObject* self, const char* name, long number)
{
    ScriptRef state = CopyAttributes(self);
    PyDict_SetItemString(state.Get(), name, ScriptRef::Take(PyLong_FromLong(number)).Get());
    return state.Release();
}

// -- Loading ----------------------------------------------------------------------------------------------------------

// The fix-up pass brings the object of that ID; one that was not saved, or is of another class by now, leaves none.
static void AwaitObject(PyObject* self, std::int32_t id)
{
    ShadowOf(self).id = id;
    RKObject::AddPostLoadFunction([held = ScriptRef::Share(self), id] {
        RKObject* object = RKObject::GetObjectByID(id);
        ScriptShadow& shadow = ShadowOf(held.Get());
        if (!object || !object->GetClass().IsKindOf(*shadow.type))
            return false;
        shadow.PointTo(object->GetClass().CastTo(*shadow.type, object));
        return true;
    });
}

// The same for a member of an ID family, whose record may also come later in the stream than the shadow.
static void AwaitFamilyMember(PyObject* self, const ScriptIDFamily& family, std::int32_t id)
{
    ShadowOf(self).id = -id;
    RKObject::AddPostLoadFunction([held = ScriptRef::Share(self), &family, id] {
        ScriptShadow& shadow = ShadowOf(held.Get());
        void* const member = family.find(id);
        if (member && LivingAddresses::Find(member)->IsKindOf(*shadow.type))
            shadow.PointTo(member);
        return true;
    });
}

static bool SetValue(PyObject* self, PyObject* state)
{
    ScriptShadow& shadow = ShadowOf(self);
    const std::vector<const ScriptFunction*> lines = FindValueLines(*shadow.type);
    const auto count = static_cast<Py_ssize_t>(lines.size()), given = PyTuple_GET_SIZE(state);
    const ScriptClass* table = ScriptClasses::FindTable(*shadow.type);
    if (!count || !table || (given != count + 1 && given != count + 2))
        return Refuse("a saved value does not fit its class");

    const bool belongsToShadow = table->flags & DIES_WITH_SHADOW;
    if (lines[0]->form == Form::SAVED) {
        PyObject* value = PyTuple_GET_ITEM(state, 0);
        const ScriptRef found = CallLine(*lines[0]->setter, {&value, 1});
        if (!found)
            return false;
        shadow.PointTo(found.IsNone() ? nullptr : ShadowOf(found.Get()).address);
    } else if (table->make) {
        shadow.PointTo(table->make());
    }
    shadow.owned = belongsToShadow && shadow.address;
    if (shadow.owned && table->classOf)
        LivingAddresses::Add(shadow.address, table->classOf);
    if (lines[0]->form == Form::FIELD && shadow.address)
        for (Py_ssize_t i = 0; i < count; ++i) {
            PyObject* const arguments[] = {self, PyTuple_GET_ITEM(state, i)};
            if (!CallLine(*lines[static_cast<std::size_t>(i)]->setter, arguments))
                return false;
        }
    return true;
}

static bool AddAttributes(PyObject* self, PyObject* attributes)
{
    const ScriptRef own = PyEmbed_GetAttr(self, "__dict__");
    return own && PyDict_Update(own.Get(), attributes) == 0;
}

// What the state says beside the attributes; 0 or "" when it says nothing.
static ScriptRef Take(PyObject* state, const char* name)
{
    const ScriptRef value = ScriptRef::Share(PyDict_GetItemString(state, name));
    if (value)
        PyDict_DelItemString(state, name);
    return value;
}
static std::int32_t TakeNumber(PyObject* state, const char* name)
{
    const ScriptRef number = Take(state, name);
    const long value = number && PyLong_Check(number.Get()) ? PyLong_AsLong(number.Get()) : 0;
    PyErr_Clear(); // it may be too large
    return static_cast<std::int32_t>(value);
}
static std::string TakeText(PyObject* state, const char* name)
{
    const ScriptRef text = Take(state, name);
    return std::string(ScriptConvert::Utf8Of(text.Get()));
}

PyObject* GetState(PyObject* self)
{
    const ScriptShadow& shadow = ShadowOf(self);
    void* address = nullptr;
    // Scripts keep ships that have been destroyed since, and that must not cost the player his save.
    if (!ToPointer(self, shadow.type, address, true) || (!address && shadow.id))
        return NumberedState(self, GONE_NAME, shadow.id);
    if (const ScriptIDFamily* family = FindIDFamily(*shadow.type))
        return NumberedState(self, family->stateKey, shadow.familyID);
    if (const LinkedGlobal* linked = address && !shadow.owned ? FindLinkedObject(address) : nullptr) {
        ScriptRef state = CopyAttributes(self);
        PyDict_SetItemString(state.Get(), LINKED_NAME, ScriptRef::Take(PyUnicode_FromString(linked->name)).Get());
        return state.Release();
    }
    const bool isObject = shadow.type->IsKindOf(RKObject::ms_RTTI);
    if (address && !isObject)
        if (const auto lines = FindValueLines(*shadow.type); !lines.empty())
            return ValueState(self, lines);

    if (!ForLinesBeside(shadow.type, [&](const ScriptFunction& line) { return IsTrue(CallLine(line, {&self, 1})); })) {
        Refuse("Wrapper serialization functions failed.  Can't save object.");
        return nullptr;
    }
    ScriptRef state = CopyAttributes(self);
    const bool isSaved = address && isObject;
    if (shadow.object && SaveObserver::current)
        SaveObserver::current->NoteReference(*shadow.object);
    const long id = !isSaved ? 0 : IsNoObject(address) ? NO_OBJECT_ID : static_cast<RKObject*>(address)->GetObjID();
    PyDict_SetItemString(state.Get(), isSaved ? ID_NAME : INVALID_NAME,
                         ScriptRef::Take(PyLong_FromLong(isSaved ? id : 1)).Get());
    PyDict_SetItemString(state.Get(), OWNED_NAME, ScriptRef::Take(PyLong_FromLong(isSaved && shadow.owned)).Get());
    return state.Release();
}

bool SetState(PyObject* self, PyObject* state)
{
    ScriptShadow& shadow = ShadowOf(self);
    if (shadow.address)
        return Refuse("only an empty object takes a state");
    if (PyTuple_Check(state)) {
        const Py_ssize_t last = PyTuple_GET_SIZE(state) - 1;
        const bool hasAttributes = last >= 0 && PyDict_Check(PyTuple_GET_ITEM(state, last));
        return SetValue(self, state) && (!hasAttributes || AddAttributes(self, PyTuple_GET_ITEM(state, last)));
    }
    if (!PyDict_Check(state))
        return Refuse("a saved object has no state");
    const ScriptRef attributes = ScriptRef::Take(PyDict_Copy(state));
    if (PyDict_GetItemString(attributes.Get(), GONE_NAME)) {
        shadow.id = TakeNumber(attributes.Get(), GONE_NAME);
        shadow.object.SetGone();
        return AddAttributes(self, attributes.Get());
    }
    if (const ScriptIDFamily* family = FindIDFamily(*shadow.type)) {
        AwaitFamilyMember(self, *family, TakeNumber(attributes.Get(), family->stateKey));
        return AddAttributes(self, attributes.Get());
    }
    const std::int32_t id = TakeNumber(attributes.Get(), ID_NAME);
    const bool owned = TakeNumber(attributes.Get(), OWNED_NAME);
    const std::string name = TakeText(attributes.Get(), LINKED_NAME);
    if (!AddAttributes(self, attributes.Get()))
        return false;
    if (!name.empty()) {
        const LinkedGlobal* linked = FindLinkedObject(name);
        if (linked && linked->type.type->IsKindOf(*shadow.type))
            shadow.PointTo(linked->type.type->CastTo(*shadow.type, linked->variable));
        return true;
    }
    if (id == NO_OBJECT_ID) {
        shadow.PointTo(reinterpret_cast<void*>(~std::uintptr_t{0}));
    } else if (id && shadow.type->IsKindOf(RKObject::ms_RTTI)) {
        shadow.owned = owned;
        AwaitObject(self, id);
    }
    return ForLinesBeside(shadow.type, [&](const ScriptFunction& line) {
        PyObject* const arguments[] = {self, state};
        return IsTrue(CallLine(*line.setter, arguments));
    });
}

} // namespace Shadows
