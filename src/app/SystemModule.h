#pragma once

#include "framework/RKModule.h"

// Random numbers, reports for developers and profiling, from start to end.
class SystemModule : public RKModule {
public:
    static SystemModule& Get();

    const char* GetName() const override { return "system"; }
    void Initialize() override;
    void Terminate() override;
};
