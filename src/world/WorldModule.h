#pragma once

#include "framework/RKModule.h"

// The module that deletes the sets at the end. The game module updates and draws them.
class WorldModule : public RKModule {
public:
    static WorldModule& Get();

    const char* GetName() const override { return "world"; }
    void Initialize() override {}
    void Flush() override; // all sets go; their members die with the events that wait
    void Terminate() override;
    void BeforeMovieMode() override;
    void AfterMovieMode(NiRenderer* renderer) override;
};
