#pragma once

#include "platform/input/Joystick.h"

#include <functional>

// One of the four gamepads. It reports what has changed since the last poll.
class RKGamepadDevice {
public:
    struct Change {
        std::int32_t element; // RKINPUT_ELEMENT_*
        float value;          // see RKGamepadEvent
        std::int32_t state;
    };

    // Without a gamepad in the slot there are no changes, but one that was pulled out lets everything go.
    void Poll(int slot, const std::function<void(const Change&)>& tell);

private:
    JoystickState last;
};
