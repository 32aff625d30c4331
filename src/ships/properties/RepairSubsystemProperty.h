/*
 * Adds a repair rate and a number of teams to the values of a powered subsystem. Rows ties both to
 * their script names, and WriteInit puts them out in that order after the lines of the base
 * classes.
 */
#pragma once

#include "ships/properties/PoweredSubsystemProperty.h"

// Describes the repair system.
class RepairSubsystemProperty : public PoweredSubsystemProperty {
    RK_CLASS(RepairSubsystemProperty, PoweredSubsystemProperty, CT_REPAIR_SUBSYSTEM_PROPERTY, Creatable{})
    using PoweredSubsystemProperty::PoweredSubsystemProperty;

    float maxRepairPoints = 0;       // per second
    std::int32_t numRepairTeams = 1; // subsystems that are repaired at the same time

    using Rows = PropertyRows<PropertyRow<"MaxRepairPoints", &RepairSubsystemProperty::maxRepairPoints>,
                              PropertyRow<"NumRepairTeams", &RepairSubsystemProperty::numRepairTeams>>;

    void Fields(Record& record) override;
    void WriteInit(RKFileStream& stream, const char* variable) override;
};
