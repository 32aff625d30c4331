"""Measures beside the icons that are the same on all screens, as fractions of the screen."""

# Subtitle positions: left edge, lower edge of the first line, width. KAVEN is the close-up of the officer at the
# tactical station.
SUBTITLE_BRIDGE_X_POS = SUBTITLE_MAP_X_POS = 0.25
SUBTITLE_BRIDGE_SUBTITLE_WIDTH = SUBTITLE_MAP_SUBTITLE_WIDTH = 0.5
SUBTITLE_TACTICAL_SUBTITLE_WIDTH = 0.72
SUBTITLE_BRIDGE_CENTER_Y_POS = SUBTITLE_MAP_CENTER_Y_POS = 0.98
SUBTITLE_TACTICAL_X_POS, SUBTITLE_TACTICAL_CENTER_Y_POS = 0.27, 0.735     # above the strip of panels
SUBTITLE_KAVEN_X_POS = SUBTITLE_TACTICAL_X_POS
SUBTITLE_KAVEN_SUBTITLE_WIDTH = SUBTITLE_TACTICAL_SUBTITLE_WIDTH
SUBTITLE_KAVEN_CENTER_Y_POS = SUBTITLE_TACTICAL_CENTER_Y_POS
SUBTITLE_SPECIAL_KAVEN_CENTER_Y_POS = 0.6
# On the lower bar of a cutscene, around its middle.
SUBTITLE_CINEMATIC_X_POS = 0.2
SUBTITLE_CINEMATIC_SUBTITLE_WIDTH = 0.6
SUBTITLE_CINEMATIC_CENTER_Y_POS = 0.925
SUBTITLE_MAX_HEIGHT = 0.2
SUBTITLE_KAVEN_MAX_HEIGHT = 0.3
SUBTITLE_WIDTH_MINUS_TEXT_WIDTH = 0.02


# The arrows of a menu are drawn as large as the end cap that they lie on.
HXMENU_ARROW_OFFSET_X = 0.0
WEAPONS_CTRL_PANE_WIDTH = 0.238


def Switch():
    """The icons of this screen are wanted. They load when they are first shown."""
