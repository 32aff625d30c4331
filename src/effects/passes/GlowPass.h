#pragma once

#include "engine/objects/NiExtraData.h"
#include "engine/scene/NiAVObject.h"

// Marks how a shape is drawn into the glow image. A shape without a mark is drawn black and hides the glow behind it.
// Clones of a shape share its mark.
class GlowPass : public NiExtraData {
    NI_CLASS(GlowPass, NiExtraData)

    using Properties = std::vector<NiPointer<NiProperty>>;

    // The shape glows as it looks, except that these properties replace its own.
    static void Include(NiAVObject& shape, Properties replacements = {})
    {
        shape.AddExtraData(new GlowPass(false, std::move(replacements)));
    }
    // The shape neither glows nor hides any glow.
    static void Exclude(NiAVObject& shape) { shape.AddExtraData(new GlowPass(true, {})); }

    const bool skip;
    const Properties properties;

private:
    GlowPass(bool skip_, Properties properties_) : skip(skip_), properties(std::move(properties_)) {}
};
