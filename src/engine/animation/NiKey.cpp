/*
 * Passes a track through a stream, the kind of keys first, and checks that the times never fall.
 */
#include "engine/animation/NiKey.h"

#include "engine/objects/NiStream.h"

template <class T> void NiKeyFields(NiStream& stream, std::vector<NiKey<T>>& keys)
{
    std::uint8_t type = LINEAR_KEYS;
    stream.Range(type, LINEAR_KEYS, LINEAR_KEYS);
    // The lowest finite float, so that any finite first time passes.
    float last = -3.4028235e38f;
    stream.List(keys, [&](NiKey<T>& key) {
        stream.Values(key.time, key.value);
        // Equal times pass: `NiValueAt` steps beyond them, so it never divides by their zero
        // distance. NaN fails.
        stream.Check(key.time >= last, "keys out of order");
        last = key.time;
    });
}

// The template's body is visible only in this file, so a new key type needs its line here to link.
template void NiKeyFields(NiStream&, std::vector<NiFloatKey>&);
template void NiKeyFields(NiStream&, std::vector<NiPosKey>&);
template void NiKeyFields(NiStream&, std::vector<NiRotKey>&);
template void NiKeyFields(NiStream&, std::vector<NiVisKey>&);
