#pragma once

#include "engine/math/NiPoint2.h"
#include "framework/input/KeyTranslator.h"
#include "framework/input/RKGamepadDevice.h"
#include "framework/texts/RKString.h"
#include "platform/input/Keyboard.h"
#include "platform/input/Mouse.h"

class RKFileStream;
class RKLocalizationDatabase;

// Reads keyboard, mouse and gamepads once a frame, and sends what happened to the root pane as input events. Scripts
// can feed it too: what comes in through `KeyEvent` and `MouseEvent` goes the same way.
//
// The game keeps its own cursor: a screen position from 0 to 1 across and down, moved by relative mouse motion. 640
// counts cross the screen at every resolution. A script can make it glide to a point and click there, as if the crew
// showed where to press; the mouse is ignored meanwhile.
class RKInputManager {
public:
    static constexpr ClassRecord ms_RTTI{{"RKInputManager", nullptr}};

    enum Device : std::int32_t { RK_KEYBOARD = 1, RK_MOUSE = 2, RK_GAMEPAD = 4 };
    enum Button : std::int32_t { RK_NO_BUTTONS, RK_LMBUTTON, RK_CMBUTTON, RK_RMBUTTON, RK_BUTTON4 };
    enum MouseAction : std::int32_t { KS_MOVE, KS_DOWN, KS_UP, KS_NORMAL, KS_MOVE_DELTA };

    RKInputManager();

    // Keyboard and mouse are always read, gamepads when asked for. Fill the key lists afterwards.
    void Init(std::int32_t devices);
    void Shutdown();

    void Poll();
    void UpdateDevices() {} // scripts call it
    // What was typed and clicked so far is forgotten; what is still held counts as held.
    void DropInput();

    // -- Injected events ----------------------------------------------------------------------------------------------

    // KeyTranslator::Action. False while the keyboard is switched off.
    bool KeyEvent(std::int32_t key, std::int32_t data, std::int32_t action);
    // KS_MOVE_DELTA moves by fractions of the screen. False, without effect, while the cursor glides.
    bool MouseEvent(std::int32_t button, float x, float y, std::int32_t action);
    bool GamepadEvent(std::int32_t device, std::int32_t element, float value, std::int32_t state);

    // -- Keyboard layout, filled by the script KeyConfig --------------------------------------------------------------

    // With a display name: the database's text, or the name itself if there is none.
    void RegisterUnicodeKey(std::int32_t unicode, std::int32_t key, const RKLocalizationDatabase* database,
                            const char* displayName, std::int32_t modifier = 0);
    void RegisterDeadKey(std::int32_t accent, std::int32_t character, std::int32_t result)
    {
        translator.RegisterDeadKey(accent, character, result);
    }
    std::int32_t GetUnicodeKey(std::int32_t key, bool useCurrentList = true) const
    {
        return translator.GetCharacter(key, useCurrentList);
    }
    std::int32_t GetScanCode(std::int32_t unicode) const { return translator.GetKey(unicode); }
    void SetCurrentUnicodeKeyList() { translator.ChooseList(); }
    void SetDisplayStringForUnicode(std::int32_t unicode, const RKString& text) { displayTexts[unicode] = text; }
    RKString GetDisplayStringFromUnicode(std::int32_t unicode) const;
    void SetKeyboardInputEnabled(bool on = true) { translator.SetEnabled(on); }

    // -- Cursor -------------------------------------------------------------------------------------------------------

    NiPoint2 GetMousePos() const { return position; }
    void SetMousePosition(NiPoint2 newPosition) { position = newPosition; } // as it is, and without an event
    void MoveCursor(const MouseRecord& record);         // as the mouse has moved, and without an event
    NiPoint2 GetMouseDelta() const { return movement; } // in the last frame
    // The same in pixels; the movement is then the mouse's own counts.
    std::int32_t GetMouseX() const;
    std::int32_t GetMouseY() const;
    std::int32_t GetMouseDeltaX() const;
    std::int32_t GetMouseDeltaY() const;
    // Off gives the system's pointer back to the user.
    bool GetCenterMouse() const { return centerMouse; }
    void SetCenterMouse(bool on);
    void FreePointer(bool on); // for a while, whatever the setting; it can leave the window then

    // With a button the cursor drags: it presses where it is and lets go at the end.
    void MoveMouseCursorTo(float x, float y, float seconds = 0, std::int32_t button = RK_NO_BUTTONS);
    void PauseMouseCursorMoveTo(); // counted
    void ResumeMouseCursorMoveTo();
    void UpdateGlide(float step); // once a frame, seconds of game time

    void SaveToStream(RKFileStream& stream) const; // the glide
    void LoadFromStream(RKFileStream& stream);

private:
    struct Glide {
        float duration = 0, elapsed = 0; // seconds; duration 0: none
        NiPoint2 start, target;
        std::int32_t pauses = 0;
        NiPoint2 saved; // where the cursor was when the pause began
        std::int32_t button = RK_NO_BUTTONS;

        bool IsRunning() const { return duration != 0 && pauses == 0; }
    };

    void UpdateCapture();
    void ReadKeyboard();
    void ReadMouse();
    void ReadGamepads();
    void Take(const MouseRecord& record);
    void FollowButtons(unsigned which);
    void ActMouse(std::int32_t button, NiPoint2 point, std::int32_t action);
    void PostKey(const KeyTranslator::Stroke& stroke) const;

    std::int32_t devices = 0;
    KeyTranslator translator;
    HashMap<std::int32_t, RKString> displayTexts;
    std::vector<KeyRecord> keyRecords; // kept for their memory
    std::vector<MouseRecord> mouseRecords;

    NiPoint2 position{0.5f, 0.5f}, movement;
    bool buttons[Mouse::BUTTONS] = {}; // as the mouse numbers them
    unsigned unheardButtons = 0;       // bits of those that changed while the cursor glided
    bool centerMouse = false, isPointerFree = false;
    Glide glide;

    RKGamepadDevice gamepads[Joystick::SLOTS];
};

extern RKInputManager g_kInputManager;
