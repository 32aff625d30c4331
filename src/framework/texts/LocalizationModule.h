#pragma once

#include "framework/RKModule.h"

// The module that purges the text databases, so that a new game starts without those of the old one.
class LocalizationModule : public RKModule {
public:
    static LocalizationModule& Get();

    const char* GetName() const override { return "localization"; }
    void Initialize() override {}
    void Purge() override;
    void Terminate() override {}
};
