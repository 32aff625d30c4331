#pragma once

#include "framework/RKModule.h"

// The templates of model properties, which last as long as a game.
class ModelPropertyModule : public RKModule {
public:
    static ModelPropertyModule& Get();

    const char* GetName() const override { return "model properties"; }
    void Initialize() override;
    void Purge() override;
    void Terminate() override;
};
