#pragma once

#include "framework/RKModule.h"

// Actions, as a part of the program: what runs ends with the game.
class RKActionModule : public RKModule {
public:
    static RKActionModule& Get();

    const char* GetName() const override { return "actions"; }
    void Initialize() override {}
    void Update() override;
    void Purge() override;
    void Terminate() override;
};
