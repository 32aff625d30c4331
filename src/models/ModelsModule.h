#pragma once

#include "framework/RKModule.h"

// The module of the model, image and animation managers.
class ModelsModule : public RKModule {
public:
    static ModelsModule& Get();

    const char* GetName() const override { return "models"; }
    void Initialize() override;
    void Update() override;
    void Purge() override;
    void Terminate() override;
};
