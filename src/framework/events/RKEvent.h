#pragma once

#include "framework/objects/ObjRef.h"

class HandlerPosition;
class RKEventHandlerObject;
class RKEventQueue;

// An event: a message that something of a type (ET_*) happened to an object, or is requested of it.
//
//   g_kEventManager.AddEvent(NewEvent(ET_OBJECT_EXPLODING, ship, ship));       // handled later in this frame
//
// Events are reference counted. A new one has count 0 and belongs to its creator. Queue, timers, actions and buttons
// each hold an EventRef, and the event dies with the last of them, so the sender forgets it after AddEvent. To get the
// outcome at once, hold the event and dispatch it:
//
//   EventRef event = NewEvent<RKBoolEvent>(ET_X, this, target);
//   g_kEventManager.DispatchEvent(event);
//
// To send an event more than once, keep it and send a `Duplicate`.
//
// Subclasses name their fields in `Fields`, once for saved games, messages and copies.
class RKEvent : public RKObject {
    RK_CLASS(RKEvent, RKObject, CT_RKEVENT, Creatable{})

    explicit RKEvent(std::int32_t id = 0) : RKObject(id) {}
    ~RKEvent() override;

    std::int32_t GetEventType() const { return eventType; }
    void SetEventType(std::int32_t type) { eventType = type; }

    RKObject* GetSource() const { return source; } // null when it has died
    void SetSource(RKObject* object) { source = object; }

    // Null for none and for a receiver that has died; an event that lost its receiver is not dispatched. Setting takes
    // INVALID_DESTINATION too.
    RKEventHandlerObject* GetDestination() const;
    void SetDestination(RKEventHandlerObject* object);
    bool HasLostDestination() const { return destination.IsGone(); }
    bool IsFor(const RKEventHandlerObject* object, std::int32_t type) const; // type 0 matches any type

    float GetTimestamp() const { return timestamp; } // seconds on the clock that fired it; -1: not set
    void SetTimestamp(float seconds) { timestamp = seconds; }

    bool IsLogged() const { return HasFlag(LOGGED); } // kept in the log after it was handled
    void SetLogged(bool on) { SetFlag(LOGGED, on); }
    bool IsPrivate() const { return HasFlag(PRIVATE); } // skips the broadcast handlers
    void SetPrivate(bool on) { SetFlag(PRIVATE, on); }
    bool IsNotSaved() const { return HasFlag(NOT_SAVED); } // nor its timers
    void SetNotSaved(bool on) { SetFlag(NOT_SAVED, on); }
    // Whether a saved game includes it. Check this before saving an event's ID.
    virtual bool IsSaved() const { return !IsNotSaved(); }

    // Copies the event's content; from an event of another class, only the common fields, or nothing if the class
    // refuses that. False if something could not be copied.
    virtual bool Copy(const RKEvent& other);
    // A new event of the same class with the same content and count 0. Null when the class cannot be made by number.
    RKEvent* Duplicate() const;

    // -- Holders: use an EventRef -------------------------------------------------------------------------------------
    void IncRefCount() { ++refCount; }
    std::int16_t DecRefCount(); // the event dies at 0
    std::int16_t GetRefCount() const { return refCount; }
    // For a holder that is loaded from a saved game: the saved count already includes its reference.
    void AdoptReference();
    // A script can give back only the references that scripts took; an event that has none at all is deleted.
    void AddScriptReference();
    void ReleaseScriptReference();
    void Destroy() override; // deferred until the last reference is released

    // -- As part of a message -----------------------------------------------------------------------------------------
    // Class, type, source, destination and value; no ID, time or flags.
    bool WriteToStream(RKFileStream& stream);
    bool ReadFromStream(RKFileStream& stream); // what follows the class
    // Reads an event from another machine. Null if it is damaged, no event, or of a type that peers may not send.
    // Resolve its references with `FixupNow` before use.
    static RKEvent* CreateFromStream(RKFileStream& stream);

    void Fields(Record& record) override;

protected:
    enum Flag : std::uint16_t { LOGGED = 1, PRIVATE = 2, NOT_SAVED = 4, VALUE = 0x100 };
    bool HasFlag(Flag flag) const { return flags & flag; }
    void SetFlag(Flag flag, bool on) { flags = static_cast<std::uint16_t>(on ? flags | flag : flags & ~flag); }
    // The upper byte belongs to the subclasses.
    std::int32_t GetUpperFlags() const { return flags & 0xFF00; }
    void AddUpperFlags(std::int32_t more) { flags = static_cast<std::uint16_t>(flags | (more & 0xFF00)); }
    // The destination, even while a message is being read and its references are not resolved yet.
    RKEventHandlerObject* FindDestination() const;

private:
    friend class EventInUse;
    friend class HandlerPosition;
    friend class RKEventHandlerObject;
    friend class RKEventManager;
    friend class RKEventQueue;
    friend class SavedChain;

    std::int32_t eventType = 0;
    float timestamp = -1;
    ObjRef<RKObject> source;
    ObjRef<RKEventHandlerObject> destination;
    std::uint16_t flags = 0;
    std::int16_t refCount = 0;
    // References that no EventRef holds: those of scripts, and of holders still to be loaded.
    std::int16_t unclaimed = 0;
    std::int32_t storedNext = 0; // see SavedChain
    bool isAbandoned = false;    // `Destroy` was asked for while somebody held it

    RKEventQueue* queue = nullptr;
    RKEvent *next = nullptr, *previous = nullptr; // in the queue
    const HandlerPosition* position = nullptr;    // while handlers run; none for those that listen to all events
};

// A counted reference to an event. It becomes empty when the events of a finished game are destroyed.
class EventRef {
public:
    EventRef() = default;
    EventRef(RKEvent* event) : ref(event) { Hold(); }
    EventRef(const EventRef& other) : ref(other.ref) { Hold(); }
    EventRef(EventRef&& other) noexcept : ref(other.ref) { other.ref = nullptr; }
    ~EventRef() { Release(); }
    EventRef& operator=(EventRef other) noexcept
    {
        std::swap(ref, other.ref);
        return *this;
    }

    RKEvent* Get() const { return ref.Get(); }
    operator RKEvent*() const { return Get(); }
    RKEvent* operator->() const { return Get(); }

    // One field of a record: the event's ID, 0 for none and for an event that is not saved. A missing event fails the
    // record's check.
    void Fields(Record& record);

private:
    void Hold()
    {
        if (RKEvent* event = Get())
            event->IncRefCount();
    }
    void Release()
    {
        if (RKEvent* event = Get())
            event->DecRefCount();
    }

    ObjRef<RKEvent> ref;
};

// Keeps an event that belongs to somebody else alive while its handlers run.
class EventInUse {
public:
    explicit EventInUse(RKEvent& event_) : event(event_) { event.IncRefCount(); }
    ~EventInUse()
    {
        if (--event.refCount == 0 && event.isAbandoned)
            delete &event;
    }
    EventInUse(const EventInUse&) = delete;
    EventInUse& operator=(const EventInUse&) = delete;

private:
    RKEvent& event;
};

// The usual event. Typed ones take their value last: NewEvent<RKIntEvent>(ET_X, this, target, 5).
template <class Event = RKEvent, class... Value>
Event* NewEvent(std::int32_t type, RKObject* source, RKEventHandlerObject* destination, Value... value)
{
    auto* event = new Event();
    event->SetEventType(type);
    event->SetSource(source);
    event->SetDestination(destination);
    if constexpr (sizeof...(Value) > 0)
        event->SetValue(value...);
    return event;
}
