/*
 * Makes game objects, their numeric attributes and the pool manager callable from scripts. The
 * tables pair each script name with a member function or a small lambda, which adapts arguments
 * where the C++ signature does not suit a script. AddObjectBindings hands the tables over and
 * links the one pool manager as a read-only global. Nothing is registered until that function
 * runs.
 */
#include "framework/objects/RKAttrObject.h"
#include "framework/objects/RKPoolManager.h"
#include "script/binding/Bindings.h"

// The key of an attribute: scripts write a number.
enum AttrType : std::int32_t {};
// An explicit specialization has to be declared before anything uses ScriptTypeOf for this type,
// so it stands above the tables that take attribute keys.
template <> struct ScriptTypeOf<Cell<AttrType>> {
    static constexpr NiRTTI type{"AttrType"};
};

// Functions that walk through the memory pools; the program hands none out.
struct RKPMWalkObjectsFunc {
    // The name is all there is to this type. It lets WalkObjects declare a typed pointer
    // parameter, which its empty body then ignores.
    static constexpr NiRTTI ms_RTTI{"RKPMWalkObjectsFunc"};
};

namespace Bindings {

// Names at namespace scope that are constexpr stay private to their file, so a table of the same
// name elsewhere does not clash with this one.
constexpr ScriptFunction objectFunctions[] = {
    method<&RKObject::GetObjType>("GetObjType"),
    method<&RKObject::IsTypeOf>("IsTypeOf"),
    method<&RKObject::GetObjID>("GetObjID"),
    method<+[](RKObject* object) {
        // Destroy takes a pointer, not a reference, so that it can be called with no object and
        // then do nothing. The object is asked to go through RequestDestroy and is not deleted
        // here.
        if (object)
            object->RequestDestroy();
    }>("Destroy"),
    method<&RKObject::Print>("Print", 0, -1),
    function<&RKObject::GetIndentString>("GetIndentString"),
    function<&RKObject::SetIncrementID>("SetIncrementID"),
    function<&RKObject::IsIncrementID>("IsIncrementID"),
    function<+[](std::int32_t id) { return RKObject::GetObjectByID(id); }>("GetRKObjectPtr"),
};

// -- Numbers on objects -----------------------------------------------------------------------------------------------

using AttrKey = Cell<AttrType>;

// Both return whether the value exists; only then is it written.
static bool LookupValue(const RKAttrObject& object, AttrKey key, Receiver<float> place)
{
    // Deliberately left without a value: it may be read only after the lookup has returned true.
    float value;
    const bool found = object.LookupAttrValue(key.value, value);
    if (found)
        place = value;
    // The result is what tells a missing attribute from one that is stored as 0, since the
    // receiver stays untouched when nothing is found.
    return found;
}
static bool LookupInt(const RKAttrObject& object, AttrKey key, Receiver<std::int32_t> place)
{
    // Same pattern as LookupValue, with a local of the exact integer type so that no value passes
    // through a float and loses digits above 16777216.
    std::int32_t value;
    const bool found = object.LookupAttrInt(key.value, value);
    if (found)
        place = value;
    return found;
}

// The lambdas unwrap key.value, so RKAttrObject never sees the script-side AttrKey. A script that
// must know whether an attribute exists has to use the Lookup functions, whose result says so; the
// Get functions return only the number.
constexpr ScriptFunction attrObjectFunctions[] = {
    method<&LookupValue>("LookupAttrValue"),
    method<+[](const RKAttrObject& object, AttrKey key) { return object.GetAttrValue(key.value); }>("GetAttrValue"),
    method<+[](RKAttrObject& object, AttrKey key, float value) { return object.SetAttrValue(key.value, value); }>(
        "SetAttrValue"),
    method<+[](RKAttrObject& object, AttrKey key) { return object.RemoveAttr(key.value); }>("RemoveAttr"),
    method<&LookupInt>("LookupAttrInt"),
    method<+[](const RKAttrObject& object, AttrKey key) { return object.GetAttrInt(key.value); }>("GetAttrInt"),
    method<+[](RKAttrObject& object, AttrKey key, std::int32_t value) { return object.SetAttrInt(key.value, value); }>(
        "SetAttrInt"),
};

// Works like LookupValue but asks LookupLocalAttrValue, so its answer can differ from that of
// LookupAttrValue for the same key.
constexpr ScriptFunction templatedAttrObjectFunctions[] = {
    method<+[](const RKTemplatedAttrObject& object, AttrKey key, Receiver<float> place) {
        float value;
        const bool found = object.LookupLocalAttrValue(key.value, value);
        if (found)
            place = value;
        return found;
    }>("LookupLocalAttrValue"),
};

// -- The memory that objects live in ----------------------------------------------------------------------------------

constexpr ScriptFunction poolManagerFunctions[] = {
    method<&RKPoolManager::Purge>("Purge"),
    method<&RKPoolManager::PrintPoolSummary>("PrintPoolSummary"),
    method<&RKPoolManager::PrintFull>("PrintFull"),
    method<&RKPoolManager::PrintSummary>("PrintSummary"),
    method<+[](const RKPoolManager& pools, WritePath name) { pools.DumpFile(name); }>("DumpFile"),
    method<+[](const RKPoolManager& pools, WritePath name) { pools.DumpBlocks(name); }>("DumpBlocks"),
    method<+[](const RKPoolManager& pools, WritePath name) { pools.DumpObjects(name); }>("DumpObjects"),
    method<+[](const RKPoolManager& pools, WritePath name, bool) { pools.DisplayFile(name); }>("DisplayFile", false),
    method<+[](const RKPoolManager&, RKPMWalkObjectsFunc*, KeptText) {}>("WalkObjects"),
};

void AddObjectBindings()
{
    AddClass(scriptClass<RKObject>(objectFunctions));
    AddClass(scriptClass<RKAttrObject>(attrObjectFunctions));
    AddClass(scriptClass<RKTemplatedAttrObject>(templatedAttrObjectFunctions));
    // The pool manager's table has no create entry: scripts work with the existing manager, which
    // is linked below under its global name.
    AddClass(scriptClass<RKPoolManager>(poolManagerFunctions, SINGLETON));
    AddLinkedGlobals({
        linkedReadOnly(RKPoolManager::Get(), "g_kPoolManager"),
    });
}

} // namespace Bindings
