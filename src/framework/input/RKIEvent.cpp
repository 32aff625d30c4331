/*
 * Passes the fields of input events to a Record, leaving out all but the base's for messages, and
 * turns the cursor into a pick ray.
 */
#include "framework/input/RKIEvent.h"

#include "engine/scene/NiCamera.h"
#include "framework/objects/Record.h"

void RKKeyboardEvent::Fields(Record& record)
{
    RKIEvent::Fields(record);
    if (record.IsMessage())
        return;
    if (record.IsCopying()) {
        record.Values(unicode);
    } else {
        // Characters are stored in 16 bits. Writing back on loading alone keeps the full value in
        // memory when saving.
        auto character = static_cast<std::uint16_t>(unicode);
        record.Values(character);
        unicode = record.IsLoading() ? character : unicode;
    }
    record.Values(keyData, keyState);
}

void RKMouseEvent::Fields(Record& record)
{
    RKIEvent::Fields(record);
    if (!record.IsMessage())
        record.Values(x, y);
}

bool RKMouseEvent::GetPickRay(const NiCamera& camera, NiPoint3& origin, NiPoint3& direction) const
{
    // The camera gets the height from the bottom: 0.25 from the top becomes 0.75.
    return camera.ScreenToRay(x, 1 - y, origin, direction);
}

void RKGamepadEvent::Fields(Record& record)
{
    RKIEvent::Fields(record);
    if (!record.IsMessage())
        record.Values(info.value, info.device, info.element, info.state);
}
