/*
 * Reads objects from records in a stream, writes them back, and resolves their references in a
 * second pass. LoadObjectOfClass reads class number and ID, finds or makes the object, lets it
 * read its fields and queues it in pendingLoads. FixupAll works through that queue; what fails
 * goes back into it until FixupWithoutMissingObjects settles it. By default all these steps run
 * the same Fields with a Record of another task, so the order of fields there is the file format.
 */
#include "framework/objects/RKObject.h"
#include "framework/objects/ObjRef.h"
#include "framework/objects/Record.h"
#include "framework/objects/SaveObserver.h"
#include "platform/Format.h"
#include "platform/debug/DebugOutput.h"
#include "platform/files/File.h"

#include <algorithm>
#include <cstdio>
#include <map>
#include <memory>
#include <ranges>
#include <utility>

// Reading records into objects, and the fix-up that resolves their references afterwards.

namespace {

struct PendingLoads {
    std::vector<ObjRef<RKObject>> objects; // in the order in which they were loaded; those that died count as none
    std::vector<std::function<bool()>> functions;
    std::vector<ObjRef<RKObject>> strangers; // had the ID of a loaded object; they may well get that of a later one

    bool IsStranger(const RKObject* object) const
    {
        return std::ranges::find(strangers, ObjRef(object)) != strangers.end();
    }
};

} // namespace

static PendingLoads pendingLoads;

namespace {

// What a developer may read about a save or load while a debug file is open.
struct LoadLog {
    struct OfType {
        std::int32_t largestID = 0, largest = 0, total = 0;
    };
    File file;
    std::map<std::int32_t, OfType> types;
    int saved = 0, loaded = 0;

    template <class... T> void Line(const char* format, T... values)
    {
        if (file.IsOpen())
            file.Write(Format(format, values...));
    }
};

} // namespace

static LoadLog loadLog;

// Sizes are distances in the stream and include class number and ID: records of 40, 90 and 60 in
// one class give a total of 190 and a largest of 90.
static void LogLoaded(const RKObject& object, std::int32_t type, std::int32_t size)
{
    if (!loadLog.file.IsOpen())
        return;
    loadLog.Line("ID %d Loading %s (%d) number %d of size %d\n", object.GetObjID(), object.GetClassName(), type,
                 loadLog.loaded++, size);
    LoadLog::OfType& entry = loadLog.types[object.GetObjType()];
    entry.total += size;
    if (size > entry.largest)
        entry.largest = size, entry.largestID = object.GetObjID();
}

void RKObject::Fields(Record&) {}

bool RKObject::Serialize(RKFileStream& stream)
{
    loadLog.Line("ID %d Saving %s (%d) number %d\n", objID, GetClassName(), GetObjType(), loadLog.saved++);
    // LoadObjectOfClass reads these two back in the same order, before it knows which object to
    // fill.
    stream.WriteInt(GetObjType());
    stream.WriteID(objID);
    Record record(stream, Record::Task::SAVE);
    if (SaveObserver::current)
        SaveObserver::current->BeginRecord(*this);
    Fields(record);
    if (SaveObserver::current)
        SaveObserver::current->EndRecord();
    return record.IsOk();
}

bool RKObject::UnSerialize(RKFileStream& stream)
{
    Record record(stream, Record::Task::LOAD);
    Fields(record);
    return record.IsOk();
}

bool RKObject::CanFixupPtrs()
{
    Record record(Record::Task::CHECK);
    Fields(record);
    return record.IsOk();
}

void RKObject::FixupPtrs()
{
    Record record(Record::Task::FIX_UP);
    Fields(record);
}

RKObject* RKObject::CreateByClassType(std::int32_t type, std::int32_t id)
{
    const ClassRecord* record = ClassTable::FindByType(type);
    return record && record->create ? record->create(id) : nullptr;
}

RKObject* RKObject::LoadObjectOfClass(RKFileStream& stream, std::int32_t idOffset, const ClassRecord& wanted)
{
    const std::int32_t start = stream.GetPos();
    const std::int32_t type = stream.ReadInt();
    const std::int32_t storedID = stream.ReadID();
    const std::int32_t wantedID = storedID + idOffset;
    const ClassRecord* record = ClassTable::FindByType(type);
    // The test is on the stored ID, since an offset would hide a 0, which a constructor takes as a
    // request for the next free ID.
    if (stream.GetError() || storedID == 0 || !record || !record->IsKindOf(wanted))
        return nullptr;

    // A living object of that ID and class is loaded again. A stranger that has the ID gets another one.
    RKObject* object = GetObjectByID(wantedID);
    std::unique_ptr<RKObject> made;
    // The class must match exactly, as a derived one may have other fields. With an offset of
    // 1000, record 40 goes into the living object 1040 if that has the same class and is no
    // stranger; otherwise a new object takes the ID.
    if (!object || object->GetObjType() != type || pendingLoads.IsStranger(object)) {
        if (!record->create)
            return nullptr;
        if (object) {
            // The ID it gets, say 1050, may be that of a later record of the same class. Without
            // the list of strangers that record would be read into this object and overwrite it.
            object->SetObjID(TakeFreeID());
            if (!pendingLoads.IsStranger(object))
                pendingLoads.strangers.emplace_back(object);
        }
        // Held by `made` until the record has been read, so a refusal below deletes the new
        // object; one that lived before stays.
        made.reset(record->create(wantedID));
        object = made.get();
    }

    if (!object->UnSerialize(stream) && !stream.GetError())
        stream.Refuse(); // the record may have been left in its middle, so nothing behind it can be read
    if (stream.GetError()) {
        DebugOutput(Format("The record of %s %d is refused.\n", record->name, wantedID));
        return nullptr;
    }

    LogLoaded(*object, type, stream.GetPos() - start);
    // An object loaded twice before the fix-up is queued once.
    if (!std::exchange(object->awaitsFixup, true))
        pendingLoads.objects.emplace_back(object);
    made.release();
    return object;
}

