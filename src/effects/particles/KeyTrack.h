#pragma once

#include "engine/animation/NiKey.h"
#include "engine/math/NiColor.h"

#include <algorithm>

inline NiColor NiInterpolate(float t, const NiColor& a, const NiColor& b) { return a * (1 - t) + b * t; }

// An editable animation track. Its keys are sorted by time, and no two have the same.
template <class T> class KeyTrack {
public:
    bool IsEmpty() const { return keys.empty(); }

    // Replaces a key of exactly that time.
    void Add(float time, const T& value)
    {
        const auto next = std::ranges::lower_bound(keys, time, {}, &NiKey<T>::time);
        if (next != keys.end() && next->time == time)
            next->value = value;
        else
            keys.insert(next, {time, value});
    }
    void Remove(float time)
    {
        std::erase_if(keys, [time](const NiKey<T>& key) { return key.time == time; });
    }
    void Clear() { keys.clear(); }

    // Linear between keys, and constant before the first and after the last. An empty track leaves the value alone.
    void Sample(float time, T& value) const
    {
        if (std::size_t hint = 0; !keys.empty())
            value = NiValueAt(keys, time, hint);
    }

private:
    std::vector<NiKey<T>> keys;
};
