#pragma once

#include "framework/RKModule.h"

// Actions: the manager's handlers, and the mouths that move from frame to frame.
class RKActionModule : public RKModule {
public:
    static RKActionModule& Get();

    const char* GetName() const override { return "actions"; }
    void Initialize() override;
    void PostInitialize() override;
    void Update() override;
    void Purge() override;
    void Terminate() override;
};
