#pragma once

#include "engine/images/NiImage.h"
#include "engine/math/NiBound.h"
#include "engine/math/NiColor.h"
#include "engine/math/NiFrustum.h"
#include "engine/math/NiPoint2.h"
#include "engine/math/NiQuaternion.h"
#include "engine/objects/NiObject.h"

#include <concepts>
#include <cstddef>
#include <string>
#include <type_traits>
#include <vector>

// Reads and writes model files: models, animations, lights and voxel caches, all in one format that is recognised by
// its first bytes.
//
// A class is serialised by one function, `Fields`, which lists its base's fields and then its own:
//
//     void NiFogProperty::Fields(NiStream& stream)
//     {
//         NiProperty::Fields(stream);
//         stream.Values(flags, depth, color);
//     }
//
// and one line in the list of `NiStream_Classes.cpp`; other folders call `RegisterLoaders`. The same function saves,
// loads and collects linked objects, so the three cannot drift apart. Where loading has to do more, it checks
// `IsLoading`.
//
// Objects held through NiPointer precede their holder in the file, so they are complete when its `Fields` runs. An
// object behind a plain pointer exists but may still be empty. Held links cannot form a cycle.
//
// A file is loaded whole or not at all. Every count, length and link is compared with the file before memory is taken;
// whatever is wrong ends the load there and then, so `Fields` never sees a bad value and needs no tests of its own
// beyond what only the class can know (`Check`).
class NiStream {
public:
    NiStream();
    ~NiStream();
    NiStream(const NiStream&) = delete;
    NiStream& operator=(const NiStream&) = delete;

    // -- Loading ------------------------------------------------------------------------------------------------------

    bool Load(const std::string& fileName);
    // Starts an incremental load; true if the file opens. Each poll reads at most 1024 bytes or creates or fills one
    // object, and returns whether work is left. A bad file finishes without objects.
    bool StartLoad(const std::string& fileName);
    bool Poll();

    int GetObjectCount() const { return static_cast<int>(topObjects.size()); }
    NiObject* GetObjectAt(int index) const;
    // One sentence that names the file and says what is wrong with it; empty after success.
    const std::string& GetError() const { return error; }

    // Images that other loads share; the map must outlive the load.
    void SetTextureMap(NiTextureMap* map) { textureMap = map; }
    // Search path for the textures of models, separated by ";". The model file's own folder is searched last. A load
    // uses the path that was set when it started.
    static void SetTexturePath(std::string folders);
    static const std::string& GetTexturePath();

    // -- Saving -------------------------------------------------------------------------------------------------------

    void AddObject(NiObject* object)
    {
        if (object)
            topObjects.emplace_back(object);
    }
    // Writes the top objects and all that they hold. False on any failure; the old file then stays.
    bool Save(const std::string& fileName);

    // -- Classes ------------------------------------------------------------------------------------------------------

    using Create = NiObject* (*)();
    static void RegisterLoader(const char* className, Create create); // a second registration replaces the first
    template <class... T> static void RegisterLoaders()
    {
        (RegisterLoader(T::ms_RTTI.name, []() -> NiObject* { return new T; }), ...);
    }

    // -- Fields: for `Fields` only ------------------------------------------------------------------------------------

    bool IsLoading() const { return mode == Mode::LOAD; }
    // Rejects the file unless the condition holds: for what only the class can check. `what` completes "... is damaged:
    // ".
    void Check(bool holds, const char* what)
    {
        if (!holds)
            Refuse(what);
    }

    // Integers of up to 4 bytes at their own width, bools, floats and what is made of floats. NaN and infinity are
    // refused.
    template <class... T> void Values(T&... fields) { (Value(fields), ...); }
    // An integer or enumeration that must lie between two values, both allowed.
    template <class T> void Range(T& field, std::type_identity_t<T> low, std::type_identity_t<T> high);
    void Text(std::string& field);

    // A counted list of plain values, or of records whose fields the function names.
    template <class T> void List(std::vector<T>& list, std::size_t most = NO_LIMIT);
    template <class T, class Function>
        requires std::invocable<Function, T&>
    void List(std::vector<T>& list, Function fields, std::size_t most = NO_LIMIT);
    // Plain values without a count, for arrays that go together.
    template <class T> void Array(std::vector<T>& list, std::size_t count);
    // The same when the array may be missing (empty).
    template <class T> void OptionalArray(std::vector<T>& list, std::size_t count);

