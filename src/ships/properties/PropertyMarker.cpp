/*
 * Keeps one scene node per marker, with a line shape as child for each line set. The first `Show`
 * builds the node, later ones only move its vertices, and `Hide` keeps it for reuse.
 */
#include "ships/properties/PropertyMarker.h"

#include "engine/meshes/NiLines.h"
#include "engine/scene/NiNode.h"

#include <algorithm>

PropertyMarker::PropertyMarker() = default;

PropertyMarker::~PropertyMarker()
{
    // The parent holds the node too, so releasing our pointer alone would leave the lines in the
    // scene.
    if (node && node->GetParent())
        node->GetParent()->DetachChild(node);
}

float PropertyMarker::GetScale(const NiNode& host) { return 0.33f * host.GetWorldBound().radius; }

void PropertyMarker::Show(NiNode& host, const NiNode* parent, std::span<const MarkerLines> lines, Alpha alpha)
{
    if (node)
        Move(lines);
    else
        Build(lines, alpha);
    // `parent` may be null. Without the first test, a node that hangs nowhere would match it and
    // never be attached.
    if (!node->GetParent() || node->GetParent() != parent)
        host.AttachChild(node);
    node->SetHidden(false);
    node->Update(0);
    node->UpdateProperties();
}

void PropertyMarker::Hide()
{
    if (node)
        node->SetHidden(true);
}

void PropertyMarker::Build(std::span<const MarkerLines> lines, Alpha alpha)
{
    node = new NiNode;
    node->AddExtraData(new DisplayModelExtraData);
    // The vertex colours act as emitted light, so the lines keep their colours whatever the
    // scene's lighting.
    node->AttachProperty(
        new NiVertexColorProperty(NiVertexColorProperty::SOURCE_EMISSIVE, NiVertexColorProperty::LIGHTING_E));
    if (alpha == Alpha::OPAQUE)
        node->AttachProperty(new NiAlphaProperty);
    for (const MarkerLines& set : lines) {
        auto* const shape = new NiLines({.vertices = set.vertices, .colors = set.colors}, set.joined);
        if (set.initialRadius)
            shape->GetData()->SetBound({set.center, *set.initialRadius});
        node->AttachChild(shape);
    }
}

void PropertyMarker::Move(std::span<const MarkerLines> lines)
{
    // Sets are matched to shapes by position, so callers must pass them in the order used for
    // `Build`. Colours and joins stay as they were built.
    int slot = 0;
    for (const MarkerLines& set : lines) {
        const auto* const shape = NiDynamicCast<NiLines>(node->GetChildAt(slot++));
        if (!shape)
            continue;
        NiLinesData& data = *shape->GetData();
        // The buffer keeps the size it was built with, so a set must not have more vertices than
        // at first.
        std::ranges::copy(set.vertices, data.GetVertices().begin());
        data.SetBound({set.center, set.radius});
        data.Revise();
    }
}
