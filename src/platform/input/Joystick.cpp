/*
 * Reads joysticks through SDL by polling, with no event queue of its own. Three file-wide
 * variables carry everything: the open device of each slot, a state that tests have put in its
 * place, and the focus. Read() starts SDL's joystick part on its first real use and turns the
 * slot's device into a JoystickState; FindDevices() is what opens and closes devices.
 */
#include "platform/input/Joystick.h"

#include <SDL.h>
#include <algorithm>

namespace joysticks {

static SDL_Joystick* devices[Joystick::SLOTS];
static std::optional<JoystickState> played[Joystick::SLOTS];
static bool focus = true;

static bool IsOpen(SDL_JoystickID id)
{
    // Compares instance ids because SDL's device indexes shift when something is plugged in or
    // out.
    return std::any_of(std::begin(devices), std::end(devices),
                       [id](SDL_Joystick* device) { return device && SDL_JoystickInstanceID(device) == id; });
}

// In eight directions clockwise from ahead.
static std::int32_t HatDegrees(Uint8 hat)
{
    constexpr Uint8 clockwise[] = {SDL_HAT_UP,   SDL_HAT_RIGHTUP,  SDL_HAT_RIGHT, SDL_HAT_RIGHTDOWN,
                                   SDL_HAT_DOWN, SDL_HAT_LEFTDOWN, SDL_HAT_LEFT,  SDL_HAT_LEFTUP};
    // Right is entry 2 and gives 9000. The centred hat is not in the table and gives -1.
    const auto found = std::find(std::begin(clockwise), std::end(clockwise), hat);
    return found == std::end(clockwise) ? -1 : static_cast<std::int32_t>(found - clockwise) * 4500;
}

static JoystickState ReadDevice(SDL_Joystick* device)
{
    JoystickState state;
    const int axes = std::min<int>(SDL_JoystickNumAxes(device), JoystickState::AXES);
    // The state has one bit for each of 32 buttons; further ones are ignored.
    const int buttons = std::min(SDL_JoystickNumButtons(device), 32);
    // Six axes give binary 111111. What is present is reported even without the focus; only the
    // readings rest.
    state.axesPresent = static_cast<std::uint8_t>((1 << axes) - 1);
    state.hatPresent = SDL_JoystickNumHats(device) > 0;
    if (!focus)
        return state;
    // SDL goes down to -32768; the limit makes both directions equally long.
    for (int axis = 0; axis < axes; ++axis)
        state.axes[static_cast<std::size_t>(axis)] = std::max<std::int32_t>(SDL_JoystickGetAxis(device, axis), -32767);
    for (int button = 0; button < buttons; ++button)
        state.buttons |= static_cast<std::uint32_t>(SDL_JoystickGetButton(device, button)) << button;
    if (state.hatPresent)
        state.hat = HatDegrees(SDL_JoystickGetHat(device, 0));
    return state;
}

} // namespace joysticks

std::optional<JoystickState> Joystick::Read(int slot)
{
    // Comes first, so a played state needs neither SDL nor a device, and ignores the focus.
    if (joysticks::played[slot])
        return joysticks::played[slot];
    if (!SDL_WasInit(SDL_INIT_JOYSTICK)) {
        // SDL would keep silent for a window that nobody sees; the focus is our own business.
        SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");
        SDL_InitSubSystem(SDL_INIT_JOYSTICK);
        FindDevices();
    }
    SDL_Joystick* device = joysticks::devices[slot];
    return device ? std::optional(joysticks::ReadDevice(device)) : std::nullopt;
}

void Joystick::Play(int slot, const std::optional<JoystickState>& state) { joysticks::played[slot] = state; }

void Joystick::SetFocus(bool focused) { joysticks::focus = focused; }

void Joystick::FindDevices()
{
    // Closing comes before opening, so that a slot freed here can be filled in the same call.
    for (SDL_Joystick*& device : joysticks::devices) {
        if (device && !SDL_JoystickGetAttached(device)) {
            SDL_JoystickClose(device);
            device = nullptr;
        }
    }
    for (int index = 0; index < SDL_NumJoysticks(); ++index) {
        const auto slot = std::find(std::begin(joysticks::devices), std::end(joysticks::devices), nullptr);
        // SDL lists devices that are already open too; without this test one joystick would take
        // several slots.
        if (slot != std::end(joysticks::devices) && !joysticks::IsOpen(SDL_JoystickGetDeviceInstanceID(index)))
            *slot = SDL_JoystickOpen(index);
    }
}
