/*
 * Sends events to a small family of handler classes and compares the order in which their handlers
 * write digits to `heard`. Send queues one event, processes the queue and returns what was heard;
 * handler N runs the script with its number, which may change handlers, send events or delete
 * objects in the middle of a dispatch. Expected strings therefore read from left to right as the
 * path of an event: handlers of the object, handlers of its classes, then broadcast handlers. The
 * last test builds events from bytes.
 */
#include "tests/framework/EventProgram.h"

#include "framework/EventTypes.h"
#include "framework/streams/RKBufferStream.h"

#include <cstring>
#include <functional>
#include <utility>

namespace {

constexpr std::int32_t BELL = 0x800101, HORN = 0x800105;

// Does for each handler what the test asks, then passes the event on if it shall.
struct Script {
    std::function<void(RKEvent*)> then;
    bool passesOn = true;
};
// The index is the digit of the handler. The array is shared by all objects, so the fixture clears
// it before each test.
Script scripts[10];

class Sailor : public RKEventHandlerObject {
    RK_CLASS(Sailor, RKEventHandlerObject, CT_TORPEDO, Creatable{}, OwnHandlers{})
    using RKEventHandlerObject::RKEventHandlerObject;

    template <int N> void Hear(RKEvent* event)
    {
        heard += std::to_string(N);
        // A copy, because the script may replace its own entry while it runs, which would destroy
        // the running function. It also keeps `passesOn` readable after the script has deleted
        // this object.
        const Script script = scripts[N];
        if (script.then)
            script.then(event);
        if (script.passesOn)
            CallNextHandler(event);
    }
    // Static, so it can also be registered without an object and then writes "-".
    static void Watch(Sailor* sailor, RKEvent*) { heard += sailor ? "w" : "-"; }
};

class Deckhand : public Sailor {
    RK_CLASS(Deckhand, Sailor, TYPE_OF_BASE) // no handlers of its own
    using Sailor::Sailor;
};

class Captain : public Deckhand {
    RK_CLASS(Captain, Deckhand, CT_SHIP, Creatable{}, OwnHandlers{})
    using Deckhand::Deckhand;
};

constexpr const ClassRecord* crew[] = {&Sailor::ms_RTTI, &Deckhand::ms_RTTI, &Captain::ms_RTTI};

class Events : public EventProgram {
protected:
    Events() : EventProgram(crew)
    {
        HandlerRegistry& handlers = g_kEventManager.GetHandlers();
        // Tables and objects name handlers by these strings, and a name that is not registered is
        // refused when it is added.
        handlers.Register<&Sailor::Hear<1>>("1");
        handlers.Register<&Sailor::Hear<2>>("2");
        handlers.Register<&Sailor::Hear<3>>("3");
        handlers.Register<&Sailor::Hear<4>>("4");
        handlers.Register<&Sailor::Watch>("watch");
        for (Script& script : scripts)
            script = {};
    }

