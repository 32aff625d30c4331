"""Icons and measures of the game's panels on a screen 1024 pixels wide."""
from Icons.Layout import *

g_fRepairButtonFontSize = 14.0
