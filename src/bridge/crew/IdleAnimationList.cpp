/*
 * Draws an idle animation with a chance proportional to its weight. Each entry stores the running
 * total up to itself, so the last one holds the sum.
 */
#include "bridge/crew/IdleAnimationList.h"

#include "framework/objects/Record.h"
#include "platform/Random.h"

#include <algorithm>

void IdleAnimationList::Add(std::string function, std::int32_t weight, bool onlyWhenActive)
{
    const auto total = std::clamp<std::int64_t>(std::int64_t{GetTotalWeight()} + weight, INT32_MIN, INT32_MAX);
    entries.push_back({std::move(function), onlyWhenActive, static_cast<std::int32_t>(total)});
}

const IdleAnimationList::Entry* IdleAnimationList::Draw() const
{
    if (GetTotalWeight() < 1)
        return nullptr;
    const std::int32_t drawn = Random::Below(static_cast<std::uint32_t>(GetTotalWeight()));
    // Weights 2, 3 and 5 are stored as 2, 5 and 10: a drawn 1 gives the first entry, 2 to 4 the
    // second, 5 to 9 the third. An entry of weight 0 is never drawn.
    return &*std::ranges::find_if(entries, [drawn](const Entry& entry) { return entry.cumulativeWeight > drawn; });
}

void IdleAnimationList::Fields(Record& record)
{
    const auto entryFields = [&record](Entry& entry) {
        record.Text(entry.function);
        record.Values(entry.onlyWhenActive, entry.cumulativeWeight);
    };
    record.List(entries, entryFields, 9);
}
