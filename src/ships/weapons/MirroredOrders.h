#pragma once

#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/events/RKEventManager.h"
#include "ships/weapons/StartFiringEvent.h"
#include "ships/weapons/WeaponSystem.h"
#include "world/objects/ObjectClass.h"

// The base of the two beam systems. Beams do not travel as messages: every machine of a multiplayer game runs its own
// copy, so the orders are mirrored instead. A local order posts a _NOTIFY event, which the match forwards. It arrives
// as the plain event, whose handler carries it out without notifying again.
//
// `System` is the derived class. It only makes the handlers of the two systems distinct functions.
template <class System> class MirroredOrders : public WeaponSystem {
public:
    using WeaponSystem::WeaponSystem;

    void StartFiringAt(ObjectClass* target, const NiPoint3* offset) override
    {
        WeaponSystem::StartFiringAt(target, offset);
        if (!ShouldNotify())
            return;
        auto* const order = NewEvent<StartFiringEvent>(ET_START_FIRING_NOTIFY, nullptr, this);
        order->SetTarget(target);
        order->SetOffset(offset);
        g_kEventManager.AddEvent(order);
    }

    void StopFiring() override
    {
        if (ShouldNotify())
            g_kEventManager.AddEvent(NewEvent(ET_STOP_FIRING_NOTIFY, nullptr, this));
        WeaponSystem::StopFiring();
    }

    // Dropping the last target is not notified: the state message carries the end of firing.
    void StopFiringAtTargetAndNotify(ObjectClass* target)
    {
        const ObjectInUse shipInUse(GetOwningObject());
        const ObjRef<RKObject> dropped = target;
        StopFiringAtTarget(target);
        if (ShouldNotify())
            g_kEventManager.AddEvent(NewEvent<RKObjPtrEvent>(ET_STOP_FIRING_AT_TARGET_NOTIFY, nullptr, this, dropped));
    }

protected:
    void StartFiringHandler(RKEvent* event)
    {
        Obey<StartFiringEvent>(event, [this](const StartFiringEvent& order) {
            const NiPoint3 offset = order.GetOffset();
            StartFiringAt(order.GetTarget(), &offset);
        });
    }

    void StopFiringHandler(RKEvent* event)
    {
        Obey<RKEvent>(event, [this](const RKEvent&) { StopFiring(); });
    }

    void StopFiringAtTargetHandler(RKEvent* event)
    {
        Obey<RKObjPtrEvent>(event, [this](const RKObjPtrEvent& order) {
            StopFiringAtTargetAndNotify(Cast<ObjectClass>(order.GetValue().Get()));
        });
    }

private:
    bool ShouldNotify() const { return notifyPeers && IsTryingToFire() && localMachine.IsMultiplayer(); }

    template <class Order> void Obey(RKEvent* event, auto carryOut)
    {
        const ObjectInUse shipInUse(GetOwningObject());
        if (const Order* const order = Cast<Order>(event)) {
            notifyPeers = false;
            carryOut(*order);
            notifyPeers = true;
        }
        CallNextHandler(event);
    }
};
