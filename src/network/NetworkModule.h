#pragma once

#include "framework/RKModule.h"

// Keeps all networks going; what is still open when a game is loaded or the program ends is closed.
class NetworkModule : public RKModule {
public:
    static NetworkModule& Get();

    const char* GetName() const override { return "network"; }
    void Initialize() override {}
    void Update() override;
    void Purge() override;
    void Terminate() override {}
};
