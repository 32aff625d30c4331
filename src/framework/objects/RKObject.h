#pragma once

#include "framework/objects/ClassTable.h"

#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

class Record;
class RKFileStream;
struct _object; // a script object

// The root class of all framework and game objects. It provides an ID that is unique among live objects, run-time type
// information and serialisation.
//
// IDs count up from a start above the fixed ones and never reach the players' blocks; those in use are skipped. Two
// living objects may share an ID (a load does that for a moment): the one registered last is found.
//
// Objects are owned by sets, ships, panes and managers; everybody else holds an ObjRef. Subclasses begin with the line
// RK_CLASS, have a constructor that takes only an ID (it registers no handlers: a load brings them back) and name their
// saved fields once, in `Fields`.
class RKObject {
public:
    static constexpr ClassRecord ms_RTTI{{"RKObject", nullptr}, 2};
    virtual const ClassRecord& GetClass() const { return ms_RTTI; }

    // Singletons that saved games refer to by number.
    enum FixedID : std::int32_t {
        ID_ACTION_MANAGER = 1,
        ID_SOUND_MANAGER,
        ID_MUSIC,
        ID_ROOT_PANE,
        ID_VAR_MANAGER,
        FIRST_FREE_ID,
    };
    // From here on IDs belong to the players of a match, block by block.
    static constexpr std::int32_t FIRST_PLAYER_ID = 0x3FFFFFFF;

    explicit RKObject(std::int32_t id = 0); // 0: the next free ID
    virtual ~RKObject();
    RKObject(const RKObject&) = delete;
    RKObject& operator=(const RKObject&) = delete;

    static void* operator new(std::size_t size);
    static void operator delete(void* block, std::size_t size);

    // -- Class --------------------------------------------------------------------------------------------------------
    std::int32_t GetObjType() const { return GetClass().type; }
    bool IsTypeOf(std::int32_t type) const
    {
        for (const NiRTTI* record = &GetClass(); record; record = record->base)
            if (static_cast<const ClassRecord*>(record)->type == type)
                return true;
        return false;
    }
    const char* GetClassName() const { return GetClass().GetScriptName(); }
    std::string GetPointerTypeName() const; // "_p_" and the class name
    std::string GetScriptClassName() const; // the class name and "Ptr"

    // -- Identity -----------------------------------------------------------------------------------------------------
    std::int32_t GetObjID() const { return objID; }
    // References follow; the counter of new IDs stays.
    void SetObjID(std::int32_t newID);

    static RKObject* GetObjectByID(std::int32_t id);
    template <class T> static T* GetObjectByID(std::int32_t id); // null for an object of another class
    static std::size_t GetObjectCount();

    // Whether an ID given to a constructor moves the counter past itself. Off while objects of another player's block
    // are made.
    static void SetIncrementID(bool on);
    static bool IsIncrementID();
    static void ResetNextID(); // to one above the largest ID in use
    // The ID that it was created with. Unlike the present one it never changes, so hash tables may rely on it.
    std::int32_t GetFirstID() const { return firstID; }
    // The highest ID that has been handed out, to a living object or a dead one. The players' blocks do not count.
    static std::int32_t GetHighestID();
    // Before a saved game is read: moves the counter, and every living object but the fixed ones, above the file's IDs.
    static void VacateIDsUpTo(std::int32_t highestID);
    static void DestroyObjectsUpTo(std::int32_t highestID); // but not the fixed ones

    // All living objects of a class and those derived from it, by rising ID: a snapshot, so look whether each still
    // lives.
    template <class T> static std::vector<T*> GetAllObjects();

    // -- Saving and loading -------------------------------------------------------------------------------------------
    // Lists the saved fields, the base's first. One function saves, loads, checks and resolves references: see
    // Record.h.
    virtual void Fields(Record& record);

    // The record: class number, ID, fields. Only classes with an odd record override these four.
    virtual bool Serialize(RKFileStream& stream);
    virtual bool UnSerialize(RKFileStream& stream); // everything behind class number and ID
    virtual bool CanFixupPtrs();                    // false while something that it needs does not exist
    virtual void FixupPtrs();

    static RKObject* CreateByClassType(std::int32_t type, std::int32_t id); // null for an unknown type

