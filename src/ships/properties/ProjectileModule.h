#pragma once

#include <optional>
#include <string>

// The optional functions of the script module that defines a torpedo or bolt. Each has a default for a module that
// lacks it or fails in it, and for a null name.
struct ProjectileModule {
    float GetLaunchSpeed() const { return CallForNumber("GetLaunchSpeed", 1); }
    float GetLifetime() const { return CallForNumber("GetLifetime", 8); }
    float GetPowerCost() const { return CallForNumber("GetPowerCost", 0); }
    std::optional<std::string> GetLaunchSound() const { return CallForText("GetLaunchSound"); }
    std::optional<std::string> GetName() const { return CallForText("GetName"); }

    const char* name;

private:
    float CallForNumber(const char* function, float fallback) const;
    std::optional<std::string> CallForText(const char* function) const;
};
