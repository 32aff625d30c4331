#include "Picture.h"

#include "engine/NiRawImageData.h"
#include "platform/Format.h"

#include <png.h>

#include <algorithm>
#include <cstdlib>
#include <stdexcept>

bool AreAlike(Color a, Color b, int tolerance)
{
    return std::abs(a.red - b.red) <= tolerance && std::abs(a.green - b.green) <= tolerance &&
           std::abs(a.blue - b.blue) <= tolerance;
}
