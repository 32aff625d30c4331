/*
 * Keeps the instances of properties in entries found by hardpoint name, where a missing name is a
 * key of its own. AddToSet and loading both go through Hardpoint::Add, so the owned instances and
 * the list beside them grow together. Fields serves saving and loading alike, and the mode of the
 * record picks the branch.
 */
#include "framework/properties/RKModelPropertySet.h"

#include "framework/objects/Record.h"

#include <algorithm>

RKModelPropertyInstance& RKModelPropertySet::Hardpoint::Add(std::unique_ptr<RKModelPropertyInstance> instance)
{
    // An entry that never got an instance has no list, so GetPropertyList gives null for it too.
    if (!list) {
        list = std::make_unique<RKModelPropertyList>();
        list->belongsToSet = true;
    }
    instance->belongsToSet = true;
    list->Add(*instance);
    return *instances.emplace_back(std::move(instance));
}

bool RKModelPropertySet::AddToSet(const char* hardpoint, RKModelProperty* property)
{
    if (!property)
        return false;
    // Null stays apart from an empty name: the two are different entries.
    const auto name = hardpoint ? std::optional<std::string>(hardpoint) : std::nullopt;
    auto entry =
        std::find_if(hardpoints.begin(), hardpoints.end(), [&](const Hardpoint& other) { return other.name == name; });
    if (entry == hardpoints.end())
        entry = hardpoints.insert(entry, {name, {}, {}});
    for (const auto& instance : entry->instances)
        if (instance->GetOriginalTemplate()->GetName().Compare(property->GetName(), true) == 0) {
            // The instance stays and only changes its template, so the list needs no update.
            instance->SetTemplate(*property);
            return true;
        }
    entry->Add(std::make_unique<RKModelPropertyInstance>(*property, hardpoint));
    return true;
}

RKModelPropertyList* RKModelPropertySet::GetPropertyList(const char* hardpoint) const
{
    for (const Hardpoint& entry : hardpoints)
        if (hardpoint ? entry.name == hardpoint : !entry.name)
            return entry.list.get();
    return nullptr;
}

std::unique_ptr<RKModelPropertyList> RKModelPropertySet::GetPropertiesByType(std::int32_t type) const
{
    auto found = std::make_unique<RKModelPropertyList>();
    for (const Hardpoint& entry : hardpoints)
        for (const auto& instance : entry.instances)
            if (instance->GetProperty() && instance->GetProperty()->IsTypeOf(type))
                found->Add(*instance);
    return found;
}

bool RKModelPropertySet::Contains(const RKModelProperty* property) const
{
    for (const Hardpoint& entry : hardpoints)
        for (const auto& instance : entry.instances)
            if (instance->GetProperty() == property)
                return true;
    return false;
}

void RKModelPropertySet::Fields(Record& record)
{
    RKObject::Fields(record);
    record.List(hardpoints, [&record](Hardpoint& entry) {
        record.TextOrNull(entry.name);
        if (record.IsLoading()) {
            // No count is stored, only a flag before each instance; IsOk ends the loop when the
            // record fails.
            while (record.Flag(false) && record.IsOk())
                entry.Add(std::make_unique<RKModelPropertyInstance>()).Fields(record);
            return;
        }
        for (const auto& instance : entry.instances) {
            // Three instances of which the second cannot be saved become true, first, true, third,
            // false.
            if (record.IsSaving() && !instance->CanBeSaved())
                continue;
            record.Flag(true);
            instance->Fields(record);
        }
        record.Flag(false);
    });
}
