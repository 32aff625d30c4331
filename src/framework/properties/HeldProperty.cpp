#include "framework/properties/HeldProperty.h"

#include "framework/objects/Record.h"
#include "framework/properties/RKModelPropertyManager.h"

void HeldProperty::Reset(RKModelProperty* newProperty)
{
    RKModelProperty* const old = property;
    if (newProperty)
        newProperty->Hold();
    property = newProperty;
    if (old)
        old->LetGo();
}

void HeldProperty::IDField(Record& record)
{
    if (record.IsLoading())
        Reset(nullptr);
    const bool wasStored = property.IsStored();
    record.NeededRef(property);
    if (record.IsFixingUp() && wasStored && property)
        property->Hold();
}

void HeldProperty::WholeField(Record& record)
{
    if (record.IsUndoingFixUp())
        return; // A load has the property before the fix-up.
    if (!record.IsSaving() && !record.IsLoading())
        return IDField(record); // The check and the fix-up cannot tell which of the two forms was loaded.
    RKFileStream& stream = record.GetStream();
    const bool isFirst = record.Flag(record.IsSaving() && stream.IsFirstRecord(property.GetID()));
    if (record.IsSaving()) {
        if (!isFirst)
            stream.WriteID(property.GetID());
        else if (!property->Serialize(stream))
            record.Fail();
        return;
    }
    Reset(isFirst ? RKObject::LoadObject<RKModelProperty>(stream)
                  : RKObject::GetObjectByID<RKModelProperty>(stream.ReadID()));
    if (!property)
        stream.Refuse();
    else if (!g_kModelPropertyManager.IsTemplate(property))
        property->Destroy(); // It now lives as long as it is held, whatever count the file gave it.
}
