/*
 * Shapes and animates a tractor beam that grows from the projector to its target. BeginBeam resets
 * the timing, the sprite and the lights; UpdateBeam then turns the time into a share of the full
 * length and places the beam, both lights and the sprite. Unlike the beam, the node itself is not
 * moved, so start points are in the node's own space. StopBeam hides the graphic, and the next
 * BeginBeam shows it again.
 */
#include "effects/weapons/TractorBeamGraphic.h"

#include "world/objects/ObjectClass.h"

#include <algorithm>

constexpr NiColorA TRACTOR_BLUE{0.4f, 0.4f, 1, 1};

TractorBeamShape::TractorBeamShape(float width_)
    : BeamShape({.outerShellColor = TRACTOR_BLUE,
                 .innerShellColor = TRACTOR_BLUE,
                 .outerCoreColor = TRACTOR_BLUE,
                 .innerCoreColor = TRACTOR_BLUE,
                 .sides = 12,
                 .mainRadius = width_ * 0.25f,
                 .coreScale = 0.45f,
                 .taperRatio = 0.2f,
                 .taperMinLength = 1,
                 .taperMaxLength = 5,
                 .tilesPerUnit = 0.25f,
                 .textureSpeed = 0.2f,
                 .textureName = "data/Textures/Tactical/TractorBeam.tga"},
                Fade::BY_VERTEX),
      width(width_)
{}

BeamShape::Profile TractorBeamShape::GetProfile(const NiPoint3&) const
{
    // If the taper and the closing cup do not both fit, the taper shrinks with the beam. With a
    // width of 0.5 and a taper of 1, a length of 1.4 gives 0.49.
    const float taper = GetTaperLength() + width > length ? length * 0.35f : GetTaperLength();
    // The main radius is a quarter of the width. A beam of width 4 thus opens to 1, widens to 4 at
    // the rim of the cup, and closes to a point over the last 4 units.
    return {{{{0, 0},
              {taper / 2, 0.75f * look.mainRadius},
              {taper, look.mainRadius},
              {length - width, width},
              {length - 0.25f * width, width / 2, 0.5f},
              {length, 0, 0}}},
            width,
            width};
}

TractorBeamGraphic::TractorBeamGraphic(float width_, ObjectClass& owner_)
    : width(width_), owner(&owner_), beam(new TractorBeamShape(width_)),
      sprite(new TractorLightSprite(owner_, TRACTOR_BLUE * 0.06f, TRACTOR_BLUE))
{
    AttachChild(beam);
    for (NiPointLight* light : {startLight.Get(), endLight.Get()}) {
        light->SetDiffuse(TRACTOR_BLUE.Opaque());
        light->SetAttenuation(0, 0.9f, 0);
        AttachChild(light);
    }
    AttachChild(sprite);
    UpdateProperties();
}

void TractorBeamGraphic::BeginBeam(float startTime_, float duration_)
{
    startTime = startTime_, duration = std::max(duration_, 0.0f);
    SetHidden(false);
    // The lights stay off until UpdateBeam has given them positions.
    startLight->SetOn(false);
    endLight->SetOn(false);
    startLight->SetTranslation({});
    sprite->SetTranslation({});
    sprite->Restart();
    if (owner)
        owner->AttachLight(startLight);
}

void TractorBeamGraphic::UpdateBeam(const NiPoint3& start, const NiPoint3& direction, float length, float time)
{
    const float elapsed = time - startTime;
    // The order of the tests keeps a duration of zero away from the division: such a beam has its
    // full length as soon as time has passed.
    const float progress = elapsed <= 0 ? 0 : elapsed >= duration ? 1 : elapsed / duration;
    beam->SetTranslation(start);
    beam->SetDirectionAndLength(direction, progress * length);
    beam->SetScroll(elapsed);
    sprite->SetTranslation(start);
    // The beam starts just below the hull's surface, which would always hide it.
    sprite->SetTestOffset(direction * 0.1f);
    startLight->SetTranslation(start);
    startLight->SetOn(true);
    // Stopping one width short puts the light at the rim of the cup once the beam is fully grown.
    // With length 10 and width 2 it is 4 from the start at half time and 8 at the end.
    endLight->SetTranslation(start + direction * (progress * (length - width)));
    endLight->SetOn(true);
}

void TractorBeamGraphic::StopBeam()
{
    // Just the start light was attached here, so just that one is taken off.
    if (owner)
        owner->DetachLight(startLight);
    SetHidden(true);
}
