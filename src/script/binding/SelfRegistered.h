#pragma once

#include "script/binding/ScriptTable.h"

// For a class that is neither an RKObject nor an NiObject, but enters itself in LivingAddresses. The bindings then
// leave its entry alone, which must outlast a `delete_` that the object's owner prevents.
constexpr ScriptClass selfRegistered(ScriptClass table)
{
    table.classOf = nullptr;
    return table;
}
