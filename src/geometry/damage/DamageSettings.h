#pragma once

#include "engine/images/NiImage.h"

#include <vector>

// How one level of a model shows damage. Lengths are in the units of the model file.
struct DamageSettings {
    float subdivisionLength = 1; // a damaged triangle more than twice as long is cut into a grid of smaller ones

    // Values of the damage field. Soot darkens the skin up to the inner threshold, a rim burns from there to the outer
    // one, and beyond that is the hole.
    float innerThreshold = 0.5f, outerThreshold = 0.8f;
    // The crater begins under the sooty skin, so that it is never seen to end.
    float GetVoxelDamageThreshold() const { return 0.75f * innerThreshold; }

    NiPointer<NiImage> rimTexture = {};
    NiPointer<NiImage> deepTexture = {};                // fills the holes of flat damage
    std::vector<NiPointer<NiImage>> innerTextures = {}; // line open holes; more than one are an animation
};

// The graphics options that a hull is made with.
struct DamageSwitches {
    bool damageGeometry = false;       // the skin shows damage
    bool volumeDamageGeometry = false; // holes are open and lined. Else damage is flat: holes are only painted on
    bool breakableComponents = false;  // the hull can fall apart
};
