/*
 * Moves single fields between an object and a stream, in the direction that the record's task
 * gives. One method holds both the saving and the loading of a format, and the two must change
 * together. Checks and fix-ups leave plain values alone. Failures gather in `ok` or in the
 * stream's error, and IsOk joins the two.
 */
#include "framework/objects/Record.h"

#include "framework/objects/SaveObserver.h"
#include "framework/streams/StreamPacking.h"
#include "framework/texts/RKString.h"

#include <cmath>

ScriptPickling scriptPickling;

// A record for a check or a fix-up is made without a stream, hence the null test.
bool Record::IsOk() const { return ok && !(stream && stream->GetError()); }

// NaN and infinity must not come in from outside.
float Record::ReadFloat()
{
    const float value = stream->ReadFloat();
    if (!IsMessage() || std::isfinite(value))
        return value;
    stream->Refuse();
    return 0;
}

void Record::Direction(NiPoint3& value)
{
    if (Copied(value))
        return;
    if (IsSaving())
        stream->WriteUnitVector(value);
    else if (IsLoading())
        value = stream->ReadUnitVector();
}

void Record::PackedVector(NiPoint3& value)
{
    if (Copied(value))
        return;
    if (IsSaving())
        stream->WriteVector(value, true);
    else if (IsLoading())
        value = stream->ReadVector(true);
}

void Record::PackedFloat(float& value)
{
    if (Copied(value))
        return;
    if (IsSaving())
        stream->WriteShort(PackShortFloat(value));
    else if (IsLoading())
        value = UnpackShortFloat(stream->ReadShort());
}

// The length goes first and no end mark follows, so the text may contain zero bytes.
void Record::Text(std::string& value)
{
    if (Copied(value))
        return;
    if (IsSaving()) {
        stream->WriteInt(static_cast<std::int32_t>(value.size()));
        stream->Write(value.data(), static_cast<std::int32_t>(value.size()));
    } else if (IsLoading()) {
        value.resize(static_cast<std::size_t>(stream->ReadCount(1)));
        stream->Read(value.data(), static_cast<std::int32_t>(value.size()));
    }
}

// The length must fit a signed byte: of 200 characters the first 127 are saved. Null and empty
// text both store 0 and load as null.
void Record::ShortText(std::optional<std::string>& value)
{
    constexpr std::size_t longest = 127;
    if (Copied(value))
        return;
    if (IsSaving()) {
        const std::string_view text = value ? std::string_view(*value).substr(0, longest) : std::string_view();
        stream->WriteChar(static_cast<std::int8_t>(text.size()));
        stream->Write(text.data(), static_cast<std::int32_t>(text.size()));
    } else if (IsLoading()) {
        const std::int8_t length = stream->ReadChar();
        // A negative length, or one beyond the end of the stream, is refused before memory is
        // taken for it, and the value ends up null.
        if (length < 0 || length > stream->BytesLeft())
            stream->Refuse();
        value.reset();
        if (length > 0 && !stream->GetError())
            stream->Read(value.emplace(static_cast<std::size_t>(length), '\0').data(), length);
    }
}

void Record::TextOrNull(std::optional<std::string>& value)
{
    if (Copied(value))
        return;
    if (IsSaving())
        IsMessage() ? stream->WriteSizedString(value) : stream->WriteName(value);
    else if (IsLoading())
        value = IsMessage() ? stream->ReadSizedString() : stream->ReadName();
}

void Record::WideText(RKString& value)
{
    if (Copied(value))
        return;
    if (IsSaving())
        value.SaveToStream(*stream);
    else if (IsLoading() && !value.LoadFromStream(*stream))
        Fail();
}

// Copying a script object counts as a failure. So does saving without a hook, while loading
// without one gives null and no failure.
void Record::Script(_object*& object)
{
    ok &= !IsCopying();
    if (IsSaving())
        ok &= scriptPickling.save && scriptPickling.save(*stream, object);
    else if (IsLoading())
        object = scriptPickling.load ? scriptPickling.load(*stream) : nullptr;
}

// When loading, the stored flag replaces the argument, so callers must go by the result.
bool Record::Flag(bool present)
{
    if (IsCopying()) {
        Fail();
        return false;
    }
    Value(present);
    return present;
}

// Undoing a fix-up stores the reference's present ID again, so that a later fix-up can look the
// object up.
void Record::StoredID(ObjRefBase& ref)
{
    if (Copied(ref))
        return;
    if (IsSaving())
        stream->WriteID(ref.GetID());
    else if (IsLoading())
        ref.SetStoredID(stream->ReadID());
    else if (task == Task::UNDO_FIX_UP)
        ref.SetStoredID(ref.GetID());
}

void Record::NeededID(ObjRefBase& ref)
{
    StoredID(ref);
    if (const RKObject* target = IsSaving() && SaveObserver::current ? RKObject::GetObjectByID(ref.GetID()) : nullptr)
        SaveObserver::current->NoteReference(*target);
}

void Record::Identifies(NiObject* object)
{
    // Saving writes the object's number; loading reads it and ties it to this object in
    // LoadPointerMap.
    std::int32_t number = IsSaving() ? LoadPointerMap::NumberOf(object) : 0;
    Values(number);
    if (IsLoading())
        LoadPointerMap::Set(number, object);
}
