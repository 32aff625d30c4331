/*
 * Records only real changes of a key, and releases held keys when the focus goes.
 */
#include "platform/input/Keyboard.h"

Keyboard& Keyboard::Get()
{
    static Keyboard keyboard;
    return keyboard;
}

void Keyboard::Push(KeyRecord record)
{
    if (!focus || down[record.key] == record.down)
        return;
    down[record.key] = record.down;
    Keep(record);
}

void Keyboard::SetFocus(bool focused)
{
    // Must run before focus is cleared, since Push() drops everything without it.
    for (std::size_t key = 0; key < down.size() && !focused; ++key)
        Push({static_cast<std::uint8_t>(key), false});
    lost = lost || !focused;
    focus = focused;
}
