/*
 * Describes RKObject to scripts in a constant table and publishes it as objectScript for other
 * source files.
 */
#include "framework/objects/RKObject.h"
#include "script/ScriptTable.h"

namespace Bindings {

// Destroy checks its pointer first, so calling it without an object does nothing. Print carries
// two default arguments, 0 and -1.
static constexpr ScriptFunction objectFunctions[] = {
    method<&RKObject::GetObjType>("GetObjType"),
    method<&RKObject::IsTypeOf>("IsTypeOf"),
    method<&RKObject::GetObjID>("GetObjID"),
    method<+[](RKObject* object) { if (object) object->Destroy(); }>("Destroy"),
    method<&RKObject::Print>("Print", 0, -1),
    function<&RKObject::GetIndentString>("GetIndentString"),
    function<&RKObject::SetIncrementID>("SetIncrementID"),
    function<&RKObject::IsIncrementID>("IsIncrementID"),
    function<+[](std::int32_t id) { return RKObject::GetObjectByID(id); }>("GetRKObjectPtr"),
};
extern constinit const ScriptClass objectScript = scriptClass<RKObject>(objectFunctions);

} // namespace Bindings
