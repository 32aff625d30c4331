/*
 * Hangs a highlight property on a model, and later changes the strength of the highlight
 * properties found in its tree.
 */
#include "effects/passes/SpecularPass.h"

#include "engine/scene/NiProperty.h"
#include "models/ModelTree.h"

void SpecularPass::Attach(NiAVObject& source, float ks) { source.AttachProperty(new NiHighlightProperty(ks)); }

void SpecularPass::SetKsInTree(NiAVObject& tree, float ks)
{
    ForEachObject(&tree, [ks](NiAVObject& object) {
        if (auto* const highlight = object.GetProperty<NiHighlightProperty>())
            highlight->strength = ks;
    });
}
