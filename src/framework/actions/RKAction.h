#pragma once

#include "framework/events/RKEvent.h"

#include <vector>

class NiObject;
class RKSequence;
class RKTimer;

// One step of a scripted scene: a sound, an animation, a script function, a wait. It is given events to send when it is
// done, and is played alone or as a member of a sequence:
//
//   auto* fanfare = new RKSoundAction("Dawn");
//   fanfare->AddCompletedEvent(NewEvent(ET_FANFARE_OVER, nullptr, mission));
//   fanfare->Play();
//
// An action deletes itself when it ends. `Completed`, `Skip` and `Abort` end it, and so may `Play`: an instant action
// is gone before the call returns. Hold actions by ObjRef.
//
// Subclasses override what they do when they are played and call the base's function last, for it may end the action.
class RKAction : public RKObject {
    RK_CLASS(RKAction, RKObject, CT_RK_ACTION, Creatable{})

    explicit RKAction(std::int32_t id = 0);
    ~RKAction() override;

    virtual void Play();
    virtual void Restart(float elapsed); // as if it had been playing for so many seconds
    virtual void Skip();                 // ends it early, with its events
    virtual void Completed();            // ends it, with its events
    // Ends it without its events, and with it all sequences around it.
    virtual void Abort();
    bool IsPlaying() const { return startTime != NOT_PLAYING; }

    // What an ending action sends, in this order; it holds a reference to each.
    void AddCompletedEvent(RKEvent* event);
    virtual void ReleaseCompletedEvents(); // sends none of them

    // The sequence that waits for it.
    RKSequence* GetSequence() const;
    void SetSequence(RKSequence* owner);
    bool IsPartOfSequence(const RKSequence* whole) const; // at any depth; true for null

    // Whether it works on that node or face.
    virtual bool IsTargeting(const NiObject* /*object*/) const { return false; }

    bool IsSkippable() const { return isSkippable; } // by the player
    void SetSkippable(bool on) { isSkippable = on; }
    bool IsUseRealTime() const { return useRealTime; } // goes on in a pause
    void SetUseRealTime(bool on) { useRealTime = on; }
    bool IsGlobalAbortSurvivor() const { return surviveGlobalAbort; } // outlives the game
    void SetSurviveGlobalAbort(bool on) { surviveGlobalAbort = on; }

    // An event that makes the action manager do something with it when it is sent: ET_ACTION_COMPLETED, ET_ACTION_SKIP
    // or ET_SEQUENCE_PLAY_ACTION. Nothing happens if it has ended by then.
    RKEvent* NewCommand(std::int32_t eventType);
    void PlayAfter(float delay); // seconds on its clock; cancelled if its sequence ends

    // A game was loaded in which it had been playing for so long.
    virtual void ResumeAfterLoad(float elapsed) { Restart(elapsed); }

    void Fields(Record& record) override;

protected:
    static constexpr float NOT_PLAYING = -1;

    float GetTime() const; // seconds on its clock
    // Sends the event after a delay. Returns null if the delay is infinite.
    RKTimer* ArmTimer(RKEvent* event, float delay) const;

    float startTime = NOT_PLAYING; // seconds on its clock
    bool useRealTime = false;

private:
    friend class RKActionManager;

    bool isSkippable = false;
    bool surviveGlobalAbort = false;
    std::vector<EventRef> completedEvents;
    ObjRef<RKSequence> sequence;
};
