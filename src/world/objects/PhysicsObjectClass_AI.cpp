/*
 * Gives an object its AI tree through the scheduler, and ends trees that are replaced or whose
 * object goes away. When SetAI finds a tree still flying, PlanHandover notes it under the ID of
 * the new one, and AIFinishedBuilding removes it once the new one reports that it is built. Since
 * scripts run in between, the object is held by a reference that is tested again before its
 * members are used.
 */
#include "world/objects/PhysicsObjectClass.h"
#include "ai/AIScheduler.h"
#include "framework/EventTypes.h"
#include "framework/events/TypedEvents.h"

// The AI tree that flies an object, and the handover from one tree to the next.

ArtificialIntelligence* PhysicsObjectClass::GetAI() const { return AIScheduler::Get().FindAIOfObject(*this); }
bool PhysicsObjectClass::HasBuildingAIs() const { return AIScheduler::Get().HasBuildingAIs(*this); }

// Removing a tree runs its scripts, which may delete this object.
std::int32_t PhysicsObjectClass::SetAI(ArtificialIntelligence* ai, bool keepOld, bool /*notify*/)
{
    if (!ai) {
        ClearAI();
        return 0;
    }
    if (ai->IsDestroyed())
        return 0;
    // Already the root that flies this object: going on would pull a running tree out of its
    // holder.
    if (ai->GetObject() == this && ai->HasHolder() && !ai->GetParent())
        return ai->GetID();

    const AICallScope call;
    const ObjRef<PhysicsObjectClass> self = this;
    AIScheduler& scheduler = AIScheduler::Get();
    ai->LeaveHolder(); // first, because it may be part of a tree that is about to be deleted
    if (self)
        scheduler.RemoveAIsOfObject(*this);
    if (self && !keepOld && GetAI())
        ClearAI();
    if (!self)
        return 0;

    // Looked up before the new tree is added, so that it can only be the predecessor. Without
    // `keepOld` there is normally none left, and no handover is planned.
    const ArtificialIntelligence* const old = GetAI();
    ai->SetObject(this);
    const std::int32_t id = scheduler.AddAI(*ai);
    if (self && old && id)
        PlanHandover(id, old->GetID());
    return id;
}

void PhysicsObjectClass::PlanHandover(std::int32_t newID, std::int32_t oldID)
{
    HashMap<std::int32_t, std::int32_t> pending;
    for (const auto& [successor, replaced] : replacedAIs) {
        // A successor that no longer exists will not report, so its entry is dropped.
        if (!ArtificialIntelligence::GetAIByID(successor))
            continue;
        pending[successor] = replaced;
        // Say tree 5 flies, 7 is built and noted as replacing 5, and 9 is added. The entry for 9
        // then names 7 instead of 5, so the event of 7 ends 5 and that of 9 ends 7.
        if (replaced == oldID) // the successor is built already, and the event that ends the old tree is on its way
            oldID = successor;
    }
    pending[newID] = oldID;
    replacedAIs = std::move(pending);
}

void PhysicsObjectClass::ClearAI(bool deleteIt, ArtificialIntelligence* ai)
{
    AIScheduler& scheduler = AIScheduler::Get();
    if (ai) {
        // A tree that flies another object is left alone.
        if (ai->GetObject() == this)
            scheduler.RemoveAI(*ai, deleteIt);
        return;
    }
    const ObjRef<PhysicsObjectClass> self = this;
    scheduler.RemoveAIsOfObject(*this);
    // Asks again after each removal, because its scripts may have deleted the object or given it
    // another tree. This ends only if RemoveAI makes GetAI stop finding the tree, also when it is
    // not deleted.
    while (ArtificialIntelligence* const tree = self ? GetAI() : nullptr)
        scheduler.RemoveAI(*tree, deleteIt);
}

void PhysicsObjectClass::AIFinishedBuilding(RKEvent* event)
{
    const auto* finished = Cast<RKIntEvent>(event);
    const std::int32_t* oldID = finished ? replacedAIs.Find(finished->GetValue()) : nullptr;
    if (!oldID)
        return;
    // Kept as an ID and not as a pointer, since the old tree may have ended by itself meanwhile.
    ArtificialIntelligence* const replaced = ArtificialIntelligence::GetAIByID(*oldID);
    // Goes before the removal, whose scripts may plan another handover or delete this object.
    replacedAIs.Remove(finished->GetValue());
    // The tree may have been given to another object since, and must then live on.
    if (replaced && replaced->GetObject() == this)
        AIScheduler::Get().RemoveAI(*replaced, true);
}

void PhysicsObjectClass::DeleteMeStage1(RKEvent* event)
{
    // The trees end before the next handler sees the event.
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
