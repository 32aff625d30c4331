/*
 * Controls how long an event lives and how its content is written, read and copied. Holders count
 * their references, and the last release deletes the event. After loading, the saved count is
 * already in place, so each holder claims its share of it instead of adding to it. Saved games,
 * messages and copies all go through Fields, which leaves out what does not apply to each.
 */
#include "framework/events/RKEvent.h"

#include "framework/ProgramConstants.h"
#include "framework/events/RKEventHandlerObject.h"
#include "framework/events/RKEventQueue.h"
#include "framework/objects/Record.h"
#include "platform/Format.h"
#include "platform/debug/DebugOutput.h"

#include <memory>

RKEvent::~RKEvent()
{
    // An event can die while it is still in the queue, whose links would then lead to freed
    // memory.
    if (queue)
        queue->Unlink(*this);
}

RKEventHandlerObject* RKEvent::GetDestination() const { return destination; }

RKEventHandlerObject* RKEvent::FindDestination() const
{
    // Until references are resolved the destination holds only an ID, so the object is looked up
    // by that.
    return destination.IsStored() ? RKObject::GetObjectByID<RKEventHandlerObject>(destination.GetStoredID())
                                  : GetDestination();
}

void RKEvent::SetDestination(RKEventHandlerObject* object)
{
    // Gone is not the same as null: DispatchEvent skips an event whose destination is gone, but
    // one without a destination still reaches the broadcast handlers.
    if (IsNoObject(object))
        destination.SetGone();
    else
        destination = object;
}

bool RKEvent::IsFor(const RKEventHandlerObject* object, std::int32_t type) const
{
    return object && destination == object && (type == 0 || type == eventType);
}

std::int16_t RKEvent::DecRefCount()
{
    if (--refCount > 0)
        return refCount;
    refCount = 0;
    delete this;
    return 0;
}

void RKEvent::AdoptReference()
{
    // An event saved with count 2 is loaded with refCount 2 and unclaimed 2. Its two holders bring
    // unclaimed to 1 and then 0, while refCount stays 2. Any further holder is counted as a new
    // one.
    if (unclaimed > 0)
        --unclaimed;
    else
        ++refCount;
}

void RKEvent::AddScriptReference()
{
    constexpr std::int16_t most = 10000; // leaves room in the count for the program's own
    if (unclaimed >= most)
        return;
    ++unclaimed;
    IncRefCount();
}

void RKEvent::ReleaseScriptReference()
{
    // With unclaimed 1 and refCount 3 this leaves 0 and 2. With unclaimed 0 and refCount 2 nothing
    // happens, since both belong to EventRefs. With both at 0 the event is deleted.
    if (unclaimed > 0)
        --unclaimed;
    else if (refCount > 0)
        return;
    DecRefCount();
}

void RKEvent::Destroy()
{
    // EventInUse deletes at count 0 only if this mark is set; DecRefCount deletes at 0 in either
    // case.
    if (refCount > 0)
        isAbandoned = true;
    else
        delete this;
}

bool RKEvent::Copy(const RKEvent& other)
{
    Record record(other, *this);
    // The full Fields needs a source that has all fields of this class, so it must be of the same
    // class or a derived one.
    if (other.GetClass().IsKindOf(GetClass()))
        Fields(record);
    else
        RKEvent::Fields(record);
    return record.IsOk();
}

RKEvent* RKEvent::Duplicate() const
{
    const ClassRecord& type = GetClass();
    if (!type.create)
        return nullptr;
    auto* copy = static_cast<RKEvent*>(type.create(0));
    copy->Copy(*this);
    return copy;
}

void RKEvent::Fields(Record& record)
{
    RKObject::Fields(record);
    record.Values(eventType);
    record.Ref(source);
    record.RefOrGone(destination);
    if (record.IsMessage())
        return;
    // The count and the queue link belong to the original's holders, so a copy keeps its own.
    if (record.IsCopying()) {
        record.Values(timestamp, flags);
        return;
    }
    record.Values(timestamp, flags, refCount, storedNext);
    // No holder has been connected yet, so the whole saved count waits for AdoptReference.
    if (record.IsLoading())
        unclaimed = refCount;
}

bool RKEvent::WriteToStream(RKFileStream& stream)
{
    stream.WriteInt(GetObjType());
    Record record(stream, Record::Task::SAVE, Record::Form::MESSAGE);
    Fields(record);
    return record.IsOk();
}

bool RKEvent::ReadFromStream(RKFileStream& stream)
{
    Record record(stream, Record::Task::LOAD, Record::Form::MESSAGE);
    Fields(record);
    return record.IsOk();
}

RKEvent* RKEvent::CreateFromStream(RKFileStream& stream)
{
    const std::int32_t number = stream.ReadInt();
    const ClassRecord* type = ClassTable::FindByType(number);
    // The number means nothing after a read error. The class check makes the cast below valid, as
    // the number could name a class that is no event.
    if (!stream.GetError() && type && type->create && type->IsKindOf(ms_RTTI)) {
        std::unique_ptr<RKEvent> event(static_cast<RKEvent*>(type->create(0)));
        // The framework's own types end objects and steer actions; they are nobody else's business.
        if (event->ReadFromStream(stream) && event->eventType >= FIRST_PROJECT_SPECIFIC_EVENT_TYPE)
            return event.release();
    }
    DebugOutput(Format("A message holds an event that is damaged or not meant for others (class %d).\n", number));
    return nullptr;
}

void EventRef::Fields(Record& record)
{
    if (record.IsCopying()) {
        record.Fail(); // two holders of one event, but one reference
    } else if (record.IsSaving()) {
        const RKEvent* event = Get();
        // The ID of an event that is left out of the saved game could not be resolved on loading,
        // so 0 is written instead.
        ObjRef<RKEvent> saved = event && event->IsSaved() ? event : nullptr;
        record.NeededRef(saved);
    } else {
        if (record.IsLoading())
            Release();
        // Asked before NeededRef resolves the ID. A reference that is already a pointer must not
        // adopt a second time.
        const bool isNew = record.IsFixingUp() && ref.IsStored();
        record.NeededRef(ref);
        if (RKEvent* event = Get(); event && isNew)
            event->AdoptReference();
    }
}
