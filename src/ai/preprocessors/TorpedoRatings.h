#pragma once

#include "script/PyEmbed.h"

struct TorpedoAmmoType;

// What the script module of a torpedo type says about it, for the AI's decisions. Each number but the launch speed
// calls a function of the module. The AI asks several times a second, so whatever is missing or fails counts as 0 and
// is not reported.
class TorpedoRatings {
public:
    explicit TorpedoRatings(const TorpedoAmmoType& ammo);

    float GetLaunchSpeed() const { return launchSpeed; }
    float GetDamage() const;
    float GetPowerCost() const;
    float GetGuidanceLifetime() const;
    float GetMaxAngularAccel() const;

private:
    float Call(const ScriptName& function) const;

    float launchSpeed;
    ScriptRef module; // empty if it cannot be imported
};
