#pragma once

#include "app/campaign/Game.h"
#include "app/campaign/ScriptObject.h"
#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/objects/Record.h"

// Holds a game's current episode, or an episode's current mission, and replaces it step by step over several frames:
//
//   the old one's Terminate - its deletion - the new one's PreLoadAssets - its models, in slices - its Initialize
//
// After the second and the fourth step the owner gets the load event again. A caller may pass an event of its own,
// which is held until the owner sends all of them.
template <class Content> class ScriptObjectSlot {
public:
    ScriptObjectSlot(ScriptObject& owner_, std::int32_t loadEventType_) : owner(owner_), loadEventType(loadEventType_)
    {}

    Content* Get() const { return part; }

    // While the old one is still terminating, whoever has ended it, another call only changes which one follows. While
    // the models of the one asked for are being read, it starts that one at once, and returns true.
    bool Load(const char* name, RKEvent* done)
    {
        if (isClosed) {
            owner.SendWhenGone(done); // nothing follows any more, but whoever waits goes on
            return false;
        }
        if (!name)
            return false;
        const bool isAsked = part && part->IsScript(name) && !part->IsTerminating();
        if (isAsked && part->AreAssetsLoaded()) {
            g_kEventManager.AddEvent(done);
            return false;
        }
        // The present one is replaced, perhaps by its own Initialize: those who waited for it go on.
        if (part && !isAsked)
            SendDone();
        if (done)
            doneEvents.emplace_back(done);
        if (next)
            next->SetValue(name);
        else if (!part)
            Create(name);
        else if (!isAsked)
            Replace(name);
        else {
            const ObjRef<Content> starting = part;
            starting->SetAssetsLoaded(true);
            starting->Initialize(nullptr);
            if (Game* game = Game::GetCurrentGame(); game && starting)
                game->EndIfBroken(*starting);
            return true;
        }
        return false;
    }

    // For the owner's handler of the event.
    bool Load(RKEvent* event)
    {
        const auto* asked = Cast<RKStringEvent>(event);
        if (!asked)
            return false;
        if (asked == next.Get())
            next = nullptr;
        if (asked == modelsRead.Get()) {
            modelsRead = nullptr;
            if (!part || part->AreAssetsLoaded() || part->IsTerminating()) // it was started early, or has ended
                return false;
        }
        return Load(asked->GetValue().GetCString().c_str(), nullptr);
    }

    void SendDone()
    {
        if (next) // they wait for the one that follows
            return;
        for (const EventRef& event : std::exchange(doneEvents, {}))
            g_kEventManager.AddEvent(event);
    }

    // For the end of the owner. Callers that still wait for a load get their events too. The scripts that hear of it
    // cannot load anything else.
    void Close()
    {
        isClosed = true;
        next = nullptr;
        SendDone();
        if (Content* ending = std::exchange(part, nullptr))
            ending->Terminate(nullptr);
    }

    void Fields(Record& record)
    {
        record.List(doneEvents, [&record](EventRef& event) { event.Fields(record); }, sizeof(std::int32_t));
        if (!record.Flag(part))
            return;
        if (record.IsSaving() && !part->Serialize(record.GetStream()))
            record.Fail();
        if (record.IsLoading() && !(part = RKObject::LoadObject<Content>(record.GetStream())))
            record.Fail();
    }

private:
    RKStringEvent* NewLoadEvent(const char* name) const
    {
        return NewEvent<RKStringEvent>(loadEventType, nullptr, &owner, name);
    }

    void Create(const char* name)
    {
        part = new Content(name);
        part->PreLoadAssets();
        if (modelsRead) // that of one that never started, which it would ask for again
            modelsRead->SetDestination(nullptr);
        modelsRead = NewLoadEvent(name);
        Game::AfterPreLoad(modelsRead.Get());
    }

    void Replace(const char* name)
    {
        next = NewLoadEvent(name);
        std::exchange(part, nullptr)->Terminate(next.Get());
    }

    ScriptObject& owner;
    std::int32_t loadEventType;
    ObjRef<Content> part;
    ObjRef<RKStringEvent> next;       // sent when the old one is gone, which holds it until then
    ObjRef<RKStringEvent> modelsRead; // sent when the new one's models have been read
    std::vector<EventRef> doneEvents;
    bool isClosed = false;
};
