// What is seen and heard on the ship itself: its sounds, the glow of struck shields and the glow of an atmosphere.

#include "ships/ShipClass.h"
#include "effects/particles/EffectController.h"
#include "effects/weapons/AtmosphereEffect.h"
#include "effects/weapons/ShieldPatchParticles.h"
#include "framework/actions/ActionSounds.h"
#include "models/ImageManagerClass.h"
#include "ships/ShipClass_Local.h"
#include "ships/subsystems/ShieldClass.h"
#include "sound/RKSoundManager.h"
#include "world/sets/SetClass.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <utility>

static unsigned ByEffectLevel(const std::array<unsigned, 5>& counts)
{
    return counts[static_cast<std::size_t>(std::clamp(EffectController::GetEffectLevel(), 0, 4))];
}

template <class Effect> static void DetachAndDrop(NiPointer<Effect>& effect)
{
    if (effect && effect->GetParent())
        effect->GetParent()->DetachChild(effect);
    effect = nullptr;
}

std::int32_t ShipClass::PlaySound(const char* name, std::optional<float> priority, bool isLooping) const
{
    if (!name || !GetContainingSet())
        return 0;
    return ActionSounds::Get().Play({.name = name,
                                     .region = GetContainingSet()->GetName(),
                                     .priority = priority,
                                     .node = GetNode(),
                                     .isLooping = isLooping,
                                     .restart = true},
                                    nullptr);
}

void ShipClass::SetContainingSet(SetClass* set)
{
    RemoveShieldGlow();
    RemoveAtmosphere();
    DamageableObject::SetContainingSet(set);
}

// -- Shields ----------------------------------------------------------------------------------------------------------

// `strength` is the fraction that is left of the facing. The weaker it is, the weaker it glows.
void ShipClass::ShowShieldGlow(const NiPoint3& modelNormal, float strength)
{
    constexpr float patchSize = 0.8f;

    if (strength <= 0 && shieldGlow)
        shieldGlow->HidePatchesFacing(modelNormal);
    if (strength <= THINNEST_SHIELD || !GetShields() || GetScale() <= 0)
        return;
    if (!shieldGlow) {
        const Ellipsoid shield = GetShieldEllipsoid();
        shieldGlow = new ShieldPatchParticles(shield.semiAxes / GetScale(), shield.center / GetScale(),
                                              g_kImageManager.GetImage("data/sphere.tga"));
        GetNode()->AttachChild(shieldGlow, true);
        shieldGlow->UpdateProperties();
        shieldGlow->Update(0); // a beam hits after the ship's own update, and the patch is drawn before the next
    }
    const RKColorA full = GetShields()->GetShieldGlowColor();
    const NiColorA color(full.r * strength, full.g * strength, full.b * strength, full.a * strength);
    shieldGlow->AddHit(gameClock.gameTime, modelNormal, color, ByEffectLevel({64, 96, 128, 256, 512}), patchSize);
}

void ShipClass::RemoveShieldGlow() { DetachAndDrop(shieldGlow); }

// -- Atmospheres ------------------------------------------------------------------------------------------------------

void ShipClass::ShowAtmosphere(float intensity, const NiPoint3& airflow)
{
    if (intensity <= 0 || GetScale() <= 0)
        return RemoveAtmosphere();
    updatesSinceAtmosphere = 0;
    if (!g_kSoundManager.GetPlayingSound(atmosphereSound))
        atmosphereSound = PlaySound("AtmosphereRumble", {}, true);
    if (RKSound* const rumble = g_kSoundManager.GetPlayingSound(atmosphereSound))
        rumble->SetVolume(std::min(2 * intensity, 1.0f));

    // The effect's x axis points into the flow, and its radii enclose the model's box as seen along its axes.
    NiPoint3 upwind = -GetNode()->GetWorld().rotation.TransposeTimes(airflow);
    if (upwind.Unitize() == 0)
        upwind = RKPoint3::GetModelForward();
    const NiMatrix3 rotation(upwind, upwind.Perpendicular(), upwind.Cross(upwind.Perpendicular()));
    const Ellipsoid shield = GetShieldEllipsoid();
    const NiPoint3 halfExtents = shield.semiAxes / (std::numbers::sqrt3_v<float> * GetScale());
    NiPoint3 radii;
    for (int axis = 0; axis < 3; ++axis)
        for (int row = 0; row < 3; ++row)
            radii[axis] += std::abs(rotation.m[row][axis]) * halfExtents[row];

    if (atmosphereGlow) {
        atmosphereGlow->Set(gameClock.gameTime, intensity, radii);
    } else {
        atmosphereGlow = new AtmosphereEffect(gameClock.gameTime, intensity, radii,
                                              g_kImageManager.GetImage("data/Textures/AtmosphereEffectShockWave.tga"),
                                              g_kImageManager.GetImage("data/Textures/AtmosphereEffect.tga"),
                                              ByEffectLevel({200, 200, 300, 400, 400}));
        atmosphereGlow->SetTranslation(shield.center / GetScale());
        GetNode()->AttachChild(atmosphereGlow, true);
        atmosphereGlow->UpdateProperties();
    }
    atmosphereGlow->SetRotation(rotation);
}

// No event tells a ship that it has left the atmosphere, or that the planet is gone. The events just stop.
void ShipClass::ExpireAtmosphere()
{
    if ((atmosphereGlow || atmosphereSound) && ++updatesSinceAtmosphere > 2)
        RemoveAtmosphere();
}

void ShipClass::RemoveAtmosphere()
{
    DetachAndDrop(atmosphereGlow);
    if (const std::int32_t sound = std::exchange(atmosphereSound, 0))
        ActionSounds::Get().Stop(sound);
}