    // Reads a record into the living object of its ID, or into a new one. Null, with nothing made, when the stream
    // broke, the class is unknown or no T, or the record has failed (`Record::Fail`): the rest of it then stays unread,
    // and the caller's section has failed.
    template <class T = RKObject> static T* LoadObject(RKFileStream& stream, std::int32_t idOffset = 0);

    // All living objects of a class and those derived from it: their number, then their records. Loading stops at the
    // first that cannot be read.
    template <class T> static bool SaveAll(RKFileStream& stream) { return SaveAllOfClass(stream, T::ms_RTTI); }
    template <class T> static bool LoadAll(RKFileStream& stream) { return LoadAllOfClass(stream, T::ms_RTTI); }
    template <class T> static void DeleteAll() { DeleteAllOfClass(T::ms_RTTI); }

    // The fix-up pass: resolves the references of all objects loaded so far, newest first, then runs the queued
    // functions. True if nothing failed; objects that failed wait for the next call. The functions run once, whatever
    // they return.
    static bool FixupAll();
    // After the last pass: objects that still wait go on with null references, or are destroyed if they lack a vital
    // one. Prints one line for each.
    static void FixupWithoutMissingObjects();
    static bool FixupNow(RKObject& object); // one object, outside the pass
    static void AddPostLoadFunction(std::function<bool()> function);
    static void DropPendingFixups(); // before a load: what an earlier, failed one left waiting
    static void UndoFixups();        // makes the references of all objects null, as they are until the fix-up

    // Logs each record that is saved, loaded or fixed up, while a debug file is open.
    static void OpenDebugFile(const char* name);
    static void DebugLog(const std::string& line);
    static void PrintBigObjectList();

    // -- Scripts ------------------------------------------------------------------------------------------------------
    // A new reference to the object's shadow, its Python wrapper. The script host sets the hook at start-up.
    virtual _object* GetPythonObject();
    static _object* (*makePythonObject)(RKObject& object);

    // -- Deletion (see Ownership.h) -----------------------------------------------------------------------------------
    // What a script's `delete_` or `Destroy` and ET_DELETE_OBJECT_PUBLIC come to. It does nothing to an owned object,
    // and waits while the object is in use.
    void RequestDestroy();
    bool IsOwned() const { return isOwned; } // the singletons with fixed IDs always are
    // For an object that is a member of another one; `Owned` does it for pointers.
    void SetOwned(bool on) { isOwned = on; }
    // The deletion itself. Reference-counted classes override it to stay until their last holder lets go.
    virtual void Destroy() { delete this; }

    virtual void Print(int level, int depth = -1) const; // for developers: nothing unless a class has something to tell
    static std::string GetIndentString(int level);

private:
    friend class ObjectInUse;
    friend class ObjRefBase;

    static std::int32_t TakeFreeID();
    static RKObject* LoadObjectOfClass(RKFileStream& stream, std::int32_t idOffset, const ClassRecord& wanted);
    static bool SaveAllOfClass(RKFileStream& stream, const ClassRecord& wanted);
    static bool LoadAllOfClass(RKFileStream& stream, const ClassRecord& wanted);
    static void DeleteAllOfClass(const ClassRecord& wanted);
    static std::vector<RKObject*> GetAllObjectsOfClass(const ClassRecord& wanted);

    std::int32_t objID, firstID;
    std::uint32_t slotIndex; // see ObjectSlot
    std::uint16_t useCount = 0;
    bool awaitsFixup = false;
    bool isOwned = false;
    bool isDestroyPending = false;
};

// The object as a T, or null when it is none.
template <class T> T* Cast(RKObject* object)
{
    return object && object->GetClass().IsKindOf(T::ms_RTTI) ? static_cast<T*>(object) : nullptr;
}

template <class T> T* RKObject::GetObjectByID(std::int32_t id) { return Cast<T>(GetObjectByID(id)); }

template <class T> std::vector<T*> RKObject::GetAllObjects()
{
    std::vector<T*> found;
    for (RKObject* object : GetAllObjectsOfClass(T::ms_RTTI))
        found.push_back(static_cast<T*>(object));
    return found;
}

template <class T> T* RKObject::LoadObject(RKFileStream& stream, std::int32_t idOffset)
{
    return static_cast<T*>(LoadObjectOfClass(stream, idOffset, T::ms_RTTI));
}
