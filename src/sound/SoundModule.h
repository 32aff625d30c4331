#pragma once

#include "framework/RKModule.h"

// The module of the audio device, CD audio and music. The sound manager's own update is called after drawing.
class SoundModule : public RKModule {
public:
    static SoundModule& Get();

    const char* GetName() const override { return "sound"; }
    void Initialize() override;
    void Update() override; // disc and music
    void Terminate() override;
};
