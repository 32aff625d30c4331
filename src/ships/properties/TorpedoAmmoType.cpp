/*
 * Fills an ammunition slot from its script module. Launch speed and sound are kept in the slot,
 * while power cost and name are asked from the module anew.
 */
#include "ships/properties/TorpedoAmmoType.h"

#include "framework/objects/Record.h"
#include "ships/properties/ProjectileModule.h"

void TorpedoAmmoType::SetTorpedoScript(const char* module)
{
    // Fields passes in the text of m_pcModule itself, so the name is taken into a local before
    // that member is assigned.
    const OptionalText name = module;
    m_pcModule = name;
    m_fLaunchSpeed = ProjectileModule{name.Get()}.GetLaunchSpeed();
    const std::optional<std::string> sound = ProjectileModule{name.Get()}.GetLaunchSound();
    // A module without a sound also clears the one that the previous module left.
    m_pcLaunchSound = sound ? sound->c_str() : nullptr;
}

float TorpedoAmmoType::GetPowerCost() const { return ProjectileModule{GetTorpedoScript()}.GetPowerCost(); }

std::optional<std::string> TorpedoAmmoType::GetAmmoName() const
{
    return ProjectileModule{GetTorpedoScript()}.GetName();
}

void TorpedoAmmoType::Fields(Record& record)
{
    record.Values(m_iMaxTorpedoes);
    record.TextOrNull(m_pcModule);
    record.Values(m_fLaunchSpeed);
    record.TextOrNull(m_pcLaunchSound);
    if (record.IsCopying())
        SetTorpedoScript(GetTorpedoScript()); // the module may have changed since the original read it
}
