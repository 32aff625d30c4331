#pragma once

#include "engine/math/NiColor.h"
#include "engine/math/NiMatrix3.h"
#include "framework/containers/HashMap.h"
#include "framework/objects/ObjRef.h"
#include "framework/objects/Ownership.h"
#include "framework/objects/SavedPointer.h"
#include "framework/streams/RKFileStream.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

class RKString;

// Serialisation from a single field list. `Fields` names each member once, in stream order, and depending on its task
// the record saves it, loads it, checks that what it refers to exists, or turns stored IDs into references:
//
//   void Torpedo::Fields(Record& record)
//   {
//       PhysicsObjectClass::Fields(record);
//       record.Values(damage, speed);
//       record.Ref(target);
//       if (record.Flag(hasGuidance))
//           record.Values(guidanceLeft);
//   }
//
// Over an RKBufferStream the same function makes a network record; where that leaves something out, the class asks
// `IsMessage`. Events copy themselves by their list too, and ask `IsCopying`. No count or length is believed before it
// has been compared with what is left of the stream; a broken stream reads as zeros, ends every loop and fails the
// record.
class Record {
public:
    enum class Task { SAVE, LOAD, CHECK, FIX_UP, COPY, UNDO_FIX_UP };
    enum class Form { FULL, MESSAGE }; // as in saved games; as in a message to other machines

    Record(RKFileStream& stream_, Task task_, Form form_ = Form::FULL) : stream(&stream_), task(task_), form(form_) {}
    explicit Record(Task task_) : task(task_) {} // CHECK, FIX_UP and UNDO_FIX_UP need no stream
    // Gives the fields of one object to another of the same class. Only values, texts and references can be copied, and
    // the list must name the members themselves: they are found by where they lie in the object.
    Record(const RKObject& from, const RKObject& to)
        : task(Task::COPY), toOther(reinterpret_cast<const char*>(&from) - reinterpret_cast<const char*>(&to))
    {}

    bool IsSaving() const { return task == Task::SAVE; }
    bool IsLoading() const { return task == Task::LOAD; }
    bool IsFixingUp() const { return task == Task::FIX_UP; }
    bool IsUndoingFixUp() const { return task == Task::UNDO_FIX_UP; }
    bool IsCopying() const { return task == Task::COPY; }
    bool IsMessage() const { return form == Form::MESSAGE; }
    RKFileStream& GetStream() const { return *stream; } // while saving or loading

    // For what a class finds wrong itself: a value out of range, a needed object that is missing.
    void Fail() { ok = false; }
    bool IsOk() const;

    // -- Plain values -------------------------------------------------------------------------------------------------
    // Integers and enumerations as wide as their type (1, 2 or 4 bytes), bool, float, double, points (three floats),
    // colours (three or four) and matrices (nine, row by row).
    template <class... T> void Values(T&... fields) { (Value(fields), ...); }

    void Direction(NiPoint3& value);    // three signed bytes, length 1
    void PackedVector(NiPoint3& value); // direction and a 16-bit length
    void PackedFloat(float& value);     // 16 bits, up to 10,000 either way

    // What no stream can hold, an address for example: it goes into copies only.
    template <class T> void OnlyCopied(T& field) { Copied(field); }

    // -- Texts --------------------------------------------------------------------------------------------------------
    void Text(std::string& value);                      // length, bytes
    void ShortText(std::optional<std::string>& value);  // one byte of length, at most 127; null is length 0
    void TextOrNull(std::optional<std::string>& value); // as RKFileStream::WriteName; messages repeat it
    void WideText(RKString& value);

