#pragma once

#include "ai/preprocessors/OTREventHandler.h"
#include "engine/math/NiPoint3.h"
#include "framework/actions/RKCondition.h"
#include "framework/objects/Ownership.h"

#include <vector>

// The built-in form of the script condition "ConditionTorpsReady": true while a torpedo tube that faces in a given
// direction is loaded and can fire. It follows the tubes' events, whether it is active or not.
//
// The ship and its tubes are looked up once, so create the condition when the ship is named, built and in a set.
class OptimizedTorpsReady : public RKCondition {
    RK_CLASS(OptimizedTorpsReady, RKCondition, CT_OPT_TORPS_READY, Creatable{}, SeenAs{"RKCondition"})
    using RKCondition::RKCondition;

    // Takes the arguments of `ConditionScript_Create`: module, class, the ship's name and optionally a unit direction
    // in the ship's model space, without which no tube counts. Returns null if they are of other types.
    static RKCondition* Create(_object* arguments);

    void Evaluate();

    void Fields(Record& record) override;

private:
    void WatchTubes(ShipClass& ship, const NiPoint3& direction);

    Owned<OTREventHandler> eventHandler;
    std::vector<ObjRef<TorpedoTube>> tubes;
};
