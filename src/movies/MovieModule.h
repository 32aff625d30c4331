#pragma once

#include "framework/RKModule.h"

// The module of movies and credits.
class MovieModule : public RKModule {
public:
    static MovieModule& Get();

    const char* GetName() const override { return "movies"; }
    void Update() override; // fades the credits
    void Purge() override;
    void Terminate() override;
};
