#include "tools/models/PropSource.h"

// The light rig that each crew member carries along: the glow of the room, lamplight from above and before, a fill
// light, and lamplight from behind, which is how the captain sees most of them.
const LightsSource characterLighting{
    {{}, {0.36f, 0.30f, 0.26f}},
    {{-0.45f, 0.75f, 0.75f}, {0.78f, 0.64f, 0.46f}},
    {{0.8f, 0.2f, 0.4f}, {0.26f, 0.20f, 0.14f}},
    {{0.45f, -0.8f, 0.6f}, {0.58f, 0.48f, 0.37f}},
};
