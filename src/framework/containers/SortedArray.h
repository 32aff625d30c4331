#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

// A sorted array that owns its elements; equal keys keep their order of insertion. Key is the member that returns an
// element's key, a number or a string, which must not change while the element is stored:
//
//   using PlayerList = SortedArray<Player, &Player::GetNetID>;
//   using SetList = SortedArray<SetClass, &SetClass::GetName>;
template <class T, auto Key> class SortedArray {
public:
    static constexpr std::int32_t NOT_FOUND = -1;

    T& Insert(std::unique_ptr<T> element)
    {
        const auto after = std::upper_bound(elements.begin(), elements.end(), KeyOf(element),
                                            [](const auto& key, const auto& other) { return key < KeyOf(other); });
        return **elements.insert(after, std::move(element));
    }

    // With several equal keys, the first to arrive.
    template <class K> std::int32_t Find(const K& key) const
    {
        const auto at = std::lower_bound(elements.begin(), elements.end(), key,
                                         [](const auto& element, const K& wanted) { return KeyOf(element) < wanted; });
        return at != elements.end() && KeyOf(*at) == key ? static_cast<std::int32_t>(at - elements.begin()) : NOT_FOUND;
    }
    template <class K> T* FindEntry(const K& key) const { return At(Find(key)); }

    // Takes an element out and hands it over; null for an index or key that is not there.
    std::unique_ptr<T> RemoveAt(std::int32_t index)
    {
        if (!At(index))
            return nullptr;
        std::unique_ptr<T> element = std::move(elements[static_cast<std::size_t>(index)]);
        elements.erase(elements.begin() + index);
        return element;
    }
    template <class K> std::unique_ptr<T> Remove(const K& key) { return RemoveAt(Find(key)); }

    void DeleteAll() // the last one first
    {
        while (!elements.empty())
            RemoveAt(GetCount() - 1);
    }

    std::int32_t GetCount() const { return static_cast<std::int32_t>(elements.size()); }
    T* At(std::int32_t index) const
    {
        return index >= 0 && index < GetCount() ? elements[static_cast<std::size_t>(index)].get() : nullptr;
    }

private:
    // A text is compared by its bytes, not by where it lies.
    static decltype(auto) KeyOf(const std::unique_ptr<T>& element)
    {
        if constexpr (std::is_same_v<std::invoke_result_t<decltype(Key), T&>, const char*>)
            return std::string_view(std::invoke(Key, *element));
        else
            return std::invoke(Key, *element);
    }

    std::vector<std::unique_ptr<T>> elements;
};
