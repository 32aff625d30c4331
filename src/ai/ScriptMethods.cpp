/*
 * Keeps a script object together with one flag for each optional method it has. SetInstance fills
 * the flags, Call clears the flag of a method that fails, and Fields carries both through a save.
 */
#include "ai/ScriptMethods.h"

#include "framework/GameClock.h"
#include "framework/objects/Record.h"
#include "script/PyEmbed_State.h"

#include <algorithm>
#include <cmath>
#include <limits>

const ScriptName& ScriptMethods::GetName(Method method)
{
    static const ScriptName names[METHOD_COUNT] = {
        "Activate", "Deactivate", "GotFocus", "LostFocus", "Reset", "GetNextUpdateTime", "GetStatusInfo",
    };
    return names[method];
}

void ScriptMethods::SetInstance(ScriptRef newInstance)
{
    // The lookups finish before either member changes, so the flags in use match the old instance
    // until both are replaced.
    std::bitset<METHOD_COUNT> found;
    for (std::size_t method = 0; method < METHOD_COUNT; ++method)
        found[method] = PyEmbed_HasAttr(newInstance.Get(), GetName(static_cast<Method>(method)));
    present = found;
    instance = std::move(newInstance);
}

void ScriptMethods::Call(Method method)
{
    if (Has(method) && !PyEmbed_CallMethod(instance.Get(), GetName(method)))
        Drop(method);
}

std::optional<float> ScriptMethods::AskNextUpdateTime() const
{
    const std::optional<float> delay = PyEmbed_CallMethod<float>(instance.Get(), GetName(GET_NEXT_UPDATE_TIME));
    // NaN has to be caught here, because std::clamp would pass it through.
    if (!delay || std::isnan(*delay))
        return {};
    // At game time 3 a delay of -5 gives 0, not -2, and an infinite delay gives the largest float.
    return std::clamp(gameClock.gameTime + *delay, 0.0f, std::numeric_limits<float>::max());
}

bool ScriptMethods::LogStatusInfo(const ScriptRef& object)
{
    const auto text = PyEmbed_CallMethod<std::string>(object.Get(), GetName(GET_STATUS_INFO));
    if (!text)
        return false;
    const AILogScope leaf("%s", text->c_str());
    return true;
}

void ScriptMethods::Fields(Record& record)
{
    if (record.Flag(static_cast<bool>(instance)))
        PyEmbed_Field(record, instance);
    // Seven methods fit in this byte; it has room for one more.
    auto bits = static_cast<std::uint8_t>(present.to_ulong());
    record.Values(bits);
    present = instance.IsNone() ? 0 : bits; // what an ended mission has left comes back as None
}
