#pragma once

#include "script/binding/Bindings.h"
#include "ships/subsystems/ShipSubsystem.h"

#include <vector>

namespace Bindings {

// The first line of every subsystem class's table: <Class>_Create().
template <class Subsystem>
inline constexpr ScriptFunction createSubsystem = function<&ScriptLines::Make<Subsystem>>("Create");

// Scripts get each element as an instance of its own class.
inline std::vector<ShipSubsystem*> AsTuple(const ShipSubsystem::List& subsystems)
{
    std::vector<ShipSubsystem*> tuple;
    for (const auto& subsystem : subsystems)
        tuple.push_back(subsystem.get());
    return tuple;
}

} // namespace Bindings
