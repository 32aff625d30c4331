/*
 * Describes RKString to scripts through one constant function table and the class description
 * built from it. Append is the entry that differs in kind: it returns a new joined string and
 * changes neither of its two operands.
 */
#include "framework/texts/RKString.h"
#include "script/ValueTypes.h"

namespace Bindings {

static constexpr ScriptFunction stringFunctions[] = {
    create<RKString, const char*>(""),
    method<&RKString::GetLength>("GetLength"),
    method<&RKString::GetCString>("GetCString"),
    method<&RKString::SetString>("SetString"),
    method<&RKString::Find>("Find", 0, false),
    method<&RKString::FindC>("FindC", 0, false),
    method<&RKString::Compare>("Compare", false),
    method<&RKString::CompareC>("CompareC", false),
    method<+[](const RKString& first, const RKString& second) { return first + second; }>("Append"),
};
extern constinit const ScriptClass stringScript = scriptClass<RKString>(stringFunctions, DIES_WITH_SHADOW);

} // namespace Bindings
