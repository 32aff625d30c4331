/*
 * Merges two bounding spheres: if one holds the other, the larger is kept, otherwise a new one
 * spans both.
 */
#include "engine/math/NiBound.h"

void NiBound::Merge(const NiBound& other)
{
    if (other.IsEmpty())
        return;
    const NiPoint3 way = other.center - center;
    const float distance = way.Length();
    if (IsEmpty() || distance + radius <= other.radius) {
        *this = other;
        return;
    }
    if (distance + other.radius <= radius)
        return;
    // Radii 1 and 2 at distance 5 give radius 4, and the centre moves 3 towards the other. The
    // distance is not 0 here, as one sphere would then hold the other.
    const float grown = (distance + radius + other.radius) * 0.5f;
    center += way * ((grown - radius) / distance);
    radius = grown;
}
