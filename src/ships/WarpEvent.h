#pragma once

#include "engine/math/NiPoint3.h"
#include "framework/events/RKEvent.h"
#include "framework/texts/OptionalText.h"

// A ship goes into warp, and where it will come out. Duplicates name no destination.
class WarpEvent : public RKEvent {
    RK_CLASS(WarpEvent, RKEvent, CT_WARP_EVENT, Creatable{})
    using RKEvent::RKEvent;

    // Texts or null; of longer ones the first 127 characters are saved and sent.
    const char* GetDestinationSetName() const { return destinationSetName.Get(); }
    void SetDestinationSetName(const char* name) { destinationSetName = name; }
    const char* GetPlacementName() const { return placementName.Get(); } // messages leave it out
    void SetPlacementName(const char* name) { placementName = name; }

    const NiPoint3& GetExitPoint() const { return exitPoint; }
    void SetExitPoint(const NiPoint3& point) { exitPoint = point; }
    float GetDuration() const { return duration; } // seconds
    void SetDuration(float seconds) { duration = seconds; }

    void Fields(Record& record) override;

private:
    OptionalText destinationSetName, placementName;
    NiPoint3 exitPoint;
    float duration = 0;
};
