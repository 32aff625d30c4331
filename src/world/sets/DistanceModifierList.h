#pragma once

#include "engine/math/NiPoint3.h"

#include <memory>
#include <vector>

// Changes the effective length of lines through part of a set, for sensor ranges.
class DistanceModifier {
public:
    virtual ~DistanceModifier() = default;
    virtual float GetDistance(float distance, const NiPoint3& from, const NiPoint3& to) const = 0;
};

class DistanceModifierList {
public:
    void AppendNode(std::unique_ptr<DistanceModifier> modifier) { modifiers.push_back(std::move(modifier)); }
    void RemoveNode(const DistanceModifier* modifier)
    {
        std::erase_if(modifiers, [modifier](const auto& one) { return one.get() == modifier; });
    }

    // The straight distance and what each modifier adds to it.
    float GetModifiedDistance(const NiPoint3& from, const NiPoint3& to) const
    {
        const float distance = (to - from).Length();
        float modified = distance;
        for (const auto& modifier : modifiers)
            modified += modifier->GetDistance(distance, from, to) - distance;
        return modified;
    }

private:
    std::vector<std::unique_ptr<DistanceModifier>> modifiers;
};
