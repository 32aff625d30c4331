// The AI that a ship is given during a warp. The scheduler builds and owns it, but does not run it until the arrival.
// Every step here can run scripts, which may delete the ship.

#include "ships/subsystems/WarpEngineSubsystem.h"
#include "ai/AIScheduler.h"
#include "ships/ShipClass.h"

#include <utility>

std::int32_t WarpEngineSubsystem::SetPendingAI(ArtificialIntelligence& ai, bool keepOld, bool notify)
{
    if (ai.IsDestroyed())
        return 0;
    if (ai.GetID() == pendingAI.id && ai.HasHolder() && !ai.GetParent() && ai.GetObject() == GetParentShip()) {
        pendingAI = {pendingAI.id, keepOld, notify};
        return pendingAI.id;
    }

    const AICallScope call;
    const ObjRef<WarpEngineSubsystem> self = this;
    ai.LeaveHolder(); // First, because it may be part of the tree that is about to be deleted.
    if (self)
        ClearPendingAI(true);
    if (!self)
        return 0;
    ai.SetObject(GetParentShip());
    const std::int32_t id = AIScheduler::Get().AddAI(ai, true);
    if (self)
        pendingAI = {id, keepOld, notify};
    return id;
}

void WarpEngineSubsystem::ClearPendingAI(bool remove, const ArtificialIntelligence* ai)
{
    if (ai && ai->GetID() != pendingAI.id)
        return;
    ArtificialIntelligence* const waiting = ArtificialIntelligence::GetAIByID(std::exchange(pendingAI, {}).id);
    if (waiting && remove && waiting->GetObject() == GetParentShip())
        AIScheduler::Get().RemoveAI(*waiting, true);
}

// The AI is forgotten before it is handed over, because `SetAI` may call `ClearAI`. It has not begun, so taking it back
// from the scheduler must not report it as done.
void WarpEngineSubsystem::StartPendingAI(ShipClass& ship)
{
    const PendingAI pending = std::exchange(pendingAI, {});
    ArtificialIntelligence* const ai = ArtificialIntelligence::GetAIByID(pending.id);
    if (!ai || ai->GetObject() != &ship)
        return;
    const AICallScope call;
    const ObjRef<ShipClass> arrived = &ship;
    if (AIScheduler::Get().RemoveAI(*ai, false, false) && arrived)
        arrived->SetAI(ai, pending.keepOld, pending.notify);
}
