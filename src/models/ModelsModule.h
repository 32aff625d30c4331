#pragma once

#include "framework/RKModule.h"

// Models, their images and animations.
class ModelsModule : public RKModule {
public:
    static ModelsModule& Get();

    const char* GetName() const override { return "models"; }
    void Initialize() override;
    void Purge() override;
    void Terminate() override;
};
