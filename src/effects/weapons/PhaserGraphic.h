#pragma once

#include "effects/weapons/BeamShape.h"
#include "effects/weapons/LightSprite.h"
#include "engine/scene/NiLight.h"

// A phaser's beam. It tapers at both ends while it grows, then only at the start, and it is drawn wider from afar.
class PhaserBeamShape : public BeamShape {
public:
    explicit PhaserBeamShape(const BeamLook& look_) : BeamShape(look_, Fade::BY_VIEW_DIRECTION) {}

    void SetDirectionAndLength(const NiPoint3& direction, float length, bool reached);

protected:
    Profile GetProfile(const NiPoint3& eye) const override;

private:
    bool reached = false;
};

// The elliptical strip along which a phaser bank charges, in its ship's model space.
struct EmitterStrip {
    NiPoint3 center;
    NiPoint3 forwardAxis, rightAxis; // the semi-axes
    float arcWidth = 0;              // radians
};

// What the player sees of a phaser bank's shot. First two lights run along the emitter strip and meet at the firing
// point, then a beam grows from there to the target.
//
// The bank drives it and knows the phase. It attaches the graphic to the ship's node for the charge and to the set's
// effect root for the beam, and it must take the lights off again however the shot ends. Times are game time in
// seconds.
class PhaserGraphic : public NiNode {
    NI_CLASS(PhaserGraphic, NiNode)

    PhaserGraphic(const BeamLook& look, const EmitterStrip& strip, ObjectClass& owner);

    void BeginCharge(float startTime, float duration);
    bool UpdateCharge(float time, float firingAngle); // true once the lights have met
    void DetachChargeLights();

    void BeginBeam(float startTime, float duration);
    void UpdateBeam(const NiPoint3& start, const NiPoint3& direction, float length, float time);
    bool IsBeamExtended() const;
    NiLight* GetThirdChild() const { return endLight; } // the light at the far end, for the object that is struck
    void DetachStartLight();

private:
    float GetProgress(float time) const; // of the running phase, 0 to 1

    const EmitterStrip strip;
    const float radius;
    const ObjRef<ObjectClass> owner;
    float startTime = 0, duration = 0;

    const NiPointer<PhaserBeamShape> beam;
    const NiPointer<NiPointLight> startLight = new NiPointLight, endLight = new NiPointLight;
    const NiPointer<PhaserLightSprite> startSprite, endSprite;
};
