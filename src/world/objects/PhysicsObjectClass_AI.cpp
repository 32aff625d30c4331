#include "ai/AIScheduler.h"
#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKHandlerTable.h"
#include "framework/events/TypedEvents.h"
#include "world/objects/PhysicsObjectClass.h"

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

namespace {
constexpr char AI_FINISHED_BUILDING[] = "PhysicsObjectClass::AIFinishedBuilding";
constexpr char OBJECT_DELETED[] = "PhysicsObjectClass::DeleteMeStage1";
constexpr char OBJECT_DESTROYED[] = "PhysicsObjectClass::ObjectDestroyedHandler";
} // namespace

void PhysicsObjectClass::RegisterHandlers()
{
    HandlerRegistry& handlers = g_kEventManager.GetHandlers();
    handlers.Register<&PhysicsObjectClass::AIFinishedBuilding>(AI_FINISHED_BUILDING);
    handlers.Register<&PhysicsObjectClass::DeleteMeStage1>(OBJECT_DELETED);
    handlers.Register<&PhysicsObjectClass::ObjectDestroyedHandler>(OBJECT_DESTROYED);
}

void PhysicsObjectClass::AddClassHandlers()
{
    RKHandlerTable& table = RKHandlerTable::Of<PhysicsObjectClass>();
    table.AddHandler(ET_AI_FINISHED_BUILDING, AI_FINISHED_BUILDING);
    table.AddHandler(ET_DELETE_OBJECT_PUBLIC, OBJECT_DELETED);
    table.AddHandler(ET_OBJECT_DESTROYED, OBJECT_DESTROYED);
}
