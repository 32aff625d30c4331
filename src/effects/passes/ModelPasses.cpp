/*
 * Attaches the extra drawing passes to a model, and sets or removes the marks that give its meshes
 * a halo.
 */
#include "effects/passes/ModelPasses.h"

#include "effects/passes/GlowAccumulator.h"
#include "effects/passes/MotionBlurPass.h"
#include "effects/passes/SpecularPass.h"
#include "engine/images/NiImage.h"
#include "models/ModelTree.h"

void AttachPassNodes(NiNode& model)
{
    // The passes draw this child's subtree again. The blur node is attached beside it, not below
    // it, so it does not collect itself.
    NiAVObject* const source = model.GetChildAt(0);
    if (!source)
        return;
    SpecularPass::Attach(*source, 1);
    model.AttachChild(new MotionBlurPass(source));
}

void MarkGlowingShapes(NiNode& model, std::string_view text, NiImage& glowImage)
{
    ForEachObject(&model, [&](NiAVObject& object) {
        const auto* const texture = object.GetProperty<NiTextureProperty>();
        const NiImage* const image = texture ? texture->GetImage() : nullptr;
        if (image && object.IsKindOf(NiTriShape::ms_RTTI) && image->GetFileName().find(text) != std::string::npos)
            GlowPass::Include(object, GlowObjectAccumulator::MakeGlowProperties(&glowImage));
    });
}

void UnmarkGlowingShapes(NiAVObject* model)
{
    ForEachObject(model, [](NiAVObject& object) {
        // A mesh gains a further mark with each matching MarkGlowingShapes call, so one removal
        // may not do. GlowPass marks set elsewhere go too.
        while (GlowPass* const mark = object.FindExtraData<GlowPass>())
            object.RemoveExtraData(mark);
    });
}
