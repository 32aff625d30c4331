/*
 * Checks which fields of the game's events survive duplication, a saved game and a network
 * message. OnItsWays sends one event down all three ways and joins the descriptions into a string
 * of the form "made | duplicate | saved | message", which the tests compare with the expected one.
 * The class table must be filled first, which the fixture's constructor does. Fields that a way
 * leaves out show up as the defaults of a fresh event, so the strings record losses as well as
 * what is carried.
 */
#include "app/Modules.h"
#include "app/campaign/SetFloatVarEvent.h"
#include "framework/EventTypes.h"
#include "framework/streams/RKBufferStream.h"
#include "network/listing/ServerListEvent.h"
#include "network/listing/SortServerListEvent.h"
#include "platform/Format.h"
#include "ships/ObjectExplodingEvent.h"
#include "ships/WarpEvent.h"
#include "world/WaypointEvent.h"
#include "world/collision/ProximityEvent.h"

#include <gtest/gtest.h>

#include <cstring>
#include <functional>
#include <memory>

namespace {

struct GameEvents : testing::Test {
    GameEvents() { EXPECT_TRUE(EnterAllClasses()); }

    // Makes an unset name visible as "-", and spares the callers from building a string out of a
    // null pointer.
    static std::string Quote(const char* text) { return text ? text : "-"; }

    // What the event says as it was made, in a duplicate, from a saved game and from a message.
    template <class Event>
    static std::string OnItsWays(const Event& event, const std::function<std::string(const Event&)>& say)
    {
        std::string said = say(event);
        // Takes ownership of the copy, resolves its references to other objects and only then lets
        // it speak. A way that yields no event adds "nothing" instead of failing here, so the
        // comparison of the whole string shows which way broke.
        const auto add = [&](RKEvent* other) {
            const std::unique_ptr<RKEvent> owned(other);
            if (other)
                RKObject::FixupNow(*other);
            said += " | " + (other ? say(static_cast<Event&>(*other)) : "nothing");
        };
        add(event.Duplicate());
        char memory[1000];
        // The saved game comes before the message, which fixes the order of the last two parts of
        // the string.
        for (const bool saved : {true, false}) {
            RKBufferStream stream(memory, sizeof memory);
            EXPECT_TRUE(saved ? const_cast<Event&>(event).Serialize(stream)
                              : const_cast<Event&>(event).WriteToStream(stream));
            const std::int32_t size = stream.GetPos();
            // Limited to the bytes just written, so that BytesLeft shows whether the reader took
            // exactly what the writer put there. With the whole buffer, reading too much would go
            // unnoticed.
            RKBufferStream again(memory, size);
            if (saved)
                std::memcpy(memory + 4, "\0\0\0\x30", 4); // under another ID, as if the first had gone
            add(saved ? RKObject::LoadObject<RKEvent>(again) : RKEvent::CreateFromStream(again));
            EXPECT_EQ(again.BytesLeft(), 0);
        }
        // References still waiting to be resolved are dropped, so that they do not carry over into
        // the next event's round.
        RKObject::DropPendingFixups();
        return said;
    }
};

TEST_F(GameEvents, CarryWhatTheirReceiversNeed)
{
    ObjectExplodingEvent exploding;
    exploding.SetEventType(ET_OBJECT_EXPLODING);
    exploding.SetFiringPlayerID(3);
    exploding.SetLifetime(2.5f);
    // The duplicate starts without the player and the lifetime, while the saved game and the
    // message bring both.
    EXPECT_EQ(OnItsWays<ObjectExplodingEvent>(
                  exploding, [](auto& e) { return Format("%d %g", e.GetFiringPlayerID(), e.GetLifetime()); }),
              "3 2.5 | 0 0 | 3 2.5 | 3 2.5");

    WarpEvent warp;
    warp.SetEventType(ET_START_WARP);
    // Longer than a message carries: it arrives with 127 characters, but the saved game keeps all
    // 200.
    warp.SetDestinationSetName(std::string(200, 'x').c_str());
    warp.SetPlacementName("Player Start");
    warp.SetExitPoint({1, 2, 3});
    warp.SetDuration(4);
    const auto sayWarp = [](const WarpEvent& e) {
        return Format("%zu %s %g %g", Quote(e.GetDestinationSetName()).size(), Quote(e.GetPlacementName()).c_str(),
                      e.GetExitPoint().z, e.GetDuration());
    };
    // The duplicate's size of 1 is that of the "-" which stands for a missing name. The message
    // leaves out the placement but brings the exit point and the duration.
    EXPECT_EQ(OnItsWays<WarpEvent>(warp, sayWarp), "200 Player Start 3 4 | 1 - 0 0 | 127 Player Start 3 4 | 127 - 3 4");

    SetFloatVarEvent variable;
    variable.SetEventType(ET_SET_FLOAT_VAR);
    variable.SetScope("global");
    variable.SetValue(0.5f);
    const auto sayVariable = [](const SetFloatVarEvent& e) {
        return Quote(e.GetScope()) + Quote(e.GetName()) + Format("%g", e.GetValue());
    };
    // The name was never set and reads "-" on the ways that carry the rest. The message brings
    // neither scope nor value.
    EXPECT_EQ(OnItsWays<SetFloatVarEvent>(variable, sayVariable), "global-0.5 | global-0.5 | global-0.5 | --0");

    SortServerListEvent sort;
    sort.SetEventType(ET_SORT_SERVER_LIST);
    sort.SetSortBy("ping");
    sort.SetStringField(false);
    const auto saySort = [](const SortServerListEvent& e) {
        return Quote(e.GetSortBy()) + Format("%d", e.IsStringField());
    };
    // The last part is "-" for no sort key followed by 1: the message carries neither field, and
    // the flag falls back to true.
    EXPECT_EQ(OnItsWays<SortServerListEvent>(sort, saySort), "ping0 | ping0 | ping0 | -1");

    ServerListEvent server;
    server.SetEventType(ET_SERVER_ENTRY_EVENT);
    server.SetServer(new ServerRecord({}));
    // A server passes to a duplicate but is neither saved nor sent.
    EXPECT_EQ(
        OnItsWays<ServerListEvent>(server, [](auto& e) { return std::string(e.GetServer() ? "server" : "none"); }),
        "server | server | none | none");
}

TEST_F(GameEvents, NameObjectsOfTheWorld)
{
    ObjectClass one, two;
    // Compares addresses, so a loaded event passes only if its reference leads to the very object
    // that is still alive here, not to an equal one.
    const auto name = [&](const RKObject* object) { return object == &one ? "one" : object == &two ? "two" : "none"; };

    WaypointEvent waypoint;
    waypoint.SetEventType(ET_AI_REACHED_WAYPOINT);
    waypoint.SetPlacement(&one);
    EXPECT_EQ(OnItsWays<WaypointEvent>(waypoint, [&](auto& e) { return std::string(name(e.GetPlacement())); }),
              "one | one | one | none");

    ProximityEvent proximity;
    proximity.SetEventType(ET_PROXIMITY_ASTEROID_FIELD);
    proximity.SetProximityCheck(&one);
    proximity.SetObject(&two);
    const auto sayBoth = [&](const ProximityEvent& e) {
        return std::string(name(e.GetProximityCheck())) + name(e.GetObject());
    };
    // Both references survive in the saved game, each in its own place, and neither is in the
    // message.
    EXPECT_EQ(OnItsWays<ProximityEvent>(proximity, sayBoth), "onetwo | onetwo | onetwo | nonenone");
}

} // namespace
