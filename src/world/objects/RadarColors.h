#pragma once

#include "framework/math/RKColorA.h"

// How radar and reticles show the sides. Scripts set them.
extern RKColorA g_kRadarFriendlyColor, g_kRadarEnemyColor, g_kRadarNeutralColor, g_kRadarUnknownColor;
