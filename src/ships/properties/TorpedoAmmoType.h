#pragma once

#include "engine/objects/NiRTTI.h"
#include "framework/texts/OptionalText.h"

#include <cstdint>

class Record;

// One kind of torpedo that a ship carries. A script module defines it; launch speed and sound are read from the module
// when it is set, power cost and name at every call. Scripts know the members by these names.
struct TorpedoAmmoType {
    static constexpr NiRTTI ms_RTTI{"TorpedoAmmoType"};

    std::int32_t GetMaxTorpedoes() const { return m_iMaxTorpedoes; }
    void SetMaxTorpedoes(std::int32_t count) { m_iMaxTorpedoes = count; }
    const char* GetTorpedoScript() const { return m_pcModule.Get(); }
    void SetTorpedoScript(const char* module); // null: none
    float GetLaunchSpeed() const { return m_fLaunchSpeed; }
    const char* GetLaunchSound() const { return m_pcLaunchSound.Get(); }

    // 0 and none without a module, or when its function fails.
    float GetPowerCost() const;
    std::optional<std::string> GetAmmoName() const;

    void Fields(Record& record);

    std::int32_t m_iMaxTorpedoes = 400;
    OptionalText m_pcModule;
    float m_fLaunchSpeed = 1;
    OptionalText m_pcLaunchSound;
};
