/*
 * Reports what differs between a gamepad's new state and the one kept from the last poll: first
 * axes, then the hat, then buttons. The hat is told twice, as an axis with its turn and as four
 * direction buttons. The new state is stored at the end, as the comparisons need the old one until
 * then.
 */
#include "framework/input/RKGamepadDevice.h"

#include "framework/ProgramConstants.h"
#include "framework/input/RKIEvent.h"

namespace gamepad {

constexpr float AXIS_RANGE = 32768, FULL_TURN = 36000; // the hat counts hundredths of a degree

constexpr struct {
    std::int32_t element;
    JoystickState::Axis source;
} AXES[] = {
    {RKINPUT_ELEMENT_X, JoystickState::X},
    {RKINPUT_ELEMENT_Y, JoystickState::Y},
    {RKINPUT_ELEMENT_Z, JoystickState::Z},
    {RKINPUT_ELEMENT_R, JoystickState::RZ},
    {RKINPUT_ELEMENT_U, JoystickState::RX},
    {RKINPUT_ELEMENT_V, JoystickState::RY},
    {RKINPUT_ELEMENT_SLIDERA, JoystickState::SLIDER_0},
    {RKINPUT_ELEMENT_SLIDERB, JoystickState::SLIDER_1},
};

// The four directions as bits: up, right, down, left. Between two of them, both.
static std::uint32_t Directions(std::int32_t hat)
{
    // One entry per eighth of a turn: 4500 gives index 1 and bits 3, up and right. The remainder
    // brings 36000 back to up.
    constexpr std::uint32_t clockwise[] = {1, 3, 2, 6, 4, 12, 8, 9};
    return hat < 0 ? 0 : clockwise[hat * 8 / 36000 % 8];
}

} // namespace gamepad

void RKGamepadDevice::Poll(int slot, const std::function<void(const Change&)>& tell)
{
    // An unreadable gamepad counts as at rest. It keeps the flags of what is present, or the
    // checks below would suppress the changes back to rest.
    const JoystickState rest{.axesPresent = last.axesPresent, .hatPresent = last.hatPresent};
    const JoystickState now = Joystick::Read(slot).value_or(rest);
    const auto tellButtons = [&tell](std::int32_t first, std::uint32_t before, std::uint32_t after, auto value) {
        for (std::int32_t i = 0; before != after && i < RKINPUT_BUTTONS; ++i) {
            const bool isDown = after >> i & 1;
            if (isDown != (before >> i & 1))
                tell({first + i, value(isDown), isDown ? RKGamepadEvent::PS_BTNDOWN : RKGamepadEvent::PS_BTNUP});
        }
    };

    for (const auto& axis : gamepad::AXES) {
        if (now.axes[axis.source] != last.axes[axis.source] && now.axesPresent >> axis.source & 1)
            tell({axis.element, static_cast<float>(now.axes[axis.source]) / gamepad::AXIS_RANGE,
                  RKGamepadEvent::PS_AXIS});
    }
    if (now.hatPresent && now.hat != last.hat) {
        const float turn = now.hat < 0 ? -1 : static_cast<float>(now.hat) / gamepad::FULL_TURN;
        tell({RKINPUT_ELEMENT_POV, turn, RKGamepadEvent::PS_AXIS});
        // From up to up and right, just the right button goes down, with 0.125 as its value.
        tellButtons(RKINPUT_ELEMENT_POVDIR, gamepad::Directions(last.hat), gamepad::Directions(now.hat),
                    [turn](bool) { return turn; });
    }
    tellButtons(RKINPUT_ELEMENT_BUTTON, last.buttons, now.buttons, [](bool isDown) { return isDown ? 1.0f : 0.0f; });
    last = now;
}
