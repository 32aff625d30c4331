/*
 * Draws a translucent smear behind a fast-moving model by stretching copies of its meshes against
 * the motion. Once in a frame, PreDisplay calls Prepare, which checks the speed, matches the
 * entries to the visible meshes below the source, and has StretchRearSide rebuild each copy from
 * the mesh's current data. DisplayContents then places the copies where their sources are and
 * draws them.
 */
#include "effects/passes/MotionBlurPass.h"

#include "effects/passes/GlowAccumulator.h"
#include "engine/meshes/NiTriShapeDynamicData.h"
#include "engine/scene/NiCamera.h"
#include "framework/GameClock.h"
#include "world/lod/LODModelManager.h"

#include <algorithm>

// Moves the vertices that face away from the motion back by the offset, and keeps the triangles that touch one.
static void StretchRearSide(const NiTriShapeData& from, NiTriShapeDynamicData& to, const NiPoint3& offset)
{
    constexpr float baseAlpha = 0.3f;
    const auto positions = from.GetVertices(), normals = from.GetNormals();
    const auto tints = from.GetColors();
    const auto stretched = to.GetVertices();
    const auto colors = to.GetColors();
    for (std::size_t i = 0; i < positions.size(); ++i) {
        // The offset points along the motion, so a negative product means that the normal faces
        // backward. With a zero offset no vertex trails, and no triangle is kept.
        const bool trails = normals[i].Dot(offset) < 0;
        stretched[i] = trails ? positions[i] - offset : positions[i];
        colors[i] = tints.empty() ? NiColorA::WHITE : tints[i];
        // The smear fades from 0.3 where it meets the hull to nothing at its far end. The loop
        // below also relies on the exact 0 to recognize trailing vertices.
        colors[i].a = trails ? 0 : baseAlpha;
    }
    NiTriangle* const kept = to.GetTriangles().data();
    int count = 0;
    // The product is 0 as soon as one corner trails; a triangle with three leading corners gives
    // 0.027 and is dropped. Triangles whose first two corners coincide are dropped as well.
    for (const NiTriangle& triangle : from.GetTriangles())
        if (triangle[0] != triangle[1] && colors[triangle[0]].a * colors[triangle[1]].a * colors[triangle[2]].a == 0)
            kept[count++] = triangle;
    // The kept triangles are packed at the front, so the count hides leftovers from earlier
    // frames.
    to.SetActive(to.GetVertexCount(), count);
}

// Null without normals, which tell the rear side.
static NiPointer<NiTriShape> CreateCopy(NiTriShape& shape)
{
    const NiTriShapeData& data = *shape.GetData();
    if (data.GetNormals().empty())
        return nullptr;
    // Colours and triangles get only their size here, the most that StretchRearSide can need. It
    // fills them before the copy is drawn.
    NiVertexArrays arrays{.vertices = data.GetArrays().vertices,
                          .normals = data.GetArrays().normals,
                          .colors = std::vector<NiColorA>(data.GetVertices().size()),
                          .textures = {data.GetTextures().begin(), data.GetTextures().end()}};
    const NiPointer<NiTriShape> copy = new NiTriShape(
        new NiTriShapeDynamicData(std::move(arrays), std::vector<NiTriangle>(data.GetTriangles().size())));
    // The copy shares these property objects with the shape, so a change made inside one shows in
    // both.
    for (const int type : {NiProperty::TEXTURE, NiProperty::MULTI_TEXTURE})
        if (NiProperty* const property = shape.GetProperty(type))
            copy->AttachProperty(property);
    // Blending by source alpha is what makes the vertex alphas of StretchRearSide visible as a
    // fade.
    copy->AttachProperty(new NiAlphaProperty(NiAlphaProperty::ALPHA_SRCALPHA, NiAlphaProperty::ALPHA_INVSRCALPHA));
    copy->AttachProperty(new NiTextureModeProperty(NiTextureModeProperty::WRAP_S_WRAP_T,
                                                   NiTextureModeProperty::FILTER_TRILERP,
                                                   NiTextureModeProperty::APPLY_HIGHLIGHT));
    copy->AttachProperty(new NiVertexColorProperty(NiVertexColorProperty::SOURCE_AMB_DIFF));
    copy->AttachProperty(new NiZBufferProperty(true, false));
    copy->UpdateProperties();
    return copy;
}

