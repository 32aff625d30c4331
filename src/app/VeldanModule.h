#pragma once

#include "framework/RKModule.h"

// The game's part of the program.
class VeldanModule : public RKModule {
public:
    static VeldanModule& Get();

    const char* GetName() const override { return "game"; }
    void Initialize() override;
    void PostInitialize() override;
    void Update() override; // one frame
    void Terminate() override {}
};
