/*
 * Publishes object groups, plain and with a Python object attached to names, and offers
 * ForceToGroup, which turns a name, a group or a nested list into one group. That helper calls
 * itself for nested items and collects their names in a new group. Both classes are registered as
 * DIES_WITH_SHADOW.
 */
#include "script/binding/Bindings.h"
#include <Python.h>
#include <stdexcept>

#include "script/binding/ScriptFunction.h"
#include "script/binding/Shadows.h"
#include "world/objects/ObjectClass.h"
#include "world/objects/ObjectGroup.h"
#include "world/sets/SetClass.h"

namespace Bindings {

// Wherever scripts want a group, they may also give a name, or a list of names and groups.
static ScriptRef ForceToGroup(PyObject* given, int depth = 0)
{
    // Depths 0 to 32 are accepted and 33 throws. This stops a list that contains itself, and also
    // rejects an honest list nested that deeply.
    constexpr int maxDepth = 32;
    if (depth > maxDepth)
        throw std::invalid_argument("the list of names contains itself");
    void* group = nullptr;
    // An existing group comes back as the same object, not a copy, so changes to the result show
    // in the original.
    if (Shadows::IsShadow(given) && Shadows::ToPointer(given, &ObjectGroup::ms_RTTI, group) && group)
        return ScriptRef::Share(given);
    const bool isName = PyUnicode_Check(given);
    if (!isName && !PySequence_Check(given))
        return ScriptRef::Share(Py_None);
    // A single name is wrapped in a tuple so that it can use the loop below. A sequence is copied
    // into a tuple, so later changes to a list cannot disturb the loop.
    const ScriptRef items = ScriptRef::Take(isName ? PyTuple_Pack(1, given) : PySequence_Tuple(given));
    if (!items) {
        PyErr_Clear();
        return ScriptRef::Share(Py_None);
    }
    const Py_ssize_t count = PyTuple_GET_SIZE(items.Get());
    // A list of one item stands for that item, so [group] gives the group itself. Without the
    // isName test, a name in its own wrapper tuple would recurse until the depth limit throws.
    if (!isName && count == 1)
        return ForceToGroup(PyTuple_GET_ITEM(items.Get(), 0), depth + 1);

    auto* const made = new ObjectGroup;
    ScriptRef result = ScriptRef::Take(Shadows::NewShadow(made, ObjectGroup::ms_RTTI, true));
    for (Py_ssize_t i = 0; i < count; ++i) {
        PyObject* const item = PyTuple_GET_ITEM(items.Get(), i);
        ScriptValue name;
        ScriptConvert::Keeper keeper;
        if (PyUnicode_Check(item) && ScriptConvert::FromScript(item, {ScriptKind::TEXT}, name, keeper)) {
            made->AddName(name.text);
            continue;
        }
        // Nested groups are flattened: ["a", ["b", "c"]] adds a, b and c. An item that yields None
        // is skipped, and an empty list leaves the group empty.
        const ScriptRef inner = ForceToGroup(item, depth + 1);
        if (inner && !inner.IsNone() && Shadows::ToPointer(inner.Get(), &ObjectGroup::ms_RTTI, group))
            for (const std::string& member : static_cast<const ObjectGroup*>(group)->GetNames())
                made->AddName(member.c_str());
    }
    return result;
}

constexpr ScriptFunction objectGroupFunctions[] = {
    create<ObjectGroup>(),
    method<&ObjectGroup::SetEventFlag>("SetEventFlag"),
    method<&ObjectGroup::ClearEventFlag>("ClearEventFlag"),
    method<&ObjectGroup::IsEventFlagSet>("IsEventFlagSet"),
    method<&ObjectGroup::AddName>("AddName"),
    method<&ObjectGroup::RemoveName>("RemoveName"),
    method<&ObjectGroup::RemoveAllNames>("RemoveAllNames"),
    method<&ObjectGroup::IsNameInGroup>("IsNameInGroup"),
    method<&ObjectGroup::GetNumActiveObjects>("GetNumActiveObjects"),
    method<+[](const ObjectGroup& group) { return std::vector(group.GetNames()); }>("GetNameTuple"),
    method<&ObjectGroup::GetActiveObjects>("GetActiveObjectTuple"),
    method<&ObjectGroup::GetActiveObjectsInSet>("GetActiveObjectTupleInSet"),
    function<&ObjectGroup::FromModule>("FromModule"),
    function<+[](ScriptRest arguments) {
        // Any number of arguments other than one gives None. Both branches return a reference that
        // the caller owns.
        const bool isOne = PyTuple_GET_SIZE(arguments.tuple) == 1;
        return isOne ? ForceToGroup(PyTuple_GET_ITEM(arguments.tuple, 0)).Release() : Py_NewRef(Py_None);
    }>("ForceToGroup"),
    {"GROUP_CHANGED", ObjectGroup::GROUP_CHANGED},
    {"ENTERED_SET", ObjectGroup::ENTERED_SET},
    {"EXITED_SET", ObjectGroup::EXITED_SET},
    {"DESTROYED", ObjectGroup::DESTROYED},
};

constexpr ScriptFunction infoGroupFunctions[] = {
    create<ObjectGroupWithInfo>(),
    method<+[](ObjectGroupWithInfo& group, const char* name, _object* info) {
        // The name is added before its info is attached. Share takes a reference of its own, since
        // info is borrowed from the call.
        group.AddName(name);
        group.SetInfoForName(name, ScriptRef::Share(info));
    }>("AddNameAndInfo"),
    method<+[](ObjectGroupWithInfo& group, const char* name, _object* info) {
        group.SetInfoForName(name, ScriptRef::Share(info));
    }>("SetInfoForName"),
    method<+[](const ObjectGroupWithInfo& group, const char* name) -> _object* {
        // An unknown name raises KeyError, while a known name without info returns None, so
        // scripts can tell the two apart.
        if (!group.IsNameInGroup(name)) {
            PyErr_SetString(PyExc_KeyError, "Name is not in the group.");
            return nullptr;
        }
        const ScriptRef info = group.GetInfo(name);
        return Py_NewRef(info ? info.Get() : Py_None);
    }>("GetInfo"),
};

void AddGroupBindings()
{
    AddClass(scriptClass<ObjectGroup>(objectGroupFunctions, DIES_WITH_SHADOW));
    AddClass(scriptClass<ObjectGroupWithInfo>(infoGroupFunctions, DIES_WITH_SHADOW));
}

} // namespace Bindings
