#pragma once

#include "framework/RKModule.h"

// The module that seeds the random numbers, has the heap prepared, and starts and ends tracing and profiling.
class SystemModule : public RKModule {
public:
    static SystemModule& Get();

    const char* GetName() const override { return "system"; }
    void Initialize() override;
    void Update() override;
    void Terminate() override;
};
