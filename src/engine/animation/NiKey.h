#pragma once

#include "engine/math/NiPoint3.h"
#include "engine/math/NiQuaternion.h"

#include <cstddef>
#include <cstdint>
#include <vector>

class NiStream;

// A keyframe: one value at one time. Values are interpolated linearly between keys, rotations along the shorter arc.
template <class T> struct NiKey {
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
inline NiQuaternion NiInterpolate(float t, const NiQuaternion& a, const NiQuaternion& b)
{
    return NiQuaternion::Slerp(t, a, b);
}
inline bool NiInterpolate(float, bool a, bool) { return a; }

// Samples a track, clamped to its first and last key. The track has at least one key, in rising order. `hint` caches
// the key that was found last; any value will do.
template <class T> T NiValueAt(const std::vector<NiKey<T>>& keys, float time, std::size_t& hint)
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

// From the earliest first key to the latest last key of some tracks; 0 and 0 when there is none.
struct NiKeyTimes {
    float low = 0, high = 0;
};
template <class... T> NiKeyTimes NiTimesOf(const std::vector<NiKey<T>>&... tracks)
{
    NiKeyTimes times;
    bool any = false;
    const auto add = [&](const auto& keys) {
        if (keys.empty())
            return;
        times.low = any ? std::fmin(times.low, keys.front().time) : keys.front().time;
        times.high = any ? std::fmax(times.high, keys.back().time) : keys.back().time;
        any = true;
    };
    (add(tracks), ...);
    return times;
}

// A track in a model file: its kind of keys, then the keys in rising order.
inline constexpr std::uint8_t LINEAR_KEYS = 1;
template <class T> void NiKeyFields(NiStream& stream, std::vector<NiKey<T>>& keys);
