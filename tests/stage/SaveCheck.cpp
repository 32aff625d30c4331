/*
 * Collects faults while a save is written. The open records form a stack, from which each fault
 * gets the name of its writer. A reference may come before the record of its target, so it is only
 * noted, and GetFaults decides at the end.
 */
#include "tests/stage/SaveCheck.h"

#include "framework/objects/RKObject.h"

static bool HasFixedID(const RKObject& object) { return object.GetObjID() < RKObject::FIRST_FREE_ID; }

// "CameraMode in the section camera modes", "RKIcon of RKPane in the section interface".
std::string SaveCheck::DescribeWriter() const
{
    std::string writer;
    const std::size_t depth = openRecords.size();
    if (depth > 0)
        writer = openRecords[depth - 1]->GetClass().name;
    if (depth > 1)
        writer += std::string(" of ") + openRecords[depth - 2]->GetClass().name;
    return writer + (depth > 0 ? " in " : "") + "the section \"" + (sections.empty() ? "" : sections.back().name) +
           "\"";
}

void SaveCheck::BeginRecord(const RKObject& object)
{
    openRecords.push_back(&object);
    recorded.insert(object.GetObjID());
    const ClassRecord* loadedAs = ClassTable::FindByType(object.GetObjType());
    if (!HasFixedID(object) && !(loadedAs && loadedAs->create))
        faults.insert(DescribeWriter() + " cannot be created by its class type");
}

void SaveCheck::NoteReference(const RKObject& target)
{
    // The sentence is made now, because it names records that are closed by the time of GetFaults.
    if (!HasFixedID(target) && !recorded.contains(target.GetObjID()))
        references.emplace(target.GetObjID(),
                           DescribeWriter() + " refers to a " + target.GetClass().name + " that no record holds");
}

std::set<std::string> SaveCheck::GetFaults() const
{
    std::set<std::string> all = faults;
    // Equal sentences from several references fall together in the set.
    for (const auto& [id, fault] : references)
        if (!recorded.contains(id))
            all.insert(fault);
    return all;
}
