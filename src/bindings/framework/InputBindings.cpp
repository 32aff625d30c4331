/*
 * Describes input events and the input manager to scripts. Mouse, keyboard and gamepad events each
 * have a table with accessors and the numbers used for their flags or states, and the manager's
 * table covers polling, the mouse cursor, key registration and display texts. Small lambdas stand
 * in where a C++ signature does not suit a script, most of all for the gamepad, whose data is a
 * single struct in C++. AddInputBindings registers the tables and links the manager.
 */
#include "framework/input/RKIEvent.h"
#include "framework/input/RKInputManager.h"
#include "framework/texts/RKLocalizationDatabase.h"
#include "script/binding/Bindings.h"

namespace Bindings {

// -- Events -----------------------------------------------------------------------------------------------------------

constexpr ScriptFunction inputEventFunctions[] = {
    method<&RKIEvent::EventHandled>("EventHandled"),
    method<&RKIEvent::SetHandled>("SetHandled"),
};

// Create takes the position and flags at once, with no defaults. Copy goes through a lambda that
// fixes its parameter as a const RKEvent&, so a script may pass an event of another class; the
// result of the C++ Copy is returned as it is. The MEF numbers are taken from the class, so they
// follow any change made there.
constexpr ScriptFunction mouseEventFunctions[] = {
    function<+[](float x, float y, std::int32_t flags) { return new RKMouseEvent(x, y, flags); }>("Create"),
    method<+[](RKMouseEvent& event, const RKEvent& other) { return event.Copy(other); }>("Copy"),
    method<&RKMouseEvent::IsButtonEvent>("IsButtonEvent"),
    method<&RKMouseEvent::GetButtonNum>("GetButtonNum"),
    method<&RKMouseEvent::GetFlags>("GetFlags"),
    method<&RKMouseEvent::SetFlags>("SetFlags"),
    method<&RKMouseEvent::GetX>("GetX"),
    method<&RKMouseEvent::GetY>("GetY"),
    {"MEF_BUTTON_DOWN", RKMouseEvent::MEF_BUTTON_DOWN},
    {"MEF_BUTTON_UP", RKMouseEvent::MEF_BUTTON_UP},
    {"MEF_BUTTON_MASK", RKMouseEvent::MEF_BUTTON_MASK},
    {"MEF_BUTTON_NUM_MASK", RKMouseEvent::MEF_BUTTON_NUM_MASK},
    {"MEF_BUTTON_LEFT", RKMouseEvent::MEF_BUTTON_LEFT},
    {"MEF_BUTTON_RIGHT", RKMouseEvent::MEF_BUTTON_RIGHT},
    {"MEF_BUTTON_MIDDLE", RKMouseEvent::MEF_BUTTON_MIDDLE},
};

// Copy accepts a general event here as well. The KS numbers come from RKKeyboardEvent; the
// manager's table also has a KS_NORMAL, which is read from RKInputManager, so scripts must use the
// one that belongs to the class at hand.
constexpr ScriptFunction keyboardEventFunctions[] = {
    function<+[](std::int32_t unicode, std::int32_t data, std::int32_t state) {
        // All three values are required and go to the constructor in the order given: character,
        // key data, state.
        return new RKKeyboardEvent(unicode, data, state);
    }>("Create"),
    method<+[](RKKeyboardEvent& event, const RKEvent& other) { return event.Copy(other); }>("Copy"),
    method<&RKKeyboardEvent::GetUnicode>("GetUnicode"),
    method<&RKKeyboardEvent::SetUnicode>("SetUnicode"),
    method<&RKKeyboardEvent::GetKeyData>("GetKeyData"),
    method<&RKKeyboardEvent::SetKeyData>("SetKeyData"),
    method<&RKKeyboardEvent::GetKeyState>("GetKeyState"),
    method<&RKKeyboardEvent::SetKeyState>("SetKeyState"),
    {"KS_NORMAL", RKKeyboardEvent::KS_NORMAL},
    {"KS_KEYDOWN", RKKeyboardEvent::KS_KEYDOWN},
    {"KS_KEYUP", RKKeyboardEvent::KS_KEYUP},
};

// Splits the info struct for scripts, which get the state as the return value and the other three
// fields through receivers. For an info of {PS_BTNDOWN, 0, 3, 1.0} the function returns PS_BTNDOWN
// and sets device to 0, element to 3 and value to 1.0.
static std::int32_t GetGamepadInfo(const RKGamepadEvent& event, Receiver<std::int32_t> device,
                                   Receiver<std::int32_t> element, Receiver<float> value)
{
    // Bound by reference, so the fields are read without naming a copy of the struct.
    const RKGamepadEvent::Info& info = event.GetInfo();
    device = info.device;
    element = info.element;
    value = info.value;
    // The state is the one field without a receiver, so a caller that ignores the result loses it.
    return info.state;
}

// There is no Create here, unlike for mouse and keyboard events. GetInfo and SetInfo are
// counterparts: what one returns and fills in is what the other takes as four arguments.
constexpr ScriptFunction gamepadEventFunctions[] = {
    method<+[](RKGamepadEvent& event, const RKEvent& other) { return event.Copy(other); }>("Copy"),
    method<&GetGamepadInfo>("GetInfo"),
    method<+[](RKGamepadEvent& event, std::int32_t state, std::int32_t device, std::int32_t element, float value) {
        // The braces fill the struct by position, so the order state, device, element, value must
        // match the order that Info expects. Three of the four are integers, and the compiler
        // would not notice if two of them were swapped.
        event.SetInfo({state, device, element, value});
    }>("SetInfo"),
    {"PS_AXIS", RKGamepadEvent::PS_AXIS},
    {"PS_BTNDOWN", RKGamepadEvent::PS_BTNDOWN},
    {"PS_BTNUP", RKGamepadEvent::PS_BTNUP},
};

// -- Manager ----------------------------------------------------------------------------------------------------------

constexpr ScriptFunction inputManagerFunctions[] = {
    method<&RKInputManager::Poll>("Poll"),
    method<&RKInputManager::UpdateDevices>("UpdateDevices"),
    method<&RKInputManager::KeyEvent>("KeyEvent"),
    method<&RKInputManager::MouseEvent>("MouseEvent"),
    method<&RKInputManager::GamepadEvent>("GamepadEvent"),
    method<&RKInputManager::GetMousePos>("GetMousePos"),
    method<&RKInputManager::GetMouseDelta>("GetMouseDelta"),
    method<+[](RKInputManager& manager, const NiPoint2& position) { manager.SetMousePosition(position); }>(
        "SetMousePosition"),
    method<&RKInputManager::GetMouseX>("GetMouseX"),
    method<&RKInputManager::GetMouseY>("GetMouseY"),
    method<&RKInputManager::GetMouseDeltaX>("GetMouseDeltaX"),
    method<&RKInputManager::GetMouseDeltaY>("GetMouseDeltaY"),
    method<&RKInputManager::GetCenterMouse>("GetCenterMouse"),
    method<&RKInputManager::SetCenterMouse>("SetCenterMouse"),
    method<&RKInputManager::MoveMouseCursorTo>("MoveMouseCursorTo", 0.5, 0),
    method<&RKInputManager::PauseMouseCursorMoveTo>("PauseMouseCursorMoveTo"),
    method<&RKInputManager::ResumeMouseCursorMoveTo>("ResumeMouseCursorMoveTo"),
    method<&RKInputManager::RegisterUnicodeKey>("RegisterUnicodeKey", 0),
    method<+[](RKInputManager& manager, std::uint16_t accent, std::uint16_t character, std::uint16_t result) {
        // The lambda fixes all three codes as 16-bit values and returns nothing, so any result of
        // the C++ call is dropped. The order is accent, then character, then the combined result.
        manager.RegisterDeadKey(accent, character, result);
    }>("RegisterDeadKey"),
    method<&RKInputManager::GetUnicodeKey>("GetUnicodeKey", 1),
    method<&RKInputManager::GetScanCode>("GetScanCode"),
    method<&RKInputManager::SetCurrentUnicodeKeyList>("SetCurrentUnicodeKeyList"),
    method<&RKInputManager::SetDisplayStringForUnicode>("SetDisplayStringForUnicode"),
    method<&RKInputManager::GetDisplayStringFromUnicode>("GetDisplayStringFromUnicode"),
    method<&RKInputManager::SetKeyboardInputEnabled>("SetKeyboardInputEnabled", 1),
    {"RK_KEYBOARD", RKInputManager::RK_KEYBOARD},
    {"RK_MOUSE", RKInputManager::RK_MOUSE},
    {"RK_GAMEPAD", RKInputManager::RK_GAMEPAD},
    {"RK_NO_BUTTONS", RKInputManager::RK_NO_BUTTONS},
    {"RK_LMBUTTON", RKInputManager::RK_LMBUTTON},
    {"RK_CMBUTTON", RKInputManager::RK_CMBUTTON},
    {"RK_RMBUTTON", RKInputManager::RK_RMBUTTON},
    {"RK_BUTTON4", RKInputManager::RK_BUTTON4},
    {"KS_MOVE", RKInputManager::KS_MOVE},
    {"KS_DOWN", RKInputManager::KS_DOWN},
    {"KS_UP", RKInputManager::KS_UP},
    {"KS_NORMAL", RKInputManager::KS_NORMAL},
    {"KS_MOVE_DELTA", RKInputManager::KS_MOVE_DELTA},
    {"LEFT_DOWN", 1},
    {"MIDDLE_DOWN", 2},
    {"RIGHT_DOWN", 4},
};

// Button numbers in the manager's table such as LEFT_DOWN, MIDDLE_DOWN and RIGHT_DOWN are the
// single bits 1, 2 and 4, so left and right together make 5.
void AddInputBindings()
{
    AddClass(scriptClass<RKIEvent>(inputEventFunctions));
    AddClass(scriptClass<RKMouseEvent>(mouseEventFunctions));
    AddClass(scriptClass<RKKeyboardEvent>(keyboardEventFunctions));
    AddClass(scriptClass<RKGamepadEvent>(gamepadEventFunctions));
    // The manager is registered as SINGLETON, unlike the event classes above, and its table has no
    // function to create one.
    AddClass(scriptClass<RKInputManager>(inputManagerFunctions, SINGLETON));
    // The functions of the manager's table are methods, so scripts need this object to call them
    // on. The link is read-only.
    AddLinkedGlobals({
        linkedReadOnly(g_kInputManager, "g_kInputManager"),
    });
}

} // namespace Bindings
