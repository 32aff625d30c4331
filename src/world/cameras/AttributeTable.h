#pragma once

#include "framework/objects/Record.h"

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// The name of a camera mode attribute, with its hash. String literals convert implicitly and are hashed at compile
// time, so `GetAttrFloat("Distance")` is cheap enough for every frame. It does not own its text.
struct AttributeName {
    template <std::size_t N>
    consteval AttributeName(const char (&literal)[N]) : AttributeName(std::string_view(literal, N - 1))
    {}
    constexpr explicit AttributeName(std::string_view text_) : text(text_)
    {
        for (const char c : text)
            hash = hash * 33 + static_cast<unsigned char>(c);
    }
    constexpr bool operator==(const AttributeName&) const = default;

    std::uint32_t hash = 0;
    std::string_view text;
};

// A few values by name, in the order in which they were first set.
template <class T> class AttributeTable {
public:
    struct Entry {
        std::uint32_t hash = 0;
        T value{};
        std::string name;
    };

    const T* Find(AttributeName name) const
    {
        for (const Entry& entry : entries)
            if (entry.hash == name.hash && entry.name == name.text)
                return &entry.value;
        return nullptr;
    }
    T Get(AttributeName name, const T& fallback = {}) const
    {
        const T* value = Find(name);
        return value ? *value : fallback;
    }
    void Set(AttributeName name, const T& value)
    {
        if (const T* old = Find(name))
            const_cast<T&>(*old) = value;
        else
            entries.push_back({name.hash, value, std::string(name.text)});
    }

    const std::vector<Entry>& GetEntries() const { return entries; }
    std::int32_t CountValue(const T& value) const
    {
        return static_cast<std::int32_t>(std::ranges::count(entries, value, &Entry::value));
    }

    void Fields(Record& record)
    {
        const auto entryFields = [&record](Entry& entry) {
            std::optional<std::string> name = entry.name;
            record.TextOrNull(name);
            record.Values(entry.value);
            entry.name = name.value_or("");
            entry.hash = AttributeName(entry.name).hash;
        };
        record.List(entries, entryFields, 4 + sizeof(T));
    }

private:
    std::vector<Entry> entries;
};
