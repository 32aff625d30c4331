#pragma once

#include "framework/RKModule.h"

// Events, their handlers and the timers. Everything else can send and hear once this has started.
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
