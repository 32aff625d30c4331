"""The layout that all five VEXIL_<width> modules share, in fractions of the screen."""

# The main menu: a column of buttons, and the page beside it.
MAIN_MENU_TITLE_Y = 0.06
MAIN_MENU_COLUMN_X, MAIN_MENU_COLUMN_Y = 0.045, 0.27
MAIN_MENU_TOP_BUTTON_WIDTH, MAIN_MENU_TOP_BUTTON_HEIGHT = 0.20, 0.05
MAIN_MENU_MIDDLE_CONTENT_X, MAIN_MENU_MIDDLE_CONTENT_Y = 0.285, 0.16
MAIN_MENU_MIDDLE_CONTENT_WIDTH, MAIN_MENU_MIDDLE_CONTENT_HEIGHT = 0.67, 0.70
MAIN_MENU_LIST_WIDTH = 0.34

# The file dialogs, relative to the page: the name field, the list, the buttons and the open frame.
FILE_TOP_AREA_X, FILE_TOP_AREA_Y, FILE_TOP_AREA_WIDTH, FILE_TOP_AREA_HEIGHT = 0.0, 0.0, 0.45, 0.07
FILE_LIST_AREA_X, FILE_LIST_AREA_Y, FILE_LIST_AREA_WIDTH, FILE_LIST_AREA_HEIGHT = 0.0, 0.10, 0.45, 0.667
MAIN_MENU_CONFIGURE_TAB_X, MAIN_MENU_CONFIGURE_TAB_Y = 0.47, 0.11
FILE_SCREENSHOT_AREA_X, FILE_SCREENSHOT_AREA_Y = 0.37, 0.28
FILE_SCREENSHOT_AREA_WIDTH, FILE_SCREENSHOT_AREA_HEIGHT = 0.30, 0.42

# The corner pieces of that frame, and the thin bars between them.
MAIN_MENU_SMALL_CURVE_WIDTH, MAIN_MENU_SMALL_CURVE_HEIGHT = 0.03, 0.04
MAIN_MENU_SMALL_CURVE_INNER_WIDTH, MAIN_MENU_SMALL_CURVE_INNER_HEIGHT = 0.002, 0.002
MAIN_MENU_SMALL_CURVE_OUTER_ICON_WIDTH = 0.01
MAIN_MENU_HORIZONTAL_BLOCK_HEIGHT = 0.0015

# The tactical view: a column on the left, with a list at its top and the radar at its bottom, and a strip of panels along
# the bottom. Gaps are fractions of the screen's width, also the vertical ones.
PANEL_GAP = 0.006
COLUMN_TOP, COLUMN_WIDTH, RADAR_TOP = 0.045, 0.25, 0.655
STRIP_TOP, STRIP_PANEL_WIDTH = 0.735, 0.235
