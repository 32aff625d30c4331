#pragma once

#include "framework/RKModule.h"

// Sound as a part of the program: the device, and what other rooms let be heard. The manager's own share of a frame is
// called after the drawing.
class SoundModule : public RKModule {
public:
    static SoundModule& Get();

    const char* GetName() const override { return "sound"; }
    void Initialize() override;
    void Update() override; // disc and music
    void Terminate() override;
};
