#pragma once

#include "ships/properties/SubsystemProperty.h"

// Describes a single engine. It becomes a child of the impulse or the warp engine system.
class EngineProperty : public SubsystemProperty {
    RK_CLASS(EngineProperty, SubsystemProperty, CT_ENGINE_PROPERTY, Creatable{})
    using SubsystemProperty::SubsystemProperty;

    enum Type : std::int32_t { EP_IMPULSE, EP_WARP };

    Type engineType = EP_IMPULSE;

    using Rows = PropertyRows<PropertyRow<"EngineType", &EngineProperty::engineType>>;

    void Fields(Record& record) override;
    void WriteInit(RKFileStream& stream, const char* variable) override;
};
