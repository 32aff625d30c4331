#pragma once

#include "ships/properties/SubsystemProperty.h"

// Describes a power plant with its two batteries and the conduits that lead from them.
class PowerProperty : public SubsystemProperty {
    RK_CLASS(PowerProperty, SubsystemProperty, CT_POWER_PROPERTY, Creatable{})
    using SubsystemProperty::SubsystemProperty;

    float mainBatteryLimit = 70000;
    float backupBatteryLimit = 10000;
    float mainConduitCapacity = 400;   // per second
    float backupConduitCapacity = 200; // per second
    float powerOutput = 100;           // per second

    using Rows = PropertyRows<PropertyRow<"MainBatteryLimit", &PowerProperty::mainBatteryLimit>,
                              PropertyRow<"BackupBatteryLimit", &PowerProperty::backupBatteryLimit>,
                              PropertyRow<"MainConduitCapacity", &PowerProperty::mainConduitCapacity>,
                              PropertyRow<"BackupConduitCapacity", &PowerProperty::backupConduitCapacity>,
                              PropertyRow<"PowerOutput", &PowerProperty::powerOutput>>;

    void Fields(Record& record) override;
    void WriteInit(RKFileStream& stream, const char* variable) override;
};
