#pragma once

#include "framework/RKModule.h"

// The module that seeds the random numbers and starts and ends tracing and profiling.
class SystemModule : public RKModule {
public:
    static SystemModule& Get();

    const char* GetName() const override { return "system"; }
    void Initialize() override;
    void Terminate() override;
};
