/*
 * Defines the four side colours once for all users of the header.
 */
#include "world/objects/RadarColors.h"

RKColorA g_kRadarFriendlyColor, g_kRadarEnemyColor, g_kRadarNeutralColor, g_kRadarUnknownColor;
