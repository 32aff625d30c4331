/*
 * Changes the textures, properties and geometry of a model in place, and finds a property by the
 * name of its object. The changes to a whole tree are functions handed to ForEachObject; the
 * search recurses by itself, so that it can stop at the first hit. Textures are chosen by a part
 * of their file name, and case matters.
 */
#include "models/ModelTree.h"

#include "engine/images/NiImage.h"
#include "engine/meshes/NiTriShape.h"

static bool HasInName(const NiImage* image, const char* text)
{
    // A null text matches nothing, but an empty one matches each image.
    return image && text && image->GetFileName().find(text) != std::string::npos;
}

NiMultiTextureProperty& GetOrAddMultiTexture(NiAVObject& object)
{
    auto* textures = object.GetProperty<NiMultiTextureProperty>();
    // A property that is already there is kept, with the maps in its other slots.
    if (!textures)
        object.AttachProperty(textures = new NiMultiTextureProperty);
    return *textures;
}

void ApplyGlowTextureInTree(NiAVObject* tree, const char* text)
{
    ForEachObject(tree, [text](NiAVObject& object) {
        const auto* const texture = object.GetProperty<NiTextureProperty>();
        NiImage* const image = texture ? texture->GetImage() : nullptr;
        // Null is tested before HasInName, which would reject it; here it stands for no
        // restriction.
        if (!image || (text && !HasInName(image, text)))
            return;
        GetOrAddMultiTexture(object).maps[NiMultiTextureProperty::GLOW_ALPHA] = {image};
    });
}

void RemoveGlowAlphaMapFromTree(NiAVObject* tree)
{
    ForEachObject(tree, [](NiAVObject& object) {
        // Only the slot is emptied; the property stays for its other maps.
        if (auto* const textures = object.GetProperty<NiMultiTextureProperty>())
            textures->maps[NiMultiTextureProperty::GLOW_ALPHA] = {};
    });
}

void ReplaceTextureInTree(NiAVObject* tree, NiImage* image, const char* text)
{
    // Keeps the image alive during the walk. One that nobody else holds is released at the end if
    // no texture matched.
    const NiPointer<NiImage> hold = image;
    ForEachObject(tree, [image, text](NiAVObject& object) {
        if (auto* const texture = object.GetProperty<NiTextureProperty>();
            texture && HasInName(texture->GetImage(), text))
            texture->SetImage(image);
        auto* const textures = object.GetProperty<NiMultiTextureProperty>();
        for (int slot = 0; textures && slot < NiMultiTextureProperty::FIRST_DECAL; ++slot)
            if (HasInName(textures->maps[slot].image, text))
                textures->maps[slot].image = image;
    });
}

void UniquifyGeometryInTree(NiAVObject* tree, bool force)
{
    ForEachObject(tree, [&](NiAVObject& object) {
        auto* const shape = NiDynamicCast<NiTriShape>(&object);
        const NiTriShapeData* const data = shape ? shape->GetData() : nullptr;
        // A count of 1 means that the shape alone holds the data; the plain pointer here adds
        // nothing. Of two shapes sharing data, the first gets a copy, which leaves the original to
        // the second.
        if (!data || (data->GetRefCount() < 2 && !(force && &object == tree)))
            return;
        const auto triangles = data->GetTriangles();
        shape->SetData(new NiTriShapeData(data->GetArrays(), {triangles.begin(), triangles.end()}));
    });
}

void RemovePropertyFromTree(NiAVObject* tree, int type)
{
    ForEachObject(tree, [type](NiAVObject& object) { object.DetachProperty(type); });
}

NiProperty* GetPropertyOfNamedNode(NiAVObject* tree, const char* name, int type)
{
    if (!tree || !name)
        return nullptr;
    if (tree->GetName() == name)
        return tree->GetProperty(type);
    // A named child without the property gives null, so the loop goes on to its next sibling.
    for (const auto& child : tree->GetChildren())
        if (NiProperty* const found = GetPropertyOfNamedNode(child, name, type))
            return found;
    return nullptr;
}
