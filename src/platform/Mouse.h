#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

struct MouseRecord {
    enum Kind : std::uint8_t {
        MOVE,   // x, y: counts to the right and down
        WHEEL,  // y: 1 away from the user, -1 toward him
        BUTTON, // button, down
    };
    Kind kind;
    std::uint8_t button = 0; // 0 left, 1 right, 2 middle
    bool down = false;
    std::int32_t x = 0, y = 0;
};

// The mouse as counts and buttons; it knows no cursor position. Buffer, focus and Acquire() work like the keyboard's.
//
// While it is captured the system's cursor is hidden and stands still, so the edge of the screen is never felt. Capture
// follows the window's focus by itself.
//
// A button let go over another window reaches us late or never. The device asks the system about buttons that are down
// and makes up the release, so that no drag sticks.
class Mouse {
public:
    static constexpr int BUTTONS = 3;
    static constexpr std::size_t MAX_RECORDS = 512;

    static Mouse& Get();

    bool Read(std::vector<MouseRecord>& records);
    bool Acquire();
    void DropRecords() { records.clear(); }

    bool IsDown(int button) const { return down[button]; }

    // Off leaves the pointer to the user although the window has the focus. On at the start.
    void SetCapture(bool wanted);

    // The door for the system's records and for tests that play a mouse. A release without a press counts as a whole
    // click, a press of a button that is down is dropped.
    void Push(const MouseRecord& record);
    void PushMove(std::int32_t x, std::int32_t y) { Push({.kind = MouseRecord::MOVE, .x = x, .y = y}); }
    void PushWheel(std::int32_t y) { Push({.kind = MouseRecord::WHEEL, .y = y}); }
    void PushButton(std::uint8_t button, bool down) { Push({.kind = MouseRecord::BUTTON, .button = button, .down = down}); }
    void SetFocus(bool focus);

private:
    std::vector<MouseRecord> records;
    bool down[BUTTONS] = {};
    bool captureWanted = true;
    bool focus = true;
    bool lost = false;
};
