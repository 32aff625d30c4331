#pragma once

#include "engine/meshes/NiTriShape.h"
#include "engine/meshes/NiTriShapeDynamicData.h"

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

class NiRenderer;
class RKIconPoly;
struct RKRect;

// Where the corners of a quad lie in its texture: top left, bottom left, bottom right, top right.
using IconCorners = std::array<NiPoint2, 4>;

// What lies beyond a texture's edge; scripts know these numbers as RKIconManager.CLAMP_*. T is up and down.
enum class IconClamp : std::int32_t { NONE, T, S, S_AND_T };

// Quads of one texture, drawn in one call and in the order in which they were added. Removing one only leaves a gap;
// the gaps are closed in one pass before the batch is drawn or grows.
class RKIconBatch : public NiObject {
    NI_CLASS(RKIconBatch, NiObject)

    static constexpr std::size_t MOST_QUADS = 16383; // vertices are counted with 16 bits

    RKIconBatch(NiTextureProperty& texture, IconClamp clamp, bool holdsGlyphs = false);

    const NiImage* GetImage() const { return texture->GetImage(); }
    bool HoldsGlyphs() const { return isForGlyphs; }
    bool IsFull() const { return polys.size() - gaps == MOST_QUADS; }
    std::unique_ptr<RKIconPoly> AddPoly(const RKRect& rect, const IconCorners& corners, const NiColorA& color);

    void Draw(NiRenderer& renderer);

private:
    friend class RKIconPoly;

    NiTriShapeDynamicData& GetData() { return *data; }
    void RemovePoly(RKIconPoly& poly);
    void CloseGaps();
    void Grow();
    void SetActive();

    NiPointer<NiTextureProperty> texture;
    NiPointer<NiTriShapeDynamicData> data;
    NiPointer<NiTriShape> mesh;
    std::vector<RKIconPoly*> polys; // null in the gaps
    std::size_t gaps = 0;
    bool isForGlyphs;
};

// The batches of an interface object. They are drawn in the order in which their textures were first needed, but text
// always after the icons: in a shared list, a caption would otherwise vanish behind the plate of a later button.
class RKIconBatchList {
public:
    // The batch that takes the next quad of this texture. The clamp mode counts when it has to be made.
    RKIconBatch& GetBatch(NiTextureProperty& texture, IconClamp clamp, bool isGlyph = false);

    void Draw(NiRenderer& renderer) const;
    void Clear() { batches.clear(); }
    std::size_t GetCount() const { return batches.size(); }

private:
    std::vector<NiPointer<RKIconBatch>> batches;
};
