#pragma once

#include "framework/RKModule.h"

// The player's texts in the life of the program: a new game starts without the databases of the old one.
class LocalizationModule : public RKModule {
public:
    static LocalizationModule& Get();

    const char* GetName() const override { return "localization"; }
    void Initialize() override {}
    void Purge() override;
    void Terminate() override {}
};
