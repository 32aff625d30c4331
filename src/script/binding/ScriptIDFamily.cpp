/*
 * Keeps one ID family and matches classes against its root.
 */
#include "script/binding/ScriptIDFamily.h"

static const ScriptIDFamily* theIDFamily = nullptr;

void SetIDFamily(const ScriptIDFamily& family) { theIDFamily = &family; }

const ScriptIDFamily* FindIDFamily(const NiRTTI& type)
{
    // Until a family is set, every class gets null.
    return theIDFamily && type.IsKindOf(*theIDFamily->root) ? theIDFamily : nullptr;
}
