/*
 * Collects quads of one texture into one mesh and draws such meshes in a set order. Quad k owns
 * the vertices 4k to 4k + 3 and entry k of polys, and its RKIconPoly carries k as index; adding,
 * closing gaps and growing keep these in step. The batch has bare pointers while the caller owns
 * the polys, so RemovePoly has to run before a poly dies.
 */
#include "ui/drawing/RKIconBatch.h"

#include "engine/renderer/NiRenderer.h"
#include "ui/controls/RKIconPoly.h"

#include <algorithm>

RKIconBatch::RKIconBatch(NiTextureProperty& texture_, IconClamp clamp, bool holdsGlyphs)
    : texture(&texture_), mesh(new NiTriShape), isForGlyphs(holdsGlyphs)
{
    // The quads' colours times the texture, blended over what is there.
    const NiPointer<NiMaterialProperty> material = new NiMaterialProperty;
    material->emissive = NiColor::WHITE;
    mesh->AttachProperty(texture);
    mesh->AttachProperty(material);
    mesh->AttachProperty(new NiAlphaProperty(NiAlphaProperty::ALPHA_SRCALPHA, NiAlphaProperty::ALPHA_INVSRCALPHA));
    using Colors = NiVertexColorProperty;
    mesh->AttachProperty(new Colors(Colors::SOURCE_EMISSIVE, Colors::LIGHTING_E));
    if (clamp != IconClamp::NONE)
        mesh->AttachProperty(new NiTextureModeProperty(clamp == IconClamp::T ? NiTextureModeProperty::WRAP_S_CLAMP_T
                                                       : clamp == IconClamp::S
                                                           ? NiTextureModeProperty::CLAMP_S_WRAP_T
                                                           : NiTextureModeProperty::CLAMP_S_CLAMP_T));
    mesh->UpdateProperties();
    Grow();
}

// With room for 8 quads, all taken, 2 gaps are enough to close them (4 * 2 >= 8), while 1 gap
// makes the batch grow to 16. Room has to be made first, since both ways change the arrays that
// the new quad is written to. The batch must not be full; GetBatch sees to that.
std::unique_ptr<RKIconPoly> RKIconBatch::AddPoly(const RKRect& rect, const IconCorners& corners, const NiColorA& color)
{
    // A few gaps are not worth a pass over the whole batch while it can still grow.
    if (4 * polys.size() == static_cast<std::size_t>(data->GetVertexCount()))
        4 * gaps >= polys.size() || polys.size() == MOST_QUADS ? CloseGaps() : Grow();
    std::unique_ptr<RKIconPoly> poly(new RKIconPoly(*this, static_cast<std::uint16_t>(polys.size()), rect));
    polys.push_back(poly.get());
    poly->WritePositions();
    std::ranges::copy(corners, poly->GetTexCoords().begin());
    std::ranges::fill(poly->GetColors(), color);
    SetActive(); // which has it all uploaded
    return poly;
}

void RKIconBatch::RemovePoly(RKIconPoly& poly)
{
    polys[poly.index] = nullptr;
    // Gaps at the end are cut off: of A, gap, C, removing C leaves A and no gaps. When the last
    // quad goes, gaps and polys reach zero together, so back() is not called on an empty vector.
    for (++gaps; gaps > 0 && !polys.back(); --gaps)
        polys.pop_back();
    SetActive();
}

void RKIconBatch::CloseGaps()
{
    std::size_t count = 0;
    for (RKIconPoly* poly : polys) {
        if (!poly)
            continue;
        if (poly->index != count) {
            const auto moveCorners = [&](auto all) {
                // Quads move towards the front and by whole quads, so source and target do not
                // overlap.
                std::copy_n(&all[4 * std::size_t{poly->index}], 4, &all[4 * count]);
            };
            moveCorners(data->GetVertices());
            moveCorners(data->GetTextures());
            moveCorners(data->GetColors());
            poly->index = static_cast<std::uint16_t>(count);
        }
        polys[count++] = poly;
    }
    polys.resize(count);
    gaps = 0;
    SetActive();
}

void RKIconBatch::SetActive()
{
    const int count = static_cast<int>(polys.size());
    // Gaps between quads are counted too, and would be drawn if Draw did not close them first.
    data->SetActive(4 * count, 2 * count);
}

void RKIconBatch::Grow()
{
    // By doubling, but never by more than 64: many lists hold a few quads.
    const std::size_t quads = polys.size();
    // From none, the capacity goes 8, 16, 32, 64, 128, 192; the limit keeps the highest vertex
    // number at 65531, within 16 bits.
    const std::size_t capacity = std::min(MOST_QUADS, quads + std::clamp<std::size_t>(quads, 8, 64));

    NiVertexArrays arrays = data ? data->GetArrays() : NiVertexArrays();
    arrays.vertices.resize(4 * capacity);
    arrays.colors.resize(4 * capacity);
    arrays.textures.resize(4 * capacity);
    std::vector<NiTriangle> triangles;
    triangles.reserve(2 * capacity);
    for (std::size_t k = 0; k < capacity; ++k) {
        const auto first = static_cast<std::uint16_t>(4 * k);
        const auto corner = [first](int i) { return static_cast<std::uint16_t>(first + i); };
        triangles.push_back({{corner(0), corner(1), corner(3)}});
        triangles.push_back({{corner(1), corner(2), corner(3)}});
    }
    data = new NiTriShapeDynamicData(std::move(arrays), std::move(triangles));
    mesh->SetData(data);
    SetActive();
}

void RKIconBatch::Draw(NiRenderer& renderer)
{
    if (gaps > 0)
        CloseGaps();
    if (!polys.empty())
        renderer.Draw(*mesh);
}

RKIconBatch& RKIconBatchList::GetBatch(NiTextureProperty& texture, IconClamp clamp, bool isGlyph)
{
    for (RKIconBatch* batch : batches)
        if (batch->GetImage() == texture.GetImage() && !batch->IsFull())
            return *batch;
    // With icons A and text F listed, a new icon texture B goes in before F, giving A, B, F.
    const auto position =
        isGlyph ? batches.end()
                : std::ranges::find_if(batches, [](const RKIconBatch* batch) { return batch->HoldsGlyphs(); });
    return **batches.emplace(position, new RKIconBatch(texture, clamp, isGlyph));
}

void RKIconBatchList::Draw(NiRenderer& renderer) const
{
    for (RKIconBatch* batch : batches)
        batch->Draw(renderer);
}
