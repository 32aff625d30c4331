/*
 * Sets up the event system for a test and checks at its end that the number of objects is the same
 * as before. Save and Load pass timers, events, actions and conditions through a stream in one
 * fixed order, and Forget deletes them in between or after a failed load. Handlers and actions
 * write their signs to the shared string `heard`.
 */
#pragma once

#include "framework/FrameworkClasses.h"
#include "framework/actions/RKActionManager.h"
#include "framework/actions/RKCondition.h"
#include "framework/events/EventModule.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKHandlerTable.h"
#include "framework/events/RKTimerManager.h"
#include "framework/events/TypedEvents.h"

#include <gtest/gtest.h>

#include <span>
#include <string>

inline std::string heard; // who heard what, in order

// Events, handlers and timers at work, with the test's own classes besides those of the framework. Whatever a test
// makes has to be gone at its end.
class EventProgram : public testing::Test {
protected:
    explicit EventProgram(std::span<const ClassRecord* const> classes = {},
                          std::span<const ClassRecord* const> moreClasses = {})
    {
        // The table outlives a single test, so the classes of the previous one have to go first.
        ClassTable::Clear();
        EXPECT_TRUE(ClassTable::Add(FrameworkClasses()) && ClassTable::Add(classes) && ClassTable::Add(moreClasses));
        EventModule::Get().Initialize();
        EventModule::Get().PostInitialize();
        heard.clear();
        objects = RKObject::GetObjectCount();
    }
    ~EventProgram() override
    {
        EventModule::Get().Terminate();
        EXPECT_EQ(RKObject::GetObjectCount(), objects) << "something was left behind";
    }

    // In the order in which saved games have them.
    static bool Save(RKFileStream& stream)
    {
        bool ok = RKTimer::SaveTimers(stream);
        g_kTimerManager.SaveToStream(stream);
        g_kRealtimeTimerManager.SaveToStream(stream);
        ok &= g_kEventManager.SaveEvents(stream) && g_kEventManager.SaveToStream(stream);
        // `ok` stands last so that actions and conditions are written even if timers or events
        // failed before.
        return g_kRKActionManager.Serialize(stream) && RKObject::SaveAll<RKCondition>(stream) && ok;
    }
    // Reads in the order of Save. References are resolved only after everything is loaded, since
    // they may point to objects that come later in the stream. A failure leaves half of the
    // objects behind, for Forget to delete.
    static bool Load(RKFileStream& stream)
    {
        if (!RKTimer::LoadTimers(stream))
            return false;
        g_kTimerManager.LoadFromStream(stream);
        g_kRealtimeTimerManager.LoadFromStream(stream);
        if (!RKEventManager::LoadEvents(stream) || !g_kEventManager.LoadFromStream(stream) ||
            !RKObject::LoadObject<RKActionManager>(stream) || !RKObject::LoadAll<RKCondition>(stream) ||
            !g_kEventManager.FixupReferences() || !g_kTimerManager.FixupReferences() ||
            !g_kRealtimeTimerManager.FixupReferences())
            return false;
        g_kEventManager.FixupComplete();
        g_kTimerManager.FixupComplete();
        g_kRealtimeTimerManager.FixupComplete();
        return RKObject::FixupAll();
    }
    static void Forget()
    {
        // Pending fixups go first, because the objects they belong to are deleted next.
        RKObject::DropPendingFixups();
        g_kRKActionManager.Shutdown();
        RKObject::DeleteAll<RKCondition>();
        g_kEventManager.AbandonLoad();
        RKObject::DeleteAll<RKTimer>();
        RKObject::DeleteAll<RKEvent>();
    }

    std::size_t objects = 0;
};
