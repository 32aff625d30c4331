/*
 * Passes game events on to a target selecting node. The Watch methods subscribe to events of the
 * target group, the own ship and the current target. The handlers look the node up by its ID when
 * an event arrives, then ask it for an early update or hand it the damage taken. Only the target's
 * subscriptions are ever exchanged, so WatchTarget has to know which object it watched last.
 */
#include "ai/preprocessors/OSTEventHandler.h"

#include "ai/preprocessors/OptimizedSelectTarget.h"
#include "ai/preprocessors/Subscription.h"
#include "framework/EventTypes.h"
#include "framework/objects/Record.h"
#include "ships/ShipClass.h"
#include "ships/subsystems/HullClass.h"
#include "ships/weapons/WeaponHitEvent.h"
#include "world/objects/ObjectGroup.h"

#include <array>

OSTEventHandler::OSTEventHandler(const OptimizedSelectTarget& node) : nodeID(node.GetID()) {}

void OSTEventHandler::WatchGroup(ObjectGroup& group)
{
    group.SetEventFlag(ObjectGroup::GROUP_CHANGED | ObjectGroup::ENTERED_SET);
    // Decloaking is watched on every object, since a group is matched by name. ObjectDecloaked
    // sorts out those that do not belong to it.
    const Subscription subscriptions[] = {
        {ET_OBJECT_GROUP_CHANGED, &group, HandlerName<&OSTEventHandler::TargetListChanged>()},
        {ET_OBJECT_GROUP_OBJECT_ENTERED_SET, &group, HandlerName<&OSTEventHandler::TargetEnteredSet>()},
        {ET_DECLOAK_BEGINNING, ANY_TARGET, HandlerName<&OSTEventHandler::ObjectDecloaked>()},
    };
    Subscribe(*this, subscriptions);
}

void OSTEventHandler::WatchShip(ShipClass& ship)
{
    const Subscription subscriptions[] = {
        {ET_ENTERED_SET, &ship, HandlerName<&OSTEventHandler::OurShipEnteredSet>()},
        {ET_WEAPON_HIT, &ship, HandlerName<&OSTEventHandler::DamageEvent>()},
    };
    Subscribe(*this, subscriptions);
}

void OSTEventHandler::WatchTarget(ObjectClass* newTarget)
{
    // Subscribing and unsubscribing both build their list here, so the two cannot drift apart and
    // leave a subscription behind. One handler serves all three ways to lose a target.
    const auto lossOf = [handler = HandlerName<&OSTEventHandler::TargetGone>()](ObjectClass* object) {
        return std::array{Subscription{ET_EXITED_SET, object, handler},
                          Subscription{ET_OBJECT_DESTROYED, object, handler},
                          Subscription{ET_CLOAK_COMPLETED, object, handler}};
    };
    // The same target again needs no change, and two nulls end here too.
    if (newTarget == target)
        return;
    // The old target is released first, while the member still names it. A null newTarget only
    // ends the watch.
    if (target)
        Unsubscribe(*this, lossOf(target));
    if (newTarget)
        Subscribe(*this, lossOf(newTarget));
    target = newTarget;
}

OptimizedSelectTarget* OSTEventHandler::GetNode() const
{
    // The handler may outlive its node, so it keeps an ID instead of a pointer. A lookup that
    // finds nothing gives null, and the handlers then do nothing. The type is checked because the
    // cast below does not check it.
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
    // The group is asked for at each event, so a node that has none at that moment ignores the
    // decloaking.
    if (node && object && node->GetTargetGroup() && node->GetTargetGroup()->IsNameInGroup(object->GetName()))
        ForceUpdate();
}

void OSTEventHandler::DamageEvent(RKEvent* event)
{
    OptimizedSelectTarget* const node = GetNode();
    const WeaponHitEvent* const hit = Cast<WeaponHitEvent>(event);
    const ShipClass* const ship = Cast<ShipClass>(event->GetDestination());
    // Stays 0 without a ship or a hull, which the test below uses to avoid a division by zero.
    const float maxCondition = ship && ship->GetHull() ? ship->GetHull()->GetMaxCondition() : 0;
    // Damage is stored as a share of the hull's maximum: 50 points on a hull of 1000 count as
    // 0.05. Hits without a firing object are dropped, as there is nobody to hold them against.
    if (node && hit && hit->GetFiringObject() && maxCondition > 0)
        node->RememberDamage(*hit->GetFiringObject(), hit->GetDamage() / maxCondition);
}

void OSTEventHandler::Fields(Record& record)
{
    RKEventHandlerObject::Fields(record);
    record.Values(nodeID);
    // The target is saved too, so that after loading WatchTarget can still unsubscribe from the
    // right object.
    record.Ref(target);
}

ClassHandlers OSTEventHandler::Handlers()
{
    // These are the same six handlers that the Watch methods subscribe.
    return {
        Unbound<&OSTEventHandler::TargetListChanged>("OSTEventHandler::TargetListChanged"),
        Unbound<&OSTEventHandler::TargetEnteredSet>("OSTEventHandler::TargetEnteredSet"),
        Unbound<&OSTEventHandler::OurShipEnteredSet>("OSTEventHandler::OurShipEnteredSet"),
        Unbound<&OSTEventHandler::TargetGone>("OSTEventHandler::TargetGone"),
        Unbound<&OSTEventHandler::ObjectDecloaked>("OSTEventHandler::ObjectDecloaked"),
        Unbound<&OSTEventHandler::DamageEvent>("OSTEventHandler::DamageEvent"),
    };
}
