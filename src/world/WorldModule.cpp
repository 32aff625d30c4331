/*
 * Clears the world's shared state at the end and takes the renderer away from the cameras around a
 * movie.
 */
#include "world/WorldModule.h"

#include "world/cameras/CameraObjectClass.h"
#include "world/collision/CollisionParticipant.h"
#include "world/objects/ObjectClass.h"
#include "world/objects/ObjectGroup.h"
#include "world/placements/PlacementMarker.h"
#include "world/placements/PlacementRegistry.h"
#include "world/sets/SetManager.h"

WorldModule& WorldModule::Get()
{
    static WorldModule module;
    return module;
}

// The order runs from users to what they share: the sets go first, then the placements still
// registered, and only then the shapes that markers share.
void WorldModule::Flush()
{
    CollisionParticipant::DisplayCollisionTests(false);
    g_kSetManager.Terminate();
    g_kPlacementRegistry.ClearRegistry(); // those whose set was never created
    PlacementMarker::FreeSharedShapes();
    SetClass::ResetGlow(nullptr);
}

void WorldModule::Terminate() { SetClass::ResetGlow(nullptr); }

// Cameras have no renderer between these two calls. The one handed back may differ from the one
// before.
void WorldModule::BeforeMovieMode() { CameraObjectClass::SetRendererForAllCameras(nullptr); }
void WorldModule::AfterMovieMode(NiRenderer* renderer) { CameraObjectClass::SetRendererForAllCameras(renderer); }
