#pragma once

#include "engine/objects/NiRTTI.h"

#include <cstdint>
#include <string>
#include <vector>

class RKFileStream;

// A compact string-to-string map: built once, then read many times. Crew members use it to map names to animations.
class RKStringToStringMap {
public:
    static constexpr NiRTTI ms_RTTI{"RKStringToStringMap"};
    // A source that is there already is not replaced; which of the two is found then depends on the others.
    void AddMapping(const char* source, const char* destination);
    // Null when there is none. The text lies in the map and stays until the next change.
    const char* GetDest(const char* source) const;
    void DeleteMappings() { *this = {}; }

    bool SaveToStream(RKFileStream& stream) const;
    bool LoadFromStream(RKFileStream& stream); // false, and an empty map, when the data is damaged

private:
    struct Pair {
        std::int32_t source, destination; // where the texts begin in the pools
    };

    const char* SourceOf(Pair pair) const { return sources.c_str() + pair.source; }

    // All texts, each with its zero, in the order in which they were added.
    std::string sources, destinations;
    std::vector<Pair> pairs; // by rising source text
};
