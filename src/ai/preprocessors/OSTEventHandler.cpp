#include "ai/preprocessors/OSTEventHandler.h"

#include "ai/preprocessors/OptimizedSelectTarget.h"
#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/objects/Record.h"
#include "ships/ShipClass.h"
#include "ships/subsystems/HullClass.h"
#include "ships/weapons/WeaponHitEvent.h"
#include "world/objects/ObjectGroup.h"

OSTEventHandler::OSTEventHandler(const OptimizedSelectTarget& node) : nodeID(node.GetID()) {}

void OSTEventHandler::WatchGroup(ObjectGroup& group)
{
    group.SetEventFlag(ObjectGroup::GROUP_CHANGED | ObjectGroup::ENTERED_SET);
    g_kEventManager.AddBroadcastHandler(ET_OBJECT_GROUP_CHANGED, this,
                                        HandlerName<&OSTEventHandler::TargetListChanged>(), RKHandler::PROGRAM, &group);
    g_kEventManager.AddBroadcastHandler(ET_OBJECT_GROUP_OBJECT_ENTERED_SET, this,
                                        HandlerName<&OSTEventHandler::TargetEnteredSet>(), RKHandler::PROGRAM, &group);
    g_kEventManager.AddBroadcastHandler(ET_DECLOAK_BEGINNING, this, HandlerName<&OSTEventHandler::ObjectDecloaked>());
}

void OSTEventHandler::WatchShip(ShipClass& ship)
{
    g_kEventManager.AddBroadcastHandler(ET_ENTERED_SET, this, HandlerName<&OSTEventHandler::OurShipEnteredSet>(),
                                        RKHandler::PROGRAM, &ship);
    g_kEventManager.AddBroadcastHandler(ET_WEAPON_HIT, this, HandlerName<&OSTEventHandler::DamageEvent>(),
                                        RKHandler::PROGRAM, &ship);
}

void OSTEventHandler::WatchTarget(ObjectClass* newTarget)
{
    if (newTarget == target)
        return;
    const char* const handler = HandlerName<&OSTEventHandler::TargetGone>();
    for (const std::int32_t eventType : {ET_EXITED_SET, ET_OBJECT_DESTROYED, ET_CLOAK_COMPLETED}) {
        if (target)
            g_kEventManager.RemoveBroadcastHandler(eventType, this, handler, target);
        if (newTarget)
            g_kEventManager.AddBroadcastHandler(eventType, this, handler, RKHandler::PROGRAM, newTarget);
    }
    target = newTarget;
}

OptimizedSelectTarget* OSTEventHandler::GetNode() const
{
    ArtificialIntelligence* const node = ArtificialIntelligence::GetAIByID(nodeID);
    return node && node->IsAIType(AIType::SELECT_TARGET) ? static_cast<OptimizedSelectTarget*>(node) : nullptr;
}

void OSTEventHandler::ForceUpdate() const
{
    if (OptimizedSelectTarget* const node = GetNode())
        node->ForceUpdate();
}

void OSTEventHandler::ObjectDecloaked(RKEvent* event)
{
    const OptimizedSelectTarget* const node = GetNode();
    const ObjectClass* const object = Cast<ObjectClass>(event->GetDestination());
    if (node && object && node->GetTargetGroup() && node->GetTargetGroup()->IsNameInGroup(object->GetName()))
        ForceUpdate();
}

void OSTEventHandler::DamageEvent(RKEvent* event)
{
    OptimizedSelectTarget* const node = GetNode();
    const WeaponHitEvent* const hit = Cast<WeaponHitEvent>(event);
    const ShipClass* const ship = Cast<ShipClass>(event->GetDestination());
    const float maxCondition = ship && ship->GetHull() ? ship->GetHull()->GetMaxCondition() : 0;
    if (node && hit && hit->GetFiringObject() && maxCondition > 0)
        node->RememberDamage(*hit->GetFiringObject(), hit->GetDamage() / maxCondition);
}

void OSTEventHandler::Fields(Record& record)
{
    RKEventHandlerObject::Fields(record);
    record.Values(nodeID);
    record.Ref(target);
}

ClassHandlers OSTEventHandler::Handlers()
{
    return {
        Unbound<&OSTEventHandler::TargetListChanged>("OSTEventHandler::TargetListChanged"),
        Unbound<&OSTEventHandler::TargetEnteredSet>("OSTEventHandler::TargetEnteredSet"),
        Unbound<&OSTEventHandler::OurShipEnteredSet>("OSTEventHandler::OurShipEnteredSet"),
        Unbound<&OSTEventHandler::TargetGone>("OSTEventHandler::TargetGone"),
        Unbound<&OSTEventHandler::ObjectDecloaked>("OSTEventHandler::ObjectDecloaked"),
        Unbound<&OSTEventHandler::DamageEvent>("OSTEventHandler::DamageEvent"),
    };
}