    // -- Other objects ------------------------------------------------------------------------------------------------
    // May be gone: then it loads as none.
    template <class T> void Ref(ObjRef<T>& ref)
    {
        StoredID(ref);
        if (task == Task::FIX_UP)
            ref.Resolve();
    }
    // The same, but one that has died is told from none.
    template <class T> void RefOrGone(ObjRef<T>& ref)
    {
        if (IsSaving() && ref.IsGone())
            stream->WriteID(GONE_ID);
        else
            StoredID(ref);
        if (task == Task::FIX_UP && !ref.Resolve())
            ref.SetGone();
    }
    // Must be there: the fix-up waits until it is. If no record holds the object, the reference becomes null in the
    // end, with a line on stderr.
    template <class T> void NeededRef(ObjRef<T>& ref)
    {
        NeededID(ref);
        ok &= !IsMissing(ref);
        if (task == Task::FIX_UP)
            ref.Resolve();
    }
    // The same for an object without which this one cannot live: if no record holds it, this one is destroyed.
    template <class T> void VitalRef(ObjRef<T>& ref)
    {
        NeededRef(ref);
        lacksVitalObject |= IsMissing(ref);
    }
    bool LacksVitalObject() const { return lacksVitalObject; }

    // An object that this one owns: a flag, then its whole record. It resolves its own references.
    template <class Pointer> void Owned(Pointer& object)
    {
        using T = std::remove_pointer_t<decltype(object.get())>;
        if (!Flag(object != nullptr)) {
            if (IsLoading() && !stream->GetError())
                object.reset(); // there was none
            return;
        }
        if (IsSaving())
            ok &= object->Serialize(*stream);
        if (!IsLoading())
            return;
        T* const loaded = RKObject::LoadObject<T>(*stream);
        if (loaded != object.get()) // it may have been loaded into the very object that is owned already
            object.reset(loaded);
        ok &= loaded != nullptr;
    }

    // A scene node, image or other counted thing that the save knows by a number.
    template <class T> void Identity(SavedPointer<T>& pointer)
    {
        if (Copied(pointer))
            return;
        std::int32_t number = IsSaving() ? pointer.GetNumber() : 0;
        Value(number);
        if (IsLoading())
            pointer.SetStoredNumber(number);
        if (task == Task::FIX_UP)
            pointer.Resolve();
    }

    // The other end of `Identity`, in the record of the object that creates that thing again.
    void Identifies(NiObject* object);

    // A script object, pickled with the others of the same save.
    void Script(_object*& object);

    // -- Structure ----------------------------------------------------------------------------------------------------
    // Whether optional fields follow: `if (record.Flag(shield != nullptr)) { ... }`. While loading it returns what was
    // saved, otherwise its argument.
    bool Flag(bool present);

    // A counted list. `item` gets each element, which takes at least so many bytes.
    template <class T, class Item> void List(std::vector<T>& list, Item item, std::int32_t bytesEach = 1)
    {
        Count(list, bytesEach);
        for (T& element : list) {
            item(element);
            if (!IsOk())
                return;
        }
    }
    // The count alone, for elements that stand elsewhere in the stream.
    template <class T> void Count(std::vector<T>& list, std::int32_t bytesEach = 1)
    {
        ok &= !IsCopying();
        if (IsSaving())
            stream->WriteInt(static_cast<std::int32_t>(list.size()));
        if (IsLoading()) {
            list.clear();
            list.resize(static_cast<std::size_t>(stream->ReadCount(bytesEach)));
        }
    }

    // A table of names: a count, then each name and what `item` makes of its value. It comes back in the same order.
    template <class T, class Item> void Map(HashMap<std::string, T>& map, Item item, std::int32_t bytesEach = 4)
    {
        ok &= !IsCopying();
        if (!IsLoading()) {
            if (IsSaving())
                stream->WriteInt(static_cast<std::int32_t>(map.GetCount()));
            for (auto& [name, value] : map) {
                if (IsSaving())
                    stream->WriteSizedString(name);
                item(value);
            }
            return;
        }
        std::vector<std::pair<std::string, T>> entries(static_cast<std::size_t>(stream->ReadCount(bytesEach + 4)));
        for (auto& [name, value] : entries) {
            name = stream->ReadSizedString().value_or("");
            item(value);
        }
        map.Clear();
        for (std::size_t i = entries.size(); i-- > 0;) // the newest entry of a table is its first
            map[entries[i].first] = std::move(entries[i].second);
    }

private:
    static constexpr std::int32_t GONE_ID = -1;

