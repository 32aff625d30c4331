"""Icons and measures of the game's panels on a screen 1280 pixels wide."""
from Icons.Layout import *

g_fRepairButtonFontSize = 18.0
