#pragma once

#include "framework/RKModule.h"

// The module of the event manager and the timers. Events can be sent and handled once it has started.
class EventModule : public RKModule {
public:
    static EventModule& Get();

    const char* GetName() const override { return "events"; }
    void Initialize() override;
    void PostInitialize() override;
    void Flush() override;
    void Purge() override;
    void Terminate() override;
};
