#pragma once

#include "framework/RKModule.h"

// Films and credits as a part of the program.
class MovieModule : public RKModule {
public:
    static MovieModule& Get();

    const char* GetName() const override { return "movies"; }
    void Update() override; // texts that come and go
    void Purge() override;
    void Terminate() override;
};
