/*
 * Exposes the cloaking subsystem to scripts through one table, which AddCloakBindings registers.
 */
#include "bindings/ships/SubsystemBindings.h"
#include "ships/properties/CloakingSubsystemProperty.h"
#include "ships/subsystems/CloakingSubsystem.h"

namespace Bindings {

// The cloak time and the shield delay are entered with function, not method, so they are read and
// set without naming a subsystem. The other named entries act on the one subsystem they are called
// on.
constexpr ScriptFunction cloakFunctions[] = {
    createSubsystem<CloakingSubsystem>,
    method<&CloakingSubsystem::GetProperty>("GetProperty"),
    method<&CloakingSubsystem::StartCloaking>("StartCloaking"),
    method<&CloakingSubsystem::StopCloaking>("StopCloaking"),
    method<&CloakingSubsystem::InstantCloak>("InstantCloak"),
    method<&CloakingSubsystem::InstantDecloak>("InstantDecloak"),
    method<&CloakingSubsystem::IsCloaked>("IsCloaked"),
    method<&CloakingSubsystem::IsTryingToCloak>("IsTryingToCloak"),
    method<&CloakingSubsystem::IsCloaking>("IsCloaking"),
    method<&CloakingSubsystem::IsDecloaking>("IsDecloaking"),
    function<&CloakingSubsystem::GetCloakTime>("GetCloakTime"),
    function<&CloakingSubsystem::SetCloakTime>("SetCloakTime"),
    function<&CloakingSubsystem::GetShieldDelay>("GetShieldDelay"),
    function<&CloakingSubsystem::SetShieldDelay>("SetShieldDelay"),
};

void AddCloakBindings() { AddClass(scriptClass<CloakingSubsystem>(cloakFunctions)); }

} // namespace Bindings
