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

RKModelPropertyInstance::~RKModelPropertyInstance()
{
    Replace(property, nullptr);
    Replace(original, nullptr);
    LivingAddresses::Remove(this);
}

void RKModelPropertyInstance::Replace(ObjRef<RKModelProperty>& place, RKModelProperty* property_)
{
    RKModelProperty* const old = place;
    if (property_)
        property_->Hold();
    place = property_;
    if (old)
        old->LetGo();
}

void RKModelPropertyInstance::SetTemplate(RKModelProperty& template_)
{
    RKModelProperty* const copy = template_.Duplicate();
    Replace(property, copy ? copy : &template_);
    if (copy)
        copy->DecRefCount(); // only this instance has it
    Replace(original, &template_);
}

void RKModelPropertyInstance::UseOriginalTemplate() { Replace(property, original); }

bool RKModelPropertyInstance::CanBeSaved() const
{
    return original && original->GetClass().create && property && property->GetClass().create;
}

// With its whole record, which loads it.
static void WholeProperty(Record& record, ObjRef<RKModelProperty>& place)
{
    if (record.IsLoading()) {
        const RKModelProperty* const loaded = RKObject::LoadObject<RKModelProperty>(record.GetStream());
        place.SetStoredID(loaded ? loaded->GetObjID() : 0);
    } else if (!place->Serialize(record.GetStream())) {
        record.Fail();
    }
}

void RKModelPropertyInstance::Fields(Record& record)
{
    if (record.IsSaving() || record.IsLoading()) {
        // The manager saves its templates itself.
        if (record.Flag(g_kModelPropertyManager.IsTemplate(original)))
            record.NeededRef(original);
        else
            WholeProperty(record, original);
        if (!record.Flag(property == original))
            WholeProperty(record, property);
        else if (record.IsLoading())
            property.SetStoredID(original.GetStoredID());
        record.TextOrNull(hardpoint);
        return;
    }
    for (ObjRef<RKModelProperty>* const place : {&original, &property}) {
        const bool isNew = record.IsFixingUp() && place->IsStored();
        record.NeededRef(*place);
        if (isNew && *place)
            (*place)->AdoptHold();
    }
}
