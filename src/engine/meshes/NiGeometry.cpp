/*
 * Ties a shape to its geometry data and hands the shape to the renderer. The shape holds a counted
 * reference to the data, and the data holds a plain pointer back, through which it reports a
 * changed bound. SetGeometryData keeps both sides in step, so destruction, loading and cloning all
 * go through it.
 */
#include "engine/meshes/NiGeometry.h"

#include "engine/objects/NiStream.h"
#include "engine/renderer/NiRenderer.h"

NiGeometry::~NiGeometry() { SetGeometryData(nullptr); }

void NiGeometry::SetGeometryData(NiGeometryData* data_)
{
    // This must come before the assignment, which may release the last reference to the old data.
    if (data)
        std::erase(data->shapes, this);
    data = data_;
    if (data)
        data->shapes.push_back(this);
    MarkBoundChanged();
}

std::vector<NiPoint3> NiGeometry::GetWorldVertices()
{
    std::vector<NiPoint3> vertices;
    if (const NiGeometryData* shown = GetShownData())
        for (const NiPoint3& p : shown->GetVertices())
            vertices.push_back(GetWorld().Apply(p));
    return vertices;
}

const NiPropertyState& NiGeometry::GetPropertyState()
{
    if (!hasProperties)
        UpdateProperties();
    return propertyState;
}

void NiGeometry::SetProperties(const NiPropertyState& state) { propertyState = state, hasProperties = true; }
void NiGeometry::SetEffects(NiEffectState& effects) { effectState = &effects; }

void NiGeometry::DisplayContents(NiRenderer& renderer, NiCamera&, unsigned) { renderer.Show(*this); }
void NiGeometry::Draw(NiRenderer& renderer) { renderer.DrawShape(*this); }

NiBound NiGeometry::ComputeWorldBound() const
{
    if (!data)
        return {GetWorld().translation, 0};
    const NiBound& bound = data->GetBound();
    return {GetWorld().Apply(bound.center), bound.radius * GetWorld().scale};
}

void NiGeometry::Fields(NiStream& stream)
{
    NiAVObject::Fields(stream);
    // Loading fills a copy, so SetGeometryData still finds the old data and can remove this shape
    // from its list.
    NiPointer<NiGeometryData> link = data;
    stream.Link(link);
    stream.Check(!link || AcceptsData(*link), "a shape with data of another kind");
    if (stream.IsLoading())
        SetGeometryData(link);
}

void NiGeometry::CopyMembers(const NiGeometry& original, NiCloneMap& copies)
{
    NiAVObject::CopyMembers(original, copies);
    SetGeometryData(original.data);
}
