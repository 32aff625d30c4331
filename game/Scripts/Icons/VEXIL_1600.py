"""Icons and measures of the game's panels on a screen 1600 pixels wide."""
from Icons.Layout import *

g_fRepairButtonFontSize = 22.0
