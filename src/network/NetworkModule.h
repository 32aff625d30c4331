#pragma once

#include "framework/RKModule.h"

// The module that updates all networks, and closes those still open when a game is loaded or the program ends.
class NetworkModule : public RKModule {
public:
    static NetworkModule& Get();

    const char* GetName() const override { return "network"; }
    void Initialize() override {}
    void Update() override;
    void Purge() override;
    void Terminate() override {}
};
