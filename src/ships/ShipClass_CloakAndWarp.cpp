// What the cloaking device and the warp engine mean for the ship as a whole.

#include "ships/ShipClass.h"
#include "ships/WarpEvent.h"
#include "ships/subsystems/CloakingSubsystem.h"
#include "ships/subsystems/WarpEngineSubsystem.h"
#include "ships/warp/WarpSequence.h"
#include "world/sets/SetClass.h"

// Answers the ship's questions about cloak and warp from the fitted subsystems, where a ship
// without the device or the engines answers no. Both feed UpdateHidden, which decides whether the
// ship is hidden. An AI set during a warp goes to the engines as pending instead of to the base
// class, so ClearAI has to clear both places. StartWarpHandler turns a warp order into a sequence
// and plays it.
bool ShipClass::IsCloaked() const
{
    const CloakingSubsystem* device = GetCloakingSubsystem();
    return device && device->IsCloaked();
}

bool ShipClass::IsCloakEngaged() const
{
    const CloakingSubsystem* device = GetCloakingSubsystem();
    return device && (device->IsCloaked() || device->IsCloaking() || device->IsDecloaking());
}

void ShipClass::StopCloaking()
{
    // A device that is already decloaking is left alone.
    if (CloakingSubsystem* device = GetCloakingSubsystem(); device && (device->IsCloaked() || device->IsCloaking()))
        device->StopCloaking();
}

bool ShipClass::IsWarping() const
{
    const WarpEngineSubsystem* engines = GetWarpEngineSubsystem();
    return engines && engines->IsWarping();
}

void ShipClass::UpdateHidden()
{
    const SetClass* set = GetContainingSet();
    // The local player's own ship is never hidden here. Others stay visible while the cloak is
    // still changing, as IsCloaked is asked and not IsCloakEngaged.
    SetHidden(!IsLocalPlayerShip() && (IsCloaked() || (set && set->IsTypeOf(CT_WARP_SET))));
}

void ShipClass::RefreshNode()
{
    DamageableObject::RefreshNode();
    if (WarpEngineSubsystem* engines = GetWarpEngineSubsystem())
        engines->RestoreStretch();
    if (CloakingSubsystem* device = GetCloakingSubsystem())
        device->RestoreCloakState();
}

std::int32_t ShipClass::SetAI(ArtificialIntelligence* ai, bool keepOld, bool notify)
{
    // A null AI goes to the base class even during a warp. IsWarping is true only if there are
    // engines, so the next line needs no check.
    if (ai && IsWarping())
        return GetWarpEngineSubsystem()->SetPendingAI(*ai, keepOld, notify);
    return DamageableObject::SetAI(ai, keepOld, notify);
}

void ShipClass::ClearAI(bool deleteIt, ArtificialIntelligence* ai)
{
    // The base class removes the waiting AI from the scheduler, like any other of this ship.
    if (WarpEngineSubsystem* engines = GetWarpEngineSubsystem())
        engines->ClearPendingAI(false, ai);
    DamageableObject::ClearAI(deleteIt, ai);
}

void ShipClass::StartWarpHandler(RKEvent* event)
{
    const auto* order = Cast<WarpEvent>(event);
    if (!order)
        return;
    auto* warp =
        WarpSequence::Create(*this, order->GetDestinationSetName(), order->GetDuration(), order->GetPlacementName());
    warp->SetExitPoint(order->GetExitPoint());
    warp->Play();
}
