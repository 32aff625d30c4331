#pragma once

#include "ships/subsystems/ShipSubsystem.h"

// The subsystem that stands for the hull. The ship's damage handling gives it meaning.
class HullClass : public ShipSubsystem {
    RK_CLASS(HullClass, ShipSubsystem, CT_HULL_SUBSYSTEM, Creatable{}, OwnHandlers{})

    using ShipSubsystem::ShipSubsystem;

    void Update(float dt) override;
};
