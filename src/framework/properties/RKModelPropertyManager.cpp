/*
 * Keeps local and global templates in two tables, plus a list of filter functions. A table has one
 * ordinary reference to each template: `Register` takes over the creator's, and `Clear` or a
 * replacement gives it back. `Forget` only takes entries out, because `Destroy` settles the count
 * itself. Saving and loading both go through the locals first, then the globals.
 */
#include "framework/properties/RKModelPropertyManager.h"

#include "framework/streams/RKFileStream.h"

#include <algorithm>
#include <utility>

// Bound to an object made with `new`, so no destructor runs for it at exit.
RKModelPropertyManager& g_kModelPropertyManager = *new RKModelPropertyManager;

// -- Templates --------------------------------------------------------------------------------------------------------

RKModelProperty* RKModelPropertyManager::Find(const Templates& templates, const RKString& name, std::int32_t type)
{
    // Entries can be null, so each is tested first; the earliest match wins.
    for (RKModelProperty* const property : templates)
        if (property && property->IsTypeOf(type) && property->GetName().Compare(name, true) == 0)
            return property;
    return nullptr;
}

bool RKModelPropertyManager::Has(const Templates& templates, const RKModelProperty* property)
{
    // Null is no template, even if a table has an entry that became null.
    return property && std::find(templates.begin(), templates.end(), ObjRef(property)) != templates.end();
}

bool RKModelPropertyManager::Register(Templates& templates, RKModelProperty& property)
{
    RKModelProperty* const old = Find(templates, property.GetName(), property.GetObjType());
    // Registering the same property again only moves it to the end, with its count unchanged. A
    // different one of that name and type leaves the table before it is released below, since the
    // release may delete it.
    std::erase_if(templates, [&](RKModelProperty* other) { return !other || other == old || other == &property; });
    templates.emplace_back(&property);
    if (old && old != &property)
        old->DecRefCount();
    return true;
}

bool RKModelPropertyManager::RemoveTemplate(bool local, RKModelProperty& property, bool destroy)
{
    if (std::erase(local ? locals : globals, ObjRef(&property)) == 0)
        return false;
    // `Destroy` takes the property out of the other table too. Without it the count stays as it
    // was.
    if (destroy)
        property.Destroy();
    return true;
}

void RKModelPropertyManager::Forget(const RKModelProperty& property)
{
    std::erase(globals, ObjRef(&property));
    std::erase(locals, ObjRef(&property));
}

void RKModelPropertyManager::Clear(Templates& templates)
{
    // The table is emptied before anything is released, so a deletion cannot disturb the loop. A
    // template with 2 references, one of them a hold, drops to 1 and lives on.
    for (RKModelProperty* const property : std::exchange(templates, {}))
        if (property)
            property->DecRefCount();
}

RKModelProperty* RKModelPropertyManager::FindByName(const char* name, bool local) const
{
    return FindByNameAndType(name, RKModelProperty::ms_RTTI.type, local);
}

RKModelProperty* RKModelPropertyManager::FindByNameAndType(const char* name, std::int32_t type, bool local) const
{
    return Find(local ? locals : globals, name, type);
}

// -- Filters ----------------------------------------------------------------------------------------------------------

void RKModelPropertyManager::AddFilter(FilterFunc filter)
{
    // `ApplyFilters` calls the entries untested, so null must stay out. A filter added twice is in
    // the list twice, and `RemoveFilter` takes out one at a time.
    if (filter)
        filters.push_back(filter);
}

bool RKModelPropertyManager::RemoveFilter(FilterFunc filter)
{
    if (const auto first = std::find(filters.begin(), filters.end(), filter); first != filters.end())
        filters.erase(first);
    return filter;
}

bool RKModelPropertyManager::ApplyFilters(const RKModelProperty* property) const
{
    // With no filters everything passes.
    return std::all_of(filters.begin(), filters.end(), [property](FilterFunc filter) { return filter(property); });
}

// -- Saved games ------------------------------------------------------------------------------------------------------

// What could not be made again is left out.
bool RKModelPropertyManager::SaveToStream(RKFileStream& stream) const
{
    // A true stands before each record and a false ends each table: two locals and no globals give
    // true, record, true, record, false, false.
    for (const Templates* const templates : {&locals, &globals}) {
        for (RKModelProperty* const property : *templates) {
            // Must come before the flag, which promises the loader a record.
            if (!property || !property->GetClass().create)
                continue;
            stream.WriteBool(true);
            if (!property->Serialize(stream))
                return false;
        }
        stream.WriteBool(false);
    }
    return stream.GetError() == 0;
}

bool RKModelPropertyManager::LoadFromStream(RKFileStream& stream)
{
    for (Templates* const templates : {&locals, &globals})
        while (stream.ReadBool() && stream.GetError() == 0) {
            // The record brings back the table's own reference in the count, so none is added
            // here. `Register` is not used, and entries already in the table stay.
            const RKModelProperty* const property = RKObject::LoadObject<RKModelProperty>(stream);
            if (!property)
                return false;
            templates->emplace_back(property);
        }
    return stream.GetError() == 0;
}