    template <class T> void Value(T& field);
    void StoredID(ObjRefBase& ref);
    void NeededID(ObjRefBase& ref);
    template <class T> bool IsMissing(const ObjRef<T>& ref) const
    {
        return task == Task::CHECK && ref.IsStored() && !RKObject::GetObjectByID<T>(ref.GetStoredID());
    }
    float ReadFloat();

    // Takes over the same member of the other object; false when this is no copying.
    template <class T> bool Copied(T& field) const
    {
        if (IsCopying())
            field = *reinterpret_cast<const T*>(reinterpret_cast<const char*>(&field) + toOther);
        return IsCopying();
    }

    RKFileStream* stream = nullptr;
    Task task;
    Form form = Form::FULL;
    bool ok = true, lacksVitalObject = false;
    std::ptrdiff_t toOther = 0;
};

template <class T> void Record::Value(T& field)
{
    if (Copied(field))
        return;
    if constexpr (std::is_enum_v<T>) {
        auto number = static_cast<std::underlying_type_t<T>>(field);
        Value(number);
        field = static_cast<T>(number);
    } else if constexpr (std::is_base_of_v<NiPoint3, T>) {
        Values(field.x, field.y, field.z);
    } else if constexpr (std::is_base_of_v<NiColor, T>) {
        Values(field.r, field.g, field.b);
    } else if constexpr (std::is_base_of_v<NiColorA, T>) {
        Values(field.r, field.g, field.b, field.a);
    } else if constexpr (std::is_base_of_v<NiMatrix3, T>) {
        for (auto& row : field.m)
            Values(row[0], row[1], row[2]);
    } else if (IsSaving()) {
        if constexpr (std::is_same_v<T, bool>)
            stream->WriteBool(field);
        else if constexpr (std::is_same_v<T, float>)
            stream->WriteFloat(field);
        else if constexpr (std::is_same_v<T, double>)
            stream->WriteDouble(field);
        else if constexpr (sizeof(T) == 4)
            stream->WriteInt(static_cast<std::int32_t>(field));
        else if constexpr (sizeof(T) == 2)
            stream->WriteShort(static_cast<std::int16_t>(field));
        else
            stream->WriteChar(static_cast<std::int8_t>(field));
    } else if (IsLoading()) {
        if constexpr (std::is_same_v<T, bool>)
            field = stream->ReadBool();
        else if constexpr (std::is_same_v<T, float>)
            field = ReadFloat();
        else if constexpr (std::is_same_v<T, double>)
            field = stream->ReadDouble();
        else if constexpr (sizeof(T) == 4)
            field = static_cast<T>(stream->ReadInt());
        else if constexpr (sizeof(T) == 2)
            field = static_cast<T>(stream->ReadShort());
        else
            field = static_cast<T>(stream->ReadChar());
    }
    static_assert(std::is_enum_v<T> || std::is_base_of_v<NiPoint3, T> || std::is_base_of_v<NiMatrix3, T> ||
                      std::is_base_of_v<NiColor, T> || std::is_base_of_v<NiColorA, T> || std::is_same_v<T, double> ||
                      (std::is_arithmetic_v<T> && sizeof(T) <= 4),
                  "give objects a Ref or Owned, texts a Text, lists a List");
}

// Pickling hooks, which the script host sets at start-up. `save` returns false if the object cannot be stored; `load`
// returns a new reference, or null with the stream marked broken.
struct ScriptPickling {
    bool (*save)(RKFileStream& stream, _object* object) = nullptr;
    _object* (*load)(RKFileStream& stream) = nullptr;
};
extern ScriptPickling scriptPickling;
