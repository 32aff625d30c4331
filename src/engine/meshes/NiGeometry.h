#pragma once

#include "engine/meshes/NiGeometryData.h"
#include "engine/scene/NiAVObject.h"
#include "engine/scene/NiEffectState.h"
#include "engine/scene/NiPropertyState.h"

// The base of everything that can be seen: a scene object with geometry data.
//
// A shape draws with a snapshot of the properties and lights that reach it, taken by `UpdateProperties` and
// `UpdateEffects`; one that never had a snapshot takes it at its first draw.
class NiGeometry : public NiAVObject {
    NI_CLASS(NiGeometry, NiAVObject)

    ~NiGeometry() override;

    NiGeometryData* GetData() const { return data; }
    // What is seen and hit: the data, or its vertices as the bones have moved them.
    virtual const NiGeometryData* GetShownData() { return data; }

    // Where the vertices and normals lie in the world; as many as `GetShownData` has.
    std::vector<NiPoint3> GetWorldVertices();
    std::vector<NiPoint3> GetWorldNormals();

    const NiPropertyState& GetPropertyState(); // the snapshot
    const NiEffectState* GetEffectState() const { return effectState; }
    void SetProperties(const NiPropertyState& state) override;
    void SetEffects(NiEffectState& effects) override;

    // Called when the shape really is drawn, which for a blended one is later than `PreDisplay`; with glow, split depth
    // and a view screen up to eight times a frame. An override ends with the base's, and puts changes of the own
    // transform back before it returns.
    virtual void Draw(NiRenderer& renderer);

    void Fields(NiStream& stream) override;

protected:
    void SetGeometryData(NiGeometryData* data);
    virtual bool AcceptsData(const NiGeometryData&) const { return true; } // asked of what a model file gives
    void DisplayContents(NiRenderer& renderer, NiCamera& camera, unsigned planes) override;
    NiBound ComputeWorldBound() const override;
    void CopyMembers(const NiGeometry& original, NiCloneMap& copies); // shares the data

private:
    NiPointer<NiGeometryData> data;
    bool hasProperties = false;
    NiPropertyState propertyState;
    NiPointer<NiEffectState> effectState; // null until the lights are known
};
