#pragma once

#include "framework/texts/RKLocalizationDatabase.h"

// The texts of the main menu, the dialogs and the notices of the program.
constexpr const char* OPTION_TEXTS = "data/RKL/Options.rkl";

// One of them, in the player's language.
inline RKString GetOptionText(std::string_view key) { return g_kLocalizationManager.GetString(OPTION_TEXTS, key); }
