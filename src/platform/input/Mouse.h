#pragma once

#include "platform/input/InputDevice.h"

#include <cstdint>

struct MouseRecord {
    enum Kind : std::uint8_t {
        MOVE,   // x, y: counts to the right and down
        POINT,  // x, y: where the free pointer is, in parts of the window's size from 0 to WINDOW
        WHEEL,  // y: above 0 away from the user, below 0 toward the user
        BUTTON, // button, down
    };
    static constexpr std::int32_t WINDOW = 1 << 14;

    Kind kind;
    std::uint8_t button = 0; // 0 left, 1 right, 2 middle
    bool down = false;
    std::int32_t x = 0, y = 0;
};

// The mouse as relative motion and buttons.
//
// While it is captured the system's pointer stands still, so the edge of the screen is never felt. Capture comes and
// goes with the focus by itself. A free pointer can leave the window; over it the system's pointer is hidden, since the
// game draws its own.
class Mouse : public InputDevice<MouseRecord> {
public:
    static constexpr int BUTTONS = 3;

    static Mouse& Get();

    bool IsDown(int button) const { return down[button]; }

    // Off leaves the pointer to the user although the window has the focus. On at the start.
    void SetCapture(bool wanted);
    bool IsCaptureWanted() const { return captureWanted; }
    // Puts the free pointer there, in the same parts of the window's size. Without the focus it is not ours to move.
    static void MovePointer(std::int32_t x, std::int32_t y);

    // All input enters here, from the system and from tests. A release without a press counts as a whole click (the
    // system sometimes swallows a press); a press of a button that is down is dropped.
    void Push(const MouseRecord& record);
    void PushMove(std::int32_t x, std::int32_t y) { Push({.kind = MouseRecord::MOVE, .x = x, .y = y}); }
    void PushPoint(std::int32_t x, std::int32_t y) { Push({.kind = MouseRecord::POINT, .x = x, .y = y}); }
    void PushWheel(std::int32_t y) { Push({.kind = MouseRecord::WHEEL, .y = y}); }
    void PushButton(int button, bool isDown)
    {
        Push({.kind = MouseRecord::BUTTON, .button = static_cast<std::uint8_t>(button), .down = isDown});
    }
    void SetFocus(bool focused);

private:
    void UpdateCapture();

    bool down[BUTTONS] = {};
    bool captureWanted = true;
};
