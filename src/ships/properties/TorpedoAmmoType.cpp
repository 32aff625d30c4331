#include "ships/properties/TorpedoAmmoType.h"

#include "framework/objects/Record.h"
#include "script/PyEmbed.h"

namespace {

// None and a failed call both give no text.
std::optional<std::string> CallForText(const std::string& module, const char* function)
{
    const ScriptRef result = PyEmbed_CallFunction<ScriptRef>(module, function);
    return result && !result.IsNone() ? ScriptCalls::ToText(result.Get()) : std::nullopt;
}

} // namespace

void TorpedoAmmoType::SetTorpedoScript(const char* module)
{
    const OptionalText name = module;
    m_pcModule = name;
    m_fLaunchSpeed = 1;
    m_pcLaunchSound.reset();
    if (!name)
        return;
    m_fLaunchSpeed = PyEmbed_CallFunction<float>(*name, "GetLaunchSpeed").value_or(1.f);
    if (const auto sound = CallForText(*name, "GetLaunchSound"))
        m_pcLaunchSound.emplace(*sound);
}

float TorpedoAmmoType::GetPowerCost() const
{
    return m_pcModule ? PyEmbed_CallFunction<float>(*m_pcModule, "GetPowerCost").value_or(0.f) : 0;
}

std::optional<std::string> TorpedoAmmoType::GetAmmoName() const
{
    return m_pcModule ? CallForText(*m_pcModule, "GetName") : std::nullopt;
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
