#include "world/objects/PhysicsObjectClass.h"
#include "ai/AIScheduler.h"
#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"

// Who flies an object, and how one takes over from another.

ArtificialIntelligence* PhysicsObjectClass::GetAI() const { return AIScheduler::Get().FindAIOfObject(GetObjID()); }
bool PhysicsObjectClass::HasBuildingAIs() const { return AIScheduler::Get().HasBuildingAIs(GetObjID()); }

std::int32_t PhysicsObjectClass::SetAI(ArtificialIntelligence* ai, bool keepOld, bool notify)
{
    if (!ai) {
        ClearAI();
        return 0;
    }
    AIScheduler& scheduler = AIScheduler::Get();
    scheduler.RemoveAIsOfObject(GetObjID());
    const ArtificialIntelligence* old = GetAI();
    if (old && !keepOld) {
        ClearAI();
        old = nullptr;
    }
    ai->SetOwnerID(GetObjID());
    const std::int32_t id = scheduler.AddAI(*ai);
    if (old)
        replacedAIs[id] = old->GetID();
    if (!notify)
        scheduler.OnAISet(*ai);
    return id;
}

void PhysicsObjectClass::ClearAI(bool deleteIt, ArtificialIntelligence* ai)
{
    AIScheduler& scheduler = AIScheduler::Get();
    if (ai) {
        if (ai->GetOwnerID() == GetObjID())
            scheduler.RemoveAI(*ai, deleteIt);
        return;
    }
    scheduler.RemoveAIsOfObject(GetObjID());
    while (ArtificialIntelligence* flying = GetAI())
        if (!scheduler.RemoveAI(*flying, deleteIt))
            return;
}

void PhysicsObjectClass::AIFinishedBuilding(RKEvent* event)
{
    const auto* finished = Cast<RKIntEvent>(event);
    const std::int32_t* old = finished ? replacedAIs.Find(finished->GetValue()) : nullptr;
    if (!old)
        return;
    ArtificialIntelligence* const replaced = AIScheduler::Get().GetAIByID(*old);
    replacedAIs.Remove(finished->GetValue());
    if (replaced)
        AIScheduler::Get().RemoveAI(*replaced, true);
}

void PhysicsObjectClass::DeleteMeStage1(RKEvent* event)
{
    ClearAI();
    CallNextHandler(event);
}

void PhysicsObjectClass::ObjectDestroyedHandler(RKEvent* event)
{
    ClearAI();
    CallNextHandler(event);
}

ClassHandlers PhysicsObjectClass::Handlers()
{
    return {
        On<&PhysicsObjectClass::AIFinishedBuilding>(ET_AI_FINISHED_BUILDING, "PhysicsObjectClass::AIFinishedBuilding"),
        On<&PhysicsObjectClass::DeleteMeStage1>(ET_DELETE_OBJECT_PUBLIC, "PhysicsObjectClass::DeleteMeStage1"),
        On<&PhysicsObjectClass::ObjectDestroyedHandler>(ET_OBJECT_DESTROYED,
                                                        "PhysicsObjectClass::ObjectDestroyedHandler"),
    };
}
