#pragma once

#include "platform/input/InputDevice.h"
#include "platform/input/KeyCodes.h"

#include <bitset>

struct KeyRecord {
    std::uint8_t key; // a KeyCode
    bool down;
};

// The keyboard as keys that go down and up. Characters, repeat and modifiers are the reader's work.
class Keyboard : public InputDevice<KeyRecord> {
public:
    static Keyboard& Get();

    bool IsDown(std::uint8_t key) const { return down[key]; }
    bool IsCapsLockOn() const { return capsLock; } // the light, not the key

    // All input enters here, from the system and from tests. A record that changes nothing (the system's key repeat) is
    // dropped, and so is everything that arrives without the focus.
    void Push(KeyRecord record);
    void SetCapsLock(bool on) { capsLock = on; }
    void SetFocus(bool focused);

private:
    std::bitset<256> down;
    bool capsLock = false;
};
