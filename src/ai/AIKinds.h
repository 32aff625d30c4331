#pragma once

#include "ai/ArtificialIntelligence.h"

#include <string_view>

// A kind of node that can be created by number or by the name of a script class.
struct AIKind {
    AIType type;
    ArtificialIntelligence* (*create)(PhysicsObjectClass* owner, const char* name);
    // For a built-in preprocessor, the script class that it replaces. See PreprocessingAI::Optimize.
    std::string_view replacedClass = {};
};

namespace AIKinds {

// Both return null if there is no such kind.
const AIKind* Find(AIType type);
const AIKind* FindReplacement(std::string_view scriptClass);

} // namespace AIKinds
