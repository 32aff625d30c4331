/*
 * Queues blended shapes during a camera's draw and draws them sorted at its end.
 */
#include "engine/renderer/NiAlphaAccumulator.h"

#include "engine/meshes/NiGeometry.h"
#include "engine/renderer/NiRenderer.h"

#include <algorithm>

bool NiAlphaAccumulator::RegisterObject(NiGeometry& shape, float depth)
{
    const auto* alpha = renderer->GetPropertyState().Get<NiAlphaProperty>();
    if (!alpha || !alpha->GetBlend() || alpha->GetNoSorting())
        return false;
    places.push_back({depth, static_cast<std::uint32_t>(shapes.size())});
    shapes.emplace_back(&shape);
    return true;
}

void NiAlphaAccumulator::FinishAccumulating()
{
    // The index decides ties because std::sort may reorder equals: depths 5, 9, 5 are drawn as
    // shapes 1, 0, 2.
    std::sort(places.begin(), places.end(), [](const Place& a, const Place& b) {
        return a.depth != b.depth ? a.depth > b.depth : a.index < b.index;
    });
    for (const Place& place : places)
        renderer->Draw(*shapes[place.index]);
    places.clear();
    shapes.clear();
    // Comes last, as it clears the `renderer` used above.
    NiAccumulator::FinishAccumulating();
}
