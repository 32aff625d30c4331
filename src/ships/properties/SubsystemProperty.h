#pragma once

#include "engine/math/NiPoint2.h"
#include "framework/properties/RKModelProperty.h"
#include "ships/properties/PropertyMarker.h"
#include "ships/properties/PropertyRow.h"

// The values that every subsystem has: how much damage it takes, and where it sits. Its marker is a cross of its
// radius.
class SubsystemProperty : public RKModelProperty {
    RK_CLASS(SubsystemProperty, RKModelProperty, CT_SUBSYSTEM_PROPERTY, Creatable{})
    using RKModelProperty::RKModelProperty;

    float maxCondition = 200;
    bool critical = false; // the ship is lost with it
    bool targetable = true;
    bool primary = true;             // it becomes the ship's principal subsystem of its kind
    NiPoint3 position;               // in model space
    NiPoint2 position2D;             // of its icon on the damage display
    float repairComplexity = 1;      // repair points needed for one point of condition
    float disabledPercentage = 0.5f; // it fails below this fraction of the maximum condition
    float radius = 0.25f;

    using Rows = PropertyRows<PropertyRow<"MaxCondition", &SubsystemProperty::maxCondition>,
                              PropertyRow<"Critical", &SubsystemProperty::critical>,
                              PropertyRow<"Targetable", &SubsystemProperty::targetable>,
                              PropertyRow<"Primary", &SubsystemProperty::primary>,
                              PropertyRow<"Position", &SubsystemProperty::position>,
                              PropertyRow<"Position2D", &SubsystemProperty::position2D>,
                              PropertyRow<"RepairComplexity", &SubsystemProperty::repairComplexity>,
                              PropertyRow<"DisabledPercentage", &SubsystemProperty::disabledPercentage>,
                              PropertyRow<"Radius", &SubsystemProperty::radius>>;

    void Fields(Record& record) override;
    void WriteInit(RKFileStream& stream, const char* variable) override;
    void ShowOnModel(bool show, NiNode* host, NiNode* parent) override;

protected:
    // `scale` is the length of lines that only show a direction.
    virtual std::vector<MarkerLines> GetMarkerLines(float scale) const;

private:
    PropertyMarker marker;
};
