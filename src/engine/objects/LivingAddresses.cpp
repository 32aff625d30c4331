/*
 * Maps the address of each registered object to a class callback and a generation number, in one
 * table shared by the whole process. Add and Remove bracket an object's life, while Find and
 * GetGeneration also answer for addresses where nothing lives any more.
 */
#include "engine/objects/LivingAddresses.h"

#include "engine/objects/FlatTable.h"

namespace LivingAddresses {

struct Entry {
    ClassOf classOf = nullptr;
    std::uint64_t generation = 0;
};

// Never destroyed: static objects of other files may die after this one would.
static FlatTable<Entry>& Living()
{
    static FlatTable<Entry>* const table = new FlatTable<Entry>;
    return *table;
}

void Add(const void* address, ClassOf classOf)
{
    // Counts from 1 and gives every registration a new number, so 0 can mean that nothing lives
    // there.
    static std::uint64_t generation = 0;
    Living().Set(reinterpret_cast<std::uintptr_t>(address), {classOf, ++generation});
}
void Remove(const void* address) { Living().Remove(reinterpret_cast<std::uintptr_t>(address)); }
std::size_t Count() { return Living().GetCount(); }

const NiRTTI* Find(const void* address)
{
    const Entry* entry = Living().Find(reinterpret_cast<std::uintptr_t>(address));
    return entry ? entry->classOf(address) : nullptr;
}

std::uint64_t GetGeneration(const void* address)
{
    const Entry* entry = address ? Living().Find(reinterpret_cast<std::uintptr_t>(address)) : nullptr;
    return entry ? entry->generation : 0;
}

void ForEach(const std::function<void(const void*, const NiRTTI&)>& visit)
{
    // A copy, because visit may create or delete objects and so move the entries. Find then skips
    // those that have died meanwhile.
    const auto snapshot = Living().GetEntries();
    for (const auto& entry : snapshot)
        if (const void* address = reinterpret_cast<const void*>(entry.key); const NiRTTI* type = Find(address))
            visit(address, *type);
}

} // namespace LivingAddresses
