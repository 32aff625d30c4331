#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <forward_list>
#include <string>
#include <string_view>
#include <utility>

// A chained hash map with a defined iteration order, for cases where that order shows in a file or decides a tie:
// buckets from first to last, each from its newest entry to its oldest. Values never move, so pointers to them stay
// valid; setting a key again keeps its position.
template <class Key, class Value, std::size_t BUCKETS = 37> class HashMap {
    using Entry = std::pair<const Key, Value>;
    using Bucket = std::forward_list<Entry>;

public:
    template <class K> Value* Find(const K& key)
    {
        for (Entry& entry : buckets[BucketOf(key)])
            if (entry.first == key)
                return &entry.second;
        return nullptr;
    }
    template <class K> const Value* Find(const K& key) const { return const_cast<HashMap*>(this)->Find(key); }

    // The value of a key, made when there is none.
    template <class K> Value& operator[](const K& key)
    {
        if (Value* value = Find(key))
            return *value;
        ++count;
        return buckets[BucketOf(key)].emplace_front(Key(key), Value()).second;
    }

    template <class K> bool Remove(const K& key)
    {
        const auto isIt = [&](const Entry& entry) { return entry.first == key; };
        const bool removed = buckets[BucketOf(key)].remove_if(isIt) > 0;
        count -= removed;
        return removed;
    }

    std::size_t GetCount() const { return count; }
    void Clear() { *this = {}; }

    template <class Map, class Item> class Walk {
    public:
        explicit Walk(Map* map_) : map(map_) { NextBucket(); }
        Item& operator*() const { return *entry; }
        Walk& operator++()
        {
            if (++entry == map->buckets[bucket - 1].end())
                NextBucket();
            return *this;
        }
        bool operator==(std::nullptr_t) const { return !map; }

    private:
        void NextBucket()
        {
            while (bucket < BUCKETS && map->buckets[bucket].empty())
                ++bucket;
            if (bucket == BUCKETS)
                map = nullptr;
            else
                entry = map->buckets[bucket++].begin();
        }
        Map* map;
        std::size_t bucket = 0; // the one after the entry's
        decltype(std::declval<Map&>().buckets[0].begin()) entry;
    };
    auto begin() { return Walk<HashMap, Entry>(this); }
    auto begin() const { return Walk<const HashMap, const Entry>(this); }
    std::nullptr_t end() const { return nullptr; }

private:
    static std::size_t BucketOf(std::int32_t key) { return static_cast<std::uint32_t>(key) % BUCKETS; }
    static std::size_t BucketOf(std::string_view key)
    {
        std::uint32_t hash = 0;
        for (const char c : key)
            hash = hash * 33 + static_cast<std::uint32_t>(static_cast<std::int8_t>(c));
        return hash % BUCKETS;
    }

    std::array<Bucket, BUCKETS> buckets;
    std::size_t count = 0;
};
