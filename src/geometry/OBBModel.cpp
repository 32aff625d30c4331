/*
 * Gathers the triangle shapes of a model, has trees built for those without one, and fits the
 * model's boxes. A tree hangs on its shape as extra data, so gathering with leaf size 0 takes just
 * the shapes that already have one. Both boxes are kept in the model's space, and GetWorldBox
 * applies the current transform.
 */
#include "geometry/OBBModel.h"

#include <algorithm>
#include <limits>

OBBModel::OBBModel(NiAVObject* model_, int leafSize) : model(model_)
{
    // The boxes are fitted to the gathered shapes, so this comes first.
    CollectShapes(model, leafSize);
    ComputeModelBox();
}

OBBModel::OBBModel(NiAVObject& clone, const OBBModel& original)
    : modelBox(original.modelBox), modelBounds(original.modelBounds), model(&clone)
{
    CollectShapes(model, 0);
}

bool OBBModel::HasOBBTrees(const NiAVObject* object)
{
    // An empty child slot must not make the whole model count as lacking trees.
    if (!object)
        return true;
    if (object->IsKindOf(NiTriShape::ms_RTTI))
        return object->FindExtraData<OBBRoot>();
    const auto& children = object->GetChildren();
    return std::all_of(children.begin(), children.end(), [](const auto& child) { return HasOBBTrees(child); });
}

void OBBModel::CollectShapes(NiAVObject* object, int leafSize)
{
    if (!object)
        return;
    if (auto* shape = NiDynamicCast<NiTriShape>(object)) {
        if (!shape->GetData())
            return;
        if (!shape->FindExtraData<OBBRoot>()) {
            if (leafSize == 0)
                return;
            shape->AddExtraData(new OBBRoot(*shape->GetData(), leafSize));
        }
        shapes.push_back(shape);
    }
    for (const NiPointer<NiAVObject>& child : object->GetChildren())
        CollectShapes(child, leafSize);
}

void OBBModel::RefreshShapes()
{
    shapes.clear();
    CollectShapes(model, 0);
}

void OBBModel::ComputeModelBox()
{
    constexpr float largest = std::numeric_limits<float>::max();
    std::vector<NiPoint3> points;
    // Taking world vertices back through the model's transform keeps the offsets of the nodes in
    // between, but not the model's own place.
    for (const NiPointer<NiTriShape>& shape : shapes)
        for (const NiPoint3& vertex : shape->GetWorldVertices())
            points.push_back(model->GetWorld().ApplyInverse(vertex));
    if (points.empty())
        return;
    modelBox = NiBox::Around(points);
    // Inverted limits, so that the first point sets both.
    NiPoint3 low{largest, largest, largest}, high = -low;
    for (const NiPoint3& point : points)
        for (int i = 0; i < 3; ++i) {
            low[i] = std::min(low[i], point[i]);
            high[i] = std::max(high[i], point[i]);
        }
    modelBounds.center = (low + high) * 0.5f;
    for (int i = 0; i < 3; ++i)
        modelBounds.extent[i] = (high[i] - low[i]) / 2;
}

NiBox OBBModel::GetWorldBox() const
{
    const NiTransform& world = model->GetWorld();
    NiBox box = modelBox;
    box.center = world.Apply(box.center);
    for (int i = 0; i < 3; ++i) {
        box.axis[i] = world.rotation * box.axis[i];
        // The scale is uniform, so it goes into the extents and the axes keep their length.
        box.extent[i] *= world.scale;
    }
    return box;
}
