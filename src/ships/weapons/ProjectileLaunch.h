#pragma once

#include "framework/objects/Ownership.h"
#include "ships/weapons/Torpedo.h"

struct LaunchMessage;
class Weapon;

// The steps of a launch that torpedo tubes and pulse weapons share. The projectile belongs to the launch until
// `Release`. Its module runs scripts, so keep the ship in use (ObjectInUse) around the whole shot.
//
//   ProjectileLaunch launch(*this, module, failedModule);
//   if (!launch)
//       return false;
//   launch->SetVelocity(...);
//   Torpedo* torpedo = launch.Release();
class ProjectileLaunch {
public:
    // Makes the projectile at the weapon's muzzle. There is none if the ship is in no set, or if the module is missing
    // or fails. Such a module is noted in `failedModule` and not tried again, so that it is reported only once.
    ProjectileLaunch(const Weapon& weapon, const char* module, std::string& failedModule, std::uint8_t homingDelay = 0);

    explicit operator bool() const { return static_cast<bool>(projectile); }
    Torpedo* operator->() const { return projectile.get(); }

    Torpedo* Release(); // Adds it to the ship's set. Null if a script has taken the ship out of its set meanwhile.
    Torpedo* ReleaseAsCopy(const LaunchMessage& message); // The same, with the player and target of another machine.

private:
    const Weapon& weapon;
    Owned<Torpedo> projectile;
};
