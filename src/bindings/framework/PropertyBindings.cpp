/*
 * Gives scripts access to model properties, their instances, lists and sets, and the manager that
 * keeps templates. Most entries bind a member function directly; lambdas step in where a filter
 * argument must be dropped or a smart pointer opened up. AddPropertyBindings registers the five
 * classes and links the global manager read-only. Two of the classes, the instance and the list,
 * go through selfRegistered first.
 */
#include "framework/properties/RKModelPropertyManager.h"
#include "framework/properties/RKModelPropertySet.h"
#include "framework/streams/RKFileStream.h"
#include "script/binding/Bindings.h"
#include "script/binding/SelfRegistered.h"

namespace Bindings {

// The program hands scripts no filters: where one is asked for, only None fits.
struct FilterFunction {
    // Only this type name is needed, because the filter entries below take a FilterFunction
    // pointer and never look at it.
    static constexpr NiRTTI ms_RTTI{"RKModelPropertyManager__FilterFunc"};
};

// Cast returns the pointer it was given, so an empty pointer stays empty. The count functions are
// bound directly: a script that calls IncRefCount or DecRefCount changes the real count and has to
// keep its calls balanced.
constexpr ScriptFunction propertyFunctions[] = {
    function<+[](RKModelProperty* property) { return property; }>("Cast"),
    function<&RKModelProperty::Create<RKModelProperty>>("Create"),
    method<&RKModelProperty::GetName>("GetName"),
    method<&RKModelProperty::SetName>("SetName"),
    method<&RKModelProperty::SetNameW>("SetNameW"),
    method<&RKModelProperty::GetRefCount>("GetRefCount"),
    method<&RKModelProperty::IncRefCount>("IncRefCount"),
    method<&RKModelProperty::DecRefCount>("DecRefCount"),
    method<&RKModelProperty::Duplicate>("Duplicate"),
    method<&RKModelProperty::WriteInit>("WriteInit"),
    method<&RKModelProperty::Edit>("Edit"),
};

// The constructor takes the property by reference, so an instance cannot be made without one; the
// name beside it is a plain pointer.
constexpr ScriptFunction propertyInstanceFunctions[] = {
    create<RKModelPropertyInstance, RKModelProperty&, const char*>(),
    method<&RKModelPropertyInstance::UseOriginalTemplate>("UseOriginalTemplate"),
    method<&RKModelPropertyInstance::GetHardpointName>("GetHardpointName"),
    method<&RKModelPropertyInstance::GetProperty>("GetProperty"),
    method<&RKModelPropertyInstance::GetOriginalTemplate>("GetOriginalTemplate"),
};

// The iteration functions act on the list object itself and take no separate iterator, so loops
// over the same list share whatever position it keeps.
constexpr ScriptFunction propertyListFunctions[] = {
    create<RKModelPropertyList>(),
    method<&RKModelPropertyList::RKBeginIteration>("RKBeginIteration"),
    method<&RKModelPropertyList::RKGetNext>("RKGetNext"),
    method<&RKModelPropertyList::RKDoneIterating>("RKDoneIterating"),
    method<&RKModelPropertyList::RKGetNumItems>("RKGetNumItems"),
    method<&RKModelPropertyList::RKDestroy>("RKDestroy"),
};

// GetPropertiesByType calls release() on the smart pointer it gets back. Without that the result
// would be destroyed as the lambda ends and the script would hold a dangling pointer; with it, the
// receiver becomes responsible for the object.
constexpr ScriptFunction propertySetFunctions[] = {
    function<&RKModelPropertySet::Create>("Create"),
    method<&RKModelPropertySet::AddToSet>("AddToSet"),
    method<&RKModelPropertySet::GetPropertyList>("GetPropertyList"),
    method<+[](const RKModelPropertySet& set, std::int32_t type) { return set.GetPropertiesByType(type).release(); }>(
        "GetPropertiesByType"),
};

using Manager = RKModelPropertyManager;
// The first two entries are plain numbers, 0 and 1, that scripts read as constants of the class.
// RegisterFilter, AddFilter and RemoveFilter pass nullptr whatever pointer arrived, so a filter
// registered from a script has a name but no function. Both Find functions default their last
// argument to false.
constexpr ScriptFunction propertyManagerFunctions[] = {
    {"GLOBAL_TEMPLATES", 0},
    {"LOCAL_TEMPLATES", 1},
    method<&Manager::IsLocalTemplate>("IsLocalTemplate"),
    method<&Manager::IsGlobalTemplate>("IsGlobalTemplate"),
    method<&Manager::RegisterLocalTemplate>("RegisterLocalTemplate"),
    method<&Manager::RegisterGlobalTemplate>("RegisterGlobalTemplate"),
    method<&Manager::ClearGlobalTemplates>("ClearGlobalTemplates"),
    method<&Manager::ClearLocalTemplates>("ClearLocalTemplates"),
    method<&Manager::ClearRegisteredFilters>("ClearRegisteredFilters"),
    method<&Manager::ClearCurrentFilters>("ClearCurrentFilters"),
    method<+[](Manager& manager, FilterFunction*, const char* name) { manager.RegisterFilter(nullptr, name); }>(
        "RegisterFilter"),
    method<+[](Manager& manager, FilterFunction*) { manager.AddFilter(nullptr); }>("AddFilter"),
    method<+[](Manager& manager, FilterFunction*) { return manager.RemoveFilter(nullptr); }>("RemoveFilter"),
    method<&Manager::ApplyFilters>("ApplyFilters"),
    method<&Manager::RemoveTemplate>("RemoveTemplate"),
    method<&Manager::FindByNameAndType>("FindByNameAndType", false),
    method<&Manager::FindByName>("FindByName", false),
};

void AddPropertyBindings()
{
    AddClass(scriptClass<RKModelProperty>(propertyFunctions));
    // These two classes have create entries in their tables and are wrapped in selfRegistered; the
    // other three are added as they are.
    AddClass(selfRegistered(scriptClass<RKModelPropertyInstance>(propertyInstanceFunctions)));
    AddClass(selfRegistered(scriptClass<RKModelPropertyList>(propertyListFunctions)));
    AddClass(scriptClass<RKModelPropertySet>(propertySetFunctions));
    // There is no create entry for the manager, so scripts reach it through the global linked
    // below.
    AddClass(scriptClass<RKModelPropertyManager>(propertyManagerFunctions, SINGLETON));
    AddLinkedGlobals({
        linkedReadOnly(g_kModelPropertyManager, "g_kModelPropertyManager"),
    });
}

} // namespace Bindings
