#pragma once

#include "framework/RKModule.h"

// The module that clears the property templates when a game ends.
class ModelPropertyModule : public RKModule {
public:
    static ModelPropertyModule& Get();

    const char* GetName() const override { return "model properties"; }
    void Initialize() override;
    void Purge() override;
    void Terminate() override;
};
