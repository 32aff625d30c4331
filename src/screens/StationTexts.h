#pragma once

#include "framework/texts/RKLocalizationDatabase.h"

// A caption of the station menus and the panels, in the player's language.
inline RKString GetStationText(std::string_view key)
{
    return g_kLocalizationManager.GetString("data/RKL/Bridge Menus.rkl", key);
}
