#pragma once

#include "engine/NiPoint3.h"
#include "framework/objects/ObjRef.h"
#include "framework/objects/SavedPointer.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

class RKFileStream;
class RKString;

// One list of a class's fields for everything that is done with them. `Fields` names each member once, in the order in
// which it stands in the stream, and the record saves it, loads it, tests whether what it refers to exists, or turns
// stored IDs into references:
//
//   void Torpedo::Fields(Record& record)
//   {
//       PhysicsObjectClass::Fields(record);
//       record.Float(damage);
//       record.Ref(target);
//       if (record.Flag(hasGuidance))
//           record.Float(guidanceLeft);
//   }
//
// Over an RKBufferStream the same function makes a network record. No count or length is believed before it has been
// compared with what is left of the stream; a broken stream reads as zeros, ends every loop and fails the record.
class Record {
public:
    enum class Task { SAVE, LOAD, CHECK, FIX_UP };

    Record(RKFileStream& stream_, Task task_) : stream(&stream_), task(task_) {}
    explicit Record(Task task_) : stream(nullptr), task(task_) {} // CHECK and FIX_UP need no stream

    bool IsSaving() const { return task == Task::SAVE; }
    bool IsLoading() const { return task == Task::LOAD; }
    bool IsFixingUp() const { return task == Task::FIX_UP; }
    RKFileStream& GetStream() const { return *stream; } // while saving or loading

    // For what a class finds wrong itself: a value out of range, a needed object that is missing.
    void Fail() { ok = false; }
    bool IsOk() const;

    // -- Numbers, by their width in the stream ----------------------------------------------------------------------------
    void Int(std::int32_t& value);
    void Short(std::int16_t& value);
    void Char(std::int8_t& value);
    void Byte(std::uint8_t& value);
    void Bool(bool& value);
    void Float(float& value);
    void Double(double& value);

    // An enumeration or another integer that the stream holds as 4 bytes.
    template <class T> void IntAs(T& value)
    {
        auto number = static_cast<std::int32_t>(value);
        Int(number);
        value = static_cast<T>(number);
    }
    template <class T> void ByteAs(T& value)
    {
        auto number = static_cast<std::uint8_t>(value);
        Byte(number);
        value = static_cast<T>(number);
    }

    void Point(NiPoint3& value);         // three floats
    void Direction(NiPoint3& value);     // three signed bytes
    void PackedVector(NiPoint3& value);  // direction and a 16-bit length
    void PackedFloat(float& value);      // 16 bits, 0 to 10,000 either way

    // -- Texts --------------------------------------------------------------------------------------------------------------
    void Text(std::string& value);                       // length, bytes
    void TextOrNull(std::optional<std::string>& value);  // "sized": length + 1, bytes, zero; null is length 0
    void WideText(RKString& value);

    // -- Other objects --------------------------------------------------------------------------------------------------------
    // May be gone: then it loads as none.
    template <class T> void Ref(ObjRef<T>& ref)
    {
        StoredID(ref);
        if (task == Task::FIX_UP)
            ref.Resolve();
    }
    // Must be there: the fix-up waits until it is.
    template <class T> void NeededRef(ObjRef<T>& ref)
    {
        StoredID(ref);
        if (task == Task::CHECK && ref.IsStored() && !RKObject::GetObjectByID<T>(ref.GetStoredID()))
            ok = false;
        if (task == Task::FIX_UP)
            ref.Resolve();
    }

    // An object that belongs to this one: a flag, then its whole record. It mends its own references.
    template <class T> void Owned(std::unique_ptr<T>& object)
    {
        if (!Flag(object != nullptr))
            return;
        if (IsSaving())
            ok &= object->Serialize(*stream);
        else if (IsLoading() && !(object = Adopt(std::move(object), RKObject::LoadObject<T>(*stream))))
            ok = false;
    }

    // A scene node, image or other counted thing that the save knows by a number.
    template <class T> void Identity(SavedPointer<T>& pointer)
    {
        std::int32_t number = IsSaving() ? pointer.GetNumber() : 0;
        Int(number);
        if (IsLoading())
            pointer.SetStoredNumber(number);
        if (task == Task::FIX_UP)
            pointer.Resolve();
    }

    // A script object, pickled with the others of the same save.
    void Script(_object*& object);

    // -- Structure --------------------------------------------------------------------------------------------------------------
    // Whether what follows stands in the stream: `if (record.Flag(shield != nullptr)) { ... }`. While loading it answers
    // what was saved, else the argument.
    bool Flag(bool present);

    // A counted list. `item` gets each element; `smallest` is the least number of bytes that one takes.
    template <class T, class Item> void List(std::vector<T>& list, Item item, std::int32_t smallest = 1)
    {
        auto count = static_cast<std::int32_t>(list.size());
        Int(count);
        if (IsLoading()) {
            list.clear();
            if (!CanHold(count, smallest))
                return;
            list.resize(static_cast<std::size_t>(count));
        }
        for (T& element : list) {
            item(element);
            if (IsLoading() && !IsOk())
                return;
        }
    }

    // Whether so many things of that size can still stand in the stream; fails the record if not.
    bool CanHold(std::int32_t count, std::int32_t smallest);

private:
    void StoredID(ObjRefBase& ref);

    // A loaded object may be the very one that was owned already.
    template <class T> static std::unique_ptr<T> Adopt(std::unique_ptr<T> old, T* loaded)
    {
        if (old.get() == loaded)
            return old;
        return std::unique_ptr<T>(loaded);
    }

    RKFileStream* stream;
    Task task;
    bool ok = true;
};

// Pickling belongs to the script room, which fills these at start-up. `save` answers false when the object cannot be
// stored; `load` a new reference, or null with the stream marked broken.
struct ScriptPickling {
    bool (*save)(RKFileStream& stream, _object* object) = nullptr;
    _object* (*load)(RKFileStream& stream) = nullptr;
};
extern ScriptPickling scriptPickling;
