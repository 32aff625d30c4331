#pragma once

#include "ships/subsystems/ShipSubsystem.h"

// The subsystem that stands for the hull. It has no behaviour of its own; the ship's damage handling gives it meaning.
class HullClass : public ShipSubsystem {
    RK_CLASS(HullClass, ShipSubsystem, CT_HULL_SUBSYSTEM, Creatable{}, OwnHandlers{})

    using ShipSubsystem::ShipSubsystem;
};
