/*
 * Describes the script-visible point types as constant tables, each wrapped in a ScriptClass that
 * other source files can refer to. A table has to stand above the ScriptClass built from it.
 */
#include "engine/NiPoint2.h"
#include "framework/math/RKColorA.h"
#include "framework/math/RKMatrix3.h"
#include "framework/math/RKPoint3.h"
#include "script/ScriptTable.h"

namespace Bindings {

// One zero for each float parameter, so a script that gives no coordinates gets the point (0, 0).
static constexpr ScriptFunction niPoint2Functions[] = {
    create<NiPoint2, float, float>(0, 0),
    field<&NiPoint2::x>("x"),
    field<&NiPoint2::y>("y"),
};
// Without extern, a const at namespace scope could not be named from another source file.
// constinit stops the build if the value cannot be computed at compile time.
extern constinit const ScriptClass niPoint2Script = scriptClass<NiPoint2>(niPoint2Functions, DIES_WITH_SHADOW);

static constexpr ScriptFunction niPoint3Functions[] = {
    create<NiPoint3, float, float, float>(0, 0, 0),
    field<&NiPoint3::x>("x"),
    field<&NiPoint3::y>("y"),
    field<&NiPoint3::z>("z"),
    method<&NiPoint3::Length>("Length"),
    method<&NiPoint3::Unitize>("Unitize"),
};
extern constinit const ScriptClass niPoint3Script = scriptClass<NiPoint3>(niPoint3Functions, DIES_WITH_SHADOW);

// GetModelForward is listed with function, not method, because it is called without a point to
// work on.
static constexpr ScriptFunction rkPoint3Functions[] = {
    create<RKPoint3>(),
    function<&RKPoint3::GetModelForward>("GetModelForward"),
    method<&RKPoint3::SetXYZ>("SetXYZ"),
};
extern constinit const ScriptClass rkPoint3Script = scriptClass<RKPoint3>(rkPoint3Functions, DIES_WITH_SHADOW);

} // namespace Bindings
