/*
 * Holds the storage for the interface's shared colours and indents, and builds lookup tables for
 * buttons, subsystem condition and menus. Button and condition colours are kept by value, while
 * the menu table keeps addresses of palette entries, so it needs no rebuilding when a colour is
 * assigned later. The tables are constinit: they are ready before any dynamic initialisation runs,
 * so other static objects can read them while they are being built.
 */
#include "widgets/Palette.h"

// The header expands the same list into extern declarations, so a name added to PALETTE gets its
// declaration and its definition together.
#define PALETTE_COLOR(name) RKColorA name;
PALETTE(PALETTE_COLOR)
#undef PALETTE_COLOR

float DEFAULT_HX_INDENT_HORIZ = 0.003f, DEFAULT_HX_INDENT_VERT = 0.003f, MARKER_INDENT_HORIZ = 0.003f,
      TAC_WEAPONS_CTRL_INDENT_HORIZ = 0.003f;

// Shared by the button levels, so a disabled button looks the same however deep it is nested.
constexpr RKColorA GREYED_OUT{0.25f, 0.25f, 0.25f};

// The values are positional: normal, selected, highlighted, disabled, as in LevelColors.
// Reordering that struct would swap colours without an error. GetLevelColors clamps its index, so
// level 6 reads the last row and level -1 the first.
constinit LevelColors g_kHXButtonColors[HX_MAX_LEVEL_COLORS] = {
    {{0.8471f, 0.3686f, 0.3373f}, {0.4980f, 0.2353f, 0.1686f}, {0.9961f, 0.4706f, 0.3373f}, GREYED_OUT},
    {{0.5765f, 0.4039f, 1}, {0.3392f, 0.2588f, 0.5f}, {0.6784f, 0.5176f, 1}, GREYED_OUT},
    {{0.8118f, 0.3765f, 0.6235f}, {0.4059f, 0.1882f, 0.3118f}, {0.9647f, 0.5765f, 0.8f}, GREYED_OUT},
    {{0.5647f, 0.4039f, 0.5647f}, {0.2824f, 0.2020f, 0.2824f}, {0.6863f, 0.5647f, 0.6863f}, GREYED_OUT},
};

// GetConditionColor truncates 19 * fraction to get the index: 0.5 gives 9.5, hence entry 9, which
// is yellow. A fraction below 1/19 still lands on entry 0, like a destroyed subsystem.
constinit RKColorA g_pConditionColors[CONDITION_COLORS] = {
    {0, 0, 0, 0},  {0.61f, 0, 0}, {0.61f, 0, 0}, {1, 0.25f, 0}, {1, 0.25f, 0}, {1, 0.41f, 0}, {1, 0.41f, 0},
    {1, 0.68f, 0}, {1, 0.86f, 0}, {1, 1, 0},     {1, 1, 0},     {1, 1, 0},     {0.91f, 1, 0}, {0.91f, 1, 0},
    {0.91f, 1, 0}, {0.72f, 1, 0}, {0.72f, 1, 0}, {0.72f, 1, 0}, {0, 1, 0},     {0, 1, 0},
};

// The two outer levels light up their text too. The states 6 to 8 are no menu's.
#define MENU_COLORS(level, litText)                                                                                    \
    {                                                                                                                  \
        {                                                                                                              \
            {&g_kHXMenu##level##NormalBase, &g_kHXMenuTextColor}, {&g_kHXMenu##level##HighlightedBase, &litText},      \
                {&g_kHXMenu##level##NormalBase, &g_kHXMenuTextColor},                                                  \
                {&g_kHXMenu##level##Disabled, &g_kHXMenuTextColor},                                                    \
                {&g_kHXMenu##level##OpenedHighlightedBase, &litText},                                                  \
                {&g_kHXMenu##level##Disabled, &g_kHXMenuTextColor},                                                    \
                {&g_kHXMenu##level##NormalBase, &g_kHXMenuTextColor}, {&g_kHXMenu##level##NormalBase, &litText},       \
                {&g_kHXMenu##level##Disabled, &g_kHXMenuTextColor},                                                    \
                {&g_kHXMenu##level##Selected, &g_kHXMenuTextColor},                                                    \
        }                                                                                                              \
    }
// Entries are found by position, with State as the index. The fillers at 6 to 8 must stay, because
// they keep the selected colours at index 9.
constinit HXMenuColorScheme g_kHXMenuColors[HX_MAX_LEVEL_COLORS] = {
    MENU_COLORS(1, g_kHXMenuTextHighlightColor),
    MENU_COLORS(2, g_kHXMenuTextHighlightColor),
    MENU_COLORS(3, g_kHXMenuTextColor),
    MENU_COLORS(4, g_kHXMenuTextColor),
};
#undef MENU_COLORS
