#pragma once

#include "effects/weapons/BeamShape.h"
#include "effects/weapons/LightSprite.h"
#include "engine/scene/NiLight.h"

// A tractor beam: it leaves the projector as a point, opens to its full width, and closes on the target like a cup.
class TractorBeamShape : public BeamShape {
public:
    explicit TractorBeamShape(float width);

    void SetDirectionAndLength(const NiPoint3& direction, float length_) { Aim(direction, length_, width); }

protected:
    Profile GetProfile(const NiPoint3& eye) const override;

private:
    const float width;
};

// What the player sees of a tractor beam: the pale blue beam, a light at each end and a flare at the projector. The
// projector attaches it to the set's effect root and gives it world positions. Times are game time in seconds.
class TractorBeamGraphic : public NiNode {
    NI_CLASS(TractorBeamGraphic, NiNode)

    TractorBeamGraphic(float width, ObjectClass& owner);

    void BeginBeam(float startTime, float duration); // it grows to its full length within the duration
    void UpdateBeam(const NiPoint3& start, const NiPoint3& direction, float length, float time);
    void StopBeam();
    // The light at the far end. The projector attaches it to the held object, and takes it off again.
    NiLight* GetThirdChild() const { return endLight; }

private:
    const float width;
    const ObjRef<ObjectClass> owner;
    float startTime = 0, duration = 0;

    const NiPointer<TractorBeamShape> beam;
    const NiPointer<NiPointLight> startLight = new NiPointLight, endLight = new NiPointLight;
    const NiPointer<TractorLightSprite> sprite;
};
