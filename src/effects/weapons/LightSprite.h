#pragma once

#include "engine/meshes/NiTriShape.h"
#include "engine/scene/NiBillboardNode.h"
#include "framework/objects/ObjRef.h"

class ObjectClass;

// The flare at the end of a beam: two glowing squares, 1.5 and 1 wide. It ignores the depth buffer, so that the hull it
// sits on does not cut it in half, and fades out instead while a model of its owner's set stands in front of it.
class LightSprite : public NiBillboardNode {
    NI_CLASS(LightSprite, NiBillboardNode)

    // The line of sight is tested to a point this far from the sprite, in world space.
    void SetTestOffset(const NiPoint3& offset) { testOffset = offset; }

protected:
    LightSprite(ObjectClass& owner, const NiColorA& outerColor, const NiColorA& innerColor);

    bool IsInFrontOf(const NiCamera& camera) const;
    bool IsBlocked(const NiCamera& camera) const;
    float GetVisibility() const { return squares->GetData()->GetColors()[0].a; }
    void SetVisibility(float visibility); // clamped to 0..1

private:
    ObjRef<ObjectClass> owner;
    NiPointer<NiTriShape> squares;
    NiPoint3 testOffset;
};

// Tests its line of sight 15 times a second, and fades within 0.2 seconds.
class PhaserLightSprite : public LightSprite {
public:
    PhaserLightSprite(ObjectClass& owner_, const NiColorA& outerColor, const NiColorA& innerColor)
        : LightSprite(owner_, outerColor, innerColor)
    {}

    void Restart(); // the next test shows or hides it at once
    bool PreDisplay(NiCamera& camera) override;

protected:
    void OnUpdate(float time) override;

private:
    bool isFirstTest = true;
    float lastTime = 0, timeSinceTest = 0;
};

// Tests its line of sight in every frame, and fades within seven frames.
class TractorLightSprite : public LightSprite {
public:
    TractorLightSprite(ObjectClass& owner_, const NiColorA& outerColor, const NiColorA& innerColor)
        : LightSprite(owner_, outerColor, innerColor)
    {}

    void Restart() { SetVisibility(0); }
    bool PreDisplay(NiCamera& camera) override;

private:
    std::uint32_t testedFrame = ~0u;
};
