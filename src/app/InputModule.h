#pragma once

#include "framework/RKModule.h"

// The module that reads keyboard, mouse and gamepads. A script supplies the keyboard layout.
class InputModule : public RKModule {
public:
    static InputModule& Get();

    const char* GetName() const override { return "input"; }
    void Initialize() override;
    void Update() override;
    void Terminate() override;
};
