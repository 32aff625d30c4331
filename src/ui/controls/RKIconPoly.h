#pragma once

#include "engine/math/NiColor.h"
#include "engine/math/NiPoint2.h"
#include "engine/math/NiPoint3.h"
#include "engine/objects/NiPointer.h"
#include "ui/RKRect.h"
#include "ui/drawing/RKIconBatch.h"

#include <memory>
#include <span>

// One textured quad on the screen: a glyph, an icon, a piece of a frame. Deleting it removes it from its batch, so a
// widget keeps a `std::unique_ptr<RKIconPoly>` for each quad and drops these to hide it.
//
// The rectangle is given in fractions of the whole screen, y downward. Corners stand in the order top left, bottom
// left, bottom right, top right, in all arrays.
class RKIconPoly {
public:
    static constexpr NiRTTI ms_RTTI{"RKIconPoly", nullptr};

    ~RKIconPoly() { batch->RemovePoly(*this); }
    RKIconPoly(const RKIconPoly&) = delete;
    RKIconPoly& operator=(const RKIconPoly&) = delete;

    const RKRect& GetRect() const { return rect; }
    void Offset(float dx, float dy) { rect.left += dx, rect.top += dy, UpdatePositions(); }
    // Cuts off what lies outside. The texture is cut too, not squeezed.
    void ClipTo(const RKRect& clip);

    void SetColor(const NiColorA& color);
    void SetTexCoords(const IconCorners& corners);

    // The quad's own four entries in the batch's arrays. They move when quads come and go: get them again each time,
    // and call `Revise` after writing.
    std::span<NiPoint3, 4> GetPositions() { return Corners(batch->GetData().GetVertices()); }
    std::span<NiPoint2, 4> GetTexCoords() { return Corners(batch->GetData().GetTextures()); }
    std::span<NiColorA, 4> GetColors() { return Corners(batch->GetData().GetColors()); }
    void Revise() { batch->GetData().Revise(); }

    // From the pool of their size, like all that comes and goes by the thousand.
    static void* operator new(std::size_t size);
    static void operator delete(void* block, std::size_t size);

private:
    friend class RKIconBatch;
    RKIconPoly(RKIconBatch& batch_, std::uint16_t index_, const RKRect& rect_)
        : rect(rect_), batch(&batch_), index(index_)
    {}

    void UpdatePositions();
    void WritePositions();
    template <class T> std::span<T, 4> Corners(std::span<T> all) const
    {
        return all.subspan(index * std::size_t{4}).template first<4>();
    }

    RKRect rect;
    NiPointer<RKIconBatch> batch; // lives as long as its quads, though nobody draws it any more
    std::uint16_t index;          // its index there
};
