#include "tools/models/PropSource.h"

// What a crew member stands in, by the room's directions: lamplight from above and before, the glow of the room, and
// the cool light of screen and panes along the edges.
const LightsSource characterLighting{
    {{}, {0.34f, 0.29f, 0.25f}},
    {{-0.45f, 0.75f, 0.75f}, {0.78f, 0.64f, 0.46f}},
    {{0.8f, 0.2f, 0.4f}, {0.26f, 0.20f, 0.14f}},
    {{0.2f, -0.9f, 0.25f}, {0.16f, 0.24f, 0.34f}},
};
