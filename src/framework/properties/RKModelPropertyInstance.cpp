/*
 * Pairs a template with the property in use, normally a private copy, and holds both through
 * `HeldProperty`. The instance's address stays registered for as long as it lives. `SetTemplate`
 * fills both, `UseOriginalTemplate` gives up the copy, and `Fields` writes each as an ID or a
 * whole record.
 */
#include "framework/properties/RKModelPropertyInstance.h"

#include "engine/objects/LivingAddresses.h"
#include "framework/objects/Record.h"
#include "framework/properties/RKModelPropertyManager.h"

// Scripts hold instances, and may do so longer than these live.
RKModelPropertyInstance::RKModelPropertyInstance()
{
    LivingAddresses::Add(this, [](const void*) -> const NiRTTI* { return &ms_RTTI; });
}

RKModelPropertyInstance::RKModelPropertyInstance(RKModelProperty& original_, const char* hardpoint_)
    : RKModelPropertyInstance()
{
    hardpoint = hardpoint_;
    SetTemplate(original_);
}

RKModelPropertyInstance::~RKModelPropertyInstance() { LivingAddresses::Remove(this); }

void RKModelPropertyInstance::SetTemplate(RKModelProperty& template_)
{
    RKModelProperty* const copy = template_.Duplicate();
    // Comes before `property` lets go of its old value, which may be this very template with no
    // other reference.
    original.Reset(&template_);
    property.Reset(copy ? copy : &template_);
    // The copy starts with 1 reference and the hold makes 2, so this leaves 1. Before the hold it
    // would delete the copy.
    if (copy)
        copy->DecRefCount(); // only this instance has it
}

void RKModelPropertyInstance::UseOriginalTemplate() { property.Reset(original.Get()); }

bool RKModelPropertyInstance::CanBeSaved() const
{
    return original.Get() && original.Get()->GetClass().create && property.Get() && property.Get()->GetClass().create;
}

void RKModelPropertyInstance::Fields(Record& record)
{
    // The manager saves its templates itself.
    if (record.Flag(g_kModelPropertyManager.IsTemplate(original.Get())))
        original.IDField(record);
    else
        original.WholeField(record);
    // If both are one object its ID is enough, and a load joins them again.
    if (record.Flag(property.Get() == original.Get()))
        property.IDField(record);
    else
        property.WholeField(record);
    record.TextOrNull(hardpoint);
}
