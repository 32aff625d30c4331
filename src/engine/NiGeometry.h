#pragma once

#include "engine/NiAVObject.h"
#include "engine/NiGeometryData.h"
#include "engine/NiPropertyState.h"

class NiCamera;
class NiRenderer;

// The base of everything that can be seen: a scene object with geometry data.
//
// A shape draws with a snapshot of the properties and lights that reach it, taken by `UpdateProperties` and
// `UpdateEffects`; one that never had a snapshot takes it at its first draw.
class NiGeometry : public NiAVObject {
    NI_CLASS(NiGeometry, NiAVObject)

    NiGeometryData* GetData() const { return data; }
    const NiPropertyState& GetPropertyState() const { return propertyState; }

    // Called when the shape really is drawn, which for a blended one is later than `PreDisplay`; with glow, split depth
    // and a view screen up to eight times a frame. An override ends with the base's. Changes to the own transform are put
    // back before returning.
    virtual void Draw(NiRenderer& renderer);

protected:
    void SetGeometryData(NiGeometryData* data);

private:
    NiPointer<NiGeometryData> data;
    NiPropertyState propertyState;
};
