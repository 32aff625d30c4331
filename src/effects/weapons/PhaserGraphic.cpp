/*
 * Animates a phaser shot in two phases that share one start time and duration. BeginCharge and
 * UpdateCharge move a pair of lights and sprites along the emitter strip, relative to the strip's
 * centre. BeginBeam then reuses the same objects for the two ends of the beam, and UpdateBeam
 * moves the node itself to the firing point, so the children are placed relative to that. The beam
 * shape works out its outline from the eye's position, which is how its width follows the viewing
 * distance.
 */
#include "effects/weapons/PhaserGraphic.h"

#include "framework/GameClock.h"
#include "world/objects/ObjectClass.h"

#include <algorithm>

constexpr float WIDEST_BEAM_FACTOR = 4;

// Keeps a distant beam visible, and a close one from filling the screen.
static float GetBeamWidthFactor(float distance)
{
    // Both branches give 1 at a distance of 10, so the width does not jump there. At 3 the factor
    // is 0.5, at 8 it is 0.8, at 250 it is 2.5, and from 400 on it stays at 4.
    return distance < 10 ? std::max(0.1f * distance, 0.5f) : std::clamp(0.01f * distance, 1.0f, WIDEST_BEAM_FACTOR);
}

void PhaserBeamShape::SetDirectionAndLength(const NiPoint3& direction, float length_, bool reached_)
{
    reached = reached_;
    // The real width depends on the eye and is not known here, so the greatest radius the width
    // factor can give is passed on.
    Aim(direction, length_, length_ > 0 ? look.mainRadius * WIDEST_BEAM_FACTOR : 0);
}

BeamShape::Profile PhaserBeamShape::GetProfile(const NiPoint3& eye) const
{
    float taper = GetTaperLength();
    // Tapers that do not fit are shortened so that the heights below stay in ascending order. A
    // growing beam has two: with a taper of 2 and a length of 3 each becomes 1.05, which leaves
    // 0.9 between them.
    if (taper * (reached ? 1 : 2) > length)
        taper = length * (reached ? 0.8f : 0.35f);
    // Without an end taper the last three rings share one height, so the beam ends in a flat face.
    const float endTaper = reached ? 0 : taper;

    const auto radiusAt = [&](float height) {
        // The eye is given in the beam's own space, where the beam runs along +y. Each end is
        // measured separately, so a long beam can be thin near the eye and wide far away.
        return look.mainRadius * GetBeamWidthFactor((eye - NiPoint3(0, height, 0)).Length());
    };
    const float startRadius = radiusAt(taper), endRadius = radiusAt(length - endTaper);
    return {{{{0, look.taperRadius},
              {taper / 2, std::lerp(startRadius, look.taperRadius, 0.25f)},
              {taper, startRadius},
              {length - endTaper, endRadius},
              {length - endTaper / 2, std::lerp(endRadius, look.taperRadius, 0.25f)},
              {length, look.taperRadius}}},
            startRadius,
            endRadius};
}

PhaserGraphic::PhaserGraphic(const BeamLook& look, const EmitterStrip& strip_, ObjectClass& owner_)
    : strip(strip_), radius(look.mainRadius), owner(&owner_), beam(new PhaserBeamShape(look)),
      startSprite(new PhaserLightSprite(owner_, look.innerShellColor, look.innerCoreColor)),
      endSprite(new PhaserLightSprite(owner_, look.innerShellColor, look.innerCoreColor))
{
    AttachChild(beam);
    for (NiPointLight* light : {startLight.Get(), endLight.Get()}) {
        light->SetDiffuse(look.innerShellColor.Opaque());
        light->SetAttenuation(0, 2 * radius, 0);
        AttachChild(light);
    }
    for (PhaserLightSprite* sprite : {startSprite.Get(), endSprite.Get()}) {
        sprite->SetScale(radius);
        AttachChild(sprite);
    }
    UpdateProperties();
}

float PhaserGraphic::GetProgress(float time) const
{
    // A phase without duration counts as finished, which also avoids dividing by zero.
    return duration > 0 ? std::clamp((time - startTime) / duration, 0.0f, 1.0f) : 1;
}

void PhaserGraphic::BeginCharge(float startTime_, float duration_)
{
    startTime = startTime_, duration = duration_;
    SetTranslation(strip.center);
    // Hidden shapes still count in their parent's bound, which is now the ship's.
    beam->SetDirectionAndLength(NiPoint3::UNIT_Y, 0, false);
    beam->SetHidden(true);
    for (NiPointLight* light : {startLight.Get(), endLight.Get()}) {
        light->SetTranslation({});
        light->SetDimmer(0.4f);
        light->SetOn(true);
        if (owner)
            owner->AttachLight(light);
    }
    for (PhaserLightSprite* sprite : {startSprite.Get(), endSprite.Get()}) {
        sprite->SetTranslation({});
        sprite->SetHidden(false);
        // BeginBeam enlarges the end sprite, so a graphic that is used again needs its size put
        // back.
        sprite->SetScale(radius);
        sprite->Restart();
    }
}

bool PhaserGraphic::UpdateCharge(float time, float firingAngle)
{
    const auto moveTo = [this](float angle, NiAVObject& light, NiAVObject& sprite) {
        // Angle 0 lies on the forward axis, and positive angles turn toward the right axis.
        const NiPoint3 position = strip.rightAxis * std::sin(angle) + strip.forwardAxis * std::cos(angle);
        light.SetTranslation(position);
        sprite.SetTranslation(position);
    };
    const float progress = GetProgress(time);
    // With an arc of 1 radian the lights start 0.5 to either side of the firing angle, are 0.25
    // away at half time, and meet at the end.
    const float spread = strip.arcWidth * 0.5f * (1 - progress);
    moveTo(firingAngle + spread, *startLight, *startSprite);
    moveTo(firingAngle - spread, *endLight, *endSprite);
    return progress == 1;
}

void PhaserGraphic::DetachChargeLights()
{
    DetachStartLight();
    if (owner)
        owner->DetachLight(endLight);
}

void PhaserGraphic::BeginBeam(float startTime_, float duration_)
{
    startTime = startTime_, duration = duration_;
    beam->SetScroll(0);

    startSprite->SetTranslation({});
    startSprite->Restart();
    startLight->SetTranslation({});
    startLight->SetDimmer(0.6f);
    if (owner)
        owner->AttachLight(startLight);

    endLight->SetDimmer(1);
    endLight->SetOn(false);
    // Hiding the sprite also tells UpdateBeam that the beam has not arrived yet.
    endSprite->SetHidden(true);
    endSprite->SetScale(radius * 4.5f);
}

void PhaserGraphic::UpdateBeam(const NiPoint3& start, const NiPoint3& direction, float length, float time)
{
    const float progress = GetProgress(time);
    const bool reached = progress == 1;
    SetTranslation(start);
    beam->SetHidden(false);
    beam->SetDirectionAndLength(direction, progress * length, reached);
    beam->SetScroll(time - startTime);
    if (!reached)
        return;

    endLight->SetTranslation(direction * length);
    endLight->SetOn(true);
    endSprite->SetTranslation(direction * length);
    // This holds just for the first update after arrival. Restarting in every update would set the
    // sprite back to dark each time.
    if (endSprite->IsHidden()) {
        endSprite->SetHidden(false);
        endSprite->Restart();
    }
}

bool PhaserGraphic::IsBeamExtended() const { return gameClock.gameTime >= startTime + duration; }

void PhaserGraphic::DetachStartLight()
{
    if (owner)
        owner->DetachLight(startLight);
}
