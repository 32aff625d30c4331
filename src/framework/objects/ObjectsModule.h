#pragma once

#include "framework/RKModule.h"

// The module that resets the pointer map and pending fix-ups, at start-up and before every load.
class ObjectsModule : public RKModule {
public:
    static ObjectsModule& Get();

    const char* GetName() const override { return "objects"; }
    void Initialize() override {}
    void PostInitialize() override;
    void Terminate() override {}
};
