#pragma once

#include <array>
#include <cstdint>
#include <optional>

// The state of a joystick or gamepad at one moment.
struct JoystickState {
    enum Axis { X, Y, Z, RX, RY, RZ, SLIDER_0, SLIDER_1, AXES };
    std::array<std::int32_t, AXES> axes{}; // -32767 to 32767, y down; 0 for what the device lacks
    std::int32_t hat = -1;                 // hundredths of a degree clockwise from ahead; -1 centred
    std::uint32_t buttons = 0;             // bit n: button n is down

    std::uint8_t axesPresent = 0; // bit n: the device has axis n
    bool hatPresent = false;
};

// Up to four joysticks, in the order in which they were found. One that is pulled out leaves its slot empty, and the
// next one plugged in takes the first empty slot. Without the focus they rest: centred, nothing pressed.
class Joystick {
public:
    static constexpr int SLOTS = 4;

    // The state as of the last NextMessage(); nothing when the slot is empty.
    static std::optional<JoystickState> Read(int slot);

    // For tests: the slot reports this state in place of a device, until it is given nullopt.
    static void Play(int slot, const std::optional<JoystickState>& state);

    // For the system's messages.
    static void SetFocus(bool focused);
    static void FindDevices();
};
