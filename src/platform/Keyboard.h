#pragma once

#include "platform/KeyCodes.h"

#include <bitset>
#include <cstddef>
#include <vector>

struct KeyRecord {
    std::uint8_t key; // a KeyCode; keys without a name of their own send their number too
    bool down;
};

// The keyboard as keys that go down and up. Characters, repeat and modifiers are the reader's work.
//
// The device keeps what happened since the last read, at most 512 records; later ones are lost, not the state.
//
// Focus: when it goes, every key that is down gets its release at once, and what was recorded can still be read.
// After that Read() fails until the reader has called Acquire(), which fails until the focus is back. Keys may be down
// by then without a record: the reader looks at IsDown() once.
class Keyboard {
public:
    static constexpr std::size_t MAX_RECORDS = 512;

    static Keyboard& Get();

    // Moves the waiting records to `records`, in order. False = lost: acquire, look at the state, read again.
    bool Read(std::vector<KeyRecord>& records);
    bool Acquire();
    void DropRecords() { records.clear(); }

    bool IsDown(std::uint8_t key) const { return down[key]; }
    // The light, not the key.
    bool IsCapsLockOn() const { return capsLock; }

    // The door through which everything comes: from the system, and from tests that play a keyboard. A record that
    // changes nothing (the system's own repeat) is dropped.
    void Push(KeyRecord record);
    void SetCapsLock(bool on) { capsLock = on; }
    void SetFocus(bool focus);

private:
    std::vector<KeyRecord> records;
    std::bitset<256> down;
    bool capsLock = false;
    bool focus = true;
    bool lost = false;
};
