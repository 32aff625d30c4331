/*
 * Limits how many points are drawn and streams that count with the radius.
 */
#include "engine/meshes/NiParticles.h"

#include "engine/objects/NiCloneMap.h"
#include "engine/objects/NiStream.h"

#include <algorithm>

void NiParticlesData::SetActiveCount(int count)
{
    activeVertices = std::clamp(count, 0, GetVertexCount());
    MarkChanged();
}

void NiParticlesData::Fields(NiStream& stream)
{
    // Set aside first, because the base class resets activeVertices to the full count, also when
    // saving.
    int active = activeVertices;
    NiGeometryData::Fields(stream);
    stream.Range(active, 0, GetVertexCount());
    stream.Values(radius);
    activeVertices = active;
}

NI_CREATE_CLONE(NiParticles)
