/*
 * Keeps the texts in two pools of zero-terminated strings and finds them through pairs of offsets,
 * sorted by source text for a binary search. Adding puts the texts at the ends of the pools and
 * moves only pairs, so older offsets stay right. Loading restores pools and pairs in the order in
 * which saving wrote them.
 */
#include "framework/texts/RKStringToStringMap.h"

#include "framework/streams/RKFileStream.h"

#include <algorithm>
#include <cstring>

void RKStringToStringMap::AddMapping(const char* source, const char* destination)
{
    // Strictly greater, so a repeated source goes behind its equals.
    const auto after = [&](Pair pair) { return std::strcmp(SourceOf(pair), source) > 0; };
    // Must come before the appends: the present sizes are where the new texts will begin. After
    // "ab" as the first source, the next one begins at 3.
    const Pair pair{static_cast<std::int32_t>(sources.size()), static_cast<std::int32_t>(destinations.size())};
    pairs.insert(std::ranges::find_if(pairs, after), pair);
    sources.append(source, std::strlen(source) + 1);
    destinations.append(destination, std::strlen(destination) + 1);
}

const char* RKStringToStringMap::GetDest(const char* source) const
{
    for (std::size_t low = 0, high = pairs.size(); low < high;) {
        // The candidates are from `low` up to, but without, `high`; of four pairs, number 1 is
        // tried first.
        const std::size_t middle = (low + high - 1) / 2;
        const int order = std::strcmp(SourceOf(pairs[middle]), source);
        if (order == 0)
            return &destinations[static_cast<std::size_t>(pairs[middle].destination)];
        if (order < 0)
            low = middle + 1;
        else
            high = middle;
    }
    return nullptr;
}

bool RKStringToStringMap::SaveToStream(RKFileStream& stream) const
{
    for (const std::string* pool : {&sources, &destinations}) {
        stream.WriteLong(static_cast<std::int32_t>(pool->size()));
        stream.Write(pool->data(), static_cast<std::int32_t>(pool->size()));
    }
    stream.WriteLong(static_cast<std::int32_t>(pairs.size()));
    for (const Pair& pair : pairs) {
        stream.WriteLong(pair.source);
        stream.WriteLong(pair.destination);
    }
    return stream.GetError() == 0;
}

bool RKStringToStringMap::LoadFromStream(RKFileStream& stream)
{
    DeleteMappings();
    for (std::string* pool : {&sources, &destinations}) {
        pool->resize(static_cast<std::size_t>(stream.ReadCount(1)));
        stream.Read(pool->data(), static_cast<std::int32_t>(pool->size()));
    }
    pairs.resize(static_cast<std::size_t>(stream.ReadCount(2 * sizeof(std::int32_t))));
    for (Pair& pair : pairs) {
        pair.source = stream.ReadLong();
        pair.destination = stream.ReadLong();
    }

    // As an unsigned number, a negative offset is larger than any pool, so one comparison checks
    // both ends.
    const auto isInside = [&](Pair pair) {
        return static_cast<std::uint32_t>(pair.source) < sources.size() &&
               static_cast<std::uint32_t>(pair.destination) < destinations.size();
    };
    if (!std::ranges::all_of(pairs, isInside))
        stream.Refuse();
    // A failed read also ends here, so no half-loaded map remains.
    if (stream.GetError() != 0)
        DeleteMappings();
    return stream.GetError() == 0;
}