    static std::string Send(RKEventHandlerObject* to, std::int32_t type = BELL)
    {
        heard.clear();
        g_kEventManager.AddEvent(NewEvent(type, nullptr, to));
        g_kEventManager.ProcessEvents();
        return heard;
    }
};

TEST_F(Events, PassFromTheNewestHandlerToTheOldestAndThenUpTheClasses)
{
    RKHandlerTable::Of<Sailor>().AddHandler(BELL, "1");
    RKHandlerTable::Of<Captain>().AddHandler(BELL, "2");
    RKHandlerTable::Of<Captain>().AddHandler(BELL, "2"); // a class keeps one
    Captain captain;
    captain.AddInstanceHandler(BELL, "3");
    captain.AddInstanceHandler(BELL, "4");
    captain.AddInstanceHandler(BELL, "4");
    EXPECT_FALSE(captain.AddInstanceHandler(BELL, "nobody"));
    // The object's own handlers come first, newest to oldest and with duplicates: 4, 4, 3. Then
    // follow the 2 of Captain, kept once, and the 1 of Sailor.
    EXPECT_EQ(Send(&captain), "44321");
    scripts[3].passesOn = false;
    EXPECT_EQ(Send(&captain), "443");
    EXPECT_TRUE(captain.RemoveHandlerForInstance(BELL, "4"));
    EXPECT_EQ(Send(&captain), "43");
    EXPECT_EQ(Send(&captain, HORN), "");

    Deckhand deckhand;
    EXPECT_EQ(Send(&deckhand), "1");
}

TEST_F(Events, HandlersMayChangeTheChainTheyStandIn)
{
    Captain captain;
    for (const char* name : {"1", "2", "3"})
        captain.AddInstanceHandler(BELL, name);
    // 3 removes itself, 2 everything, and the running ones still end in order.
    scripts[3].then = [&](RKEvent*) {
        captain.RemoveHandlerForInstance(BELL, "3"), captain.AddInstanceHandler(BELL, "4");
    };
    // The 4 added during the event is not heard yet, and the removed 3 still passes on to 2 and 1.
    // The next event starts with the 4.
    EXPECT_EQ(Send(&captain), "321");
    EXPECT_EQ(Send(&captain), "421");
    scripts[2].then = [&](RKEvent*) { captain.RemoveAllInstanceHandlers(); };
    // 4 is done and 2 is running when all are removed, so 1 is no longer reached.
    EXPECT_EQ(Send(&captain), "42");
    EXPECT_EQ(Send(&captain), "");
}

TEST_F(Events, AnEndlessChainOfEventsDoesNotHoldUpTheFrame)
{
    Captain captain;
    captain.AddInstanceHandler(BELL, "1");
    scripts[1].then = [&](RKEvent*) { g_kEventManager.AddEvent(NewEvent(BELL, nullptr, &captain)); };
    // ProcessEvents has to return although each bell sends the next one. One bell then still
    // waits, and with the script gone the next call delivers just that one.
    const std::size_t count = Send(&captain).size();
    scripts[1].then = {};
    g_kEventManager.ProcessEvents();
    EXPECT_EQ(heard.size(), count + 1); // no event is lost
}

TEST_F(Events, ANestedDispatchKeepsBothChainPositions)
{
    Captain captain;
    for (const char* name : {"1", "2", "3"})
        captain.AddInstanceHandler(BELL, name);
    g_kEventManager.AddBroadcastHandler(BELL, &captain, "watch");
    bool again = true;
    scripts[2].then = [&](RKEvent* event) {
        if (std::exchange(again, false))
            g_kEventManager.DispatchEvent(event);
    };
    // 3 and 2 run, then 2 dispatches the same event again, which gives a whole 321w. After that
    // the outer pass goes on behind its own 2 with 1w.
    EXPECT_EQ(Send(&captain), "32321w1w");
}

TEST_F(Events, BroadcastHandlersGetOnlyTheirTargetsEvents)
{
    Captain captain;
    Sailor sailor;
    // The last argument limits the handler to events for that destination. Leaving it out means
    // all events, while nullptr means those without a destination.
    g_kEventManager.AddBroadcastHandler(BELL, &captain, "1", RKHandler::PROGRAM, &sailor);
    g_kEventManager.AddBroadcastHandler(BELL, &captain, "2");
    g_kEventManager.AddBroadcastHandler(BELL, &captain, "3", RKHandler::PROGRAM, nullptr);
    g_kEventManager.AddBroadcastHandler(BELL, nullptr, "watch", RKHandler::PROGRAM, &sailor);
    // Handlers without a target come before those with one: 2, then 1, then the watcher that has
    // no object.
    EXPECT_EQ(Send(&sailor), "21-");
    EXPECT_EQ(Send(&captain), "2");
    EXPECT_EQ(Send(nullptr), "23");

    // One that is added is heard from the next event on, one that is removed no more.
    scripts[2].then = [&](RKEvent*) {
        g_kEventManager.RemoveBroadcastHandler(BELL, &captain, "1", &sailor);
        g_kEventManager.AddBroadcastHandler(BELL, &captain, "4");
    };
    // The removed 1 is skipped although its turn was still to come, and the new 4 has to wait for
    // the next event.
    EXPECT_EQ(Send(&sailor), "2-");
    scripts[2].then = {};
    EXPECT_EQ(Send(&sailor), "24-");

    scripts[2].then = [&](RKEvent*) {
        g_kEventManager.AddBroadcastHandler(BELL, &captain, "1", RKHandler::PROGRAM, &sailor);
    };
    EXPECT_EQ(Send(&sailor), "24-") << "also one for this destination, whose turn is still to come";
    scripts[2].then = {};

    RKEvent* secret = NewEvent(BELL, nullptr, &sailor);
    // A private event does not reach broadcast handlers, and the sailor has none of its own here.
    secret->SetPrivate(true);
    heard.clear();
    g_kEventManager.AddEvent(secret);
    g_kEventManager.ProcessEvents();
    EXPECT_EQ(heard, "");
}

TEST_F(Events, BroadcastHandlersAddedMeanwhileWaitForTheOutermostEventOfTheirType)
{
    Captain captain;
    g_kEventManager.AddBroadcastHandler(BELL, &captain, "1");
    scripts[1].then = [&](RKEvent* event) {
        scripts[1].then = {};
        for (const char* name : {"2", "3", "4"})
            g_kEventManager.AddBroadcastHandler(BELL, &captain, name);
        // Returns false because 3 is still waiting to be added. It is taken back all the same: the
        // second Send hears 1, 4 and 2.
        EXPECT_FALSE(g_kEventManager.RemoveBroadcastHandler(BELL, &captain, "3"));
        g_kEventManager.DispatchEvent(event);
    };
    EXPECT_EQ(Send(&captain), "11");
    EXPECT_EQ(Send(&captain), "142");
}

TEST_F(Events, DeletedObjectsNeitherReceiveNorSend)
{
    auto* sailor = new Sailor;
    Captain captain;
    sailor->AddInstanceHandler(ET_DELETE_OBJECT_PUBLIC, "1");
    sailor->AddInstanceHandler(BELL, "2");
    g_kEventManager.AddBroadcastHandler(BELL, sailor, "3");
    g_kEventManager.AddBroadcastHandler(BELL, &captain, "4", RKHandler::PROGRAM, sailor);
    g_kEventManager.AddBroadcastHandler(BELL, &captain, "watch");

    // The bell is heard: it waits before the end. The one behind it is dropped.
    scripts[2].then = [&](RKEvent*) {
        g_kEventManager.AddEvent(NewEvent(BELL, sailor, sailor));
        scripts[2].then = {};
    };
    g_kEventManager.AddEvent(NewEvent(ET_DELETE_OBJECT_PUBLIC, nullptr, sailor));
    // The delete event gives 1, the bell gives 2, then 3 and w without a target, and 4 with one.
    // The second bell, sent by 2, would come after the deletion and is not heard.
    EXPECT_EQ(Send(sailor), "123w4");
    EXPECT_EQ(Send(&captain), "w");

    // Deleted outright by its own handler.
    sailor = new Sailor;
    sailor->AddInstanceHandler(BELL, "2");
    // Must not pass the event on, since CallNextHandler would run on a deleted object. The watcher
    // still hears the event.
    scripts[2] = {[&](RKEvent*) { delete sailor; }, false};
    EXPECT_EQ(Send(sailor), "2w");
}

TEST_F(Events, LiveAsLongAsSomebodyHoldsThem)
{
    Sailor sailor;
    sailor.AddInstanceHandler(BELL, "1");
    RKEvent* event = NewEvent(BELL, nullptr, &sailor);
    g_kEventManager.AddEvent(event);
    g_kEventManager.AddEvent(event); // waits already: a duplicate comes behind it
    g_kEventManager.AddEvent(NewEvent(BELL, nullptr, &sailor));
    // Does not take the event out of the queue; both sendings and the third event are heard.
    event->Destroy(); // by a script that forgot that it was sent
    g_kEventManager.ProcessEvents();
    EXPECT_EQ(heard, "111");

    // One that is dispatched may be destroyed or sent again by its handlers.
    EventRef held = NewEvent(BELL, nullptr, &sailor);
    scripts[1].then = [&](RKEvent* running) {
        // The running event is queued again, destroyed and then released by `held`, yet it has to
        // arrive a second time.
        scripts[1].then = {}, g_kEventManager.AddEvent(running), running->Destroy();
    };
    heard.clear();
    g_kEventManager.DispatchEvent(held);
    held = nullptr;
    g_kEventManager.ProcessEvents();
    EXPECT_EQ(heard, "11");
}

TEST_F(Events, WaitingOnesCanBeTakenBack)
{
    Sailor first, second;
    for (Sailor* sailor : {&first, &second})
        for (std::int32_t type : {BELL, HORN, BELL}) {
            sailor->AddInstanceHandler(type, sailor == &first ? "1" : "2");
            g_kEventManager.AddEvent(NewEvent(type, nullptr, sailor));
        }
    RKEvent* last = NewEvent(BELL, nullptr, &second);
    g_kEventManager.AddEvent(last);
    // BELL is in the list twice, so each sailor has two handlers for it. Without passing on, one
    // event leaves one digit.
    scripts[1].passesOn = scripts[2].passesOn = false;
    EXPECT_TRUE(g_kEventManager.RemoveEventsForDestination(&first, BELL));
    EXPECT_FALSE(g_kEventManager.RemoveEventsForDestination(&first, BELL));
    EXPECT_TRUE(g_kEventManager.RemoveEvent(last->GetObjID()));
    EXPECT_FALSE(g_kEventManager.RemoveEvent(first.GetObjID()));
    g_kEventManager.ProcessEvents();
    // Of the first sailor only the horn is left, which gives 1. The second one keeps bell, horn
    // and bell, while `last` was taken back by its number.
    EXPECT_EQ(heard, "1222");
}

// What other machines may send, and what no damaged or hostile message may leave behind.
TEST_F(Events, FromMessagesAreWholeEventsOrNothing)
{
    Sailor sailor;
    auto* sent = NewEvent<RKStringEvent>(BELL, &sailor, &sailor, RKString("ahoy"));
    char memory[100] = {};
    RKBufferStream message(memory, sizeof memory);
    EXPECT_TRUE(sent->WriteToStream(message));
    const std::int32_t size = message.GetPos();
    sent->Destroy();

    for (std::int32_t length = 0; length <= size; ++length) {
        RKBufferStream received(memory, length);
        RKEvent* got = RKEvent::CreateFromStream(received);
        // Every length short of the whole event must give null, without leaving an object for the
        // fixture's count to find.
        ASSERT_EQ(got != nullptr, length == size) << length << " of " << size << " bytes";
        if (got) {
            // Source and destination are resolved here, before they are compared.
            RKObject::FixupNow(*got);
            EXPECT_EQ(got->GetSource(), &sailor);
            EXPECT_EQ(got->GetDestination(), &sailor);
            EXPECT_EQ(Cast<RKStringEvent>(got)->GetValue().GetCString(), "ahoy");
            got->Destroy();
        }
    }
    // Three forgeries: a class that is no event, an event class with the type of the delete event,
    // and an unknown class number. The unary plus turns enumerators into integers, so that the
    // pairs have one type.
    for (const auto& [type, eventType] :
         {std::pair{+CT_SHIP, BELL}, {+CT_RK_INT_EVENT, +ET_DELETE_OBJECT_PUBLIC}, {999999, BELL}}) {
        // 25 numbers fill all 100 bytes, with zeros after the first two, so the message is not
        // refused for being empty.
        const std::int32_t forged[25] = {type, eventType};
        std::memcpy(memory, forged, sizeof forged);
        RKBufferStream received(memory, sizeof memory);
        EXPECT_EQ(RKEvent::CreateFromStream(received), nullptr) << type;
    }
}

} // namespace
