#pragma once

#include "framework/RKModule.h"

// Keyboard, mouse and gamepads, and the keyboard's layout, which is a script's.
class InputModule : public RKModule {
public:
    static InputModule& Get();

    const char* GetName() const override { return "input"; }
    void Initialize() override;
    void Update() override;
    void Terminate() override;
};
