#pragma once

#include <bit>
#include <cstddef>
#include <cstdint>
#include <vector>

// An open-addressing hash table from integers or addresses to small values, at most half full. Objects are created and
// destroyed by the thousand, and node-based chaining would cost more than they do. Key 0 cannot be stored. The order is
// arbitrary: never let it reach a file, a script or the network.
template <class Value> class FlatTable {
public:
    struct Entry {
        std::uintptr_t key = 0;
        Value value{};
    };

    // Inserts or replaces.
    void Set(std::uintptr_t key, Value value)
    {
        if ((count + 1) * 2 > entries.size())
            Grow();
        std::size_t i = Slot(key);
        while (entries[i].key && entries[i].key != key)
            i = Next(i);
        count += entries[i].key == 0;
        entries[i] = {key, value};
    }

    // Null if the key is absent. Valid until the table changes.
    const Value* Find(std::uintptr_t key) const
    {
        const std::size_t i = IndexOf(key);
        return i == NONE ? nullptr : &entries[i].value;
    }

    // Prefetches the slot of a key that will be looked up soon.
    void Prefetch(std::uintptr_t key) const
    {
        if (!entries.empty())
            __builtin_prefetch(&entries[Slot(key)]);
    }

    void Remove(std::uintptr_t key)
    {
        if (const std::size_t i = IndexOf(key); i != NONE)
            RemoveAt(i);
    }

    // Does nothing when another value has replaced this one.
    void Remove(std::uintptr_t key, const Value& value)
    {
        if (const std::size_t i = IndexOf(key); i != NONE && entries[i].value == value)
            RemoveAt(i);
    }

    void Clear()
    {
        entries.assign(entries.size(), Entry{});
        count = 0;
    }

    std::size_t GetCount() const { return count; }
    const std::vector<Entry>& GetEntries() const { return entries; } // empty slots have key 0

private:
    static constexpr std::size_t NONE = ~std::size_t{0};

    // Fibonacci hashing: neighbouring keys, the usual case, end up far apart.
    std::size_t Slot(std::uintptr_t key) const
    {
        return static_cast<std::size_t>((key * 0x9E3779B97F4A7C15u) >> shift);
    }
    std::size_t Next(std::size_t i) const { return (i + 1) & (entries.size() - 1); }

    void RemoveAt(std::size_t hole)
    {
        --count;
        // Backward-shift deletion: move entries into the hole, so that no probe ends too early.
        for (std::size_t i = Next(hole); entries[i].key; i = Next(i)) {
            const std::size_t home = Slot(entries[i].key);
            const bool mayStay = hole < i ? (home > hole && home <= i) : (home > hole || home <= i);
            if (mayStay)
                continue;
            entries[hole] = entries[i];
            hole = i;
        }
        entries[hole] = {};
    }

    std::size_t IndexOf(std::uintptr_t key) const
    {
        if (entries.empty() || !key)
            return NONE;
        for (std::size_t i = Slot(key); entries[i].key; i = Next(i))
            if (entries[i].key == key)
                return i;
        return NONE;
    }

    void Grow()
    {
        const std::vector<Entry> old = std::move(entries);
        entries.assign(old.empty() ? 64 : old.size() * 2, Entry{});
        shift = 64 - std::countr_zero(entries.size());
        count = 0;
        for (const Entry& entry : old)
            if (entry.key)
                Set(entry.key, entry.value);
    }

    std::vector<Entry> entries;
    std::size_t count = 0;
    int shift = 64;
};