    // An object that this one holds. Null is allowed.
    template <class T> void Link(NiPointer<T>& field);
    // An object that it only points to: saved when something else brings it into the file, else null.
    template <class T> void Link(T*& field);
    // Lists of either kind.
    template <class T> void Links(std::vector<T>& list, std::size_t most = NO_LIMIT)
    {
        List(list, [this](T& link) { Link(link); }, most);
    }
    // The image's file name, without its folder. An image whose file is missing or broken comes back without pixels.
    void Image(NiPointer<NiImage>& field);

    static constexpr std::size_t NO_LIMIT = 0xFFFFFFFF;

private:
    enum class Mode { IDLE, COLLECT, SAVE, LOAD };
    struct Work;

    template <class T>
    static constexpr bool OF_FLOATS =
        std::same_as<T, float> || std::derived_from<T, NiPoint2> || std::derived_from<T, NiPoint3> ||
        std::derived_from<T, NiMatrix3> || std::derived_from<T, NiQuaternion> || std::derived_from<T, NiColor> ||
        std::derived_from<T, NiColorA> || std::derived_from<T, NiBound> || std::derived_from<T, NiFrustum> ||
        std::derived_from<T, NiViewport>;
    template <class T> // records of small integers without a gap between them count too
    static constexpr bool PLAIN =
        OF_FLOATS<T> || (std::integral<T> && sizeof(T) <= 4 && !std::same_as<T, bool>) ||
        (std::is_class_v<T> && alignof(T) <= 4 && std::has_unique_object_representations_v<T>);

    template <class T> void Value(T& field)
    {
        static_assert(PLAIN<T>, "give enumerations a Range, objects a Link, texts a Text, vectors a List");
        Data(&field, 1, sizeof(T), OF_FLOATS<T>);
    }
    void Value(bool& field);
    // `count` values of `size` bytes each; all floats or all integers
    void Data(void* values, std::size_t count, std::size_t size, bool floats);
    // Saves a count, or loads one that the rest of the file can hold.
    std::size_t Count(std::size_t count, std::size_t leastSize, std::size_t most);
    void NeedsRoom(std::size_t count, std::size_t size);
    void Object(NiObject*& object, const NiRTTI& type, bool held);
    NiPointer<NiImage> FindImage(const std::string& name);
    [[noreturn]] void Refuse(const std::string& what);

    bool Advance(std::size_t mostBytes);
    bool Step(std::size_t mostBytes);
    bool ReadBlock(std::size_t mostBytes);
    void ReadClasses();
    void MakeObject();
    void FillObject();
    void ReadTopObjects();
    void Collect(NiObject& object);
    void Write();
    void Finish(std::string sentence);

    Mode mode = Mode::IDLE;
    std::vector<NiPointer<NiObject>> topObjects;
    std::string error;
    NiTextureMap* textureMap = nullptr;
    std::unique_ptr<Work> work; // while a file is being loaded or saved
};

template <class T> void NiStream::Range(T& field, std::type_identity_t<T> low, std::type_identity_t<T> high)
{
    if constexpr (std::is_enum_v<T>) {
        using Integer = std::underlying_type_t<T>;
        auto value = static_cast<Integer>(field);
        Range(value, static_cast<Integer>(low), static_cast<Integer>(high));
        field = static_cast<T>(value);
    } else {
        Value(field);
        Check(field >= low && field <= high, "a value is out of range");
    }
}

template <class T> void NiStream::List(std::vector<T>& list, std::size_t most)
{
    Array(list, Count(list.size(), sizeof(T), most));
}

template <class T, class Function>
    requires std::invocable<Function, T&>
void NiStream::List(std::vector<T>& list, Function fields, std::size_t most)
{
    const std::size_t count = Count(list.size(), 1, most);
    if (IsLoading())
        list.clear();
    for (std::size_t i = 0; i < count; ++i) {
        if (IsLoading())
            list.emplace_back();
        fields(list[i]);
    }
}

template <class T> void NiStream::Array(std::vector<T>& list, std::size_t count)
{
    static_assert(PLAIN<T>, "name the fields of records with a function");
    if (IsLoading()) {
        NeedsRoom(count, sizeof(T));
        list.resize(count);
    }
    Data(list.data(), count, sizeof(T), OF_FLOATS<T>);
}

template <class T> void NiStream::OptionalArray(std::vector<T>& list, std::size_t count)
{
    bool there = !list.empty();
    Value(there);
    if (there)
        Array(list, count);
    else if (IsLoading())
        list.clear();
}

template <class T> void NiStream::Link(NiPointer<T>& field)
{
    NiObject* object = field;
    Object(object, T::ms_RTTI, true);
    if (IsLoading())
        field = static_cast<T*>(object);
}

template <class T> void NiStream::Link(T*& field)
{
    NiObject* object = field;
    Object(object, T::ms_RTTI, false);
    if (IsLoading())
        field = static_cast<T*>(object);
}
