#pragma once

#include "framework/events/RKEvent.h"
#include "framework/math/RKPoint3.h"
#include "ships/weapons/TargetEntry.h"

// The order to a weapon system to start firing, as it is mirrored to the other machines of a multiplayer game. A
// message holds the aim point in four bytes, relative to the target's radius. Duplicates name no target.
class StartFiringEvent : public RKEvent {
    RK_CLASS(StartFiringEvent, RKEvent, CT_START_FIRING_EVENT, Creatable{})
    using RKEvent::RKEvent;

    ObjectClass* GetTarget() const;
    void SetTarget(ObjectClass* object);
    RKPoint3 GetOffset() const { return target.offset; }
    // Null stands for the target's default aim point (see `TargetEntry::Of`), so set the target first.
    void SetOffset(const NiPoint3* offset) { target = TargetEntry::Of(GetTarget(), offset); }

    void Fields(Record& record) override;

private:
    TargetEntry target;
};
