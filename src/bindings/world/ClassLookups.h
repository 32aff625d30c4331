#pragma once

#include "script/binding/ScriptTable.h"
#include "world/sets/SetManager.h"

// The lookups that every class of the object tree offers to scripts: by name or ID in a set, or in any set for None.
namespace ClassLookups {

template <class T> T* GetObject(const SetClass* set, const char* name)
{
    if (!name)
        return nullptr;
    return set ? set->GetClassObjectByName<T>(name) : g_kSetManager.FindObject<T>(name);
}
template <class T> T* GetObjectByID(const SetClass* set, std::int32_t id)
{
    return set ? set->GetClassObjectByID<T>(id) : RKObject::GetObjectByID<T>(id);
}
template <class T> std::int32_t GetNumClassObjects(const SetClass* set)
{
    return set ? set->GetClassObjectLists().GetNumObjects(T::ms_RTTI.type) : 0;
}

} // namespace ClassLookups

// The first lines of such a class's table.
#define CLASS_LOOKUPS(T)                                                                                               \
    function<&ClassLookups::GetObject<T>>("GetObject"), function<&ClassLookups::GetObjectByID<T>>("GetObjectByID"),    \
        function<&ClassLookups::GetNumClassObjects<T>>("GetNumClassObjects")
