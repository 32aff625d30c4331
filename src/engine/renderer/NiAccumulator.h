#pragma once

#include "engine/objects/NiObject.h"
#include "engine/objects/NiPointer.h"

class NiCamera;
class NiGeometry;
class NiRenderer;

// A render queue: during a camera's draw the renderer offers it every visible shape, and it may defer them. The base
// class defers none.
class NiAccumulator : public NiObject {
    NI_CLASS(NiAccumulator, NiObject)

    // Around each camera draw. The camera is known in between.
    virtual void StartAccumulating(NiRenderer& renderer, NiCamera& camera);
    virtual void FinishAccumulating();

    // True = deferred or handled; false = draw it now, with the renderer's current properties and lights. `depth` is
    // that of the shape's centre along the view direction, in world units.
    virtual bool RegisterObject(NiGeometry& shape, float depth);

protected:
    NiRenderer* renderer = nullptr;
    NiCamera* camera = nullptr;
};
