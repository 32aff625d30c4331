#include "engine/objects/LivingAddresses.h"

#include "engine/objects/FlatTable.h"

namespace LivingAddresses {

// Never destroyed: static objects of other files may die after this one would.
static FlatTable<ClassOf>& Living()
{
    static FlatTable<ClassOf>* const table = new FlatTable<ClassOf>;
    return *table;
}

void Add(const void* address, ClassOf classOf) { Living().Set(reinterpret_cast<std::uintptr_t>(address), classOf); }
void Remove(const void* address) { Living().Remove(reinterpret_cast<std::uintptr_t>(address)); }
std::size_t Count() { return Living().GetCount(); }

const NiRTTI* Find(const void* address)
{
    const ClassOf* classOf = Living().Find(reinterpret_cast<std::uintptr_t>(address));
    return classOf ? (*classOf)(address) : nullptr;
}

void ForEach(const std::function<void(const void*, const NiRTTI&)>& visit)
{
    const auto snapshot = Living().GetEntries();
    for (const auto& entry : snapshot)
        if (const void* address = reinterpret_cast<const void*>(entry.key); const NiRTTI* type = Find(address))
            visit(address, *type);
}

} // namespace LivingAddresses
