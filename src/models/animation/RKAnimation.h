#pragma once

#include "engine/animation/NiKeyframeData.h"
#include "engine/animation/NiVisController.h"
#include "engine/math/NiTransform.h"

#include <string>
#include <vector>

class NiAVObject;

// How the root of a character takes part in an animation.
enum RootMotion : std::int32_t {
    SAT_NORMAL,       // it has no keys for the root
    SAT_SPECIAL,      // the root travels, and its path begins at 0: files whose name begins with "_"
    SAT_MOVES_PELVIS, // keys for "Bip01" in any other file
};

// The keys of an animation for one node of a model.
struct RKAnimTrack {
    std::string part;                // its name
    NiPointer<NiKeyframeData> keys;  // null: only the visibility changes
    NiPointer<NiVisData> visibility; // null: it stays
    NiTransform rest;                // the node's local transform in the file
    bool isHidden = false;

    // Without keys of rotation or position, and never shown or hidden, a part is left to others.
    bool IsUsed() const { return MovesPart() || (visibility && !visibility->keys.empty()); }
    bool MovesPart() const { return keys && !(keys->rotations.empty() && keys->positions.empty()); }
};

// An animation clip: tracks by node name. It plays on any model that has such nodes.
class RKAnimation {
public:
    // From the controllers of a tree. `fileName` is empty for one that is no file's.
    RKAnimation(std::string name_, std::string fileName_, NiAVObject* tree);

    const std::string& GetName() const { return name; }
    const std::string& GetFileName() const { return fileName; }
    float GetLength() const { return length; } // seconds, up to the last key of rotation or position
    RootMotion GetRootMotion() const { return rootMotion; }
    const RKAnimTrack* FindTrack(const std::string& part) const;

private:
    void Extract(NiAVObject& part);

    std::string name, fileName;
    std::vector<RKAnimTrack> tracks; // by name
    float length = 0;
    RootMotion rootMotion = SAT_NORMAL;
};
