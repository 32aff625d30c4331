#pragma once

#include "framework/RKModule.h"

// The module that aborts running actions when a game ends.
class RKActionModule : public RKModule {
public:
    static RKActionModule& Get();

    const char* GetName() const override { return "actions"; }
    void Initialize() override {}
    void Update() override;
    void Purge() override;
    void Terminate() override;
};
