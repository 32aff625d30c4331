/*
 * Collects the parts of a phoneme and keeps its duration at or above the latest start. Copying and
 * loading rebuild the parts one by one, and the duration with them.
 */
#include "framework/faces/RKPhoneme.h"

#include "framework/objects/Record.h"

#include <algorithm>

void RKPhoneme::AddPart(const char* target, const char* value, float start, float partDuration)
{
    if (!target || !value)
        return;
    parts.push_back({target, value, start, partDuration});
    // Only the start counts, not the part's own duration: a part at 0.3 lasting 0.2 raises it to
    // 0.3.
    duration = std::max(duration, start);
}

RKPhoneme RKPhoneme::Clone() const
{
    RKPhoneme clone;
    for (const Part& part : parts)
        clone.AddPart(part.target.c_str(), part.value.c_str(), part.start, part.duration);
    return clone;
}

void RKPhoneme::Fields(Record& record)
{
    if (record.IsLoading())
        *this = {};
    // A flag precedes each part and a false one ends the list, so no count is stored.
    for (std::size_t i = 0; record.Flag(i < parts.size()); ++i) {
        if (record.IsLoading())
            parts.emplace_back();
        Part& part = parts[i];
        std::optional<std::string> target = part.target, value = part.value;
        record.TextOrNull(target);
        record.TextOrNull(value);
        record.Values(part.start, part.duration);
        part.target = target.value_or("");
        part.value = value.value_or("");
        duration = std::max(duration, part.start);
    }
}
