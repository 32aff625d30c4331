/*
 * Keeps one entry for each visible mesh below the source and draws the copies in place of children
 * of its own. PreDisplay calls Prepare when the frame or the view direction changes; that
 * synchronizes the entries with the source and then lets the derived class adjust the copies.
 * DisplayContents draws whatever entries the last synchronization left.
 */
#include "effects/passes/GeometryPassNode.h"

#include "effects/passes/GlowAccumulator.h"
#include "engine/scene/NiCamera.h"

#include <algorithm>

NiVertexArrays GeometryPassNode::CopyVertices(const NiTriShapeData& data)
{
    return {.vertices = data.GetArrays().vertices,
            .colors = std::vector<NiColorA>(data.GetVertices().size(), {0, 0, 0, 0}),
            .textures = {data.GetTextures().begin(), data.GetTextures().end()}};
}

void GeometryPassNode::Synchronize()
{
    // Mark and sweep: Collect sets the flag again on each entry whose mesh it still finds. A mesh
    // that was hidden or detached loses its entry, and gets a new copy when it returns.
    for (PassEntry& entry : entries)
        entry.inUse = false;
    Collect(source);
    std::erase_if(entries, [](const PassEntry& entry) { return !entry.inUse; });
}

void GeometryPassNode::Collect(NiAVObject* object)
{
    if (!object || object->IsHidden())
        return;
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

// Damage changes the number of triangles with or without that of the vertices; either needs a new copy.
bool GeometryPassNode::RefreshEntry(PassEntry& entry) const
{
    NiTriShapeData& from = *entry.source->GetData();
    NiTriShapeData* const to = entry.copy ? entry.copy->GetData() : nullptr;
    // The entry holds a reference to the data it copied, so new data cannot turn up at the same
    // address and pass for the old.
    if (!to || entry.copiedData != &from || to->GetVertexCount() != from.GetVertexCount() ||
        to->GetTriangleCount() != from.GetTriangleCount()) {
        entry.copy = CreateCopy(*entry.source);
        // On false, Collect drops a known entry or does not add a new one, so entries in the list
        // have a copy once it is done. The shape is tried again at the next synchronization.
        if (!entry.copy)
            return false;
        entry.copy->AttachProperty(new NiZBufferProperty(true, false));
        entry.copy->UpdateProperties();
    } else if (entry.copiedRevision != from.GetRevision()) {
        // The counts are equal here, so the arrays can be overwritten in place.
        std::ranges::copy(from.GetVertices(), to->GetVertices().begin());
        std::ranges::copy(from.GetTextures(), to->GetTextures().begin());
        std::ranges::copy(from.GetTriangles(), to->GetTriangles().begin());
    }
    entry.copiedData = &from;
    entry.copiedRevision = from.GetRevision();
    return true;
}

bool GeometryPassNode::Prepare(const NiCamera& camera)
{
    if (!source || !IsWanted())
        return false;
    Synchronize();
    return UpdateCopies(camera);
}

bool GeometryPassNode::PreDisplay(NiCamera& camera)
{
    const NiRenderer* const renderer = camera.GetRenderer();
    if (!renderer || NiDynamicCast<GlowObjectAccumulator>(renderer->GetAccumulator()))
        return false;
    // Several draws in a row with the same frame and direction share one preparation. A second
    // camera that looks elsewhere in the same frame causes another, as UpdateCopies may depend on
    // the view.
    if (preparedFrame != renderer->GetFrameNumber() || preparedDirection != camera.GetWorldDirection()) {
        preparedFrame = renderer->GetFrameNumber(), preparedDirection = camera.GetWorldDirection();
        hasContents = Prepare(camera);
    }
    return hasContents;
}

void GeometryPassNode::DisplayContents(NiRenderer& renderer, NiCamera&, unsigned)
{
    for (const PassEntry& entry : entries) {
        // The copies are not in the scene graph, so they take the source's world transform just
        // before they are drawn.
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
