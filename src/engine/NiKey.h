#pragma once

#include "engine/NiPoint3.h"
#include "engine/NiQuaternion.h"

#include <cstddef>
#include <span>

// One value at one time of a track. Between two keys the value runs linearly, a rotation along the shorter arc.
template <class T>
struct NiKey {
    float time = 0;
    T value{};

    friend bool operator==(const NiKey&, const NiKey&) = default;
};
using NiFloatKey = NiKey<float>;
using NiPosKey = NiKey<NiPoint3>;
using NiRotKey = NiKey<NiQuaternion>;
using NiVisKey = NiKey<bool>; // true = visible; holds until the next key

inline float NiInterpolate(float t, float a, float b) { return a + (b - a) * t; }
inline NiPoint3 NiInterpolate(float t, const NiPoint3& a, const NiPoint3& b) { return a + (b - a) * t; }
inline NiQuaternion NiInterpolate(float t, const NiQuaternion& a, const NiQuaternion& b) { return NiQuaternion::Slerp(t, a, b); }
inline bool NiInterpolate(float, bool a, bool) { return a; }

// The value of a track at a time: before the first key that of the first, after the last that of the last. The track has
// at least one key, in rising order. `hint` remembers where the time was found; any value will do.
template <class T>
T NiValueAt(std::span<const NiKey<T>> keys, float time, std::size_t& hint)
{
    if (!(time > keys.front().time))
        return keys.front().value;
    if (!(time < keys.back().time))
        return keys.back().value;
    if (hint >= keys.size() || keys[hint].time > time)
        hint = 0;
    while (keys[hint + 1].time <= time)
        ++hint;
    const NiKey<T>&a = keys[hint], &b = keys[hint + 1];
    return NiInterpolate((time - a.time) / (b.time - a.time), a.value, b.value);
}
