/*
 * Keeps one count for two kinds of reference: `refCount` includes `holds`, and only `LetGo` gives
 * back a hold. Copies and saved records both run through `Fields`, which stores the count without
 * the holds and leaves it alone when copying. Holders therefore take theirs again after a load.
 */
#include "framework/properties/RKModelProperty.h"

#include "framework/objects/Record.h"
#include "framework/properties/RKModelPropertyManager.h"
#include "framework/texts/ScriptWriter.h"

#include <algorithm>

// With 3 references of which 2 are holds, the first call leaves 2 and the next changes nothing.
void RKModelProperty::DecRefCount()
{
    if (refCount > holds && --refCount == 0)
        delete this;
}

void RKModelProperty::LetGo()
{
    --holds;
    if (--refCount == 0)
        delete this;
}

// Drops all references but the holds: 4 with 2 holds become 2, and the second `LetGo` then deletes
// the property.
void RKModelProperty::Destroy()
{
    g_kModelPropertyManager.Forget(*this);
    refCount = holds;
    if (refCount == 0)
        delete this;
}

RKModelProperty* RKModelProperty::Duplicate() const
{
    auto* const copy = static_cast<RKModelProperty*>(GetClass().create ? GetClass().create(0) : nullptr);
    if (copy)
        copy->CopyFrom(*this);
    return copy;
}

bool RKModelProperty::CopyFrom(const RKModelProperty& other)
{
    Record record(other, *this);
    // Copying reads each member at the same offset in `other`, so an unrelated class can give only
    // the base's fields.
    if (other.GetClass().IsKindOf(GetClass()))
        Fields(record);
    else
        RKModelProperty::Fields(record);
    return record.IsOk();
}

void RKModelProperty::Fields(Record& record)
{
    RKObject::Fields(record);
    if (record.IsSaving() || record.IsLoading()) {
        // A load makes a new object, and a hardpoint module's reference stays with the old one. So a held property that
        // is no template comes back for its holders alone.
        const bool isOnlyForHolders = holds > 0 && !g_kModelPropertyManager.IsTemplate(this);
        std::int32_t ownReferences = isOnlyForHolders ? 0 : refCount - holds;
        record.Values(ownReferences);
        // The bounds rule out a negative count and leave room for later references.
        if (record.IsLoading())
            refCount = std::clamp(ownReferences, 0, INT32_MAX / 2) + holds;
    }
    record.WideText(name);
}

void RKModelProperty::WriteScript(RKFileStream& stream)
{
    const std::string narrow = name.GetCString(), variable = ScriptWriter::Variable(narrow);
    stream.WriteCLine((variable + " = App." + GetClassName() + "_Create(" + ScriptWriter::Quote(narrow)).c_str());
    stream.WriteCLine(")\n\n");
    WriteInit(stream, variable.c_str());
}