bool RKObject::SaveAllOfClass(RKFileStream& stream, const ClassRecord& wanted)
{
    const std::vector<RKObject*> objects = GetAllObjectsOfClass(wanted);
    stream.WriteInt(static_cast<std::int32_t>(objects.size()));
    bool ok = true;
    // A failure does not end the loop, since the number written above promises that many records.
    for (RKObject* object : objects)
        ok &= object->Serialize(stream);
    return ok;
}

bool RKObject::LoadAllOfClass(RKFileStream& stream, const ClassRecord& wanted)
{
    for (std::int32_t left = stream.ReadInt(); left > 0; --left)
        if (!LoadObjectOfClass(stream, 0, wanted))
            return false;
    return !stream.GetError();
}

void RKObject::DeleteAllOfClass(const ClassRecord& wanted)
{
    std::vector<ObjRef<RKObject>> objects; // the end of one may be that of another
    for (const RKObject* object : GetAllObjectsOfClass(wanted))
        objects.emplace_back(object);
    // An object that died with an earlier one is null here, and deleting null does nothing.
    // Ownership is not asked.
    for (const ObjRef<RKObject>& object : objects)
        delete object.Get();
}

bool RKObject::FixupNow(RKObject& object)
{
    // The fix-up runs even if the check fails; the result only tells whether something was
    // missing.
    const bool can = object.CanFixupPtrs();
    object.FixupPtrs();
    return can;
}

bool RKObject::FixupAll()
{
    bool ok = true;
    // Taken out whole, so objects loaded during the pass land in a fresh queue and wait for the
    // next call.
    std::vector<ObjRef<RKObject>> waiting = std::exchange(pendingLoads.objects, {}), failed;
    for (std::size_t i = waiting.size(); i-- > 0;) {
        RKObject* object = waiting[i];
        if (!object)
            continue;
        loadLog.Line("ID %d fixing up %s (%d)... ", object->GetObjID(), object->GetClassName(), object->GetObjType());
        if (object->CanFixupPtrs()) {
            object->FixupPtrs();
            // Read again through the reference, since the fix-up may have destroyed the object.
            if (object = waiting[i]; object)
                object->awaitsFixup = false;
            loadLog.Line("okay\n");
        } else {
            failed.push_back(waiting[i]);
            ok = false;
            loadLog.Line("FAILED\n");
        }
    }
    // Failures were gathered newest first, so they go back reversed, ahead of anything loaded
    // meanwhile: if A and C of A, B, C fail, `failed` holds C, A and the queue gets A, C. Their
    // awaitsFixup stays set.
    pendingLoads.objects.insert(pendingLoads.objects.begin(), failed.rbegin(), failed.rend());

    loadLog.Line("\nFinished checks, now onto the functions\n\n");
    // These run even after a failed check, and one failure does not stop the rest. A function
    // queued by another waits for the next call.
    for (const auto& function : std::exchange(pendingLoads.functions, {}))
        ok &= function();
    return ok;
}

// CanFixupPtrs says only that something is missing; the record of a check also knows whether the
// object can do without it.
static bool LacksVitalObject(RKObject& object)
{
    Record record(Record::Task::CHECK);
    object.Fields(record);
    return record.LacksVitalObject();
}

void RKObject::FixupWithoutMissingObjects()
{
    const std::vector<ObjRef<RKObject>> waiting = std::exchange(pendingLoads.objects, {});
    for (const ObjRef<RKObject>& object : waiting | std::views::reverse) {
        if (!object)
            continue;
        const bool isLost = LacksVitalObject(*object);
        std::fprintf(stderr, "A loaded %s refers to an object that no record holds%s.\n", object->GetClass().name,
                     isLost ? ", and is deleted" : "");
        object->awaitsFixup = false;
        if (isLost)
            object->RequestDestroy();
        if (object) // an object that has an owner may refuse to die
            object->FixupPtrs();
    }
    FixupAll(); // runs the functions that these have queued
}

void RKObject::AddPostLoadFunction(std::function<bool()> function)
{
    pendingLoads.functions.push_back(std::move(function));
}

void RKObject::DropPendingFixups()
{
    // With the flag left on, LoadObjectOfClass would take these objects for queued and leave them
    // out of the next fix-up.
    for (RKObject* object : pendingLoads.objects)
        if (object)
            object->awaitsFixup = false;
    pendingLoads = {};
}

void RKObject::UndoFixups()
{
    for (RKObject* object : GetAllObjects<RKObject>()) {
        Record record(Record::Task::UNDO_FIX_UP);
        object->Fields(record);
    }
}

void RKObject::OpenDebugFile(const char* name) { loadLog.file.Open(name, File::Mode::REPLACE); }

void RKObject::DebugLog(const std::string& line) { loadLog.Line("%s", line.c_str()); }

void RKObject::PrintBigObjectList()
{
    if (!loadLog.types.empty())
        loadLog.Line("\n\nBIG OBJECT LIST\n\n");
    for (const auto& [type, entry] : loadLog.types) {
        if (const RKObject* object = GetObjectByID(entry.largestID))
            loadLog.Line("ID %d type %s (%d) of size %d, total size %d\n", entry.largestID, object->GetClassName(),
                         type, entry.largest, entry.total);
        else
            loadLog.Line("ID %d invalid (type %d), size %d, total size %d\n", entry.largestID, type, entry.largest,
                         entry.total);
    }
    // The next debug file starts with an empty list.
    loadLog.types.clear();
    loadLog.file.Close();
}
