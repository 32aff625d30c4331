#pragma once

#include "engine/objects/NiRTTI.h"

#include <cstdint>

// What flies an object: the root of a tree of behaviour.
class ArtificialIntelligence {
public:
    static constexpr NiRTTI ms_RTTI{"ArtificialIntelligence"};
    virtual ~ArtificialIntelligence() = default;

    virtual std::int32_t GetID() const = 0;      // of its own kind, no object's
    virtual std::int32_t GetOwnerID() const = 0; // the object that it flies
    virtual void SetOwnerID(std::int32_t id) = 0;
};
