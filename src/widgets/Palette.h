#pragma once

#include "framework/ProgramConstants.h"
#include "framework/math/RKColorA.h"

#include <cstdint>

// The colours of the interface. Scripts give them their values at the start, under these names; until then they are
// transparent. Widgets copy or look at them.
// clang-format off
#define PALETTE(X) \
    X(g_kHXButtonMarkerDefault) \
    X(g_kHXButtonMarkerHighlighted) \
    X(g_kHXButtonMarkerSelected) \
    X(g_kHXButtonMarkerGray) \
    X(g_kHXButtonCheckmarkOn) \
    X(g_kHXButtonCheckmarkOff) \
    X(g_kHXMenuArrowColor) \
    X(g_kHXMenu1NormalBase) \
    X(g_kHXMenu1HighlightedBase) \
    X(g_kHXMenu1Disabled) \
    X(g_kHXMenu1OpenedHighlightedBase) \
    X(g_kHXMenu1Selected) \
    X(g_kHXMenu2NormalBase) \
    X(g_kHXMenu2HighlightedBase) \
    X(g_kHXMenu2Disabled) \
    X(g_kHXMenu2OpenedHighlightedBase) \
    X(g_kHXMenu2Selected) \
    X(g_kHXMenu3NormalBase) \
    X(g_kHXMenu3HighlightedBase) \
    X(g_kHXMenu3Disabled) \
    X(g_kHXMenu3OpenedHighlightedBase) \
    X(g_kHXMenu3Selected) \
    X(g_kHXMenu4NormalBase) \
    X(g_kHXMenu4HighlightedBase) \
    X(g_kHXMenu4Disabled) \
    X(g_kHXMenu4OpenedHighlightedBase) \
    X(g_kHXMenu4Selected) \
    X(g_kHXMenuTextColor) \
    X(g_kHXMenuTextHighlightColor) \
    X(g_kHXMenuTextSelectedColor) \
    X(g_kTextHighlightColor) \
    X(g_kInterfaceBorderColor) \
    X(g_kLeftSeparatorColor) \
    X(g_kHXRadarIncomingTorpColor) \
    X(g_kRadarBorder) \
    X(g_kHXRadarBorderHighlighted) \
    X(g_kSubsystemFillColor) \
    X(g_kSubsystemEmptyColor) \
    X(g_kSubsystemDisabledColor) \
    X(g_kTacWeaponsCtrlHeaderTextColor) \
    X(g_kTIPhotonReadyColor) \
    X(g_kTIPhotonNotReadyColor) \
    X(g_kMainMenuButtonColor) \
    X(g_kMainMenuButtonHighlightedColor) \
    X(g_kMainMenuButtonSelectedColor) \
    X(g_kMainMenuButton1Color) \
    X(g_kMainMenuButton1HighlightedColor) \
    X(g_kMainMenuButton1SelectedColor) \
    X(g_kMainMenuButton2Color) \
    X(g_kMainMenuButton2HighlightedColor) \
    X(g_kMainMenuButton2SelectedColor) \
    X(g_kMainMenuButton3Color) \
    X(g_kMainMenuButton3HighlightedColor) \
    X(g_kMainMenuButton3SelectedColor) \
    X(g_kMainMenuBorderMainColor) \
    X(g_kMainMenuBorderOffColor) \
    X(g_kMainMenuBorderBlock1Color) \
    X(g_kMainMenuBorderTopColor) \
    X(g_kDamageDisplayDestroyedColor) \
    X(g_kDamageDisplayDamagedColor) \
    X(g_kDamageDisplayDisabledColor) \
    X(g_kEngineeringShieldsColor) \
    X(g_kEngineeringEnginesColor) \
    X(g_kEngineeringWeaponsColor) \
    X(g_kEngineeringSensorsColor) \
    X(g_kEngineeringCloakColor) \
    X(g_kEngineeringTractorColor) \
    X(g_kEngineeringCtrlBkgndLineColor) \
    X(g_kEngineeringWarpCoreColor) \
    X(g_kEngineeringMainPowerColor) \
    X(g_kEngineeringBackupPowerColor) \
    X(g_kTextEntryColor) \
    X(g_kTextEntryBackgroundColor) \
    X(g_kTextEntryBackgroundHighlightColor) \
    X(g_kTitleColor) \
    X(g_kQuickBattleBrightRed) \
    X(g_kMultiplayerBorderBlue) \
    X(g_kMultiplayerBorderPurple) \
    X(g_kMultiplayerStylizedPurple) \
    X(g_kMultiplayerButtonPurple) \
    X(g_kMultiplayerButtonOrange) \
    X(g_kMultiplayerDividerPurple)
// clang-format on

#define PALETTE_COLOR(name) extern RKColorA name;
PALETTE(PALETTE_COLOR)
#undef PALETTE_COLOR

// What buttons and menus look like on the four levels on which they can be nested; deeper ones take the last.
struct LevelColors {
    RKColorA normal, selected, highlighted, disabled;
};
extern LevelColors g_kHXButtonColors[HX_MAX_LEVEL_COLORS];
inline const LevelColors& GetLevelColors(std::int32_t level)
{
    return g_kHXButtonColors[level < 0 ? 0 : level < HX_MAX_LEVEL_COLORS ? level : HX_MAX_LEVEL_COLORS - 1];
}

// From a destroyed subsystem to an undamaged one.
inline constexpr std::int32_t CONDITION_COLORS = 20;
extern RKColorA g_pConditionColors[CONDITION_COLORS];
inline const RKColorA& GetConditionColor(float fraction)
{
    constexpr std::int32_t last = CONDITION_COLORS - 1;
    return g_pConditionColors[fraction >= 1 ? last : fraction > 0 ? static_cast<std::int32_t>(last * fraction) : 0];
}

// Pointers into the palette, so that a colour that scripts change later shows in every menu.
struct HXMenuColorScheme {
    static constexpr ClassRecord ms_RTTI{{"HXMenu__HXMenuColorScheme", nullptr}};

    enum State {
        CLOSED,
        CLOSED_HIGHLIGHTED,
        OPENED,
        CLOSED_DISABLED,
        OPENED_HIGHLIGHTED,
        OPENED_DISABLED,
        SELECTED = 9,
        STATES
    };
    struct Entry {
        const RKColorA *base, *text;
    };
    Entry entries[STATES];
};
extern HXMenuColorScheme g_kHXMenuColors[HX_MAX_LEVEL_COLORS];

// Distances inside widgets, in fractions of the screen; scripts may change them.
extern float DEFAULT_HX_INDENT_HORIZ, DEFAULT_HX_INDENT_VERT, MARKER_INDENT_HORIZ, TAC_WEAPONS_CTRL_INDENT_HORIZ;
