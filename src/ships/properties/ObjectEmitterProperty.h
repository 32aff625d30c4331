/*
 * Adds the kind of released object to a position with axes; its single row follows the base's
 * fields in the record.
 */
#pragma once

#include "ships/properties/PositionOrientationProperty.h"

// A bay or launcher from which scripts release shuttles, probes or decoys.
class ObjectEmitterProperty : public PositionOrientationProperty {
    RK_CLASS(ObjectEmitterProperty, PositionOrientationProperty, CT_OBJECT_EMITTER_PROPERTY, Creatable{})
    using PositionOrientationProperty::PositionOrientationProperty;

    // The value itself is recorded, so reordering the enumerators would change the meaning of
    // existing records.
    enum ObjectType : std::int32_t { OEP_UNKNOWN, OEP_SHUTTLE, OEP_PROBE, OEP_DECOY };

    ObjectType emittedObjectType = OEP_UNKNOWN;

    using Rows = PropertyRows<PropertyRow<"EmittedObjectType", &ObjectEmitterProperty::emittedObjectType>>;

    void Fields(Record& record) override;
    void WriteInit(RKFileStream& stream, const char* variable) override;
};
