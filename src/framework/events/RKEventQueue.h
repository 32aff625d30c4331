#pragma once

#include "framework/events/RKEvent.h"
#include "framework/events/SavedChain.h"

// An intrusive FIFO queue that holds a reference to each event. It allocates nothing, and an event can be in only one
// queue at a time.
class RKEventQueue {
public:
    ~RKEventQueue() { Clear(); }

    // An event that is already queued somewhere is duplicated.
    void Add(RKEvent& event);
    EventRef TakeFirst(); // empty at the end
    void Remove(RKEvent& event);
    void Clear();

    bool IsEmpty() const { return !first; }
    std::int32_t GetCount() const { return count; }
    std::vector<RKEvent*> GetAll() const;
    bool Has(const RKEvent& event) const { return event.queue == this; }

    // `LinkForSaving` comes before the events are saved, the rest after them.
    void LinkForSaving() const { SavedChain::Link(GetAll()); }
    void SaveToStream(RKFileStream& stream) const { SavedChain::Link(GetAll()).SaveToStream(stream); }
    void LoadFromStream(RKFileStream& stream);
    bool FixupReferences() const { return loaded.Find<RKEvent>().has_value(); } // false when an event is missing
    void FixupComplete();

private:
    friend class RKEvent;
    void Link(RKEvent& event);
    void Unlink(RKEvent& event);

    RKEvent *first = nullptr, *last = nullptr;
    std::int32_t count = 0;
    SavedChain loaded; // until the fix-up
};
