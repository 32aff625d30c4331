/*
 * Files each object under its class and its marked bases, and answers lookups by class number.
 */
#include "world/sets/ClassObjectLists.h"

#include "world/objects/BaseObjectClass.h"

template <class Call> static void ForEachList(const BaseObjectClass& object, const Call& call)
{
    // `Add` and `Remove` share this walk up the bases, so both reach the same lists.
    for (const NiRTTI* type = &object.GetClass(); type; type = type->base)
        if (const auto& record = static_cast<const ClassRecord&>(*type); record.flags & KEPT_IN_CLASS_LISTS)
            call(record.type);
}

void ClassObjectLists::Add(BaseObjectClass& object)
{
    ForEachList(object, [&](std::int32_t type) { lists[type].Add(object); });
}

void ClassObjectLists::Remove(const BaseObjectClass& object)
{
    ForEachList(object, [&](std::int32_t type) { lists[type].Remove(object); });
}

void ClassObjectLists::Strike(const BaseObjectClass& dying)
{
    // The walk would miss the lists of derived classes here, so every list is searched.
    for (auto& [type, list] : lists)
        list.Remove(dying);
}

const MemberList& ClassObjectLists::FindClassEntry(std::int32_t type) const
{
    // Lets a lookup return a reference without creating a list.
    static const MemberList none;
    const auto found = lists.find(type);
    return found == lists.end() ? none : found->second;
}