// Damage changes the number of triangles with or without that of the vertices; either needs a new copy.
static bool RefreshEntry(MotionBlurPass::PassEntry& entry)
{
    NiTriShapeData& from = *entry.source->GetData();
    NiTriShapeData* const to = entry.copy ? entry.copy->GetData() : nullptr;
    if (!to || entry.copiedData != &from || to->GetVertexCount() != from.GetVertexCount() ||
        to->GetTriangleCount() != from.GetTriangleCount()) {
        entry.copy = CreateCopy(*entry.source);
        // The caller then drops or never adds the entry, so Prepare can use each entry's copy
        // without a check.
        if (!entry.copy)
            return false;
    } else if (entry.copiedRevision != from.GetRevision()) {
        std::ranges::copy(from.GetTextures(), to->GetTextures().begin()); // all else is made anew in each frame
    }
    entry.copiedData = &from;
    entry.copiedRevision = from.GetRevision();
    return true;
}

bool MotionBlurPass::IsWanted() const
{
    constexpr float slowestBlurred = 12;
    // The speed must exceed the limit, so a source at rest never reaches the smear computation.
    return g_kLODModelManager.IsMotionBlurEnabled() && source->GetWorldVelocity().Length() > slowestBlurred;
}

void MotionBlurPass::Synchronize()
{
    // Entries that Collect does not reach again, such as those of hidden meshes, are erased below.
    for (PassEntry& entry : entries)
        entry.inUse = false;
    Collect(source);
    std::erase_if(entries, [](const PassEntry& entry) { return !entry.inUse; });
}

void MotionBlurPass::Collect(NiAVObject* object)
{
    if (!object || object->IsHidden())
        return;
    // Children are visited before the object itself, and a hidden object has already ended the
    // walk for its whole subtree.
    for (NiAVObject* child : object->GetChildren())
        Collect(child);
    auto* const shape = NiDynamicCast<NiTriShape>(object);
    if (!shape || !shape->GetData())
        return;
    const auto known = std::ranges::find_if(entries, [shape](const PassEntry& entry) { return entry.source == shape; });
    if (known != entries.end())
        known->inUse = RefreshEntry(*known);
    else if (PassEntry entry{shape, nullptr}; RefreshEntry(entry))
        entries.push_back(std::move(entry));
}

bool MotionBlurPass::Prepare()
{
    if (!source || !IsWanted())
        return false;
    Synchronize();
    // The smear covers the last twentieth of a second, and pulses by a tenth.
    const NiPoint3 motion = source->GetWorldVelocity();
    // At a speed of 20 the length is (20 - 1/3) * 0.05, about 0.98, and swings between 0.89 and
    // 1.08. Speeds here are above 12, so taking off a third cannot reverse the direction.
    const NiPoint3 smear = (motion - motion.Unitized() / 3) * (0.05f * (1 + 0.1f * std::sin(5 * gameClock.gameTime)));
    for (const PassEntry& entry : entries) {
        const NiTransform& placed = entry.source->GetWorld();
        // The smear is turned into the mesh's model space and divided by its scale, because
        // placing the copy applies both again: at scale 2 the offset is half as long. The test
        // also avoids a division by zero.
        StretchRearSide(*entry.source->GetData(), static_cast<NiTriShapeDynamicData&>(*entry.copy->GetData()),
                        placed.scale > 0 ? placed.rotation.TransposeTimes(smear) / placed.scale : NiPoint3());
    }
    return true;
}

bool MotionBlurPass::PreDisplay(NiCamera& camera)
{
    const NiRenderer* const renderer = camera.GetRenderer();
    if (!renderer || NiDynamicCast<GlowObjectAccumulator>(renderer->GetAccumulator()))
        return false;
    // The exchange stores the new frame number while comparing the old one. The smear does not
    // depend on the camera, so further cameras in the same frame reuse the result.
    if (std::exchange(preparedFrame, renderer->GetFrameNumber()) != renderer->GetFrameNumber())
        hasContents = Prepare();
    return hasContents;
}

void MotionBlurPass::DisplayContents(NiRenderer& renderer, NiCamera&, unsigned)
{
    for (const PassEntry& entry : entries) {
        // The copies have no parent that would move them, so each takes its source's transform
        // here.
        entry.copy->PlaceInWorld(entry.source->GetWorld());
        if (lights)
            entry.copy->SetEffects(*lights);
        // A hull that fades is drawn later, and would cover what is drawn now.
        const auto* const alpha = entry.source->GetPropertyState().Get<NiAlphaProperty>();
        if (alpha && alpha->GetBlend())
            renderer.Show(*entry.copy);
        else
            renderer.Draw(*entry.copy);
    }
}
