/*
 * Saves waiting events, running timers and broadcast handlers, forgets them, and checks that they
 * go on after loading as if nothing had happened. Handlers add to one shared text, so a single
 * comparison covers who heard what, in which order and at what time. Objects are made anew with
 * the same IDs, by which loaded events find them again.
 */
#include "tests/framework/EventProgram.h"

#include "framework/streams/RKBufferStream.h"
#include "platform/Format.h"

#include <vector>

namespace {

constexpr std::int32_t BELL = 0x800101;

// Without a receiver it was called as a plain function of the program, which the text marks with
// "nobody:".
void Ring(RKEventHandlerObject* receiver, RKEvent* event)
{
    heard += (receiver ? "" : "nobody:") + static_cast<RKStringEvent*>(event)->GetValue().GetCString();
    heard += Format("@%g ", event->GetTimestamp());
}

class SavedEvents : public EventProgram {
protected:
    static constexpr std::int32_t BELFRY_ID = 1000, TOWER_ID = 1001;

    SavedEvents() { g_kEventManager.GetHandlers().Register<&Ring>("Ring"); }

    static RKEvent* Toll(const char* text, RKEventHandlerObject* to)
    {
        return NewEvent<RKStringEvent>(BELL, to, to, RKString(text));
    }

    // Rings at the start and then after each delay until the duration is over: 1, 1, 2 rings at 1,
    // 2 and 3, while 3, 0, 0 rings once. The manager takes over the timer, and the timer its
    // event.
    static void Arm(float start, float delay, float duration, RKEvent* event, RKTimerManager& manager = g_kTimerManager)
    {
        auto* timer = new RKTimer;
        timer->SetTimerStart(start);
        timer->SetDelay(delay);
        timer->SetDuration(duration);
        timer->SetEvent(event);
        manager.AddTimer(timer);
    }

    static std::string Run()
    {
        heard.clear();
        // The frames fall between the due times, at 0.2, 0.7, 1.2 and so on. A timer due at 1 is
        // noticed at 1.2 but must be stamped with 1.
        for (float now = 0.2f; now < 6; now += 0.5f) {
            g_kTimerManager.Update(now);
            g_kRealtimeTimerManager.Update(now);
            g_kEventManager.ProcessEvents();
        }
        return heard;
    }
};

TEST_F(SavedEvents, GoOnWhereTheyStood)
{
    std::vector<char> memory(10000);
    std::int32_t size = 0;
    {
        RKEventHandlerObject belfry(BELFRY_ID), tower(TOWER_ID);
        belfry.AddInstanceHandler(BELL, "Ring");
        tower.AddInstanceHandler(BELL, "Ring");
        // Hears just the events of the belfry, and has no receiver: hence "nobody:" before the
        // clock alone.
        g_kEventManager.AddBroadcastHandler(BELL, nullptr, "Ring", RKHandler::PROGRAM, &belfry);
        g_kEventManager.AddBroadcastHandler(BELL, &tower, "Ring");
        Arm(1, 1, 2, Toll("clock", &belfry));
        Arm(3, 0, 0, Toll("alarm", &tower));
        Arm(3, 0, 0, Toll("fire", &tower)); // added later: before the alarm
        Arm(2, 0, 0, Toll("wall clock", &tower), g_kRealtimeTimerManager);
        // These stay behind, and leave no gap.
        RKEvent* secret = Toll("secret", &tower);
        secret->SetNotSaved(true);
        Arm(2, 0, 0, secret);
        for (const char* text : {"first", "hidden", "second"}) {
            RKEvent* event = Toll(text, &tower);
            event->SetNotSaved(text[0] == 'h');
            g_kEventManager.AddEvent(event);
        }
        // Holds a bare pointer, which means nothing to another program, so it is not saved. It is
        // cleared below before the queue is processed; Ring would take it for a string event.
        g_kEventManager.AddEvent(NewEvent<RKVoidPtrEvent>(BELL, nullptr, nullptr, &memory));

        RKBufferStream stream(memory.data(), 10000);
        ASSERT_TRUE(Save(stream));
        size = stream.GetPos();
        g_kEventManager.RemoveEventsForDestination(&tower);
        g_kEventManager.ClearEventQueue();
        Forget();
    }

    // As if in another program, where the belfry has been loaded and the tower, too.
    const std::size_t before = RKObject::GetObjectCount();
    {
        RKEventHandlerObject belfry(BELFRY_ID), tower(TOWER_ID);
        // Handlers of single objects are not part of what is saved here and are added again; the
        // broadcast handlers must come from the stream.
        belfry.AddInstanceHandler(BELL, "Ring");
        tower.AddInstanceHandler(BELL, "Ring");
        RKBufferStream stream(memory.data(), size);
        ASSERT_TRUE(Load(stream));
        EXPECT_EQ(stream.BytesLeft(), 0);
        // Events from the queue come first and have no time, hence -1. Each is heard twice by way
        // of the tower: through its own handler and through the broadcast one.
        EXPECT_EQ(Run(), "first@-1 first@-1 second@-1 second@-1 clock@1 clock@1 nobody:clock@1 "
                         "clock@2 clock@2 nobody:clock@2 wall clock@2 wall clock@2 "
                         "clock@3 clock@3 nobody:clock@3 fire@3 fire@3 alarm@3 alarm@3 ");
        EXPECT_EQ(RKObject::GetObjectCount(), before + 2) << "references that nobody gave back";
    }

    // Without the tower its events are dropped and its handlers gone; the rest goes on.
    {
        // This belfry gets no handler of its own, so the clock is heard just by the function
        // without a receiver.
        RKEventHandlerObject belfry(BELFRY_ID);
        RKBufferStream stream(memory.data(), size);
        ASSERT_TRUE(Load(stream));
        EXPECT_EQ(Run(), "nobody:clock@1 nobody:clock@2 nobody:clock@3 ");
    }
    EXPECT_EQ(RKObject::GetObjectCount(), before);

    // Each shorter length must be refused. What was read up to the cut is forgotten before
    // counting, so that a reference left behind shows.
    for (std::int32_t length = 0; length < size; ++length) {
        RKBufferStream stream(memory.data(), length);
        ASSERT_FALSE(Load(stream)) << length << " of " << size << " bytes";
        Forget();
        ASSERT_EQ(RKObject::GetObjectCount(), before) << length;
    }
}

} // namespace
