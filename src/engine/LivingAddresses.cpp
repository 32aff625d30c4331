#include "engine/LivingAddresses.h"

#include <bit>
#include <cstdint>
#include <vector>

namespace LivingAddresses {
namespace {

struct Entry {
    std::uintptr_t address = 0;
    ClassOf classOf = nullptr;
};

// One flat table, at most half full, with entries as near their own slot as possible: objects are made and destroyed
// by the thousand, and a chain of nodes would cost more than the objects.
class Table {
public:
    void Add(std::uintptr_t address, ClassOf classOf)
    {
        if ((count + 1) * 2 > entries.size())
            Grow();
        std::size_t i = Slot(address);
        while (entries[i].address && entries[i].address != address)
            i = Next(i);
        count += entries[i].address == 0;
        entries[i] = {address, classOf};
    }

    void Remove(std::uintptr_t address)
    {
        std::size_t hole = IndexOf(address);
        if (hole == NONE)
            return;
        --count;
        // Pull back what was pushed past the hole, so that no search ends too early.
        for (std::size_t i = Next(hole); entries[i].address; i = Next(i)) {
            const std::size_t wish = Slot(entries[i].address);
            const bool mayStay = hole < i ? (wish > hole && wish <= i) : (wish > hole || wish <= i);
            if (mayStay)
                continue;
            entries[hole] = entries[i];
            hole = i;
        }
        entries[hole] = {};
    }

    const Entry* Find(std::uintptr_t address) const
    {
        const std::size_t i = IndexOf(address);
        return i == NONE ? nullptr : &entries[i];
    }

    std::size_t count = 0;
    std::vector<Entry> entries;

private:
    static constexpr std::size_t NONE = ~std::size_t{0};

    std::size_t Slot(std::uintptr_t address) const
    {
        return static_cast<std::size_t>((address * 0x9E3779B97F4A7C15u) >> shift);
    }
    std::size_t Next(std::size_t i) const { return (i + 1) & (entries.size() - 1); }
    std::size_t IndexOf(std::uintptr_t address) const
    {
        if (entries.empty() || !address)
            return NONE;
        for (std::size_t i = Slot(address); entries[i].address; i = Next(i))
            if (entries[i].address == address)
                return i;
        return NONE;
    }
    void Grow()
    {
        std::vector<Entry> old = std::move(entries);
        entries.assign(old.empty() ? 1024 : old.size() * 2, Entry{});
        shift = 64 - std::countr_zero(entries.size());
        count = 0;
        for (const Entry& entry : old)
            if (entry.address)
                Add(entry.address, entry.classOf);
    }

    int shift = 64;
};

// Never destroyed: static objects of other files may die after this one would.
Table& LivingTable()
{
    static Table* const table = new Table;
    return *table;
}

} // namespace

void Add(const void* address, ClassOf classOf)
{
    LivingTable().Add(reinterpret_cast<std::uintptr_t>(address), classOf);
}

void Remove(const void* address) { LivingTable().Remove(reinterpret_cast<std::uintptr_t>(address)); }

const NiRTTI* Find(const void* address)
{
    const Entry* entry = LivingTable().Find(reinterpret_cast<std::uintptr_t>(address));
    return entry ? entry->classOf(address) : nullptr;
}

std::size_t Count() { return LivingTable().count; }

void ForEach(const std::function<void(const void*, const NiRTTI&)>& visit)
{
    const std::vector<Entry> snapshot = LivingTable().entries;
    for (const Entry& entry : snapshot)
        if (entry.address)
            if (const void* address = reinterpret_cast<const void*>(entry.address); const NiRTTI* type = Find(address))
                visit(address, *type);
}

} // namespace LivingAddresses
