#pragma once

#include "engine/math/NiColor.h"
#include "engine/math/NiPoint2.h"

#include <cstdint>

class RKIcon;

// The icons that widgets are made of. Each screen width has its own icon group, drawn for that width.
namespace WidgetIcons {

enum Number : std::int32_t {
    PLATE = 200, // the stretchable body of buttons, menu titles and gauges
    SOLID = 201, // plain white and stretchable, for marks that must show their colour unchanged
    SEPARATOR = 700,
    BAR_FRAME = 2000, // the first of nine
    BAR_THUMB = 2010,
    BAR_THUMB_FOCUSED = 2011,
    BAR_MARKER = 2020,
    FOCUS_MARKER = 3001,
    LEFT_CAP = 3002,
    RIGHT_CAP = 3003,
    CHECK_MARK = 3005,
    NEUTRAL_LEFT_CAP = 3012, // without the plates' own tone
    NEUTRAL_RIGHT_CAP = 3013,
    CLOSE_ARROW = 3020,
    OPEN_ARROW = 3021,
};

const char* GetGroupName();         // for the current display mode
bool IsGroupName(const char* name); // of any display mode

RKIcon* Create(std::int32_t number, const NiColorA* color = nullptr);
NiPoint2 GetSize(std::int32_t number); // fractions of the screen; 0 for a missing icon

} // namespace WidgetIcons
