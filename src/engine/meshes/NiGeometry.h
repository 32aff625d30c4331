#pragma once

#include "engine/meshes/NiGeometryData.h"
#include "engine/scene/NiAVObject.h"
#include "engine/scene/NiEffectState.h"
#include "engine/scene/NiPropertyState.h"

// Base class of all shapes, the drawable leaves of the scene graph: a scene object with geometry data.
//
// A shape draws with a snapshot of the properties and lights that reach it, taken by `UpdateProperties` and
// `UpdateEffects`; one that never had a snapshot takes it at its first draw.
class NiGeometry : public NiAVObject {
    NI_CLASS(NiGeometry, NiAVObject)

    ~NiGeometry() override;

    NiGeometryData* GetData() const { return data; }
    // The data that is drawn and picked: the shape's own, or its skinned copy.
    virtual const NiGeometryData* GetShownData() { return data; }

    // Vertices in world space; as many as `GetShownData` has.
    std::vector<NiPoint3> GetWorldVertices();

    const NiPropertyState& GetPropertyState(); // the snapshot
    const NiEffectState* GetEffectState() const { return effectState; }
    void SetProperties(const NiPropertyState& state) override;
    void SetEffects(NiEffectState& effects) override;

    // Issues the draw call, which for a blended shape happens later than `PreDisplay`. With glow, split depth and a
    // view screen it runs up to eight times a frame. An override ends by calling the base class, and undoes changes to
    // its transform before it returns.
    virtual void Draw(NiRenderer& renderer);

    void Fields(NiStream& stream) override;

protected:
    void SetGeometryData(NiGeometryData* data);
    virtual bool AcceptsData(const NiGeometryData&) const { return true; } // checks data loaded from a model file
    void DisplayContents(NiRenderer& renderer, NiCamera& camera, unsigned planes) override;
    NiBound ComputeWorldBound() const override;
    void CopyMembers(const NiGeometry& original, NiCloneMap& copies); // shares the data

private:
    NiPointer<NiGeometryData> data;
    bool hasProperties = false;
    NiPropertyState propertyState;
    NiPointer<NiEffectState> effectState; // null until the lights are known
};
