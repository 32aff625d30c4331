#pragma once

#include "framework/FrameworkClasses.h"
#include "framework/events/EventModule.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKHandlerTable.h"
#include "framework/events/RKTimerManager.h"
#include "framework/events/TypedEvents.h"

#include <gtest/gtest.h>

#include <span>
#include <string>

inline std::string heard; // who heard what, in order

// Events, handlers and timers at work, with the test's own classes besides those of the framework. Whatever a test makes
// has to be gone at its end.
class EventProgram : public testing::Test {
protected:
    explicit EventProgram(std::span<const ClassRecord* const> classes = {})
    {
        ClassTable::Clear();
        EXPECT_TRUE(ClassTable::Add(FrameworkClasses()) && ClassTable::Add(classes));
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

    std::size_t objects = 0;
};
