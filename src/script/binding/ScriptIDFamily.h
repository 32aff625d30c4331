#pragma once

#include "engine/objects/NiRTTI.h"

#include <cstdint>

// A class hierarchy outside RKObject whose objects have IDs of their own; the AI nodes are the only one. The objects
// must enter themselves in LivingAddresses, and `root` must be their first base.
//
// A shadow of such an object remembers the ID, so it notices when another object has taken over the address. A saved
// game stores the ID and links the shadow again after the load. A shadow whose object is gone is saved as an empty one.
struct ScriptIDFamily {
    const NiRTTI* root;
    const char* stateKey; // the item of a pickled shadow's dictionary that holds the ID
    std::int32_t (*getID)(const void* object);
    void* (*find)(std::int32_t id); // null if there is no such object
};

// Call it before the interpreter starts. The description must outlive the interpreter.
void SetIDFamily(const ScriptIDFamily& family);
// Returns null for a class that belongs to no such family.
const ScriptIDFamily* FindIDFamily(const NiRTTI& type);
