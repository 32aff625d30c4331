#pragma once

#include "geometry/VolumeShape.h"

#include <memory>
#include <vector>

// The volumes that change the effective length of lines through a set, for sensor ranges. They are shared with the
// nebulae that they belong to.
class DistanceModifierList {
public:
    void AppendNode(std::shared_ptr<const VolumeShape> modifier) // it counts once, however often it is added
    {
        RemoveNode(modifier.get());
        modifiers.push_back(std::move(modifier));
    }
    void RemoveNode(const VolumeShape* modifier)
    {
        std::erase_if(modifiers, [modifier](const auto& one) { return one.get() == modifier; });
    }

    // The straight distance and what each modifier adds to it.
    float GetModifiedDistance(const NiPoint3& from, const NiPoint3& to) const
    {
        const float distance = (to - from).Length();
        float modified = distance;
        for (const auto& modifier : modifiers)
            modified += modifier->GetModifiedDistance(distance, from, to) - distance;
        return modified;
    }

private:
    std::vector<std::shared_ptr<const VolumeShape>> modifiers;
};
