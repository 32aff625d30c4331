/*
 * Gives hulls a creatable class whose fields, record and marker are inherited unchanged.
 */
#pragma once

#include "ships/properties/SubsystemProperty.h"

// Describes a hull section.
class HullProperty : public SubsystemProperty {
    RK_CLASS(HullProperty, SubsystemProperty, CT_HULL_PROPERTY, Creatable{})
    using SubsystemProperty::SubsystemProperty;
};
