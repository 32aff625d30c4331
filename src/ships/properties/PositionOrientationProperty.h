#pragma once

#include "framework/math/RKPoint3.h"
#include "framework/properties/RKModelProperty.h"
#include "ships/properties/PropertyMarker.h"
#include "ships/properties/PropertyRow.h"

// A point on the model with its own axes, in model space. Its marker shows the three axes.
class PositionOrientationProperty : public RKModelProperty {
    RK_CLASS(PositionOrientationProperty, RKModelProperty, CT_POSITION_ORIENTATION_PROPERTY, Creatable{})
    using RKModelProperty::RKModelProperty;

    // Stores the vectors as they are, without normalising them.
    void SetOrientation(const RKPoint3& forward_, const RKPoint3& up_, const RKPoint3& right_)
    {
        forward = forward_;
        up = up_;
        right = right_;
    }

    RKPoint3 forward = RKPoint3::GetModelForward();
    RKPoint3 up = RKPoint3::GetModelUp();
    RKPoint3 right = RKPoint3::GetModelRight();
    RKPoint3 position;

    using Rows = PropertyRows<PropertyRow<"Position", &PositionOrientationProperty::position>>;

    void Fields(Record& record) override;
    void WriteInit(RKFileStream& stream, const char* variable) override;
    void ShowOnModel(bool show, NiNode* host, NiNode* parent) override;

private:
    PropertyMarker marker;
};
