/*
 * Writes one quad's corners, colours and texture coordinates into the shared arrays of its batch.
 * The rectangle kept here is the source of the positions: moving or clipping changes it first and
 * then writes all four corners again. Each public change ends in Revise.
 */
#include "ui/controls/RKIconPoly.h"

#include "framework/objects/RKPoolManager.h"
#include "ui/drawing/RKIconManager.h"

#include <algorithm>

void* RKIconPoly::operator new(std::size_t size) { return RKPoolManager::Get().Alloc(size); }
void RKIconPoly::operator delete(void* block, std::size_t size) { RKPoolManager::Get().Free(block, size); }

void RKIconPoly::WritePositions()
{
    // Screen space runs upward.
    const NiPoint2 adjustment = g_kIconManager.GetAdjustment();
    const float left = rect.left + adjustment.x, right = left + rect.width;
    // Turns y around. Without an adjustment, a top of 0.25 and a height of 0.5 become 0.75 for the
    // upper edge and 0.25 for the lower one.
    const float top = 1 - (rect.top + adjustment.y), bottom = top - rect.height;
    const auto positions = GetPositions();
    positions[0] = {left, top, 1};
    positions[1] = {left, bottom, 1};
    positions[2] = {right, bottom, 1};
    positions[3] = {right, top, 1};
}

void RKIconPoly::UpdatePositions()
{
    WritePositions();
    Revise();
}

void RKIconPoly::SetColor(const NiColorA& color)
{
    std::ranges::fill(GetColors(), color);
    Revise();
}

void RKIconPoly::SetTexCoords(const IconCorners& corners)
{
    std::ranges::copy(corners, GetTexCoords().begin());
    Revise();
}

void RKIconPoly::ClipTo(const RKRect& clip)
{
    constexpr float NEARLY = 1e-5f; // of the screen: rounding is no reason to cut
    const auto corners = GetTexCoords();
    // Taken before the first cut, so that cuts on opposite sides do not influence each other. As
    // differences between corners, they also fit icons that are turned or mirrored in the texture.
    const NiPoint2 across = corners[2] - corners[1], down = corners[1] - corners[0];
    const auto cut = [&](int a, int b, NiPoint2 by) { corners[a] = corners[a] + by, corners[b] = corners[b] + by; };

    // A quad from 0.2 with a width of 0.4, clipped at 0.3, loses 0.1 / 0.4 = a quarter: both left
    // corners move a quarter of the way across the texture.
    if (clip.left - NEARLY > rect.left)
        cut(0, 1, across * ((clip.left - rect.left) / rect.width));
    // The fraction is negative here, which moves the right corners back to the left.
    if (rect.GetRight() > clip.GetRight() + NEARLY)
        cut(2, 3, across * ((clip.GetRight() - rect.GetRight()) / rect.width));
    if (clip.top - NEARLY > rect.top)
        cut(0, 3, down * ((clip.top - rect.top) / rect.height));
    if (rect.GetBottom() > clip.GetBottom() + NEARLY)
        cut(1, 2, down * ((clip.GetBottom() - rect.GetBottom()) / rect.height));
    // Only now, since the fractions above refer to the uncut rectangle.
    rect.ClipTo(clip);
    UpdatePositions();
}
