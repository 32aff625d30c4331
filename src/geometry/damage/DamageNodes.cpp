#include "geometry/damage/DamageNodes.h"

#include "engine/animation/NiFlipController.h"
#include "geometry/OBBTree.h"

static NiPointer<NiTextureProperty> MakeFlipbookTexture(const std::vector<NiPointer<NiImage>>& images)
{
    constexpr float secondsPerImage = 0.2f;

    const NiPointer<NiTextureProperty> texture = new NiTextureProperty(images.empty() ? nullptr : images[0].Get());
    if (images.size() > 1) {
        const NiPointer<NiFlipController> flipbook = new NiFlipController;
        flipbook->SetImages(images, secondsPerImage);
        flipbook->SetTarget(texture);
        flipbook->Start();
    }
    return texture;
}

// What burns shines by itself.
static void MakeUnlit(NiNode& node, NiTextureProperty* texture)
{
    auto* const material = new NiMaterialProperty;
    material->emissive = NiColor::WHITE;
    node.AttachProperty(material);
    node.AttachProperty(texture);
    node.AttachProperty(
        new NiVertexColorProperty(NiVertexColorProperty::SOURCE_IGNORE, NiVertexColorProperty::LIGHTING_E));
    node.AttachProperty(
        new NiTextureModeProperty(NiTextureModeProperty::WRAP_S_WRAP_T, NiTextureModeProperty::FILTER_TRILERP));
}

// The properties are shared, so whatever later changes the original's textures changes both. The vertex colours are
// soot.
static void TakeLookFrom(const NiTriShape& original, NiTriShape& shape)
{
    for (const NiPointer<NiProperty>& property : original.GetProperties())
        shape.AttachProperty(property);
    shape.AttachProperty(new NiVertexColorProperty(NiVertexColorProperty::SOURCE_AMB_DIFF));
    for (const NiPointer<NiExtraData>& extra : original.GetExtraData())
        if (!extra->IsKindOf(OBBRoot::ms_RTTI))
            shape.AddExtraData(extra);
}

void DamageNodes::CreateNodes()
{
    for (int layer = 0; layer < LAYERS; ++layer) {
        nodes[layer] = new NiNode;
        nodes[layer]->SetName(NAMES[layer]);
        root->AttachChild(nodes[layer]);
    }
    MakeUnlit(*nodes[INNER], MakeFlipbookTexture(settings.innerTextures));
    MakeUnlit(*nodes[DEEP], new NiTextureProperty(settings.deepTexture));
    MakeUnlit(*nodes[RIM], new NiTextureProperty(settings.rimTexture));
    if (isFlat || !settings.rimTexture)
        return;
    auto* const ragged = new NiAlphaProperty(NiAlphaProperty::ALPHA_SRCALPHA, NiAlphaProperty::ALPHA_INVSRCALPHA);
    ragged->SetNoSorting(true);
    nodes[RIM]->AttachProperty(ragged);
}

void DamageNodes::Show(NiPointer<NiTriShape>& shape, Layer layer, NiTriShapeData* data, const NiTriShape* original)
{
    if (!data) {
        if (shape)
            nodes[layer]->DetachChild(shape);
        shape = nullptr;
    } else if (shape) {
        shape->SetData(data);
    } else {
        if (!nodes[layer])
            CreateNodes();
        shape = new NiTriShape(data);
        if (original)
            TakeLookFrom(*original, *shape);
        nodes[layer]->AttachChild(shape, true);
        shape->UpdateProperties();
        root->Update(0);
    }
}
