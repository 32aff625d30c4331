#pragma once

#include "engine/scene/NiNode.h"

// The compass that the map draws around the player's ship, in the ship's model space: a translucent disc in the ship's
// plane, a heading ring with tick marks, and a pitch ring. The rings fade from white at the bow to blue at the stern.
namespace OrientationFigure {

inline constexpr float RADIUS = 250;

NiPointer<NiNode> Create();

} // namespace OrientationFigure
