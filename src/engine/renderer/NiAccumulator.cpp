/*
 * Remembers the renderer and camera from start to finish, and declines each shape it is offered.
 */
#include "engine/renderer/NiAccumulator.h"

void NiAccumulator::StartAccumulating(NiRenderer& renderer_, NiCamera& camera_)
{
    renderer = &renderer_, camera = &camera_;
}
void NiAccumulator::FinishAccumulating() { renderer = nullptr, camera = nullptr; }
bool NiAccumulator::RegisterObject(NiGeometry&, float) { return false; }
