/*
 * Rebuilds a model as one flat node, with as few shapes as a simple grouping by base texture
 * gives. The textured shapes are collected, their transforms are worked into their vertices, and
 * each group of several shapes is joined into a new one, while a shape that is alone in its group
 * is moved over itself. The model is changed on the way and then goes back to its parent, so it is
 * no longer fit for use as it was before.
 */
#include "geometry/MergeModelShapes.h"

#include "engine/images/NiImage.h"
#include "engine/meshes/NiTriShape.h"
#include "models/ModelTree.h"

#include <algorithm>

namespace {

using Shapes = std::vector<NiPointer<NiTriShape>>;

} // namespace

// Two images loaded from the same file count as equal. If either has no file name, only the same
// image object does, or none on both sides. Both shapes need a texture property, which the
// collection in `MergeModelShapes` ensures.
static bool SameBaseTexture(const NiTriShape& a, const NiTriShape& b)
{
    const NiImage* const imageA = a.GetProperty<NiTextureProperty>()->GetImage();
    const NiImage* const imageB = b.GetProperty<NiTextureProperty>()->GetImage();
    if (imageA && imageB && !imageA->GetFileName().empty() && !imageB->GetFileName().empty())
        return imageA->GetFileName() == imageB->GetFileName();
    return imageA == imageB;
}

namespace {

// Shapes that are merged into one.
struct MergeGroup {
    // Not empty once the group is in use: the first shape stands for the texture of all.
    Shapes shapes;
    int vertexCount = 0, triangleCount = 0;

    // `Join` puts the arrays end to end. A shape without normals or texture coordinates would
    // shift those of all later shapes against their vertices, so it stays alone in its group.
    static bool IsComplete(const NiTriShape& shape)
    {
        return !shape.GetData()->GetNormals().empty() && shape.GetData()->GetTextureSetCount() > 0;
    }
    bool Takes(const NiTriShape& shape) const
    {
        // The sums must keep within the limits of a single shape, as vertex numbers have only 16
        // bits.
        return SameBaseTexture(*shapes.front(), shape) && IsComplete(*shapes.front()) && IsComplete(shape) &&
               vertexCount + shape.GetData()->GetVertexCount() <= NiGeometryData::MOST_VERTICES &&
               triangleCount + shape.GetData()->GetTriangleCount() <= NiTriShapeData::MOST_TRIANGLES;
    }
    void Add(NiTriShape& shape)
    {
        shapes.push_back(&shape);
        vertexCount += shape.GetData()->GetVertexCount();
        triangleCount += shape.GetData()->GetTriangleCount();
    }
};

} // namespace

// Expects vertices that are already in one common space. Name and texture come from the first
// shape; vertex colours are not taken over.
static NiPointer<NiTriShape> Join(const MergeGroup& group)
{
    NiVertexArrays all;
    std::vector<NiTriangle> triangles;
    for (const NiPointer<NiTriShape>& shape : group.shapes) {
        const auto first = static_cast<int>(all.vertices.size());
        const NiVertexArrays& arrays = shape->GetData()->GetArrays();
        const std::span<const NiPoint2> textures = std::as_const(*shape->GetData()).GetTextures();
        all.vertices.insert(all.vertices.end(), arrays.vertices.begin(), arrays.vertices.end());
        all.normals.insert(all.normals.end(), arrays.normals.begin(), arrays.normals.end());
        all.textures.insert(all.textures.end(), textures.begin(), textures.end());
        // Vertex numbers move up by what was there before: behind a shape of 100 vertices, 5
        // becomes 105.
        for (NiTriangle triangle : shape->GetData()->GetTriangles()) {
            for (std::uint16_t& vertex : triangle.vertex)
                vertex = static_cast<std::uint16_t>(vertex + first);
            triangles.push_back(triangle);
        }
    }
    const NiPointer<NiTriShape> joined = new NiTriShape(std::move(all), std::move(triangles));
    joined->SetName(group.shapes.front()->GetName());
    joined->AttachProperty(group.shapes.front()->GetProperty<NiTextureProperty>());
    return joined;
}

NiPointer<NiNode> MergeModelShapes(NiAVObject& model)
{
    Shapes shapes;
    // Shapes without data or a texture property are passed over and do not appear in the result.
    ForEachObject(&model, [&shapes](NiAVObject& object) {
        if (auto* shape = NiDynamicCast<NiTriShape>(&object);
            shape && shape->GetData() && shape->GetProperty<NiTextureProperty>())
            shapes.push_back(shape);
    });

    // While it is detached, its world space is its parent's space.
    const NiPointer<NiAVObject> held = &model;
    // The pointer above keeps the model alive when its parent lets go of it.
    NiNode* const parent = model.GetParent();
    const int slot = parent ? parent->FindSlot(&model) : -1;
    if (parent)
        parent->DetachChildAt(slot);
    // The vertices are transformed in place below, so data shared by two shapes would be
    // transformed twice.
    UniquifyGeometryInTree(&model);
    // Needed after detaching, as the world transforms still contain that of the parent.
    model.Update(0);
    for (const int type : {NiVertexColorProperty::TYPE, NiMaterialProperty::TYPE, NiTextureModeProperty::TYPE})
        RemovePropertyFromTree(&model, type);

    // A shape joins the first group that takes it. One texture can therefore have several groups,
    // once a shape no longer fits.
    std::vector<MergeGroup> groups;
    for (const NiPointer<NiTriShape>& shape : shapes) {
        shape->GetData()->Transform(shape->GetWorld());
        const auto group =
            std::find_if(groups.begin(), groups.end(), [&](const MergeGroup& g) { return g.Takes(*shape); });
        (group != groups.end() ? *group : groups.emplace_back()).Add(*shape);
    }

    // One set of properties serves all merged shapes, so a later change to one of them shows on
    // every shape.
    const NiPointer<NiVertexColorProperty> colors = new NiVertexColorProperty;
    const NiPointer<NiMaterialProperty> material = new NiMaterialProperty;
    material->ambient = material->diffuse = material->specular = {1, 1, 1};
    const NiPointer<NiTextureModeProperty> mode =
        new NiTextureModeProperty(NiTextureModeProperty::WRAP_S_WRAP_T, NiTextureModeProperty::FILTER_TRILERP);
    const NiPointer<NiNode> merged = new NiNode;
    merged->SetName("Scene Root");
    for (const MergeGroup& group : groups) {
        const NiPointer<NiTriShape> shape = group.shapes.size() > 1 ? Join(group) : group.shapes.front();
        // The transform is in the vertices by now and must not be applied again.
        shape->SetLocal({});
        shape->GetData()->MarkChanged();
        shape->GetData()->ResetRevision();
        for (NiProperty* property : std::initializer_list<NiProperty*>{colors, material, mode})
            shape->AttachProperty(property);
        merged->AttachChild(shape);
    }
    if (parent && model.GetParent() != merged) // a model that is a single shape has moved into the result
        parent->AttachChild(&model, true);     // the slot that it left is the lowest free one, or as good
    merged->UpdateProperties();
    merged->Update(0);
    // The result has no parent yet, and no children if no shape was collected.
    return merged;
}
