/*
 * Passes a camera's clearing and drawing on to its renderer; without one both do nothing.
 */
#include "engine/NiCamera.h"

#include "engine/NiRenderer.h"

void NiCamera::Clear(int flags)
{
    if (renderer)
        renderer->Clear(flags, viewport);
}

void NiCamera::Draw()
{
    if (!renderer || !scene)
        return;
    ComputeView();
    renderer->DrawScene(*this, *scene);
}
