#include "framework/objects/Record.h"

#include "framework/streams/StreamPacking.h"
#include "framework/texts/RKString.h"

ScriptPickling scriptPickling;

bool Record::IsOk() const { return ok && !(stream && stream->GetError()); }

void Record::Direction(NiPoint3& value)
{
    if (IsSaving())
        stream->WriteUnitVector(value);
    else if (IsLoading())
        value = stream->ReadUnitVector();
}

void Record::PackedVector(NiPoint3& value)
{
    if (IsSaving())
        stream->WriteVector(value, true);
    else if (IsLoading())
        value = stream->ReadVector(true);
}

void Record::PackedFloat(float& value)
{
    if (IsSaving())
        stream->WriteShort(PackShortFloat(value));
    else if (IsLoading())
        value = UnpackShortFloat(stream->ReadShort());
}

void Record::Text(std::string& value)
{
    if (IsSaving()) {
        stream->WriteInt(static_cast<std::int32_t>(value.size()));
        stream->Write(value.data(), static_cast<std::int32_t>(value.size()));
    } else if (IsLoading()) {
        value.resize(static_cast<std::size_t>(stream->ReadCount(1)));
        stream->Read(value.data(), static_cast<std::int32_t>(value.size()));
    }
}

void Record::TextOrNull(std::optional<std::string>& value)
{
    if (IsSaving())
        stream->WriteSizedString(value);
    else if (IsLoading())
        value = stream->ReadSizedString();
}

void Record::WideText(RKString& value)
{
    if (IsSaving())
        value.SaveToStream(*stream);
    else if (IsLoading() && !value.LoadFromStream(*stream))
        Fail();
}

void Record::Script(_object*& object)
{
    if (IsSaving())
        ok &= scriptPickling.save && scriptPickling.save(*stream, object);
    else if (IsLoading())
        object = scriptPickling.load ? scriptPickling.load(*stream) : nullptr;
}

bool Record::Flag(bool present)
{
    Value(present);
    return present;
}

void Record::StoredID(ObjRefBase& ref)
{
    if (IsSaving())
        stream->WriteID(ref.GetID());
    else if (IsLoading())
        ref.SetStoredID(stream->ReadID());
}
