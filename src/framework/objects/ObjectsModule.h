#pragma once

#include "framework/RKModule.h"

// Before every load, and at the start, nothing of an earlier save is known any more.
class ObjectsModule : public RKModule {
public:
    static ObjectsModule& Get();

    const char* GetName() const override { return "objects"; }
    void Initialize() override {}
    void PostInitialize() override;
    void Terminate() override {}
};
